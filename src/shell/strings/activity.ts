import type { TextTable } from './text';

/** Activity log. */
export const activity = {
  actLogTitle: { ar: 'سجل نشاط الوكيل', en: 'Agent activity log' },
  actLogLoading: { ar: 'جارٍ تحميل السجل…', en: 'Loading the log…' },
  actLogFilterToday: { ar: 'اليوم', en: 'Today' },
  actLogFilterYesterday: { ar: 'أمس', en: 'Yesterday' },
  actLogFilterTwoDays: { ar: 'قبل أمس', en: 'Two days ago' },
  actLogFilterAll: { ar: 'الكل', en: 'All' },
  actLogEmpty: { ar: 'لا نشاط مسجّل في هذه الفترة — ما ينفّذه لك بكسارو يظهر هنا.', en: 'No activity recorded for this period — what Bexaro carries out for you appears here.' },
  actLogGuest: { ar: 'سجّل دخولك لترى ما نفّذه لك بكسارو على حسابك.', en: 'Sign in to see what Bexaro has carried out for you on your account.' },
  actLogLoadFailed: { ar: 'تعذّر تحميل سجل النشاط — أعد المحاولة', en: 'Could not load the activity log — try again' },
  actLogRetry: { ar: 'إعادة المحاولة', en: 'Retry' },
  actLogCached: { ar: 'تعذّر تحديث السجل — هذه آخر نسخة محفوظة على جهازك', en: 'Could not refresh the log — this is the last copy saved on your device' },
  actLogDone: { ar: 'أُنجزت', en: 'Done' },
  actLogFailed: { ar: 'فشلت', en: 'Failed' },
  actLogPartial: { ar: 'أُنجزت جزئياً', en: 'Partly done' },
  actLogPending: { ar: 'بالانتظار', en: 'Waiting' },
  actLogRunning: { ar: 'قيد التنفيذ', en: 'Executing' },
  actLogDuration: { ar: 'المدة', en: 'Duration' },
  actLogNoCommands: { ar: 'لا أوامر لعرضها بعد', en: 'No commands to show yet' },
  actLogGroupMain: { ar: 'الوكيل الرئيسي', en: 'Main agent' },
  actLogGroupSub: { ar: 'الوكيل الفرعي', en: 'Subagent' },
  actLogSourceChat: { ar: 'من المحادثة', en: 'From chat' },
  actLogSourcePlatform: { ar: 'من المنصة', en: 'From the platform' },
  actLogBack: { ar: 'رجوع', en: 'Back' },
} satisfies TextTable;
