import { ammanDay } from '../../../src/util/time';
import { dayAfter } from '../days';
import type { Answer } from './answer';
import { offerOf, wish } from './deeds/deed';
import { anyOf, find, plainOf, saidIn, trimmed, type Word, without, wordsOf } from './deeds/reading/words';
import { remindOnce } from './deeds/reminders/reminders';
import { quickRecipes } from './offered/modes';
import { SEARCHING, TRANSLATING } from './offered/panels';
import type { Question } from './question';
import { answering, type Offer, type Texts, type Told } from './told';

/*
 * What people ask all the time and what needs the world outside. Each gets one friendly sentence, with what is possible
 * instead. The patterns are written in the one spelling.
 */

interface Outside {
  said: RegExp;
  /** Whether only a question means it: "nice weather" asks for nothing. */
  isQuestion?: boolean;
  answer: Texts | ((question: Question) => Told | Promise<Told>);
  /** Whether it is something to do, of which one can be reminded. */
  isToDo?: boolean;
}

const KINDS: Outside[] = [
  {
    said: anyOf(
      /^(?:اتصل|اتصلي|رن|رنلي|رني|رنيلي|دق|دقلي|كلم|كلملي|تلفن) (?!لي|ني)\S+/,
      /^(?:call|ring|phone|dial) (?!me )\S+/,
    ),
    isToDo: true,
    answer: {
      ar: 'الاتصال ليس عندي، ولم يحدث شيء. أذكّرك به؟',
      en: 'I have no way to call, and nothing has happened. Shall I remind you of it?',
    },
  },
  {
    said: anyOf(
      /^(?:ابعث|ابعت|ابعثي|ابعتي|حول|حولي|ارسل|ارسلي|ادفع|ادفعلي)(?:لي)? .*(?:دينار|دنانير|ليره|ليرات|نيره|نيرات|مصاري|فلوس|دولار|jd)/,
      /^(?:send|transfer|wire|pay) .*(?:jd|jod|dinars?|dollars?|money|usd)/,
    ),
    isToDo: true,
    answer: {
      ar: 'تحويل المال ليس عندي، ولم يحدث شيء. أذكّرك به؟',
      en: 'I have no way to send money, and nothing has happened. Shall I remind you of it?',
    },
  },
  {
    said: anyOf(/^(?:احجز|احجزي|احجزلي|اطلب|اطلبلي|اشتر|اشتري)(?:لي)? \S+/, /^(?:book|reserve|order) (?:me )?\S+/),
    isToDo: true,
    answer: {
      ar: 'الحجز والطلب ليسا عندي، ولم يحدث شيء. أذكّرك به؟',
      en: 'I have no way to book or order, and nothing has happened. Shall I remind you of it?',
    },
  },
  {
    said: anyOf(
      /^(?:ابعث|ابعت|ابعثي|ابعتي|ارسل|ارسلي)(?:لي)? .*(?:رساله|ايميل|بريد|واتس|واتساب|مسج)/,
      /^(?:send|text|email|message|whatsapp) (?!me )\S+/,
    ),
    isToDo: true,
    answer: {
      ar: 'لا أرسل رسائل من هنا، ولم يحدث شيء. أذكّرك بها؟',
      en: 'I send no messages from here, and nothing has happened. Shall I remind you of it?',
    },
  },
  {
    said: anyOf(
      /(?:ترجم|ترجمي|ترجملي|ترجمه)/,
      /translate/,
      /كيف (?:اقول|احكي|بقولوا|بنقول) .* (?:بال|ب)\S+/,
      /how do (?:you|i) say/,
    ),
    answer: TRANSLATING,
  },
  {
    said: anyOf(
      /^(?:ابحث|دور|فتش)(?:لي)? .*(?:انترنت|الانترنت|بالانترنت|النت|عالنت|جوجل|غوغل)/,
      /^(?:google|search (?:the )?(?:web|internet|online)|look up online)/,
    ),
    answer: SEARCHING,
  },
  {
    said: anyOf(
      /(?:ب|ع|ل)?(?:ال)?(?:طقس|جو|مطر|شتا|شتاء|ثلج)|درجه الحراره|(?:ب|بد[هو]ا? )?(?:ت|ي)(?:شتي|مطر|ثلج)/,
      /weather|forecast|rain|raining|snow|snowing|how (?:hot|cold) is it/,
    ),
    isQuestion: true,
    answer: {
      ar: 'الطقس لا يصلني. إن كان عندك موعد في الخارج، أذكّرك به قبل أن تخرج.',
      en: 'The weather does not reach me. If you have something to do outside, I remind you before you leave.',
    },
  },
  {
    said: anyOf(
      /(?:ب|ع|ل)?(?:ال)?(?:طابه|فطبول|كره القدم|كوره|مباراه|مباريات|دوري|منتخب|برشلونه|ريال مدريد|الفيصلي|الوحدات)/,
      /football|soccer|the match|the game|league|world cup/,
    ),
    isQuestion: true,
    answer: {
      ar: 'نتائج المباريات لا تصلني. اكتب لي موعد المباراة القادمة، وأذكّرك بها.',
      en: 'Results of matches do not reach me. Tell me when the next one is, and I remind you of it.',
    },
  },
  {
    said: anyOf(/(?:ب|ع|ل)?(?:ال)?اخبار(?! ك)|نشره الاخبار/, /(?:the |today.?s |latest )news|headlines/),
    answer: {
      ar: 'الأخبار لا تصلني. ما عندك أنت اليوم أعرفه: اسألني «ماذا عندي اليوم؟»',
      en: 'News does not reach me. What you have today I know: ask me “What do I have today?”',
    },
  },
  {
    said: anyOf(
      /(?:سعر|اسعار|كم|قديش|شو)(?: \S+){0,3} (?:ال)?(?:دولار|يورو|صرف|بيزو|جنيه|ريال|درهم|شيكل|ذهب|بيتكوين)/,
      /exchange rate|(?:how much|what) (?:is|are) .* (?:in|to) (?:the )?(?:pesos?|dollars?|usd|euros?|eur|pounds?|rupees?|riyals?|php)|price of gold/,
    ),
    answer: {
      ar: 'أسعار الصرف لا تصلني. اكتب لي سعر اليوم، وأحسب لك، مثل: 100 × 1.41',
      en: 'Exchange rates do not reach me. Write me today’s rate, and I reckon it, such as: 100 × 1.41',
    },
  },
  {
    said: anyOf(
      /(?:ب|ع|ل)?(?:ال)?(?:طيران|رحلات|تذاكر|تذكره|فنادق|فندق|طياره)/,
      /flights?|plane tickets?|air ?fares?|hotels?/,
    ),
    isQuestion: true,
    answer: {
      ar: 'الرحلات وأسعارها لا تصلني. اكتب لي موعد سفرك، وأذكّرك به.',
      en: 'Flights and their prices do not reach me. Tell me when you travel, and I remind you.',
    },
  },
  {
    said: anyOf(
      /(?:ب|ع|ل)?(?:ال)?(?:طريق|ازمه السير|شارع) .*(?:مسكر|مسكره|مفتوح|سالك|ازمه)/,
      /(?:road|traffic|street)/,
    ),
    isQuestion: true,
    answer: {
      ar: 'أحوال الطرق لا تصلني. أذكّرك متى تخرج، إن كتبت لي الساعة.',
      en: 'Roads and traffic do not reach me. Write me an hour, and I remind you when to leave.',
    },
  },
  {
    said: anyOf(
      /(?:شو|ماذا|ايش) (?:ب?نطبخ|اطبخ|بطبخ|اطبخلهم)|وصفه \S+|طريقه (?:عمل|تحضير|طبخ)|كيف (?:ب?عملوا|ب?ينعمل|بتنعمل|اطبخ|بطبخ|بنطبخ) \S+/,
      /recipes?|how (?:do i|to|do you) (?:cook|bake) \S+|what (?:should|shall|can) (?:i|we) cook|what.?s for dinner/,
    ),
    answer: quickRecipes,
  },
];

