import type { TextTable } from './text';

/** Failure cards and connection forms. */
export const connect = {
  connectMailBtn: { ar: 'فعّل صلاحية البريد', en: 'Enable mail access' },
  connectCalendarBtn: { ar: 'فعّل صلاحية التقويم', en: 'Enable calendar access' },
  connectFilesBtn: { ar: 'فعّل صلاحية الملفات', en: 'Enable files access' },
  connectContactsBtn: { ar: 'فعّل صلاحية جهات الاتصال', en: 'Enable contacts access' },
  connectPermissionBtn: { ar: 'فعّل الصلاحية', en: 'Enable access' },
  connectAccountBtn: { ar: 'اربط الحساب', en: 'Connect account' },
  connectNeedLogin: { ar: 'سجّل دخولك أولاً لتربط حساباتك', en: 'Sign in first to connect your accounts' },
  connectNeedLoginWhy: { ar: 'يُحفظ الإذن على حسابك في بكسارو، والضيف لا حساب له', en: 'The permission is kept on your Bexaro account, and a guest has none' },
  connectNeedLoginWhen: { ar: 'بعد تسجيل الدخول تجد الزر هنا في محادثتك', en: 'After you sign in, you find the button here in your conversation' },
  connectionSetupBtn: { ar: 'اضبط الربط هنا', en: 'Set up connection here' },
  connectionSaveBtn: { ar: 'أوافق على حفظ الربط', en: 'Allow saving the connection' },
  connectionGoogleBtn: { ar: 'راجع الصلاحيات واربط Google', en: 'Review permissions and connect Google' },
  connectionPermissions: { ar: 'الصلاحيات المطلوبة', en: 'Requested permissions' },
  connectionSecretKeep: { ar: 'اتركه فارغاً لتبقى القيمة المحفوظة', en: 'Leave empty to keep the saved value' },
  connectionLoading: { ar: 'جارٍ تحميل إعداد الربط من المنصة…', en: 'Loading connection setup from the platform…' },
  connectionSaving: { ar: 'جارٍ حفظ بيانات الربط على المنصة…', en: 'Saving connection data on the platform…' },
  connectionUnavailable: { ar: 'إعداد الربط غير متاح الآن — تحقق من تسجيل دخولك ومن الاتصال بالمنصة', en: 'Connection setup is unavailable now — check sign-in and platform connection' },
} satisfies TextTable;
