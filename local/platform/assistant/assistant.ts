import type { Answer } from './answer';
import { askModel, type ModelSettings } from './language-model';
import type { Question } from './question';
import { aboutMarket, answerByRule, answerToStep, introduction, mailToSend, stepResult, whatIsKnown } from './rules';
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
      ? answerToStep(command, lang, origin, !model)
      : (aboutTicket(command, origin) ??
        (model ? undefined : teach(command)) ??
        answerByRule(command, lang, origin, !model) ??
        aboutMarket(command, profession)?.(lang, origin) ??
        whatIsKnown(question, origin) ??
        useSkill(question, origin));
    if (known) return known;
    const mail = isTask && mailToSend(command, lang);
    if (mail) return mail;
    if (!model) return (expertRun ? stepResult(question) : introduction)(lang, origin);
    const compose = async () => ({ reply: await askModel(model, question), source: 'model', model: model.name });
    return { compose };
  };
}
