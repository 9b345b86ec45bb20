import { after, type Word } from './words';

/** What people say for the same order or question, whatever it is about. */

/** «ضيفيلي», «اكتبلي عندك», "write down for me". */
export const PUT =
  /ت?(?:اضف|ا?(?:ضيف|سجل|حط)|ضع|اكتب|زيد|دخل|ادخل|دون|نزل|خلي|اعمل)(?:ي|ي?لي|ي?لنا)?(?:ها|ه)?(?: لي| لنا| عندك| عندي)?|(?:add|create|make|put|note|write|set|log|enter|record|save|jot|stick|pop|include|schedule|register)(?: down| up)?(?: for (?:me|us)| me| us)?/;

/** «علم على», "tick off": it is done, and stays where it stands. */
export const TICK =
  /ا?شطب(?:ي|ي?لي|ت)?|علم(?:ي|ي?لي)?(?: علي|(?= (?:ع|مهمه)))|complete(?= (?:the |my )?task )|(?:tick|cross|strike)(?: off| out)?|check(?: off|(?= .* off(?: |$)))|mark(?= .* (?:as|done|off)(?: |$))/;

/** Who says so wants to know what there is. */
const SHOW =
  /(?:ورج|فرج|ور|ار)ي?ني|(?:اعرض|اقرا|اقري|احكي|قول|قل|عدد|اعط|خبر)(?:ي?ني|ي?لي|ي)?|ذكريني ب|show|read|tell|list|give me|let me see/;
const QUESTION =
  /شو|ايش|وش|كم|قديش|اديش|اي|اين|وين|كيف|مين|متي|ايمتي|امتي|ماذا|هل|بدي (?:اعرف|اشوف)|what|what's|whats|which|how|(?:who|when|where)(?: is|['’]s| are| do| does| did| was| were| am| can| should| will)|do|does|did|is|are|am|was|were|have i|have we|any/;

/** A question, or an order to tell something: it changes nothing. */
export function isAsking(words: Word[]): boolean {
  return words.at(-1)?.plain === '?' || Boolean(after(words, QUESTION) ?? after(words, SHOW));
}