const ASKS =
  /^(?:شو|كيف|كيفه|كيفها|ما|هل|كم|قديش|في|فيه|مين|متي|ايمتي|وين|رح|بد[هو]ا?|how|what|who|is|will|does|when|where|which|cheapest|are|did) |(?: شو| كيف| قديش| كم|[?])(?: |$)|ولا لا$/;

/** People say this around an order, wherever they like. */
const COURTESY =
  /(?:can|could|would|will) (?:you|u)|please|pls|thanks|thank you|hi|hey|hello|ok|لو سمحت[يو]?|من فضلك|بليز|ممكن|بتقدري?|يا \S+|بالله(?: عليكي?)?|الله (?:يخليكي?|يرضي عليكي?)|مرحبا|شكرا|بدي (?:ا?ياكي?|منكي?)/;

export function aboutOutside(question: Question): Answer | undefined {
  const words = wordsOf(question.command);
  const isQuestion = ASKS.test(plainOf(words));
  const request = trimmed(without(words, COURTESY), /^[,.!?]$/);
  const kind = KINDS.find((each) => (isQuestion || !each.isQuestion) && find(request, each.said));
  if (!kind) return undefined;
  const { answer, isToDo } = kind;
  if (typeof answer === 'function') return answering(question, () => answer(question));
  return answering(question, () => ({ words: answer, offers: isToDo ? [reminderOf(request)] : [] }));
}

/** What somebody else should have done is their own reminder. */
function reminderOf(words: Word[]): Offer {
  const given = { what: saidIn(words), day: dayAfter(ammanDay(), 1), time: '09:00' };
  return offerOf(wish(remindOnce, given, { ar: 'ذكّرني غداً 9 صباحاً', en: 'Remind me tomorrow at 9 am' }));
}
