import { after, anyOf, trimmed, type Word } from './words';

/** What people say around a request, and what asks for nothing by itself. */

const ADDRESS =
  /يا (?:ابني|بني|بنتي|حبيبي|حبيبتي|صاحبي|صديقي|عمي|خالي|غالي|شاطر|بكسارو)|(?:hey |hi |ok |okay )?bexaro|my (?:friend|dear)/;
const PLEASE =
  /لو سمحت[يوم]*|لو تكرمت[يوم]*|بليز|من فضلك|اذا سمحت[يوم]*|بالله(?: عليكي?)?|الله يرضي عليكي?|يا ?ريت|ان ?شاء? الله|please|pls|plz|kindly/;
const GREETING =
  /السلام عليكم(?: ورحمه الله(?: وبركاته)?)?|مرحبا|اهلا|اهلين|هاي|هلو|صباح (?:الخير|النور)|مساء (?:الخير|النور)|مسا الخير|(?:الله )?يعطيكي? العافيه|طيب|اوكي|يلا|اسمع|hi|hello|hey|good (?:morning|afternoon|evening)|ok|okay|well|so/;
/** This asks for a deed, and not whether it can be done. */
const CAN_YOU = /(?:can|could|would|will) (?:you|u)|ممكن|بتقدري?|فيكي?/;
const STOP = /[,.!:?]+/;
const OPENING = anyOf(ADDRESS, PLEASE, GREETING, STOP);
const CLOSING = anyOf(
  ADDRESS,
  PLEASE,
  /[,.!] (?:شكرا(?: لك| جزيلا)?|مشكور[ه]?|يسلمو|thanks|thank you|thx)(?: [.!])*|الحمد ?لله|(?:والله )?نسيت|يسلمو|شكرا|thanks|thank you|thx/,
);

/** The request alone. Who says nothing else is courteous, and keeps their words. */
export function withoutCourtesy(words: Word[]): Word[] {
  const begun = withoutOpening(words);
  const asked = after(begun, CAN_YOU);
  if (asked?.length) return withoutCourtesy(trimmed(asked, /^\?$/));
  const request = withoutClosing(begun);
  return request.length ? request : words;
}

function withoutOpening(words: Word[]): Word[] {
  const rest = after(words, OPENING);
  return rest ? withoutOpening(rest) : words;
}

function withoutClosing(words: Word[]): Word[] {
  const place = words.findIndex((_, from) => after(words.slice(from), CLOSING)?.length === 0);
  return place < 0 ? words : withoutClosing(words.slice(0, place));
}
