import type { Lang } from '../../../src/store/app-state';
import { ammanDay } from '../../../src/util/time';
import { dayAfter } from '../days';

/** What can be asked for, as the guide shows it. */
export interface AppCommand {
  title: Record<Lang, string>;
  summary: Record<Lang, string>;
  /** A sentence that can be sent as it stands. */
  example: Record<Lang, string>;
  /** The assistant does it as well. */
  isDeed?: true;
}

/** What the app carries out by itself, without the assistant. */
export function appCommands(): AppCommand[] {
  const tomorrow = dayAfter(ammanDay(), 1);
  return [
    {
      title: { ar: 'تذكير مرة واحدة', en: 'One-time reminder' },
      summary: {
        ar: 'يذكّرك بكسارو في المحادثة في اليوم والوقت اللذين تكتبهما.',
        en: 'Bexaro reminds you in the chat, on the day and at the time that you write.',
      },
      example: {
        ar: `تذكير مرة واحدة: اتصل بالمورّد ${tomorrow} 09:00`,
        en: `remind once: call the supplier ${tomorrow} 09:00`,
      },
      isDeed: true,
    },
    {
      title: { ar: 'تذكير كل يوم', en: 'Daily reminder' },
      summary: {
        ar: 'يتكرر كل يوم في وقته، وتجده في غرفة «الأتمتة».',
        en: 'It comes every day at its time. You find it in the room “Automations”.',
      },
      example: { ar: 'أتمتة: تذكير 18:30 راجع الطلبات', en: 'automation: reminder 18:30 check the orders' },
      isDeed: true,
    },
    {
      title: { ar: 'فتح غرفة', en: 'Open a room' },
      summary: { ar: 'تُفتح الغرفة التي تسمّيها فوراً.', en: 'The room that you name opens at once.' },
      example: { ar: 'افتح غرفة الذاكرة', en: 'open room memory' },
    },
    {
      title: { ar: 'زر خاص بك', en: 'Your own button' },
      summary: {
        ar: 'يبقى فوق صندوق الكتابة، وينفّذ بلمسة ما كتبته.',
        en: 'It stays above the message box, and one tap does what you wrote.',
      },
      example: {
        ar: 'أضف زر: أسعار اليوم — أرسل: كم سعر البندورة اليوم؟',
        en: 'add button: Prices — send: How much are tomatoes today?',
      },
    },
  ];
}
