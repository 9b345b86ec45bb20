const WORN_OUT = 'تعبان|مرهق|متعب|تعبت|تعب';
/** What a sigh may go on with. Anything else may be a plea for help, which is not for the device to answer. */
const SMALL_WORDS =
  '(?: (?:ك[ثت]يرا?|جدا|شوي|شويه|اليوم|الان|هلا|والله|من (?:الشغل|العمل|الدوام)|today|now|a bit|(?:from|after) work))*';

/** A plain statement of tiredness, in words that are written in one form. */
const TIRED = [
  new RegExp(`^انا (?:${WORN_OUT})${SMALL_WORDS}$`),
  new RegExp(`^(?:${WORN_OUT})$`),
  new RegExp(`^(?:حاسس? بتعب|اشعر (?:بالتعب|بتعب))${SMALL_WORDS}$`),
  new RegExp(`^(?:i am|i'm|im) (?:so )?(?:tired|exhausted)${SMALL_WORDS}$`),
  /^(?:tired|exhausted)$/,
];

/** Whether the user says that they are tired, and nothing else. */
export function isTiredStatement(text: string): boolean {
  const words = plain(text);
  return TIRED.some((form) => form.test(words));
}

/** One form of each letter and word: no marks, no call by name, no end marks. */
function plain(text: string): string {
  return text
    .replace(/[\u064b-\u065f\u0670\u0640]/g, '')
    .replace(/[أإآٱ]/g, 'ا')
    .replace(/ى/g, 'ي')
    .replace(/ة/g, 'ه')
    .replace(/^\s*يا\s+بكسارو\s+/, '')
    .replace(/[؟?.!،,؛;»"']+\s*$/, '')
    .replace(/\s+/g, ' ')
    .trim()
    .toLowerCase();
}
