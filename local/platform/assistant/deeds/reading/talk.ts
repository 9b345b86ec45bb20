/** What stands in no name of a thing: then the sentence tells something, or asks for more. */
export const TELLS =
  /i|i'm|im|you|he|she|we|they|it|me|him|them|is|are|was|were|not|don't|because|when|if|who|why|how|what|where|today|tomorrow|tonight|yesterday|remind|call|pay|send|happy|انا|انت|هو|هي|هم|احنا|مش|ما|لا|اذا|لما|لانه?|لاني|عشان|علشان|بكر[اه]|اليوم|امبارح|مبارح|ذكر\S*|اتصل\S*|ادفع\S*|كان\S*|كنت|كنا|زمان|غلي|غالي\S*|صار\S*|refund|salary|راتب\S*|بعت|بعنا|قبضت|sold|earned|received|شو|ليش|كيف|وين|مين|\?|\$|مهمه|موعد|زر|تذكير|فاتوره|مصروف|قايمه\S*|task|appointment|button|reminder|bill|expense|list|ones|same|usual|etc|instead|last|بدل|نفس|الماضيه?|الاسبوع/;

/** What comes before the right thing: «لا، 3 كيلو». */
export const CORRECTS =
  /(?:لا|no|ay no|oops|sorry|عفوا|اقصد|قصدي|i mean|i meant)(?: ,)?(?: (?:اقصد|قصدي|i mean|i meant|make it|it was|خليها|كانت|كان))?/;
