import type { Recipe } from '../../../../src/platform/endpoints/modes';
import type { Question } from '../question';
import type { Told } from '../told';
import { priceOf } from './as-said';
import { asking, proposing } from './prepared';

const recitation = asking(
  'ليست عندي تلاوة مسجّلة، ولا أقرأ القرآن بصوت آلي. هل أذكّرك بوردك كل يوم؟',
  'I have no recorded recitation, and I do not read the Quran in a machine’s voice. Shall I remind you of your reading every day?',
  {
    offers: [
      {
        label: { ar: 'ذكّرني كل يوم 5 صباحاً', en: 'Remind me every day at 5 am' },
        sentence: { ar: 'ذكّرني كل يوم الساعة 5 صباحاً: الورد', en: 'Remind me every day at 5 am: my reading' },
      },
      {
        label: { ar: 'ذكّرني كل يوم 9 مساءً', en: 'Remind me every day at 9 pm' },
        sentence: { ar: 'ذكّرني كل يوم الساعة 9 مساءً: الورد', en: 'Remind me every day at 9 pm: my reading' },
      },
    ],
  },
);
const hadith = asking(
  'ليس عندي كتاب حديث موثوق، ولا أنقل حديثاً من غير مصدر.',
  'I have no trusted book of hadith, and I quote none without its source.',
);
const church = asking(
  'أخبار الكنيسة لا تصلني. اكتب لي موعداً، فأذكّرك به.',
  'News of the church does not reach me. Write me a time, and I remind you.',
  {
    offers: [proposing('ذكّرني يوم الأحد الساعة 9 صباحاً: القداس', 'Remind me on Sunday at 9 am: mass')],
  },
);

/** What the modes of home, mosque, church and market propose. */
export const modes = {
  recipesAskChat: quickRecipes,
  modesQuranRequest: recitation,
  modesQuranRequestSurah: recitation,
  modesHadithRequest: hadith,
  modesHadithRequestGeneral: hadith,
  modesChurchRequest: church,
  modesChurchRequestTopic: church,
  marketAskRequest: priceOf,
  marketSearchAskRequest: priceOf,
};

/** Their own ones: the assistant knows no others. */
export async function quickRecipes({ hands }: Question): Promise<Told> {
  const { recipes } = (await hands?.read<{ recipes: Recipe[] }>('/api/vorla/recipes?quick=1')) ?? { recipes: [] };
  if (!recipes.length)
    return {
      words: {
        ar: 'لا أعرف غير وصفاتك أنت، ولا وصفة سريعة عندك بعد. احفظها في وضع البيت، فأجدها لك.',
        en: 'I know only your own recipes, and you have saved no quick one yet. Save it in the home mode, and I find it for you.',
      },
    };
  const rows = recipes
    .slice(-5)
    .map(
      ({ name, ingredients }) =>
        `• ${[name, ingredients.split('\n').filter(Boolean).join('، ')].filter(Boolean).join(': ')}`,
    );
  return {
    result: { ar: `من وصفاتك السريعة:\n${rows.join('\n')}`, en: `From your quick recipes:\n${rows.join('\n')}` },
  };
}
