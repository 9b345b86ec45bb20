import type { TextTable } from './text';

/** Mail follow-up. */
export const mail = {
  fuTitle: { ar: 'متابعة الردود', en: 'Reply follow-up' },
  fuSub: { ar: 'اكتب عنوان البريد الذي تنتظر منه رداً — ويبحث بكسارو عن ردوده في بريدك المربوط.', en: 'Write the email address you expect a reply from — Bexaro looks for its replies in your connected mail.' },
  fuEmailPh: { ar: 'بريد الشخص الذي تنتظر رده', en: 'Email of the person you expect a reply from' },
  fuSubjectPh: { ar: 'الموضوع (اختياري)', en: 'Subject (optional)' },
  fuCheckBtn: { ar: 'ابحث عن الردود', en: 'Look for replies' },
  fuNoAccount: { ar: 'لا بريد مربوط بعد — سجّل دخولك إن كنت ضيفاً، ثم اربط بريدك من التكاملات.', en: 'No mail is connected yet — sign in if you are a guest, then connect your mail from integrations.' },
  fuNoReplies: { ar: 'لا ردود من هذا العنوان حتى الآن.', en: 'No replies from this address so far.' },
  fuRepliesTitle: { ar: 'الردود', en: 'Replies' },
  fuLoadFailed: { ar: 'تعذّر البحث عن الردود — أعد المحاولة', en: 'Could not look for replies — try again' },
  fuReplyNote: { ar: 'للرد على رسالة افتحها ببريدك — لا شيء يُرسَل من هنا.', en: 'To answer a message, open it in your mail — nothing is sent from here.' },
  emDashTitle: { ar: 'لوحة البريد', en: 'Mail dashboard' },
  emDashSub: { ar: 'رسائلك غير المقروءة وما ينتظر رداً', en: 'Your unread messages and those awaiting a reply' },
  emDashUnread: { ar: 'غير مقروءة', en: 'Unread' },
  emDashAwaiting: { ar: 'بانتظار رد', en: 'Awaiting a reply' },
  emDashNoUnread: { ar: 'لا رسائل غير مقروءة.', en: 'No unread messages.' },
  emDashNoAwaiting: { ar: 'لا رسائل بانتظار رد.', en: 'No messages awaiting a reply.' },
  emDashNote: { ar: 'اللوحة للعرض فقط — لا يتغيّر شيء في بريدك من هنا.', en: 'The dashboard is for viewing only — nothing in your mail changes from here.' },
  emDashRefresh: { ar: 'حدّث البريد', en: 'Refresh mail' },
  emDashFailed: { ar: 'تعذّر تحميل لوحة البريد — أعد المحاولة', en: 'Could not load the mail dashboard — try again' },
} satisfies TextTable;
