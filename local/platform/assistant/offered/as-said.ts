import { carryOut } from '../deeds/carry-out';
import { wish } from '../deeds/deed';
import { askPrice } from '../deeds/prices';
import { understand } from '../deeds/understand';
import type { Question } from '../question';
import type { Texts, Told } from '../told';

/** What the assistant answers to a sentence that asks for one of its deeds. */
export function asSaid(question: Question, sentence: Texts): Promise<Told> {
  const meaning = understand({ ...question, command: sentence[question.lang], history: [] });
  return carryOut(question, meaning ?? { wishes: [] });
}

export function priceOf(question: Question, name = ''): Promise<Told> {
  return carryOut(question, { wishes: [wish(askPrice, { name })] });
}
