import type { TextTable } from './text';

/** Language, theme and app updates. */
export const language = {
  themeSub: { ar: 'اختر المظهر الأريح لعينيك — يتغيّر فوراً.', en: 'Choose the theme that is easiest on your eyes — it changes at once.' },
  updateCheck: { ar: 'فحص التحديثات', en: 'Check for updates' },
  updateAvailable: { ar: 'يتوفر تحديث جديد للتطبيق', en: 'A new app update is available' },
  updateNewVersion: { ar: 'الإصدار الجديد:', en: 'New version:' },
  updateNow: { ar: 'حدّث الآن', en: 'Update now' },
  updateLater: { ar: 'لاحقاً', en: 'Later' },
  updateRequired: { ar: 'تحديث إلزامي', en: 'Mandatory update' },
  updateRequiredNote: { ar: 'هذا الإصدار ضروري — حدّث التطبيق لتتابع.', en: 'This version is critical — update the app to continue.' },
  updateUpToDate: { ar: 'لديك أحدث إصدار', en: 'You are on the latest version' },
  updateCheckFailed: { ar: 'تعذّر فحص التحديثات — تحقق من اتصالك ثم أعد المحاولة لاحقاً.', en: 'Could not check for updates — check your connection and try again later.' },
  updateDownloadStarted: { ar: 'بدأ تنزيل التحديث — سيُطلب منك تثبيته عند اكتماله.', en: 'Update download started — you will be asked to install when it finishes.' },
  updateNoApk: { ar: 'التحديث متوفر، لكن ملف تثبيته لم يُنشر بعد.', en: 'The update is available but its install file is not published yet.' },
  theme: { ar: 'المظهر', en: 'Theme' },
  themeLight: { ar: 'فاتح', en: 'Light' },
  themeDark: { ar: 'داكن', en: 'Dark' },
  updates: { ar: 'التحديثات', en: 'Updates' },
  updatesNote: { ar: 'التحديثات تأتي من المنصة لا من متجر التطبيقات — ولا يُنزَّل شيء قبل موافقتك.', en: 'Updates come from the platform, not from an app store — nothing is downloaded before you agree.' },
  langMenuTitle: { ar: 'اختيار اللغة', en: 'Choose language' },
  langSoon: { ar: 'قريباً', en: 'Coming soon' },
  langCurrent: { ar: 'الحالية', en: 'Current' },
  langPendingWhy: { ar: 'هذه اللغة لم تُترجم بعد — الواجهة متوفرة كاملة بالعربية والإنجليزية فقط حالياً', en: 'This language is not translated yet — the interface is fully available in Arabic and English only for now' },
  langPendingWhen: { ar: 'لم يُحدَّد تاريخ للترجمة الكاملة بعد؛ ولغتك الحالية تبقى كما هي', en: 'No date is set for a full translation yet; your current language stays as it is' },
} satisfies TextTable;
