import type { KnownOfUser } from '../question';
import type { Offer, Texts, Told } from '../told';
import type { PriceText } from './priced';

/** An answer that is written already. In it {business}, {hours} and {name} become the user's own, or a blank to fill in. */
export interface Prepared extends Pick<Told, 'result' | 'words' | 'offers'> {
  /** What becomes of the prices for which it asks, when the next message brings them. */
  withPrices?: PriceText;
  /** A deed's sentence, which brings the answer. */
  sameAs?: Texts;
}

const BLANK = '____';

export function filledIn({ result, words, offers }: Prepared, { businessName, workHours, name }: KnownOfUser): Told {
  const own: Record<string, string | undefined> = { business: businessName, hours: workHours, name };
  const fill = (text: string) => text.replace(/\{(\w+)\}/g, (_, what) => own[what]?.trim() || BLANK);
  const both = (texts?: Texts) => texts && { ar: fill(texts.ar), en: fill(texts.en) };
  return { result: both(result), words: both(words), offers };
}

/** The text that was asked for. */
export function ready(ar: string, en: string, more: Omit<Prepared, 'result'> = {}): Prepared {
  return { result: { ar, en }, ...more };
}

/** A question back, or a refusal. */
export function asking(ar: string, en: string, more: Omit<Prepared, 'words'> = {}): Prepared {
  return { words: { ar, en }, ...more };
}

/** The answer is that to a deed's own sentence. */
export function sameAs(ar: string, en: string): Prepared {
  return { sameAs: { ar, en } };
}

/** Asks for prices, which the next message may bring. */
export function askingPrices(withPrices: PriceText, ar: string, en: string): Prepared {
  return { words: { ar, en }, withPrices };
}

export function taskToday(ar: string, en: string): Offer {
  return {
    label: { ar: 'ضعها في مهام اليوم', en: 'Put it on today’s tasks' },
    sentence: { ar: `أضف مهمة لليوم: ${ar}`, en: `Add a task for today: ${en}` },
  };
}

/** At a full hour or half of one in the evening, such as "8:30". */
export function everyEvening(hour: string, ar: string, en: string): Offer {
  return {
    label: { ar: `ذكّرني كل يوم ${hour} مساءً`, en: `Remind me every day at ${hour} pm` },
    sentence: { ar: `ذكّرني كل يوم الساعة ${hour} مساءً: ${ar}`, en: `Remind me every day at ${hour} pm: ${en}` },
  };
}

/** A whole sentence is its own label. */
export function proposing(ar: string, en: string): Offer {
  return { label: { ar, en }, sentence: { ar, en } };
}
