import type { DayGatherResult, InboxPreviewResult } from '../../../src/platform/endpoints/daily-life';
import type { EmailDashboard, EmailFollowupResult, MailItem } from '../../../src/platform/endpoints/mail';
import type { Lang } from '../../../src/store/app-state';
import { anySpelling } from '../../../src/util/spelling';
import { ammanDay } from '../../../src/util/time';
import { type Asked, type Feature, get } from '../feature';
import { languageOf } from '../language-of';
import { Refusal } from '../refusal';
import { acts } from './approvals';
import { mayUse } from './google';

export interface Letter {
  from: string;
  email: string;
  subject: string;
  /** When it came today, in Amman. */
  time: string;
  unread: boolean;
  needsReply: boolean;
}

/** The small mailbox that every account finds once it has let the platform read its mail. */
export const LETTERS: Letter[] = [
  {
    from: 'مدرسة النور',
    email: 'office@alnoor.example',
    subject: 'اجتماع أولياء الأمور يوم الخميس',
    time: '08:10',
    unread: true,
    needsReply: true,
  },
  {
    from: 'Rania Haddad',
    email: 'rania@example.com',
    subject: 'Re: عرض السعر',
    time: '07:45',
    unread: true,
    needsReply: true,
  },
  {
    from: 'شركة الكهرباء',
    email: 'bills@power.example',
    subject: 'فاتورة الشهر جاهزة',
    time: '06:30',
    unread: true,
    needsReply: false,
  },
  {
    from: 'عمر السالم',
    email: 'omar@example.com',
    subject: 'موعد زيارة المحل',
    time: '06:05',
    unread: false,
    needsReply: true,
  },
];

const NO_MAILBOX = {
  ar: 'لا بريد مربوط: اربط بريدك من «التكاملات».',
  en: 'No mailbox is linked: link one in Integrations.',
};
const ONLY_READING = {
  ar: 'بريدك مربوط للقراءة وحدها: اسمح بالإرسال من «التكاملات».',
  en: 'Your mailbox is linked for reading only: allow sending in Integrations.',
};

/** Why the account can send no mail. */
export function whyNoMail(asked: Pick<Asked, 'mine'>): Record<Lang, string> | undefined {
  if (mayUse(asked, 'gmail.send')) return undefined;
  return mayUse(asked, 'gmail.read') ? ONLY_READING : NO_MAILBOX;
}

acts['gmail.send'] = async ({ mine }, { title, summary }) => {
  const language = languageOf(summary);
  const why = whyNoMail({ mine });
  if (why) throw new Refusal(409, why[language]);
  return { ar: `أُرسل «${title}»: ${summary}`, en: `Sent “${title}”: ${summary}` }[language];
};

const APPOINTMENTS = [
  { title: 'مراجعة طبيب الأسنان', time: '11:30' },
  { title: 'قهوة مع رنا', time: '17:00' },
];

export const mailFeatures: Feature[] = [
  get<EmailDashboard>('/api/vorla/email-dashboard', (asked) => {
    const letters = lettersOf(asked);
    return {
      linked: letters !== undefined,
      unread: { items: rows(letters, ({ unread }) => unread) },
      awaitingReply: { items: rows(letters, ({ needsReply }) => needsReply) },
    };
  }),
  get<EmailFollowupResult>('/api/vorla/email-followup', (asked) => {
    const email = asked.query.get('email')?.trim().toLowerCase();
    const subject = anySpelling(asked.query.get('subject') ?? '');
    const letters = lettersOf(asked);
    const isAnswer = (letter: Letter) => letter.email === email && subject.test(letter.subject);
    return { linked: letters !== undefined, replies: rows(letters, isAnswer) };
  }),
];

/** Undefined until the account lets the platform read its mail. */
export function lettersOf(asked: Pick<Asked, 'mine'>): Letter[] | undefined {
  return mayUse(asked, 'gmail.read') ? LETTERS : undefined;
}

/** What the unread mail asks of the user. */
export function unreadMail(asked: Pick<Asked, 'mine'>, muted: string[] = []): InboxPreviewResult {
  const letters = lettersOf(asked);
  const items = (letters ?? [])
    .filter(({ unread }) => unread)
    .map(({ from, email, subject, time, needsReply }) => ({
      title: subject,
      meta: `${from} — ${time}`,
      muted: muted.includes(from) || muted.includes(email),
      needsReply,
    }));
  return { connected: letters !== undefined, items };
}

/** The calendar of a day: the local one has the same appointments every day. */
export function calendarOf(asked: Pick<Asked, 'mine'>, day = ammanDay()): DayGatherResult['calendar'] {
  const connected = mayUse(asked, 'calendar.read');
  const items = APPOINTMENTS.map(({ title, time }) => ({ title, when: `${day} ${time}` }));
  return { connected, items: connected ? items : [] };
}

function rows(letters: Letter[] = [], fits: (letter: Letter) => boolean): MailItem[] {
  return letters.filter(fits).map(({ subject, from, time }) => ({ title: subject, meta: from, line: time }));
}
