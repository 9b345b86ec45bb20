import { isUsualExpense } from '../reading/goods';
import { DENIED, LAUGHS, PEOPLE, SOMEBODY, UNREAL } from '../reading/talk';
import { anyOf, find, plainOf, type Word, without } from '../reading/words';
import type { Kind } from './examples';
import type { Heard } from './hear';

/*
 * What makes a record untrue, however much a message sounds like one: it is denied, wished for, given back, only nearly so,
 * or somebody else's.
 */

/** "Don't forget" denies nothing. */
const FORGET =
  /(?:(?:don|can)['’]?t|do not|never) (?:let me )?forget|(?:لا|ما) (?:تنس|تخلي|انس)\S*(?: انس\S*)?|believe it or not|don['’]?t ask|no regrets/;
/** «يا خالتي» is spoken to. */
const SPOKEN_TO = /يا \S+|my (?:dear|friend|love)/;
/** Nobody tells a price who asks how much it makes. */
const NEARLY = /حوالي|تقريبا|about|around|roughly|almost|كم|how (?:much|many)/;
const RETURNED = /و?رجعت?\S*|returned|refund\S*/;
/** «أختي دفعت», "my sister bought": then it counts only where the speaker has done it too. */
const OWN = /i|i['’]\S+|we|we['’]\S+|me|انا|احنا/;
const THEY_PAID = new RegExp(`(?:${PEOPLE.source}) (?:(?:دفع|اشتر|شرا|جاب|صرف|حاسب)\\S*|paid|bought|spent)`);
const TOLD: Kind[] = ['spend', 'bill.add', 'bill.paid', 'shop.bought', 'task.done'];
const PRICED: Kind[] = ['spend', 'price.note', 'bill.add'];
/** A part of it is still to be paid. */
const PARTLY = /نصف?(?:ها|ه|هم)|جزء|منها|half(?: of)?|part of|some of/;
/** Somebody else is to be reminded, or was. */
const NOT_ME = /(?:remind|tell|wake) (?:him|her|them)|ذكري?(?:ه|ها|هم)|reminds|reminded|(?:ب[تي]?)?ذكرتني|ب[تي]?ذكرني/;
/** «اخوي ذكرني» is told of a brother, «يا اخوي ذكرني» is asked. */
const REMINDED = new RegExp(`(?<!يا )(?:${PEOPLE.source}) ذكرني`);
/** The time may be that of what is to be told. */
const SAYS_THAT = /(?:احكي|اقول|قول|خبر|اخبر|tell) (?:\S+ ){1,2}(?:انه?|انو|that|the)/;
/** A reminder knows no end. */
const FOR_SO_LONG = /لمده|for (?:a|the next|\S+) (?:weeks?|days|months?)/;
/** How often, how long or for how many: no sum of money. */
const COUNTED = /مره|مرتين|مرات|times|twice|hours?|minutes?|days?|ساعه|ساعات|ساعتين|دقايق|ايام|يومين/;

export function isDenied({ kind, words, parts, rest }: Heard): boolean {
  const outside = rest.map((piece) => without(piece, FORGET));
  if (outside.some((piece) => find(piece, anyOf(DENIED, UNREAL, LAUGHS, RETURNED)))) return true;
  if (kind === 'bill.paid' && find(words, PARTLY)) return true;
  if (kind === 'remind') return find(words, anyOf(NOT_ME, REMINDED, SAYS_THAT, FOR_SO_LONG)) !== undefined;
  if (PRICED.includes(kind) && outside.some((piece) => find(piece, NEARLY))) return true;
  if (kind === 'spend' && find(words, COUNTED)) return true;
  if (kind === 'spend' && isByHer(words, parts)) return true;
  return TOLD.includes(kind) && isOfOthers(words, parts);
}

/** «دفعت سلمى 20 دينار»: she may have paid herself. */
function isByHer(words: Word[], parts: Heard['parts']): boolean {
  const [what = [], ...others] = parts.flatMap(({ part, words }) => (part === 'what' ? [words] : []));
  const before = words[words.indexOf(what[0] as Word) - 1]?.plain ?? '';
  const isBare = what.length === 1 && !others.length && !/^(?:ال|لل|ل|ع)/.test(plainOf(what));
  return isBare && /^(?:دفعت|اشترت|صرفت|اعطت)$/.test(before) && !isUsualExpense(plainOf(what));
}

function isOfOthers(words: Word[], parts: Heard['parts']): boolean {
  // "The glasses are done" tells of nobody.
  const somebody = find(without(words, SPOKEN_TO).slice(0, 3), SOMEBODY)?.found ?? [];
  const isNamed = somebody.some((word) => parts.some((part) => part.words.includes(word)));
  return !find(words, OWN) && ((somebody.length > 0 && !isNamed) || find(words, THEY_PAID) !== undefined);
}

/** What follows is not meant: "everything except the milk", «بس نسيت الحليب». */
const EXCEPT =
  /^(?:except|but|without|forgot|forgotten|couldn['’]?t|didn['’]?t|no|not|ال?ا|غير|بدون|عدا|بس|ما|مش|نسيت\S*|ناقص\S*|ضايل|باقي)$/;

export function exceptedIn(words: Word[]): Word[] {
  const place = words.findIndex(({ plain }) => EXCEPT.test(plain));
  return place < 0 ? [] : words.slice(place + 1);
}

export function withoutExcepted(heard: Heard): Heard {
  const { kind, words, parts } = heard;
  const excepted = kind === 'shop.bought' ? exceptedIn(words) : [];
  return { ...heard, parts: parts.filter((part) => !excepted.includes(part.words[0] as Word)) };
}
