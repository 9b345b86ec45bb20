import type { Answer } from './answer';
import { answerByDeed } from './deeds/carry-out';
import { recall } from './deeds/memory';
import { greeting, smallTalk } from './deeds/talk';
import { help, introduction } from './help';
import { answerByModel } from './language-model/answer-by-model';
import type { ModelSettings } from './language-model/language-model';
import { answerOffered } from './offered/offered';
import { nothingDone } from './out-of-reach';
import { aboutOutside } from './outside';
import type { Question } from './question';
import { aboutMarket, answerByRule, answerToStep, isDeed, mailToSend, stepResult, taskOfStep } from './rules';
import { inDanger } from './safety';
import { useSkill } from './skills';
import { aboutTicket } from './support';
import { teach } from './tutor';

export type Assistant = (question: Question, origin: string) => Answer;

/** The rules come first, so that every kind of reply can be shown; what they don't know goes to the language model. */
export function createAssistant(modelNow: () => ModelSettings | undefined): Assistant {
  return (question, origin) => {
    const model = modelNow();
    const { command, lang, isTask, expertRun, profession } = question;
    const known = expertRun
      ? (answerToStep(command, lang, origin) ?? (model ? undefined : forTheChat(question)))
      : (aboutTicket(command, origin) ??
        (model ? undefined : teach(command)) ??
        inDanger(question, !model) ??
        help(question) ??
        answerByRule(command, lang, origin) ??
        aboutMarket(command, profession)?.(lang, origin) ??
        answerOffered(question, !model) ??
        (model ? undefined : recall(question)) ??
        answerByDeed(question, !model) ??
        useSkill(question, origin, !model));
    if (known) return known;
    const mail = isTask && mailToSend(command, lang);
    if (mail) return mail;
    const isToBeDone = expertRun ? isDeed(command) : isTask;
    if (model) return answerByModel(model, { ...question, isToBeDone });
    if (isToBeDone) return nothingDone(lang);
    return expertRun
      ? stepResult(question)(lang, origin)
      : (greeting(question) ?? aboutOutside(question) ?? smallTalk(question) ?? introduction(question));
  };
}

/** A record that is asked of an expert: nobody there can answer a question, and each step holds the whole task. */
function forTheChat(question: Question): Answer | undefined {
  return answerByDeed({ ...question, command: taskOfStep(question.command), isTask: true }, false);
}
