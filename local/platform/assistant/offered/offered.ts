import { type TextKey, texts } from '../../../../src/shell/strings';
import { anySpelling } from '../../../../src/util/spelling';
import { catalogueAnswers } from '../../features/profession-catalogue';
import type { Answer } from '../answer';
import type { Question } from '../question';
import { aboutMarket } from '../rules';
import { answering, type Told } from '../told';
import { asSaid } from './as-said';
import { firstScreen } from './first-screen';
import { examples, lessons, skills, tests } from './learning';
import { modes } from './modes';
import { sentInArabic } from './panels';
import { filledIn, type Prepared, sameAs } from './prepared';
import { textWithPrices } from './priced';
import { instructions, ownTrade, rooms } from './rooms';

/*
 * What the app itself proposes to say is known whole, by no rule: whoever taps it gets an answer.
 */

/** Answers one sentence. `own` is what the user has put into it, in the order in which it stands there. */
export type OfferedAnswer = Prepared | ((question: Question, ...own: string[]) => Told | Promise<Told>);

/** The page's sentences, by their names in its table of texts. */
export const pageAnswers = {
  ...firstScreen,
  ...modes,
  ...rooms,
  ...examples,
  memoryPh: sameAs('تذكّر: أشرب قهوتي بلا سكر', 'Remember: I take my coffee without sugar'),
} satisfies Partial<Record<TextKey, OfferedAnswer>>;

const trades = Object.entries(texts).filter(([key]) => key.startsWith('techSpec_'));

const ENDS = /[\s.!?؟…]*$/u;
/** Before an example that stands in a field. */
const EXAMPLE = /^.*(?:مثال|مثلاً|example): /i;

const offered = [
  ...Object.entries(pageAnswers).flatMap(([key, answer]) =>
    Object.values(texts[key as TextKey]).map((text): [string, OfferedAnswer] => [String(text), answer]),
  ),
  ...trades.flatMap(([, trade]) =>
    Object.values(trade).map((text): [string, OfferedAnswer] => [`${text}: {profession}`, ownTrade]),
  ),
  ...catalogueAnswers.flatMap(({ ar, en, answer }): [string, OfferedAnswer][] => [
    [ar, answer],
    [en, answer],
  ]),
  ...[...sentInArabic, ...instructions, ...lessons, ...skills, ...tests],
].map(([text, answer]) => ({ pattern: patternOf(text), answer }));

/** A language model answers them itself, but for those that ask for a deed in other words. */
export function answerOffered(question: Question, isAlone = true): Answer | undefined {
  const asked = offeredIn(question.command);
  if (!asked) return isAlone ? answerWithPrices(question) : undefined;
  const { answer, own } = asked;
  if (!isAlone && !(typeof answer === 'object' && answer.sameAs)) return undefined;
  return answering(question, () => {
    if (typeof answer === 'function') return answer(question, ...own);
    return answer.sameAs ? asSaid(question, answer.sameAs) : filledIn(answer, question);
  });
}

const arabic = sentInArabic.map(([sentence]) => patternOf(sentence));

/** Whether the page sends it in Arabic to everybody. */
export function isSentInArabic(command: string): boolean {
  return aboutMarket(command) !== undefined || arabic.some((pattern) => pattern.test(sentence(command)));
}

/** The prices for which the last answer has asked. */
function answerWithPrices(question: Question): Answer | undefined {
  const before = question.history.findLast(({ role }) => role === 'user')?.content ?? '';
  const { answer } = offeredIn(before) ?? {};
  const kind = typeof answer === 'object' && answer.withPrices;
  const told = kind && textWithPrices(kind, question);
  return told ? answering(question, () => told) : undefined;
}

function offeredIn(command: string): { answer: OfferedAnswer; own: string[] } | undefined {
  const said = sentence(command);
  for (const { pattern, answer } of offered) {
    const found = pattern.exec(said);
    if (found) return { answer, own: found.slice(1).map((part) => part.trim()) };
  }
  return undefined;
}

/** A text with a name in it, such as "about {topic}", holds whatever stands there. */
function patternOf(text: string): RegExp {
  const parts = sentence(text.replace(EXAMPLE, ''))
    .split(/\{\w+\}/)
    .map((part) => `${/^\s/.test(part) ? '\\s' : ''}${anySpelling(part).source}${/\s$/.test(part) ? '\\s' : ''}`);
  return new RegExp(`^${parts.join('(.+?)')}$`, 'isu');
}

function sentence(text: string): string {
  return text.trim().replace(ENDS, '');
}
