import { languageOf } from '../../language-of';
import type { KnownOfUser } from '../question';
import type { Texts } from '../told';
import type { Meaning } from './deed';
import { after, beginning, find, plainOf, saidIn, trimmed, type Word } from './reading/words';
import { say } from './wording';

/*
 * Short texts: a message, an apology, an offer, an out-of-office note. They say what the user says, in their own words; what
 * isn't known is a blank to fill in.
 */

const WRITE =
  /(?:اكتب|صيغ|صغ|جهز|اعمل|حضر|الف)(?:ي|ي?لي)?(?: لي)?|ساعد(?:ي?ني) (?:ب|في )?(?:ا|ال)?(?:كتب|كتابه|صيغ|صياغه)|(?:بدي|محتاجه?|بحاجه ل|i (?:need|want))(?= (?:an? )?(?:\S+ )?(?:نص|رساله|مسج|ايميل|message|text|email|note|sms))|(?:help me )?(?:to )?(?:write|draft|make(?! an? note)|compose|prepare|word)(?: up)?(?: me| for me)?/;
const SMALL = /(?:(?:an?|the|short|quick|small|nice|polite|friendly|\S+ - line) ?)+/;
const BLANK = '____';

interface Kind {
  said: RegExp;
  text: Texts;
  /** What it says where the user leaves that open. */
  open?: Texts;
  /** What leads to a reason; who writes "sorry" has said it already. */
  lead?: Texts;
  /** It goes to everybody. */
  isPublic?: true;
}

const LETTER = { ar: 'مرحباً{to}، {body}.{name}', en: 'Hello{to}, {body}.{name}' };
const SORRY = /^(?:sorry|i |i['’]m|[اأ]عتذر|بعتذر|[اأ]نا)/i;

/** What one writes on an occasion that the request names, and how it goes on where the user doesn't say for what. */
const OCCASIONS: { said: RegExp; text: Texts; rest: Texts }[] = [
  {
    said: /\S*رمضان|ramadan/,
    text: { ar: 'رمضان كريم', en: 'Ramadan kareem' },
    rest: { ar: '، تقبّل الله طاعتكم', en: '! I wish you a blessed month' },
  },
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
    text: { ar: 'شكراً لرسالتك. {sentence}.{name}', en: 'Thank you for your message. {sentence}.{name}' },
    open: {
      ar: `أنا في إجازة من ${BLANK} إلى ${BLANK}، وللأمور العاجلة: ${BLANK}`,
      en: `I am away from ${BLANK} to ${BLANK}, urgent things go to ${BLANK}`,
    },
  },
  {
    said: /(?:رساله |ايميل )?(?:ال)?اعتذار|apology(?: (?:message|email|note|text))?/,
    text: LETTER,
    lead: { ar: 'أعتذر عن ', en: 'I am sorry for ' },
  },
  {
    said: /(?:اعلان )?عرض|اعلان(?: (?:صغير|قصير))?|(?:special )?offer|ad|advert|announcement/,
    text: { ar: 'اليوم عند {business}: {body}. أهلاً بكم!', en: 'Today at {business}: {body}. Welcome!' },
    open: { ar: `${BLANK} بـ ${BLANK} دينار فقط`, en: `${BLANK} for only ${BLANK} JD` },
    isPublic: true,
  },
  {
    said: /(?:رساله|نص|مسج|ايميل|بريد|كلمه)(?: قصيره?)?|تهنيه|معايده|تعزيه|دعوه|بطاقه|كم كلمه|كلمتين|سطرين|(?:\S+ ){0,3}(?:lines|words|message|note|card|greeting|invitation|e ?-? ?mail|text|sms)|invitation|congratulations?/,
    text: LETTER,
  },
];

/**
 * Between the one to whom it goes and what it is to say. The first "for" is for somebody: "an apology for madam for the
 * delay".
 */
const LEADS =
  /(?:[,:]|اقول(?:ل?ه|ل?ها|ل?هم)|احكيل(?:ه|ها|هم)|that|saying|about|telling (?:him|her|them|my \S+)|انه?|انها|انو|اني|عن|علي|فيها?|يقول|تقول|(?<=\S )for)+/;
/** These begin what it is to say, and belong to it. */
const BEGINS =
  /(?<!(?:^| )to )(?:regarding|بخصوص|sorry|i|i['’]?m|we|اعتذر|بعتذر|انا|احنا|شكرا|thank|اطلب|بطلب|asking|apologi[sz]ing)/;
/** «لأم خالد رمضان كريم», "to Omar the shift has moved" */
const TO_WHOM =
  /(?:ل(?:(?:ابو|ام|دكتور\S*|استاذ\S*) )?\S+|to (?:(?:my|the) )?[a-z]+)(?= \S+ \S)(?! (?:ب\S+|في|من|عند|at|in|from|of|and|or|on) )/;

export function readText(words: Word[]): Meaning | undefined {
  const following = after(words, WRITE);
  const asked = following && (after(following, SMALL) ?? following);
  const kind = asked && KINDS.find(({ said }) => after(asked, said));
  const rest = kind && trimmed(after(asked, kind.said) ?? [], /^[.?!]$/);
  if (!kind || !rest) return undefined;
  const { isPublic, text, open, lead } = kind;
  const starts = [find(rest, LEADS), find(rest, BEGINS)].flatMap((found) => found?.before.length ?? []);
  const end = Math.min(...starts, beginning(rest, TO_WHOM)?.found.length ?? rest.length);
  const [recipient, told] = isPublic ? [[], rest] : [rest.slice(0, end), rest.slice(end)];
  const named = asked.slice(0, asked.length - told.length);
  const occasion = isPublic ? undefined : OCCASIONS.find((one) => find(named, one.said));
  const to = recipientIn(recipient) ?? (occasion && ` ${BLANK}`);
  if (to === undefined) return undefined;
  const lang = languageOf(saidIn(words));
  const said = SAID_OF_THEM.reduce(
    (text, [ofThem, toThem]) => text.replace(ofThem, toThem),
    saidIn(after(told, LEADS) ?? after(told, /for/) ?? told),
  );
  const reason = after(told, /for|علي/) ? ` ${saidIn(told)}` : occasion?.rest[lang];
  const whole = `${lead && !SORRY.test(said) ? lead[lang] : ''}${said || (open?.[lang] ?? BLANK)}`;
  const body = occasion ? `${occasion.text[lang]}${reason}` : whole;
  const sentence = body.charAt(0).toUpperCase() + body.slice(1);
  const tell = ({ name, businessName }: KnownOfUser) => {
    const values = { to, body, sentence, name: name && ` ${name}`, business: businessName || BLANK };
    const written = say(`«${text.ar}»`, `“${text.en}”`, values)[lang];
    // It stays in the language of what it says, whoever reads it.
    return { result: { ar: written, en: written } };
  };
  return { wishes: [], isForModel: true, tell };
}

/** "… asking him to fix the heater" is said to him. */
const SAID_OF_THEM: [RegExp, string][] = [
  [/(^| )فيها? /, '$1'],
  [/منه(?:ا|م)? ي/, 'منك ت'],
  [/^asking (?:(?:him|her|them) )?to/, 'please'],
  [/^asking (?:(?:him|her|them) )?for/, 'could I have'],
  [/^apologi[sz]ing/, 'I am sorry'],
];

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
