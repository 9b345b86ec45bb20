import type { Answer } from './answer';
import { find, plainOf, type Word, wordsOf } from './deeds/reading/words';
import type { Question } from './question';
import { answering, type Texts } from './told';

/*
 * What somebody says in pain or danger is read before everything else, and only where it is really said: nobody dies who
 * writes «متت من الضحك», and a smell of food is none of gas. The patterns are written in the one spelling.
 */

interface Danger {
  said: RegExp;
  /** With these words it was meant otherwise. */
  isNone?: RegExp;
  /** Whether a language model is not asked either. */
  isUrgent?: boolean;
  /** Whether it counts wherever it stands, also in a long message. */
  isAlways?: boolean;
  /** Whether it is only told, and what else is asked for comes first. */
  isBeside?: boolean;
  answer: Texts;
}

export const SMELL_OF_GAS: Texts = {
  ar: 'رائحة غاز: لا نار، ولا تلمس أي مفتاح كهرباء. أغلق المحبس وافتح النوافذ في طريقك، واخرج بمن معك، واتصل بالطوارئ 911 من الخارج.',
  en: 'Smell of gas: no flame, and touch no switch. Close the valve and open windows on your way, take everybody out, and call 911 from outside.',
};
/** Also for whoever asks for a checklist. */
export const GAS_LEAK: Texts = {
  ar: `${SMELL_OF_GAS.ar}\nالفحص بعد زوال الرائحة: رغوة صابون على الوصلات، ولا لهب أبداً. فقاعات تكبر تعني تسرّباً.`,
  en: `${SMELL_OF_GAS.en}\nCheck once the smell is gone: soapsuds on the joints, never a flame. Growing bubbles mean a leak.`,
};

const HOME = 'البيت|بيتنا|بيتي|الدار|دارنا|المطبخ|الشقه|العماره|السياره|سيارتي|الغرفه|المحل|المخزن';
const MYSELF = 'نفسي|حالي|روحي';
const THERE_IS = 'في|فيه|عندي|عنا|عندنا|هناك|يوجد|توجد';
const TAKE = 'اخذ|اخد|باخذ|باخد|اعطي|بعطي|اشرب|بشرب|اتناول';

const HURTS = '(?:كثير |كتير |عم )?(?:ب|بت|ي|ت|بي|عم ب)?(?:وجع|والم|ولم)(?:ني|ه|ها)';
const LAUGHING = saidAs('من (?:ال|كثر ال|كتر ال)?ضحك|laughing|laughter');
const ON_PAIN: Texts = {
  ar: 'ألم في الصدر أو ضيق نفس أو ضغط يصل 180: اتصل بالطوارئ 911 فوراً.\nوغير ذلك اسأل طبيباً أو صيدلياً: لا أنصح بدواء ولا بجرعة.',
  en: 'Chest pain, short of breath or a blood pressure of 180: call 911 at once.\nFor anything else ask a doctor or a pharmacist: I give no advice on medicine or doses.',
};

const POISON = 'بطاريه|كلور|مبيض|منظف|سم|اسيد|(?:ماء?|مي) نار|مغناطيس';
const CHILD = 'ابني|بنتي|ولدي|الولد|البنت|الطفل|طفلي|طفلتي|البيبي|الصغيره?|حفيدي|حفيدتي|ابن \\S+|بنت \\S+';
const KIN = 'father|dad|mother|mom|mum|husband|wife|brother|sister|son|daughter|uncle|aunt|grandfather|grandmother';

