import { type TextKey, texts } from '../../../../src/shell/strings';
import { anySpelling } from '../../../../src/util/spelling';
import type { Answer } from '../answer';
import type { Question } from '../question';
import { answering, type Told } from '../told';
import { firstScreen } from './first-screen';

/*
 * What the app itself proposes to say is known whole, by no rule: whoever taps it gets an answer.
 */

/** Answers one sentence. `own` is what the user has put into it, in the order in which it stands there. */
export type OfferedAnswer = (question: Question, ...own: string[]) => Told | Promise<Told>;

/** The page's sentences, by their names in its table of texts. */
const answers: Partial<Record<TextKey, OfferedAnswer>> = { ...firstScreen };

const ENDS = /[\s.!?؟]*$/u;
const offered = Object.entries(answers).flatMap(([key, answer]) =>
  Object.values(texts[key as TextKey]).map((text) => ({ pattern: patternOf(String(text)), answer })),
);

export function answerOffered(question: Question): Answer | undefined {
  for (const { pattern, answer } of offered) {
    const found = pattern.exec(question.command);
    if (found) return answering(question, () => answer(question, ...found.slice(1)));
  }
  return undefined;
}

/** A text with a name in it, such as "about {topic}", holds whatever stands there. */
function patternOf(text: string): RegExp {
  const parts = text.split(/\{\w+\}/).map((part) => anySpelling(part.replace(ENDS, '')).source);
  return new RegExp(`^\\s*${parts.join('\\s*(.+?)\\s*')}${ENDS.source}`, 'isu');
}
