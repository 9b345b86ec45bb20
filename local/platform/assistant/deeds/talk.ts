import { factIn } from '../../features/memory-facts';
import type { Answer } from '../answer';
import type { Question } from '../question';
import { answering, type Texts } from '../told';
import { PEOPLE } from './reading/talk';
import { find, isAll, trimmed, type Word, wordsOf } from './reading/words';

/*
 * A greeting, a thank-you, a joy or a complaint gets one warm sentence, and nothing is recorded. This reads last, where no
 * request is found: small talk never hides one.
 */

const TO_WHOM =
  '(?: يا \\S+| bexaro| بكسارو|(?: my)? (?:friend|dear|habibi)| حبيب\\S+| there| again| everyone| (?:كثير|كتير)| عنك| انتي?| اليوم)*';

const WELCOME: Texts = { ar: 'على الرحب والسعة!', en: 'You are very welcome!' };
const SAME_TO_YOU: Texts = { ar: 'آمين، ولك مثلها. أسعدتني كلماتك.', en: 'Thank you, and the same to you.' };

/** These are the whole sentence. */
const SAID: [RegExp, Texts][] = [
  [
    /السلام عليكم(?: ورحمه الله(?: وبركاته)?)?/,
    { ar: 'وعليكم السلام ورحمة الله. تفضّل.', en: 'Peace be with you too.' },
  ],
  [
    /كل (?:عام|سنه) وانت\S* (?:بخير|سالم\S*|طيب\S*)|رمضان (?:كريم|مبارك)|(?:صوم|صيام)\S* مقبول\S*|ramadan (?:kareem|mubarak)|عيد\S* (?:مبارك|سعيد)|جمعه مباركه|eid mubarak|happy (?:new year|birthday|eid)/,
    { ar: 'وأنت بخير وصحة!', en: 'Thank you, the same to you!' },
  ],
  [
    /صباح (?:الخير|النور|الفل|الورد)|يسعد صباح\S+|good morning/,
    { ar: 'صباح النور! يوم جميل لك.', en: 'Good morning! Have a lovely day.' },
  ],
  [
    /مساء? (?:الخير|النور|الفل|الورد)|good evening/,
    { ar: 'مساء النور! تفضّل.', en: 'Good evening! What can I do for you?' },
  ],
  [
    /تصبحي? علي خير|good night|باي|سلام|مع السلامه|الله معك|(?:يومك|نهارك|ليلتك) سعيده?|bye(?: bye| for now)?|goodbye|see you(?: later| tomorrow| soon)?|have a (?:nice|good|great|lovely) (?:day|evening|night|weekend|one)/,
    { ar: 'مع السلامة، وأنا هنا متى احتجتني.', en: 'Goodbye! I am here whenever you need me.' },
  ],
  [
    /الو|are you there|مرحبا|مرحبتين|(?:nice|good) to (?:meet|see) you|good afternoon|اهلا|اهلين|هلا|هاي|هلو|اهلا وسهلا|hi|hello|hey|welcome|هلا والله|يا هلا/,
    { ar: 'أهلاً بك! تفضّل.', en: 'Hello! What can I do for you?' },
  ],
  [
    /كيفكي?|كيف حالكي?|كيف الحال|كيف (?:الصحه|الاحوال)|شو اخباركي?|شلونكي?|شو الاخبار|كيفكم|طمن(?:ي|ي?ني)|(?:عامله?|شو عامله?) (?:ايه|شو)|how are you(?: today| doing)?|how do you do|what['’]?s up|how(?: is|['’]s) (?:it going|everything|life|your day(?: going)?)/,
    { ar: 'بخير، شكراً لسؤالك. وكيف يومك أنت؟', en: 'I am well, thank you. How is your day?' },
  ],
  [
    /(?:الف |كثير )?شكرا(?: لكي?| جزيلا| كثير| كتير)?|مشكور\S*|متشكر\S*(?: اوي| جدا| خالص)?|ت?يسلمو?|تسلمي?(?: ايد\S+)?|يسلم ايد\S+|ممنون\S*|الله يسلمكي?|cheers|you(?: are|['’]re) (?:the best|great|a star|amazing|awesome)|انتي? (?:الافضل|رايعه?)|much appreciated|(?:that|you)(?: were| was)? (?:very |so |really )?help(?:ed|ful)|ما قصرتي?|thanks(?: a lot| so much)?|thank you(?: so much| very much)?|thx|ty|ta|(?:ok )?shukran|great|perfect|got it|cool|nice|lovely|awesome|al(?:l )?right|sounds (?:good|great)|هيك تمام|ماشي الحال|ممتاز|رايع|حلو/,
    WELCOME,
  ],
  [
    /(?:الله|ربنا|ربي) (?:لا )?[يت]\S+(?: \S+){0,4}|يعطيكي? (?:الف |ال)?عافيه|(?:الف )?بارك الله \S+|جزاكي? الله(?: الف)? خيرا?|كثر(?: الله)? خيركي?|رحم الله والديكي?|ان شاء الله|ما شاء الله|الحمد ?لله|(?:god )?bless(?: you| u)?/,
    SAME_TO_YOU,
  ],
  [
    /(?:مين|من) انتي?(?: اصلا)?|شو اسمكي?|ما اسمكي?|انتي? (?:انسان|روبوت|بشر)|who are you|what(?: is|['’]?s) your name|are you (?:a )?(?:human|robot|real|person)/,
    {
      ar: 'أنا بكسارو، برنامج يساعدك: أذكّرك، وأكتب قوائمك ومصاريفك ومهامك، وأحسب.',
      en: 'I am Bexaro, a program that helps you: I remind you, keep your lists, expenses and tasks, and reckon.',
    },
  ],
  [
    /(?:لا|لا شكرا|خلص|ولا شي|مش مهم|انسي?|(?:هيك )?بس(?: هيك)?|phew|that['’]?s (?:all|it)(?: for (?:now|today))?|no|nope|no thanks?|no thank you|never ?mind|nothing|forget it)/,
    { ar: 'تمام. أنا هنا متى احتجتني.', en: 'All right. I am here whenever you need me.' },
  ],
  [
    /نعم|ايوه?|اه|تم|done|تمام|ماشي|اوكي?|yes|yeah|yep|ok|okay|sure|طيب|good/,
    { ar: 'تمام. ماذا تريد أن أفعل؟ اكتبه بجملة واحدة.', en: 'All right. What shall I do? Write it in one sentence.' },
  ],
  [
    /(?:احكي|قول|هات)(?:ي?لي)?(?: لي)? نكته|نكته|tell me a joke|(?:a )?joke/,
    {
      ar: 'سألوا الساعة: لماذا أنت متعبة؟ قالت: أدور منذ الصباح.',
      en: 'Why was the clock tired? It had been going round all day.',
    },
  ],
];

const spoken = SAID.map(([{ source }, reply]) => [new RegExp(`(?:${source})${TO_WHOM}`), reply] as const);

/** These words tell how somebody feels, wherever they stand. */
const FELT: [RegExp, Texts][] = [
  [
    /انتي? (?:غبيه?|مش فاهمه?|فاشله?|زفت)|ما (?:بتفهمي?|فهمت علي)|you(?: are|['’]?re) (?:useless|stupid|dumb|annoying)|you don['’]?t understand/,
    {
      ar: 'آسف أني لم أفهمك. جرّبها بكلمات أخرى، أو اكتب «مساعدة».',
      en: 'I am sorry that I did not understand you. Try other words, or write “help”.',
    },
  ],
  [
    new RegExp(
      `(?:grand)?(?:${PEOPLE.source}) (?:توفيت?|توفت|ماتت?|(?:has )?died|passed away)|(?:توفي|توفت|ماتت?) (?:${PEOPLE.source})`,
    ),
    { ar: 'الله يرحمه ويصبّرك. أنا معك إن احتجت شيئاً.', en: 'I am so sorry for your loss.' },
  ],
  [
    /بالمستشفي|بالعنايه|عمليه (?:قلب|كبيره|خطيره)|in (?:the )?(?:hospital|icu)|(?:heart )?surgery/,
    { ar: 'الله يشفيهم ويطمّنك. أنا هنا إن احتجت شيئاً.', en: 'I hope all goes well. I am here if you need anything.' },
  ],
  [
    /ادعي?لي|ادعولي|دعواتك|wish me luck|pray for me|fingers crossed/,
    { ar: 'الله يوفّقك ويسهّل أمرك!', en: 'Good luck! I am sure you will do well.' },
  ],
  [
    /زمان كنا|ايام زمان|هذيك الايام|ذكرتني ب\S+|بتذكرني ب\S+|the good old days|those days|remember when|reminds me of/,
    { ar: 'ما أجمل تلك الأيام. الله يديم عليك الذكريات الحلوة.', en: 'What a lovely thing to look back on.' },
  ],
  [/ه{3,}|haha\S*|lol|joking|بمزح/, { ar: 'أضحكتني!', en: 'That made me smile!' }],
  [
    /تعبان|تعبانه|تعبت|مرهق|زهق\S*|طفش\S*|مليت|مريضه?|مش مرتاحه?|قرفت|زعلان|زعلانه|حزين|حزينه|مقهور|متضايق|متضايقه|خايف|خايفه|(?:ال)?قلق(?:انه?)?|يا ربي|يا الله|روحي من|طلعت روحي|مش قادره?|نسيت|ضاع|ضاعت|مش مقتنعه?|ما نمت|(?:so |very |really )?(?:tired|exhausted|sad|upset|stressed|worried|angry|annoyed|annoying|lonely)|fed up|so done with|sick of|queu(?:e)?ing|lost count|all night|hate|what a day|ugh|terrible|awful|forgot/,
    {
      ar: 'الله يعينك، هذا متعب فعلاً.',
      en: 'That sounds hard. I hope the rest of your day is kinder.',
    },
  ],
  [
    /مبسوطه?|فرحانه?|سعيده?|نجحت?|نجحنا|الحمد ?لله|طلع الاول|طلعت الاولي|بجننو?|الله يبارك|مبروك|خلفت|تخرج(?:ت)?|خطبت|تزوجت?|(?:so |very )?(?:happy|proud|excited|glad|grateful)|passed (?:the|my)|got the job|good news|great news|we won|i won|فزنا|well done|good (?:girl|boy)|congratulations|love it|loved it|first (?:steps|word|tooth)/,
    { ar: 'ما أحلى هذا الخبر! الله يديم الفرح.', en: 'How lovely! I am happy for you.' },
  ],
  [/thank you|thanks|شكرا|يسلمو|يعطيكي? العافيه|you are the best|انتي? الافضل/, WELCOME],
];

/** Nothing but greetings, thanks and the like: «مرحبا كيف الحال», "thanks, have a nice day". */
export function greeting(question: Question): Answer | undefined {
  const words = replyToAll(wordsOf(question.command).slice(0, MOST_WORDS));
  return words && answering(question, () => ({ words }));
}

const MOST_WORDS = 20;

/** The last one says most. */
export function replyToAll(words: Word[]): Texts | undefined {
  const sentence = trimmed(words, /^(?:[,.?!-]|and|و)$/);
  for (let end = sentence.length; end > 0; end--) {
    const first = sentence.slice(0, end);
    const said = spoken.find(([pattern]) => isAll(first, pattern));
    if (said) return end === sentence.length ? said[1] : replyToAll(sentence.slice(end));
  }
  return undefined;
}

/** "Thanks", «الله يسلمك» */
export function isThanks(words: Word[]): boolean {
  const reply = replyToAll(words);
  return reply === WELCOME || reply === SAME_TO_YOU;
}

export function smallTalk(question: Question): Answer | undefined {
  const words = replyTo(question.command);
  return words && answering(question, () => ({ words }));
}

function replyTo(command: string): Texts | undefined {
  const words = wordsOf(command);
  if (isRequest(words)) return undefined;
  const [, felt] = FELT.find(([pattern]) => find(words, pattern)) ?? [];
  // What people tell of themselves is kept with the message.
  return felt ?? (factIn(command) && { ar: 'جيد أن أعرف ذلك عنك.', en: 'Good to know that about you.' });
}

/** A question and an order want more than a warm word. */
const ASKS =
  /^(?:كيف|شو|ماذا|ايش|هل|متي|وين|اين|مين|ليش|لماذا|كم|قديش|what|how|who|where|when|why|which|can|could|do|does|is|are|write|send|put|add|make|buy|call|tell|delete|اكتب\S*|ابعث\S*|ابعت\S*|ارسل\S*|ضيف\S*|اضف|اتصل\S*|احذف\S*)$/;

function isRequest(words: Word[]): boolean {
  return ASKS.test(words[0]?.plain ?? '') || words.some(({ plain }) => plain === '?');
}
