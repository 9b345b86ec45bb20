/** A longer piece is cut short by some web views. */
const LONGEST_PIECE = 180;

/** What takes the place of what nobody reads out letter by letter, in this order. */
const replacements: [RegExp, string | ((found: string, ...groups: string[]) => string)][] = [
  [/```[\s\S]*?```/g, ' '],
  [/`[^`]*`/g, ' '],
  [/!\[[^\]]*\]\([^)]*\)/g, ' '],
  [/\[([^\]]*)\]\([^)]*\)/g, '$1'],
  [/https?:\/\/\S*/gi, ' '],
  [/www\.\S*/gi, ' '],
  [/\S+/g, (word) => (isMailAddress(word) ? ' ' : word)],
  [/[#*_~>|]/g, ' '],
  [/[\u{1F000}-\u{1FAFF}\u{2600}-\u{27BF}]|\u{FE0F}/gu, ' '],
  // A list is read with pauses.
  [/[•·▪◦]/g, '، '],
  [/\s+/g, ' '],
  [/ ([.،؛؟!,:])/g, '$1'],
];

/** A text as it is spoken: without links, code, symbols and emoji. */
export function cleanSpeechText(text?: unknown): string {
  return replacements
    .reduce((cleaned, [found, instead]) => cleaned.replace(found, instead as string), String(text ?? ''))
    .trim();
}

/** Up to the mark that ends it; the point of a number ends nothing. */
const SENTENCE = /(?:[^.؟!؛\n]|(?<=\p{Nd})\.(?=\p{Nd}))+[.؟!؛\n]?/gu;

/** The sentences of a text, the long ones cut where a speaker would breathe. */
export function splitSpeechSentences(text: unknown, maxLen = LONGEST_PIECE): string[] {
  const cleaned = cleanSpeechText(text);
  const sentences = cleaned.match(SENTENCE) ?? [cleaned];
  return sentences.flatMap((sentence) => piecesOf(sentence.trim(), maxLen)).filter(Boolean);
}

function piecesOf(sentence: string, maxLen: number): string[] {
  const pieces: string[] = [];
  let rest = sentence;
  while (rest.length > maxLen) {
    const end = breathAt(rest, maxLen) + 1;
    pieces.push(rest.slice(0, end).trim());
    rest = rest.slice(end).trim();
  }
  return [...pieces, rest];
}

function breathAt(text: string, maxLen: number): number {
  const comma = text.lastIndexOf('،', maxLen);
  if (comma >= maxLen * 0.4) return comma;
  const space = text.lastIndexOf(' ', maxLen);
  return space < 0 ? maxLen : space;
}

function isMailAddress(word: string): boolean {
  const at = word.indexOf('@');
  return at >= 0 && word.includes('.', at);
}
