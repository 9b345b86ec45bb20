import { after, isAll, trimmed, wordsOf } from './deeds/reading/words';

/*
 * A language model says "I have added it" also where it has done nothing. What was done is told by the platform alone, and
 * this finds the sentences in which a model tells of it.
 */

const SENTENCE = /.+?(?:[.!?؟…]+(?=\s|$)|\n|$)\s*/gsu;
const STOPS = /^[,.!:]$/;
/** A word that may stand before it, or alone. */
const COURTESY = /ok|okay|sure|great|certainly|of course|حاضر|تمام|حسنا|طيب|اكيد|طبعا|بالتاكيد|بالطبع|ابشري?/;
/** With nothing beside it, this answers a request. */
const DONE = /(?:it is |it['’]s |all )?(?:done|set|noted|saved|added)|تمت?|صار/;
const DEEDS = [
  /i(?:['’]ve| have)?(?: just| now| also| already)? (?:added|saved|noted|recorded|logged|scheduled|marked|set|put|created|removed|deleted|updated)/,
  /i(?:['’]ll| will) (?:remind|remember|add|save|note|record|log|set|put|mark)/,
  /added|saved|noted|recorded|logged|scheduled|marked|reminder set/,
  /.* (?:has|have) been (?:added|saved|noted|recorded|logged|scheduled|set|marked|updated) .*your/,
  /(?:لقد |قد )?(?:اضفت|ضفت|سجلت|حفظت|دونت|ضبطت|جدولت|وضعت|حطيت|انشات|حذفت|عدلت)(?:ها|ه|هم)?/,
  /سا(?:ذكرك|تذكر|ضيف|سجل|حفظ|دون|ضبط)(?:ها|ه|هم)?/,
  /(?:رح|راح) ا(?:ذكرك|تذكر|ضيف|سجل|حفظ)(?:ها|ه|هم)?/,
  /تمت? (?:ال)?(?:اضافه|تسجيل|حفظ|تدوين|جدوله|ضبط)/,
  /تم (?:انشاء|اعداد|تعيين) (?:ال)?(?:تذكير|مهمه|منبه)/,
].map(({ source }) => source);
const TELLS = new RegExp(`(?:(?:${COURTESY.source}|${DONE.source}) [,:] )?(?:${DEEDS.join('|')})`);
const ONLY_DONE = new RegExp(`(?:(?:${COURTESY.source}) [,.!] )?(?:${DONE.source})`);

/** Whether a model says that it has done something, or will. */
export function tellsOfDeeds(text: string): boolean {
  return sentencesIn(text).some(isTelling) || isOnly(text, ONLY_DONE);
}

/** What a model says besides. */
export function withoutDeeds(text: string): string {
  const others = sentencesIn(text).filter(
    (sentence) => !isTelling(sentence) && !isOnly(sentence, COURTESY) && !isOnly(sentence, ONLY_DONE),
  );
  return others.join('').trim();
}

function isOnly(text: string, pattern: RegExp): boolean {
  return isAll(trimmed(wordsOf(text), STOPS), pattern);
}

function sentencesIn(text: string): string[] {
  return text.match(SENTENCE) ?? [];
}

function isTelling(sentence: string): boolean {
  return after(wordsOf(sentence), TELLS) !== undefined;
}
