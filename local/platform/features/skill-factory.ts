import { roundCents, westernDigits } from '../../../src/util/number';

/** What the trial of a skill on a sample brought. */
export interface Trial {
  worked: boolean;
  /** Why it did not. */
  reason?: string;
  output?: Record<string, number>;
}

const TEXT = 'وصلت الطلبية صباحاً. فيها خبز وجبن وزيتون، وبقي الحليب للغد.';
const CSV = 'product,quantity,price\nخبز,12,0.35\nجبن,3,4.5\nزيتون,5,2.2';

/** What a skill of this factory does. */
export interface SkillFunction {
  kinds: string[];
  /** How a text without a kind asks for it. */
  asks: RegExp;
  sample: string;
  run: (text: string) => Record<string, number>;
}

const FUNCTIONS: SkillFunction[] = [
  {
    kinds: ['text-stats'],
    asks: /كلم[اةه]|حروف|[أا]حرف|جمل|نص(?!\p{L})|words|characters|letters/iu,
    sample: TEXT,
    run: textStatistics,
  },
  {
    kinds: ['sales-report', 'financial-summary'],
    asks: /csv|مبيعات|إيراد|مصاريف|sales|revenue/i,
    sample: CSV,
    run: totals,
  },
];

export function functionFor(kind: string, description: string): SkillFunction | undefined {
  return FUNCTIONS.find(({ kinds, asks }) => (kind ? kinds.includes(kind) : asks.test(description)));
}

/** What is said of any other skill. */
export const NOT_BUILT = {
  ar: 'المصنع المحلي يبني إحصاءات النصوص ومجاميع ملفات CSV وحدها، ولا يبني هذا النوع.',
  en: 'The local factory builds only text statistics and totals of CSV files, and nothing of this kind.',
};

/** Builds the skill and runs it once on a sample. */
export function tryToBuild(kind: string, description: string): Trial {
  const built = functionFor(kind, description);
  if (!built) {
    return { worked: false, reason: NOT_BUILT.ar };
  }
  return { worked: true, output: built.run(built.sample) };
}

function textStatistics(text: string) {
  const count = (pattern: RegExp) => text.match(pattern)?.length ?? 0;
  return { words: count(/[\p{L}\p{M}\p{N}]+/gu), characters: text.length, sentences: count(/[.!?؟]+/g) };
}

/** Of lines with a name, a quantity and a price; a heading is none. */
function totals(csv: string) {
  const amounts = csv.split('\n').flatMap((line) => {
    const [, quantity, price] = line.split(/[,،;\t]/).map((cell) => Number(westernDigits(cell)));
    return quantity === undefined || price === undefined || Number.isNaN(quantity * price) ? [] : [quantity * price];
  });
  const revenue = amounts.reduce((sum, amount) => sum + amount, 0);
  return { rows: amounts.length, revenue: roundCents(revenue), average: roundCents(revenue / (amounts.length || 1)) };
}
