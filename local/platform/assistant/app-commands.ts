import type { Lang } from '../../../src/store/app-state';
import { ammanDay } from '../../../src/util/time';
import { dayAfter } from '../days';

interface AppCommand {
  title: string;
  summary: string;
  /** A sentence that can be sent as it stands. */
  example: Record<Lang, string>;
}

/** What the app carries out by itself, without the assistant. */
export function appCommands(): AppCommand[] {
  const tomorrow = dayAfter(ammanDay(), 1);
  return [
    {
      title: 'تذكير مرة واحدة',
      summary: 'يذكّرك بكسارو في المحادثة في اليوم والوقت اللذين تكتبهما.',
      example: {
        ar: `تذكير مرة واحدة: اتصل بالمورّد ${tomorrow} 09:00`,
        en: `remind once: call the supplier ${tomorrow} 09:00`,
      },
    },
    {
      title: 'تذكير كل يوم',
      summary: 'يتكرر كل يوم في وقته، وتجده في غرفة «الأتمتة».',
      example: { ar: 'أتمتة: تذكير 18:30 راجع الطلبات', en: 'automation: reminder 18:30 check the orders' },
    },
    {
      title: 'فتح غرفة',
      summary: 'تُفتح الغرفة التي تسمّيها فوراً.',
      example: { ar: 'افتح غرفة الذاكرة', en: 'open room memory' },
    },
    {
      title: 'زر خاص بك',
      summary: 'يبقى فوق صندوق الكتابة، وينفّذ بلمسة ما كتبته.',
      example: {
        ar: 'أضف زر: أسعار اليوم — أرسل: كم سعر البندورة اليوم؟',
        en: 'add button: Prices — send: How much are tomatoes today?',
      },
    },
  ];
}

/** The sentences of an answer that the app carries out, as buttons: a tap writes one into the message, ready to be sent. */
export function sentencesToSend(answer: string) {
  const examples = appCommands().flatMap(({ example }) => Object.values(example));
  const beginnings = examples.flatMap((sentence) => /^[^:]+:/.exec(sentence) ?? []);
  const sentences = answer.match(new RegExp(`(?:${beginnings.join('|')}).*[^\\s"»”.]`, 'gi')) ?? [];
  return sentences.map((sentence) => ({ key: sentence, label: sentence, prompt: sentence }));
}
