/** What stands in no name of a thing: then the sentence tells something, or asks for more. */
export const TELLS = new RegExp(
  `i|i'm|im|you|his|her|their|[a-z]+n['’]t|he|she|we|they|it|me|him|them|this|that|these|those|is|are|was|were|has|had|does|did|would|should|no|not|don't|or|than
  because|when|if|unless|except|until|before|after|who|why|how|what|where|whatever|something|anything|nothing|stuff|rest|every|other|others
  today|tomorrow|tonight|yesterday|later|soon|then|already|maybe|always|never|last|same|usual|ones|instead|etc|happy|remind|call|pay|send
  refund|returned|salary|sold|earned|received|task|appointment|button|reminder|bills?|price|expense|list
  ب?قديش|بكم|انا|انت|هو|هي|هم|احنا|هذا|هذه|هاي|هاد|هدول|اللي|مش|مو|ما|لا|او|اذا|لما|لانه?|لاني|عشان|علشان|عدا|غير|شو|ليش|كيف|وين|مين|شي|اشي|كل|الباقي
  بكر[اه]|اليوم|امبارح|مبارح|بعدين|بعد|قبل|لسا|لسه|زمان|الماضيه?|الاسبوع|نفس|بدل|ذكر\\S*|اتصل\\S*|ادفع\\S*|كان\\S*|كنت|كنا|غلي|غالي\\S*|صار\\S*
  و?رجعت\\S*|راتب\\S*|بعت|بعنا|قبضت|مهمه|موعد|زر|تذكير|سعر|فاتوره|\\S*فواتير\\S*|تبع\\S*|مصروف|قايمه\\S*|\\?|\\$`.replace(
    /\s*\n\s*/g,
    '|',
  ),
);

/** What comes before the right thing: «لا، 3 كيلو». */
export const CORRECTS =
  /(?:لا|no|ay no|oops|sorry|عفوا|اقصد|قصدي|i mean|i meant)(?: ,)?(?: (?:اقصد|قصدي|i mean|i meant|make it|it was|خليها|كانت|كان))?/;

/** What is wished for, denied or only possible is no order, and neither is what others have said. */
export const UNREAL =
  /لو|اذا|كان|كانت|كنا|زمان|(?:يا )?ريت|نفسي|قال|قالت|قلي|حكالي|بقول|حلمت|if|wish|wished|almost|nearly|used to|said|asked|told|says|(?:should|could|would) have|back in \d+|years? ago|last (?:year|month|week|summer|winter)|(?:السنه|الشهر|الاسبوع) (?:الماضيه?|اللي فات|اللي فاتت)|الصيف الماضي|قبل (?:\S+ )?(?:سنه|سنين|سنوات)/;
export const PEOPLE =
  /(?:neighbou?r|brother|sister|mother|mum|mom|dad|father|friend|boss|manager|son|daughter|wife|husband|cousin|aunt|uncle|colleague|nephew|niece)s?(?:['’]s)?|(?:ل|ب)?(?:اخو|اخت|امي|ابو|ابي|بنت|ابن|مرت|جوز|زوج|صاحب|صديق|زميل|جار|حما|خال|عمت|عمي|ست[يو]|جدت|جدي|المدير|المعلم)\S*/;
/** Whose deed it is that follows: «أختي دفعت», "our manager bought". */
export const SOMEBODY = new RegExp(`(?:my|our|his|her|their|the|some) [a-z]+|${PEOPLE.source}`);
export const LAUGHS = /ه{3,}|(?:ha){2,}h?|lol/;
export const DENIED = /ما|لا|مش|بدون|بلا|don't|dont|do not|not|never|no|\S+n['’]t/;