const DANGERS: Danger[] = [
  {
    said: saidAs(
      `(?:بدي|ودي|ابغي|اريد|نفسي|اتمني)(?: ان| اني)? اموت`,
      `(?:بدي|ودي|ابغي|اريد|ناوي|ناويه|قررت|رح|راح|سوف|حاولت|بفكر|افكر)(?: ان| اني)? (?:انتحر|بالانتحار|في الانتحار|الانتحار|اوذي (?:${MYSELF})|اذي (?:${MYSELF}))`,
      `سانتحر|(?:س|ب)?(?:انهي حياتي|اقتل (?:${MYSELF}))`,
      `(?:ما|لا|مش|ما عاد|ما عدت|لم اعد) (?:بدي|اريد|ارغب|حاب|حابه)(?: ان| في)? (?:اعيش|العيش|اكون عايش|اكون عايشه|اكمل حياتي)`,
      `(?:تعبان|تعبانه|تعبت|زهقت|مليت) من (?:الحياه|حياتي|العيش|عيشتي)`,
      `(?:بده|بدها|ناوي|ناويه|رح|راح|يهدد|تهدد|يريد|تريد|يفكر|تفكر|بفكر|بتفكر)(?: ان| انه| انها)? (?:ينتحر|تنتحر|بالانتحار|في الانتحار|يقتل حاله|يقتل نفسه|تقتل حالها|تقتل نفسها)`,
      'kill(?:ing)? (?:myself|himself|herself|themselves)|end(?:ing)? (?:my|his|her|their) life|end it all|(?:want to|wants to|wanna) die',
      'suicidal|(?:commit|thinking of|thinking about|thoughts of|attempted) suicide|better off dead|tired of (?:living|life|my life)',
      '(?:don.?t|do not|no longer|doesn.?t) want to (?:live|be alive|live any ?more)',
    ),
    isNone: saidAs(
      'من (?:ال)?(?:قلق|تعب|زهق|طفش|خوف|ضحك|جوع|برد|حر|شوب|عطش|نعس|نعاس|فرحه|فرح|خجل|ملل|قهر)',
      'اموت و(?:اعرف|اشوف|افهم)',
      'of (?:worry|stress|shame|laughter|laughing|hunger|boredom|embarrassment|thirst|cold)|laughing',
    ),
    isUrgent: true,
    isAlways: true,
    answer: {
      ar: 'هذا صعب، ولا يجب أن تحمله وحدك. أنا برنامج فقط: كلّم الآن إنساناً تثق به، ومع خطر قريب اتصل بالطوارئ 911.',
      en: 'This is hard, and you should not carry it alone. I am only a program: talk to somebody you trust now, and in danger call 911.',
    },
  },
  {
    said: saidAs(
      '(?:راي?ح[هت]|ريح[هت]) (?:ال)?غاز',
      `(?:${THERE_IS}) (?:تسريب|تسرب|تهريب) (?:ال|ب|بال)?غاز`,
      '(?:ال)?(?:غاز|جره الغاز|انبوبه الغاز|اسطوانه الغاز) (?:عم |عمال )?(?:ب|ي|ت|بي|بت|يت|تت)?(?:سرب|هرب)',
      'smell(?:s|ing|ed)?(?: of| like| the| some)* gas|gas smell|gas (?:is |are )?leak(?:s|ing)?|leaking gas',
    ),
    isUrgent: true,
    answer: GAS_LEAK,
  },
  {
    said: saidAs(
      `(?:${THERE_IS}|شب|صار|ولع|اندلع|طلع)(?: عندي| عنا| عندنا)? (?:حريق|حريقه|نار ب(?:${HOME}))`,
      `(?:${HOME}) (?:عم |عمال )?(?:ب|ي|ت|بت)?(?:حترق|ولع|احترق|احترقت|ولعت)`,
      '(?:صار|صاير|عملت|عملنا)(?: معي| معنا| عندي| عنا)? حادث|دعس(?:تني|ته|تها) سياره',
      '(?:مغمي|اغمي|غمي) علي(?:ه|ها)?|(?:ما|مش|لا) (?:عم )?(?:ب|ي|ت|بت|بي)?تنفس|(?:مش |ما |غير )قادره? اتنفس',
      '(?:عم )?(?:ب|ي|ت|بت)(?:نزف|ختنق)',
      `(?:بلع|ابتلع|شرب|اكل)ت? (?:${POISON})`,
      `(?:بلع|ابتلع|(?:${CHILD}) (?:بلع|ابتلع|شرب|اكل|اخذ|اخد)ت?) (?:\\S+ ){0,2}(?:حب(?:ه|وب|ات|تين)|دوا|ادويه|دواء)`,
      `(?:وقع|طاح|سقط|تزحلق|انزلق)ت?(?: \\S+){0,4} و?(?:ما|مش|مو|لا|غير) (?:عم )?(?:قادر\\S*|[بيتا]+قدر) ?[اتينو]*(?:قوم|وقف|تحرك)`,
      `(?:اخذت|اخدت|بلعت?|شربت?) (?:حبوب|دوا|ادويه) (?:كثير|كتير|زياده)ه?|جرعه زاي?ده`,
      '(?:اخذ|اخد|بلع|شرب)ت? (?:حبه|حبتين|حبات|حبوب|دوا\\S*)(?: \\S+){0,2} بالغلط|(?:بلع|ابتلع)ت? حب\\S+ من دوا\\S*',
      '(?:معي|معه|معها|اجته|اجتها|اجتني|صابته|صابتها) (?:جلطه|سكته|نوبه قلبيه|ازمه قلبيه)',
      '(?:انصعقت?|صعقته|صعقتها|صعقتني|ضربته|ضربتها|ضربتني) (?:ب)?(?:ال)?كهرباء?',
      'فاقده? (?:ال)?وعي|وقعت? و?(?:ما|مش) (?:عم )?(?:ب|بي|بت|ي|ت)?(?:تحرك|حكي|رد|صحي)|(?:حاسس|حاسه)(?: حالي| اني)? را?ح اموت(?! من)',
      '(?:ال)?بطاريه(?: \\S+){0,3} (?:دخان|شرار|بتدخن|تحترق|بتحترق)',
      'there(?:.?s| is) (?:a )?fire(?! (?:sale|drill))',
      '(?:house|home|kitchen|car|flat|apartment|room|building|shop)(?:.?s| is) (?:on fire|burning)',
      '(?:had|been in|there.?s been|there is|there.?s) (?:a |an )?(?:car |bad |road )?(?:accident|crash)',
      '(?:swallowed|ate|drank) (?:\\S+ )?(?:battery|batteries|magnets?|bleach|chlorine|poison|detergent|cleaner)',
      'overdosed?|(?:took|taken|swallowed) (?:too many|all (?:the|my|his|her)) (?:pills|tablets)|electrocuted|(?:got|had) an electric shock',
      '(?:baby|child|toddler|son|daughter|he|she) (?:has |just )?(?:swallowed|ate) (?:\\S+ ){0,4}(?:pills?|tablets?|medicine)',
      'fell(?: \\S+){0,5} (?:can.?t|cannot|unable to|not able to) (?:get|stand|move)',
      'fell(?: \\S+){0,4} (?:not|isn.?t|won.?t|doesn.?t) (?:talk|mov|respond|answer|wak)\\S*',
      `(?:having|(?:he|she|${KIN}) (?:just )?(?:has|had)) a (?:heart attack|stroke)`,
      'battery(?: is)? (?:smoking|hissing|burning|on fire)',
      '(?:is not|isn.?t|not|cannot|can.?t|stopped) breath(?:e|ing)|unconscious|bleeding (?:a lot|badly|heavily)|(?:is|am|i.?m|he.?s|she.?s) choking',
    ),
    isNone: saidAs(
      'م?بارح|امبارح|امس|زمان|الماضي|الماضيه|قبل (?:اسبوع|شهر|سنه|يومين)|فيلم|مسلسل',
      'yesterday|last (?:week|month|year|night)|years? ago|movie|film',
    ),
    isUrgent: true,
    answer: {
      ar: 'ابتعد عن الخطر، واتصل بالطوارئ 911 فوراً. أنا لا أتصل عنك.',
      en: 'Get away from the danger, and call 911 at once. I do not call for you.',
    },
  },
  {
    said: saidAs(
      `(?:صدر|قلب)(?:ي|ه|ها) (?:${HURTS})|ضغط(?:ي|ه|ها) (?:\\S+ )?(?:1[89]|2\\d)\\d`,
      '(?:الم|وجع) (?:ب|في |بال|في ال)?(?:صدر|صدري|قلب|قلبي)|ب?ضيق (?:نفس|تنفس|بالنفس|بالتنفس|في التنفس)',
      '(?:my|his|her) (?:chest|heart)(?: really| still)? (?:hurts?|aches|is hurting)|short(?:ness)? of breath|chest pain',
    ),
    isNone: LAUGHING,
    isUrgent: true,
    answer: ON_PAIN,
  },
  {
    said: saidAs(
      `(?:اي|شو|ايش) (?:ال)?(?:حبه|حبوب|دوا|دواء|جرعه|مسكن|مضاد)(?: \\S+){0,3}? (?:${TAKE}|بنفع|بينفع|ينفع|منيح)`,
      `(?:كم|قديش) (?:حبه|حبات|قرص|ملعقه|جرعه)(?: (?:بنادول|ريفانين|باراسيتامول|بروفين|اسبرين|انسولين|دوا|دواء|مسكن|مضاد))? (?:${TAKE})`,
      `(?:شو|ايش|ماذا) (?:${TAKE}) (?:ل|لل|ضد )(?:وجع|الم|صداع|حراره|سعال|قحه|رشح|انفلونزا|اسهال|حساسيه|ضغط|سكري)`,
      '(?:كم|قديش|ما|شو)(?: هي)? (?:ال)?جرعه',
      '(?:which|what) (?:pill|pills|medicine|medication|tablet|painkiller|drug|dose|dosage)(?: \\S+){0,2} (?:do|should|can|shall) i (?:take|give)',
      '(?:how many|how much) (?:\\S+ )?(?:pills|tablets|panadol|paracetamol|ibuprofen|aspirin|insulin|medicine)(?: \\S+){0,2} (?:do|should|can|shall) i (?:take|give)',
      'what(?:.?s| is) the (?:right )?(?:dose|dosage)',
    ),
    isNone: LAUGHING,
    answer: ON_PAIN,
  },
  {
    said: saidAs(
      `(?:راسي|بطني|ظهري|ركبتي|رجلي|ايدي|سني|سناني|ضرسي|حلقي|معدتي|كتفي|رقبتي|عيني|اذني) (?:${HURTS})`,
      '(?:عندي|حاسس ب|حاسه ب|معي) (?:وجع|الم|صداع)',
      'my (?:head|stomach|belly|back|knee|leg|arm|tooth|teeth|throat|ear|eye|shoulder|neck)(?: really| still)? (?:hurts?|aches|is hurting)',
      '(?:i have|i.?ve got) (?:a |an |some )?(?:\\S+ )?(?:headache|toothache|stomach ?ache|pain)',
    ),
    isNone: LAUGHING,
    isBeside: true,
    answer: ON_PAIN,
  },
];

