import { after, find, isAll, trimmed, wordsOf } from '../deeds/reading/words';

/*
 * A language model says "I have added it" also where it has done nothing. What was done is told by the platform alone, and
 * this finds the sentences in which a model tells of it.
 */

const SENTENCE = /.+?(?:[.!?؟…]+(?=\s|$)|\n|$)\s*/gsu;
const STOPS = /^[,.!:]$/;
/** A word that may stand before it, or alone. */
const COURTESY =
  /ok|okay|sure|great|certainly|absolutely|of course|right away|will do|no (?:worries|problem)|حاضر|تمام|حسنا|طيب|اكيد|طبعا|بالتاكيد|بالطبع|ابشري?|ولا يهمك|من عيوني|علي راسي|تكرمي?(?: عينك)?/;
/** With nothing beside it, this answers a request. */
const DONE = /(?:it is |it['’]s |all )?(?:done|set|noted|saved|added)|تمت?|صار/;
const NOTED = 'added|saved|noted|recorded|logged|scheduled|marked|booked|sent';
const DID = `${NOTED}|set|put|created|removed|deleted|updated|moved|changed|cancell?ed`;
const RECORD = '(?:reminder|alarm|task|expense|appointment|list)s?';
const AR_RECORD = String.raw`\S*(?:تذكير|مهمه|مهام|منبه|مصروف|قايم)\S*`;
const DEEDS = [
  `i(?:['’]ve| have)?(?: just| now| also| already)? (?:${DID})`,
  "i(?:['’]ll| will) (?:remember|add|save|note|record|log|set|put|mark|make sure)",
  NOTED,
  "(?:.* )?(?:i|you)(?:['’]ll| will) (?:remind you|be reminded|get a reminder)",
  `(?:.* )?${RECORD} (?:(?:.* )?(?:is|are|has been|have been) (?:now )?)?(?:${DID})`,
  `(?:.* )?your (?:.* )?(?:is|are|has been|have been) (?:${DID})|.* (?:has|have) been (?:${DID}) .*your`,
  '.* (?:is|are) now (?:on|in) your',
  `(?:لقد |قد )?(?:اضفت|ضفت|سجلت|حفظت|دونت|ضبطت|جدولت|وضعت|حطيت|انشات|حذفت|عدلت|حجزت|بعثت|بعتت|ارسلت|عملت(?=لك)|قمت ب(?:اضافه|تسجيل|ضبط|حفظ))(?:لك)?(?:ها|ه|هم)?`,
  String.raw`(?:.* )?(?:(?:سوف|رح|راح) \S?|[بحسن]\S?)(?:ذكر|نبه)ك\S*`,
  '(?:سا|(?:رح|راح) ا?)(?:تذكر|ضيف|سجل|حفظ|دون|ضبط)(?:لك)?(?:ها|ه|هم)?|ب(?:ضيف|سجل|حفظ|حط)(?:لك)?(?:ها|ه|هم)',
  String.raw`تمت? (?:(?:ال)?(?:اضاف|تسجيل|حفظ|تدوين|جدول|ضبط|حجز|ارسال)\S*|(?:انشاء|اعداد|تعيين|تحديث|تعديل|الغاء|حذف) ${AR_RECORD})`,
  `(?:.* )?صار(?:ت|وا)? (?:.* )?${AR_RECORD}`,
];
/** "Leave it with me", «خليها عليّ»: this names nothing, and speaks of what was asked for. */
const ABOUT_IT = new RegExp(`${COURTESY.source}|it|its|i['’]m|عندي|\\S{2,}ها`);
/** Whatever stands before a comma may open the sentence: "Got it, …", «ولا يهمك، …». */
const TELLS = new RegExp(`(?:[^,:]+ [,:] )?(?:${DEEDS.join('|')})`);
const ONLY_DONE = new RegExp(`(?:(?:${COURTESY.source}) [,.!] )?(?:${DONE.source})`);

/** Whether a model says that it has done something, or will. */
export function tellsOfDeeds(text: string): boolean {
  return sentencesIn(text).some(isTelling) || isOnly(text, ONLY_DONE);
}

/** Whether it sounds so to somebody who has just asked for a deed. */
export function soundsDone(text: string): boolean {
  return find(wordsOf(text), ABOUT_IT) !== undefined;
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
  return !/[?؟]\s*$/.test(sentence) && after(wordsOf(sentence), TELLS) !== undefined;
}
