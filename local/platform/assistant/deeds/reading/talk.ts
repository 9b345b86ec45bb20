/** What comes before the right thing: «لا، 3 كيلو». */
export const CORRECTS =
  /(?:لا|no|ay no|oops|sorry|عفوا|اقصد|قصدي|i mean|i meant)(?: ,)?(?: (?:اقصد|قصدي|i mean|i meant|make it|it was|خليها|كانت|كان))?/;

/** What is wished for, denied or only possible is no order, and neither is what others have said. */
export const UNREAL =
  /لو(?! سمحت)|اذا|كان|كانت|كنا|زمان|(?:يا )?ريت|نفسي|قال|قالت|(?<!زيت )[بيت]*قلي|حكالي|[بيت]+قول\S*|حلمت|if|wish|wished|almost|nearly|used to|said|asked|told|says|(?:should|could|would) have|back in \d+|years? ago|last (?:year|month|week|summer|winter)|(?:السنه|الشهر|الاسبوع) (?:الماضيه?|اللي فات|اللي فاتت)|الصيف الماضي|قبل (?:\S+ )?(?:سنه|سنين|سنوات)/;
export const PEOPLE =
  /(?:neighbou?r|brother|sister|mother|mum|mom|dad|father|friend|boss|manager|son|daughter|wife|husband|cousin|aunt|uncle|colleague|nephew|niece)s?(?:['’]s)?|(?:ل|ب)?(?:اخو|اخت|امي|ابو|ابي|بنت|ابن|مرت|جوز|زوج|صاحب(?! (?:ال)?(?:بيت|محل|دار|شقه))|صديق|زميل|جار|حما|خال|عمت|عمي|ست[يو]|جدت|جدي|المدير|المعلم)\S*/;
/** Whose deed it is that follows: «أختي دفعت», "our manager bought". */
export const SOMEBODY = new RegExp(`(?:my|our|his|her|their|the|some) [a-z]+|${PEOPLE.source}`);
export const LAUGHS = /ه{3,}|(?:ha){2,}h?|lol/;
export const DENIED = /(?<!(?:قبل|بعد|كل|وقت|الله) )(?:ما|لا)|مش|و?بدون|بلا|don't|dont|do not|not|never|no|\S+n['’]t/;
/** «ابو احمد عليه 12 دينار» */
export const OWED = /علي(?:ه|ها|هم)|\S*ست?لف\S*|تدين\S*|سجل(?:ي|ي?لي)? علي|ال(?:ي|ه|ها|هم) عند\S*|borrowed|lent|owes?/;
