import { languageOf } from '../../language-of';
import type { KnownOfUser } from '../question';
import type { Texts } from '../told';
import type { Meaning } from './deed';
import { after, find, plainOf, saidIn, trimmed, type Word } from './reading/words';

/*
 * Short texts: a message, an apology, an offer, an out-of-office note. They say what the user says, in their own words; what
 * isn't known is a blank to fill in.
 */

const WRITE =
  /(?:اكتب|صيغ|صغ|جهز|اعمل|حضر|الف)(?:ي|ي?لي)?(?: لي)?|ساعد(?:ي?ني) (?:ب|في )?(?:ا|ال)?(?:كتب|كتابه|صيغ|صياغه)|(?:بدي|محتاجه?|بحاجه ل|i (?:need|want))(?= (?:an? )?(?:\S+ )?(?:نص|رساله|مسج|ايميل|message|text|email|note|sms))|(?:help me )?(?:to )?(?:write|draft|make(?! an? note)|compose|prepare|word)(?: up)?(?: me| for me)?/;
const SMALL = /(?:(?:an?|the|short|quick|small|nice|polite|friendly|\S+ - line) ?)+/;
const BLANK = '____';

interface Wording {
  /** What it is to say, in the user's words. */
  body: string;
  to: string;
  name: string;
  business: string;
}

interface Kind {
  said: RegExp;
  /** What it says where the user leaves that open. */
  open: Texts;
  /** It goes to everybody. */
  isPublic?: true;
  text: (wording: Wording) => Texts;
}

const letter: Kind['text'] = ({ to, body, name }) => ({
  ar: `مرحباً${to}، ${body}.${name}`,
  en: `Hello${to}, ${body}.${name}`,
});

