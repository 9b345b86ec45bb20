import type { Question } from '../question';
import type { Texts, Told } from '../told';
import { priceOf } from './as-said';
import type { OfferedAnswer } from './offered';
import { proposing, sameAs } from './prepared';

export const TRANSLATING: Texts = {
  ar: 'الترجمة تحتاج نموذجاً لغوياً، وليس عندي واحد. نصّك ما زال في المحادثة.',
  en: 'Translating needs a language model, and I have none. Your text is still in the chat.',
};
export const SEARCHING: Texts = {
  ar: 'البحث في الإنترنت ليس عندي. كلماتك باقية في المحادثة، فانسخها إلى متصفحك.',
  en: 'I have no internet search. Your words are still in the chat, to copy into your browser.',
};

/** These the page sends in Arabic whatever its language, so they are answered in the one that the user reads. */
export const sentInArabic: [sentence: string, answer: OfferedAnswer][] = [
  ['أرسل لي موجز اليوم', sameAs('ماذا عندي اليوم؟', 'What do I have today?')],
  ['أرسل لي موجزاً عن: {topic}', aboutTopic],
  ['ترجم {text} إلى {language}', () => ({ words: TRANSLATING })],
  ['ابحث بالإنترنت عن {question}', () => ({ words: SEARCHING })],
];

const PRICES = /^(?:(?:ال)?[أا]سعار|سعر|(?:the )?prices? (?:of|for))\s+/iu;

/** Of a topic only the user's own prices are known. */
async function aboutTopic(question: Question, topic = ''): Promise<Told> {
  if (PRICES.test(topic)) return priceOf(question, topic.replace(PRICES, ''));
  return {
    words: {
      ar: 'الأخبار لا تصلني. ما عندك أنت اليوم أعرفه.',
      en: 'News does not reach me. What you have today I know.',
    },
    offers: [proposing('ماذا عندي اليوم؟', 'What do I have today?')],
  };
}
