/** A plain statement of tiredness, in words that are written in one form. What follows stays part of it. */
const TIRED = [
  /^انا (?:تعبان|مرهق|متعب|تعبت|تعب)(?: (.*))?$/,
  /^(?:تعبان|مرهق|متعب|تعبت|تعب)$/,
  /^حاسس? بتعب(?: (.*))?$/,
  /^اشعر (?:بالتعب|بتعب)(?: (.*))?$/,
  /^(?:i am|i'm|im) (?:so )?(?:tired|exhausted)(?: (.*))?$/,
  /^(?:tired|exhausted)$/,
];

/** How a word begins that asks the assistant for something. */
const ASKS =
  /(?:^| )(?:[وف]?(?:احجز|ذكرني|بدي|بدنا|اريد|اطلب|ارسل|ابعت|اكتب|اتصل|رتب|الغي|ساعدني|اعطيني|ممكن|لو سمحت|شو|كيف)|(?:book|please|remind|send|write|call|order|cancel|help|can|could|what|how)(?![a-z]))/;

/** Whether the user says that they are tired, and asks for nothing. */
export function isTiredStatement(text: string): boolean {
  const words = plain(text);
  return TIRED.some((form) => {
    const said = form.exec(words);
    return said !== null && !ASKS.test(said[1] ?? '');
  });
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
