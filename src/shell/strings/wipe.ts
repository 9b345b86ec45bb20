import type { TextTable } from './text';

/** Wipe gate and full wipe. */
export const wipe = {
  wipeAll: { ar: 'المسح الشامل', en: 'Full wipe' },
  wipeAllSub: {
    ar: 'يمسح من هذا الجهاز محادثاتك وقراراتك ودفاترك ومهامك ومواعيدك وذاكرتك وملفات المكتبة والإعدادات. تبقى تذاكر الدعم ومهام الخبراء، وتحذفها أنت حيث تظهر.',
    en: 'Wipes your conversations, decisions, notebooks, tasks, appointments, memory, library files and settings from this device. Support tickets and the experts’ tasks stay; you delete them where they show.',
  },
  wipeAllReturns: {
    ar: 'ما حُفظ في حسابك يبقى فيه، ويعود إلى هذا الجهاز عند فتح التطبيق من جديد. قبل أن تعطي الهاتف لغيرك سجّل خروجك أولاً.',
    en: 'What your account has stays there, and comes back to this device when the app is opened again. Before you give the phone away, sign out first.',
  },
  wipeConfirm: {
    ar: 'سيُمسح من هذا الجهاز ما سجّلته في التطبيق، ومنه:',
    en: 'What you recorded in the app will be wiped from this device, including:',
  },
  wipeConfirmForGood: {
    ar: 'تبقى تذاكر الدعم ومهام الخبراء. لا يمكن التراجع. متأكد؟',
    en: 'Support tickets and the experts’ tasks stay. This cannot be undone. Are you sure?',
  },
  wipeConfirmReturns: {
    ar: 'ما حُفظ في حسابك يعود إلى هنا عند فتح التطبيق من جديد، وما عداه لا يمكن استرجاعه. تبقى تذاكر الدعم ومهام الخبراء. قبل أن تعطي الهاتف لغيرك سجّل خروجك أولاً. متأكد؟',
    en: 'What your account has comes back when the app is opened again; the rest cannot be brought back. Support tickets and the experts’ tasks stay. Before you give the phone away, sign out first. Are you sure?',
  },
  wiped: { ar: 'تم المسح الشامل', en: 'Full wipe done' },
  wipeProtection: { ar: 'حماية المسح الشامل', en: 'Full-wipe protection' },
  wipeProtectionSub: {
    ar: 'عند تفعيلها يحتاج المسح الشامل إلى تحقق أولاً: بصمة الجهاز أو رمزه إن توفّرا، وإلا فالرمز المحلي الذي عيّنته. وعند إيقافها يبقى التأكيد الصريح مطلوباً قبل المسح.',
    en: 'When on, a full wipe needs verification first: your device fingerprint or PIN where available, otherwise the local PIN you set. When off, an explicit confirmation is still required before wiping.',
  },
  wipeGateTitle: { ar: 'التحقق قبل المسح الشامل', en: 'Verify before the full wipe' },
  wipeGateWebauthn: { ar: 'بصمة الجهاز أو رمزه', en: 'Device fingerprint or PIN' },
  wipeGatePin: { ar: 'الرمز المحلي', en: 'Local PIN' },
  wipeGateSetup: { ar: 'لا طريقة تحقق مسجّلة على هذا الجهاز بعد: سجّل بصمة الجهاز أو عيّن رمزاً محلياً أولاً، ثم أعد محاولة المسح.', en: 'No verification method is enrolled on this device yet: enrol your device fingerprint or set a local PIN first, then try wiping again.' },
  wipePinSetTitle: { ar: 'تعيين رمز محلي للمسح الشامل', en: 'Set a local PIN for the full wipe' },
  wipePinEnter: { ar: 'أدخل الرمز المحلي (من 4 إلى 6 أرقام)', en: 'Enter the local PIN (4–6 digits)' },
  wipePinConfirm: { ar: 'أدخل الرمز مرة ثانية للتأكيد', en: 'Enter the PIN again to confirm' },
  wipePinWrong: { ar: 'الرمز غير صحيح — لم يُمسح شيء.', en: 'Wrong PIN — nothing was wiped.' },
  wipePinMismatch: { ar: 'الرمزان غير متطابقين — أدخلهما من جديد.', en: 'The two PINs do not match — enter them again.' },
  wipePinTooShort: { ar: 'الرمز من 4 إلى 6 أرقام.', en: 'The PIN is 4–6 digits.' },
  wipeGateUnavailable: { ar: 'التحقق بالبصمة غير متاح على هذا الجهاز — استخدم الرمز المحلي.', en: 'Device-fingerprint verification is not available on this device — use the local PIN.' },
  wipeGateCancelled: { ar: 'أُلغي التحقق — لم يُمسح شيء.', en: 'Verification cancelled — nothing was wiped.' },
  wipePinSaved: { ar: 'حُفظت طريقة التحقق على هذا الجهاز فقط.', en: 'The verification method was saved on this device only.' },
  wipePinSetHint: { ar: 'يُحفظ الرمز مشفّراً على هذا الجهاز فقط، ولا يُرسَل إلى المنصة أبداً، ويبقى حتى بعد المسح الشامل نفسه.', en: 'The PIN is stored only as an encrypted hash on this device, is never sent to the platform, and survives the full wipe itself.' },
  wipePinChange: { ar: 'تعيين الرمز المحلي أو تغييره', en: 'Set or change the local PIN' },
  wipeGateWebauthnFailed: { ar: 'تعذّر التحقق بالبصمة — جرّب الرمز المحلي.', en: 'Device-fingerprint verification failed — try the local PIN.' },
  wipeGateMethodCurrent: { ar: 'طريقة التحقق الحالية: {method}', en: 'Current verification method: {method}' },
  wipeGateMethodNone: { ar: 'لا طريقة تحقق مسجّلة على هذا الجهاز بعد.', en: 'No verification method enrolled on this device yet.' },
  protectionProofTitle: { ar: 'أكّد أن الجهاز جهازك', en: 'Confirm that this device is yours' },
  protectionKept: {
    ar: 'لم يكتمل التحقق — بقيت الحماية كما هي. إن نسيت الرمز فالحل الوحيد مسح بيانات التطبيق من إعدادات الهاتف.',
    en: 'Not verified — the protection stays as it was. If you can’t verify any more, only clearing the app’s data in the phone’s settings helps.',
  },
  wipedButFiles: {
    ar: 'مُسح كل شيء إلا ملفات المكتبة — تعذّر مسحها. أعد المحاولة.',
    en: 'Everything was wiped except the library files — they could not be removed. Try again.',
  },
} satisfies TextTable;
