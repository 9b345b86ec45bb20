import { after, anyOf, trimmed, type Word } from './words';

/** What people say around a request, and what asks for nothing by itself. */

const ADDRESS =
  /يا (?:ابني|بني|بنتي|حبيبي|حبيبتي|صاحبي|صديقي|عمي|خالي|غالي|شاطر|باشا|بكسارو)|(?:hey |hi |ok |okay )?bexaro|my (?:friend|dear)/;
const PLEASE =
  /لو سمحت[يوم]*|لو تكرمت[يوم]*|بليز|من فضلك|اذا سمحت[يوم]*|بالله(?: عليكي?)?|الله (?:يرضي عليكي?|يخليكي?|يسعدكي?|يوفقكي?|يعافيكي?)|والنبي|و?بحياتكي?|وحياتكي?|دخيلكي?|بعد اذنكي?|اذا ممكن|يا ?ريت|ان ?شاء? الله|please(?: to)?|pls|plz|kindly|(?:do|doing) the needful(?: and)?|if you (?:would|can|could|don['’]t mind)|there['’]s a (?:good|dear) \S+/;
const GREETING =
  /السلام عليكم(?: ورحمه الله(?: وبركاته)?)?|مرحبا|اهلا|اهلين|هاي|هلو|صباح (?:الخير|النور)|مساء (?:الخير|النور)|مسا الخير|(?:الله )?يعطيكي? العافيه|طيب|اوكي|يلا|اسمع|hi|hello|hey|good (?:morning|afternoon|evening)|ok|okay|well|so/;
/** This asks for a deed, and not whether it can be done. */
const CAN_YOU =
  /(?:can|could|would|will) (?:you|u)|you can|(?:هل )?(?:ممكن|بتقدري?|فيكي?|يمكنكي?|بامكانكي?|تستطيعي?)(?: ان)?/;
/** So does this before a verb. «بدي تفاح» are apples. */
const WANT_YOU =
  /(?:بدي|بدنا|اريد|ودي|حابه?|بتمني|ارجو)(?: ا?ياكي?| منكي?| انكي?| ان)*|اريدكي?(?: ان)?|خليكي?|i(?: would|['’]d)? (?:like|want|need) you(?: to)?/;
/** What people want to have written down is written down for them. */
const WANT_TO =
  /(?:بدي|بدنا|حابه?|اريد|ممكن)(?: ان)?(?= ا?(?:ضيف|سجل|حط) )|(?:i(?: would|['’]d)? (?:want|need|like) to|let me|let['’]s)(?= (?:add|note|record|log) )/;
/** «تسجليلي» is «سجليلي», and «تكتب» is «اكتب». */
const YOU_DO =
  /^ت(?:(?=(?:ضيف|سجل|حط|تذكر|نبه|صحي|فيق|زيد|دخل|شيل|ورجي|قول|خبر|علم|ساعد|جهز|ذكري?ن|فكري?ن)(?:ي|ا|و)?(?:ني|نا|لي|لنا|ها|ه)?$)|(?<short>(?=(?:كتب|حفظ|عمل|شطب|حسب|قر[اي]|عرض|حذف|مسح|لغي|حكي)(?:ي|ا|و)?(?:ني|نا|لي|لنا|ها|ه)?$)))/;
const STOP = /[,.!:?]+/;
const OPENING = anyOf(ADDRESS, PLEASE, GREETING, STOP);
const CLOSING = anyOf(
  ADDRESS,
  PLEASE,
  /[,.!] (?:شكرا(?: لك| جزيلا)?|مشكور[ه]?|يسلمو|thanks|thank you|thx)(?: [.!])*|الحمد ?لله|(?:والله |و)?نسيت(?: (?:اقلك|احكيلك|اخبرك|اقول لك))?|يسلمو|شكرا|thanks|thank you|thx|(?:just )?for me|[,.!]/,
);

/** Whoever writes more tells a story, and would have everybody wait while its words are read. */
const MOST_WORDS = 100;

/** The request alone. Who says nothing else is courteous, and keeps their words. */
export function withoutCourtesy(words: Word[]): Word[] {
  if (words.length > MOST_WORDS) return words;
  const begun = withoutOpening(words);
  const own = after(begun, WANT_TO);
  if (own) return withoutCourtesy(own);
  const asked = after(begun, CAN_YOU) ?? ordered(after(begun, WANT_YOU));
  if (asked?.length) return withoutCourtesy(trimmed(asked, /^\?$/));
  const request = withoutClosing(begun);
  return request.length ? request : words;
}

/** What somebody wants from the assistant, as they would order it; nothing where they want a thing. */
function ordered([first, ...others]: Word[] = []): Word[] | undefined {
  if (!first) return undefined;
  const isEnglish = /^[a-z]/.test(first.plain);
  const [you, short] = YOU_DO.exec(first.plain) ?? [];
  if (you === undefined) return isEnglish ? [first, ...others] : undefined;
  return [{ ...first, plain: `${short === undefined ? '' : 'ا'}${first.plain.slice(1)}` }, ...others];
}

function withoutOpening(words: Word[]): Word[] {
  const rest = after(words, OPENING);
  return rest ? withoutOpening(rest) : words;
}

function withoutClosing(words: Word[]): Word[] {
  const place = words.findIndex((_, from) =>
    after(words.slice(from), CLOSING)?.every(({ plain }) => /^[.!]$/.test(plain)),
  );
  return place < 0 ? words : withoutClosing(words.slice(0, place));
}
