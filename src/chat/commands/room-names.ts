import type { RoomId } from '../../shell/rooms';
import { oneSpelling } from '../../util/spelling';

/** The names by which a sentence or a button opens a room, beside its id. No other names count, however these are spelled. */
export const CUSTOM_BUTTON_ROOM_NAMES: Record<RoomId, string[]> = {
  account: ['الحساب', 'حساب'],
  usage: ['الاستخدام', 'استخدام'],
  memory: ['الذاكرة', 'ذاكرة'],
  summary: ['الملخص', 'ملخص', 'الموجز'],
  instructions: ['التعليمات', 'تعليمات'],
  workshop: ['الورشة', 'ورشة'],
  guide: ['الدليل', 'دليل'],
  apps: ['التطبيقات', 'تطبيقات'],
  notebook: ['المفكرة', 'مفكرة'],
  voice: ['الصوت', 'صوت'],
  access: ['تسهيلات الاستخدام'],
  alerts: ['التنبيهات', 'تنبيهات'],
  device: ['الجهاز', 'جهاز'],
  model: ['النموذج', 'نموذج'],
  privacy: ['الخصوصية', 'خصوصية'],
  publicReview: ['المراجعة العامة', 'مراجعة عامة'],
  support: ['الدعم', 'دعم'],
  kidsAppointments: ['مواعيد الأولاد', 'مواعيد الاولاد'],
  attendance: ['سجل الدوام', 'سجل الدوام والحضور', 'الدوام', 'الحضور'],
  designs: ['تصاميمي', 'تصاميم', 'التصاميم'],
  sign: ['لغة الإشارة', 'الإشارة'],
  buttons: ['أزراري', 'ازراري'],
  automations: ['الأتمتة', 'أتمتة', 'اتمتة'],
  worklog: ['سجل الأعمال', 'سجل الاعمال'],
  daily: ['الحياة اليومية', 'اليومية'],
  travel: ['السفر والفعاليات', 'السفر'],
  play: ['البودكاست والألعاب', 'الألعاب', 'البودكاست'],
  appsBySize: ['التطبيقات حسب الحجم', 'تطبيقات حسب الحجم'],
};

export const CUSTOM_BUTTON_ROOM_IDS = Object.keys(CUSTOM_BUTTON_ROOM_NAMES) as RoomId[];

/** The room that goes by a name or an id. */
export function roomNamed(name: string): RoomId | undefined {
  const sought = oneSpelling(name);
  return CUSTOM_BUTTON_ROOM_IDS.find((room) =>
    [room, ...CUSTOM_BUTTON_ROOM_NAMES[room]].some((known) => oneSpelling(known) === sought),
  );
}
