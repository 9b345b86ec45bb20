import type { TextTable } from './text';

/** Settings switches. */
export const settings = {
  stopAtApprovals: { ar: 'توقّف عند الموافقات', en: 'Stop at approvals' },
  stopAtApprovalsSub: { ar: 'تفضيل محفوظ على هذا الجهاز — لا يغيّر بعدُ ما ينتظر موافقتك.', en: 'A preference saved on this device — it does not change what waits for your approval yet.' },
  notifyOnDone: { ar: 'نبّهني عند إنجاز مهمة', en: 'Notify me when a task finishes' },
  notifyOnDoneSub: { ar: 'تنبيه داخل التطبيق عند إنجاز مهمة.', en: 'An in-app notice when a task finishes.' },
  runScheduledAlone: { ar: 'شغّل الطلبات المجدولة دون انتظاري', en: 'Run scheduled requests without waiting for me' },
  runScheduledAloneSub: { ar: 'تفضيل محفوظ على هذا الجهاز — لا يشغّل شيئاً من نفسه بعد.', en: 'A preference saved on this device — it does not run anything by itself yet.' },
  stopReading: { ar: 'أوقف القراءة', en: 'Stop reading' },
  notifyApprovals: { ar: 'نبّهني عند وصول ورقة موافقة جديدة', en: 'Alert when a new approval paper arrives' },
  enterSends: { ar: 'زر الإدخال يرسل الرسالة', en: 'Enter sends the message' },
  enterSendsSub: { ar: 'عند تفعيله: زر الإدخال يرسل الرسالة. عند إيقافه: يبدأ سطراً جديداً، والإرسال من زر الإرسال وحده.', en: 'On: Enter sends the message. Off: Enter makes a new line and only the send button sends.' },
} satisfies TextTable;