/** "… for the late delivery"; who writes "sorry" has said it already. */
const apology: Kind['text'] = (wording) => {
  if (/^(?:sorry|i |i['’]m|[اأ]عتذر|بعتذر|[اأ]نا)/i.test(wording.body)) return letter(wording);
  return {
    ar: letter({ ...wording, body: `أعتذر عن ${wording.body}` }).ar,
    en: letter({ ...wording, body: `I am sorry for ${wording.body}` }).en,
  };
};

/** What one writes on an occasion that the request names, and how it goes on where the user doesn't say for what. */
const OCCASIONS: { said: RegExp; text: Texts; rest: Texts }[] = [
  {
    said: /تعزيه|\S*عزي|عزاء|وفاه|condolences?|sympathy|passed away|died/,
    text: { ar: 'البقية في حياتك', en: 'I am so sorry' },
    rest: { ar: '، رحم الله الفقيد وألهمكم الصبر', en: ' for your loss. My thoughts are with you and your family' },
  },
  {
    said: /دعوه|\S*عزم|\S*دعو|invit\S*/,
    text: { ar: 'يسعدنا أن تكونوا معنا', en: 'we would love to have you with us' },
    rest: { ar: ` يوم ${BLANK} الساعة ${BLANK}`, en: ` on ${BLANK} at ${BLANK}` },
  },
  {
    said: /ميلاد\S*|\S*عيد|معايد\S*|birthday/,
    text: { ar: 'كل عام وأنت بخير', en: 'happy birthday' },
    rest: { ar: '، وأتمنى لك الصحة والفرح', en: '! I wish you health and joy in the year ahead' },
  },
  {
    said: /تهن[ياء]\S*|\S*هني|مباركه|\S*بارك|مبروك|congratulat\S*/,
    text: { ar: 'ألف مبروك', en: 'congratulations' },
    rest: { ar: '! أتمنى لك كل الفرح', en: '! I wish you all the best' },
  },
  {
    said: /\S*شكر|thank(?:s| - you| you)?/,
    text: { ar: 'شكراً من القلب', en: 'thank you so much' },
    rest: { ar: ' على تعبك ولطفك', en: ' for your kindness and your help' },
  },
];

const KINDS: Kind[] = [
  {
    said: /(?:رساله |نص )?(?:رد تلقاءي|رد تلقايي|رد الي|خارج المكتب|رساله اجازه)|(?:out(?: -)? of(?: -)? office|auto(?: -)?(?: ?reply)|away)(?: (?:message|note|reply|email))?/,
    open: {
      ar: `أنا في إجازة من ${BLANK} إلى ${BLANK}، وللأمور العاجلة: ${BLANK}`,
      en: `I am away from ${BLANK} to ${BLANK}, urgent things go to ${BLANK}`,
    },
    text: ({ body, name }) => ({
      ar: `شكراً لرسالتك. ${body}.${name}`,
      en: `Thank you for your message. ${body.charAt(0).toUpperCase()}${body.slice(1)}.${name}`,
    }),
  },
  {
    said: /(?:رساله |ايميل )?(?:ال)?اعتذار|apology(?: (?:message|email|note|text))?/,
    open: { ar: BLANK, en: BLANK },
    text: apology,
  },
  {
    said: /(?:اعلان )?عرض|اعلان(?: (?:صغير|قصير))?|(?:special )?offer|ad|advert|announcement/,
    open: { ar: `${BLANK} بـ ${BLANK} دينار فقط`, en: `${BLANK} for only ${BLANK} JD` },
    isPublic: true,
    text: ({ body, business }) => ({
      ar: `اليوم عند ${business}: ${body}. أهلاً بكم!`,
      en: `Today at ${business}: ${body}. Welcome!`,
    }),
  },
  {
    said: /(?:رساله|نص|مسج|ايميل|بريد|كلمه)(?: قصيره?)?|تهنيه|معايده|تعزيه|دعوه|بطاقه|كم كلمه|كلمتين|سطرين|(?:\S+ ){0,3}(?:lines|words|message|note|card|greeting|invitation|e ?-? ?mail|text|sms)|invitation|congratulations?/,
    open: { ar: BLANK, en: BLANK },
    text: letter,
  },
];

/** Between the one to whom it goes and what it is to say. */
const LEADS =
  /(?:[,:]|اقول(?:ل?ه|ل?ها|ل?هم)|احكيل(?:ه|ها|هم)|that|saying|about|telling (?:him|her|them|my \S+)|انه?|انها|انو|اني|عن|علي|فيها?|يقول|تقول)+/;
/** These begin what it is to say, and belong to it. */
const BEGINS = /regarding|بخصوص|sorry|i|i['’]?m|we|اعتذر|بعتذر|انا|احنا|شكرا|thank|اطلب|بطلب|asking|apologi[sz]ing/;

export function readText(words: Word[]): Meaning | undefined {
  const following = after(words, WRITE);
  const asked = following && (after(following, SMALL) ?? following);
  const kind = asked && KINDS.find(({ said }) => after(asked, said));
  const rest = kind && trimmed(after(asked, kind.said) ?? [], /^[.?!]$/);
  if (!kind || !rest) return undefined;
  const place = rest.findIndex((_, from) => {
    const said = rest.slice(from);
    // The first "for" is for somebody: "an apology for madam for the delay".
    return (
      after(said, LEADS) || (after(said, BEGINS) && rest[from - 1]?.plain !== 'to') || (from > 0 && after(said, /for/))
    );
  });
  const [recipient, said] = place < 0 ? [rest, []] : [rest.slice(0, place), rest.slice(place)];
  const named = asked.slice(0, asked.length - said.length);
  const occasion = kind.isPublic ? undefined : OCCASIONS.find((one) => find(named, one.said));
  const to = kind.isPublic ? '' : (recipientIn(recipient) ?? (occasion && ` ${BLANK}`));
  if (to === undefined) return undefined;
  const all = kind.isPublic ? (after(rest, /for/) ?? rest) : said;
  const lang = languageOf(saidIn(words));
  const body = occasion
    ? `${occasion.text[lang]}${after(said, /for|علي/) ? ` ${saidIn(said)}` : occasion.rest[lang]}`
    : asToThem(saidIn((after(all, LEADS) ?? after(all, /for/) ?? all).filter(({ plain }) => !/^فيها?$/.test(plain))));
  return { wishes: [], tell: (known) => ({ result: textOf(kind, { to, body }, known, lang) }) };
}

/** "… asking him to fix the heater" is said to him. */
const SAID_OF_THEM: [RegExp, string][] = [
  [/منه(?:ا|م)? ي/, 'منك ت'],
  [/^asking (?:(?:him|her|them) )?to/, 'please'],
  [/^asking (?:(?:him|her|them) )?for/, 'could I have'],
  [/^apologi[sz]ing/, 'I am sorry'],
];

function asToThem(body: string): string {
  return SAID_OF_THEM.reduce((text, [ofThem, toThem]) => text.replace(ofThem, toThem), body);
}

const LONGEST_NAME = 3;

/** «للدكتور», «لأم خالد», "for madam"; a blank for "my boss", whose name only the user knows. */
function recipientIn(words: Word[]): string | undefined {
  if (!words.length) return '';
  if (find(words, /my|an?/) || /^ل\S+ي(?: |$)|ي$/.test(plainOf(words)) || words.length > LONGEST_NAME)
    return ` ${BLANK}`;
  const named = after(words, /to|for|الي/);
  if (named) return ` ${saidIn(after(named, /the/) ?? named)}`;
  return /^ل../.test(words[0]?.plain ?? '') ? ` ${saidIn(words).replace(/^لل?(?:ال)?/, '')}` : undefined;
}

function textOf(
  { text, open }: Kind,
  { to, body }: Pick<Wording, 'to' | 'body'>,
  { name, businessName }: KnownOfUser,
  lang: keyof Texts,
): Texts {
  const wording = { to, body: body || open[lang], name: name ? ` ${name}` : '', business: businessName || BLANK };
  // It stays in the language of what it says, whoever reads it.
  const written = { ar: `«${text(wording).ar}»`, en: `“${text(wording).en}”` }[lang];
  return { ar: written, en: written };
}
