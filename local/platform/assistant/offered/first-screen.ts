import { carryOut } from '../deeds/carry-out';
import { wish } from '../deeds/deed';
import { readList } from '../deeds/shopping';
import type { Question } from '../question';
import type { OfferedAnswer } from './offered';

const vegetables: OfferedAnswer = (question) => carryOut(question, { wishes: [wish(readList, {})] });

/** What the first screen proposes, and the quick starts behind "More". */
export const firstScreen = {
  sug1: vegetables,
  sug2: ({ businessName = '' }: Question) => ({
    result: {
      ar: `«عرض اليوم عند ${businessName || '____'}: ____ بـ ____ دينار فقط. أهلاً بكم!»`,
      en: `“Today at ${businessName || '____'}: ____ for only ____ JD. Welcome!”`,
    },
    words: { ar: 'ما الصنف، وكم سعره؟ أكتبهما لك.', en: 'What is it, and at what price? I will fill it in.' },
  }),
};
