import { carryOut } from '../deeds/carry-out';
import { understand } from '../deeds/understand';
import type { Question } from '../question';
import type { Texts, Told } from '../told';

/** What the assistant answers to a sentence that asks for one of its deeds. */
export async function asSaid(question: Question, sentence: Texts): Promise<Told> {
  const meaning = understand({ ...question, command: sentence[question.lang], history: [] });
  return meaning
    ? carryOut(question, meaning)
    : { words: { ar: 'هذا ليس في سجلاتك.', en: 'This is not in your records.' } };
}

/** The market's own prices are known to nobody here. */
export async function priceOf(question: Question, thing: string): Promise<Told> {
  const told = await asSaid(question, { ar: `كم سعر ${thing}؟`, en: `What is the price of ${thing}?` });
  const outside = { ar: 'أسعار السوق اليوم لا تصلني.', en: 'Today’s market prices do not reach me.' };
  const { words = { ar: '', en: '' } } = told;
  return {
    ...told,
    words: { ar: `${words.ar}\n${outside.ar}`.trim(), en: `${words.en}\n${outside.en}`.trim() },
  };
}
