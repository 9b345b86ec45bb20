import type { TextTable } from './text';

/** Guide. */
export const guide = {
  guide: { ar: 'دليل استخدام بكسارو', en: 'How to use Bexaro' },
  guideSub: { ar: 'ما يقدر عليه بكسارو وكيف تستخدمه — من خدمات المنصة', en: 'What Bexaro can do and how to use it — from the platform services' },
  guideLoading: { ar: 'جارٍ تحميل الدليل…', en: 'Loading the guide…' },
  guideError: { ar: 'تعذّر تحميل الدليل — تحقق من اتصالك', en: 'Could not load the guide — check your connection' },
  guideGeneric: { ar: 'الدليل العام', en: 'General guide' },
  guidePersonal: { ar: 'دليل مخصّص لحسابك', en: 'Guide tailored to your account' },
  guideTryLabel: { ar: 'جرّب أن تكتب', en: 'Try writing' },
  guideServicesCount: {
    ar: { one: 'خدمة واحدة', two: 'خدمتان', few: '{n} خدمات', other: '{n} خدمة' },
    en: { one: '{n} service', other: '{n} services' },
  },
  guideEmpty: { ar: 'لا خدمات في الدليل بعد — اسأل بكسارو في المحادثة عمّا يقدر عليه.', en: 'No services in the guide yet — ask Bexaro in chat what he can do.' },
  guideAbout: { ar: 'مع كل خدمة جملة جاهزة — اكتبها في المحادثة لتجرّبها.', en: 'Each service comes with a ready sentence — write it in chat to try it.' },
} satisfies TextTable;
