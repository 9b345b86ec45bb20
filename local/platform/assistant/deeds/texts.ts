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
  /(?:اكتب|صيغ|صغ|جهز|اعمل|حضر)(?:ي|ي?لي)?(?: لي)?|(?:write|draft|make|compose|prepare)(?: up)?(?: me| for me)?/;
const SMALL = /(?:(?:an?|the|short|quick|small|nice|polite|friendly) ?)+/;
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
    said: /(?:اعلان )?عرض|اعلان|(?:special )?offer|ad|advert|announcement/,
    open: { ar: `${BLANK} بـ ${BLANK} دينار فقط`, en: `${BLANK} for only ${BLANK} JD` },
    isPublic: true,
    text: ({ body, business }) => ({
      ar: `اليوم عند ${business}: ${body}. أهلاً بكم!`,
      en: `Today at ${business}: ${body}. Welcome!`,
    }),
  },
  {
    said: /رساله(?: قصيره)?|مسج|ايميل|بريد|(?:text |whatsapp )?message|e ?-? ?mail|text|sms/,
    open: { ar: BLANK, en: BLANK },
    text: letter,
  },
];

/** Between the one to whom it goes and what it is to say. */
const LEADS = /(?:[,:]|that|saying|about|انه?|انها|انو|اني|عن|علي|فيها?|يقول|تقول)+/;
/** These begin what it is to say, and belong to it. */
const BEGINS = /regarding|بخصوص|sorry|i|i['’]?m|we|اعتذر|بعتذر|انا|احنا|شكرا|thank/;

export function readText(words: Word[]): Meaning | undefined {
  const following = after(words, WRITE);
  const asked = following && (after(following, SMALL) ?? following);
  const kind = asked && KINDS.find(({ said }) => after(asked, said));
  const rest = kind && trimmed(after(asked, kind.said) ?? [], /^[.?!]$/);
  if (!kind || !rest) return undefined;
  const place = rest.findIndex((_, from) => {
    const said = rest.slice(from);
    // The first "for" is for somebody: "an apology for madam for the delay".
    return after(said, LEADS) || after(said, BEGINS) || (from > 0 && after(said, /for/));
  });
  const [recipient, said] = place < 0 ? [rest, []] : [rest.slice(0, place), rest.slice(place)];
  const to = kind.isPublic ? '' : recipientIn(recipient);
  if (to === undefined) return undefined;
  const all = kind.isPublic ? (after(rest, /for/) ?? rest) : said;
  const body = saidIn((after(all, LEADS) ?? after(all, /for/) ?? all).filter(({ plain }) => !/^فيها?$/.test(plain)));
  return { wishes: [], tell: (known) => ({ result: textOf(kind, { to, body }, known, languageOf(saidIn(words))) }) };
}

const LONGEST_NAME = 3;

/** «للدكتور», «لأم خالد», "for madam"; a blank for "my boss", whose name only the user knows. */
function recipientIn(words: Word[]): string | undefined {
  if (!words.length) return '';
  if (find(words, /my|an?/) || /^ل\S+ي$/.test(plainOf(words)) || words.length > LONGEST_NAME) return ` ${BLANK}`;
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