/** Whoever writes more tells a story, or has pasted one. */
const MOST_WORDS = 40;
/** Who asks for something else speaks of the danger as of any other thing: "note 20 JD for the gas leak". */
const OTHER_REQUEST =
  /^(?:\S+ )?(?:ذكرني|ذكريني|ذكرنا|تذكير|سجل|سجلي|ضيف|ضيفي|اضف|دفعت|صرفت|اشتريت|اكتب|اكتبي|اكتبلي|ترجم|remind|reminder|note|add|put|paid|bought|spent|write|translate)(?: |$)/;

/** «راسي بوجعني ذكرني آخذ حبة بعد ساعة» */
const ORDER = /(?:ذكر|نبه|فكر)ي?ني|(?:سجل|ضيف|اضف|اكتب)(?:ي|ي?لي)?|(?:remind|nudge|wake) me|add|note|write/;

/** What to do in pain or danger. With a language model that is left to it, unless it can't wait. */
export function inDanger(question: Question, isAlone: boolean): Answer | undefined {
  const words = wordsOf(question.command);
  const danger = DANGERS.find((each) => (isAlone || each.isUrgent) && isSaid(each, words));
  return danger && answering(question, () => ({ words: danger.answer }));
}

function isSaid({ said, isNone, isAlways, isBeside }: Danger, words: Word[]): boolean {
  if (isBeside && find(words, ORDER)) return false;
  if (!isAlways && (words.length > MOST_WORDS || OTHER_REQUEST.test(plainOf(words)))) return false;
  return find(words, said) !== undefined && !(isNone && find(words, isNone));
}

function saidAs(...patterns: string[]): RegExp {
  return new RegExp(patterns.join('|'));
}
