/** What the trial of a skill on a sample brought. */
export interface Trial {
  worked: boolean;
  /** Why it did not. */
  reason?: string;
  output?: Record<string, number>;
}

const TEXT = 'وصلت الطلبية صباحاً. فيها خبز وجبن وزيتون، وبقي الحليب للغد.';
const CSV = 'product,quantity,price\nخبز,12,0.35\nجبن,3,4.5\nزيتون,5,2.2';

/** The kinds that this factory can build, and how a text without a kind asks for them. */
const BUILDERS = [
  {
    kinds: ['text-stats'],
    asks: /كلمات|حروف|أحرف|جمل|نص\b|words|characters|letters/i,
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

/** Builds the skill and runs it once on a sample. */
export function tryToBuild(kind: string, description: string): Trial {
  const builder = BUILDERS.find(({ kinds, asks }) => (kind ? kinds.includes(kind) : asks.test(description)));
  if (!builder) {
    return { worked: false, reason: 'المصنع المحلي يبني إحصاءات النصوص ومجاميع ملفات CSV وحدها، ولا يبني هذا النوع.' };
  }
  const { sample, run } = builder;
  return { worked: true, output: run(sample) };
}

function textStatistics(text: string) {
  const count = (pattern: RegExp) => text.match(pattern)?.length ?? 0;
  return { words: count(/[\p{L}\p{M}\p{N}]+/gu), characters: text.length, sentences: count(/[.!?؟]+/g) };
}

function totals(csv: string) {
  const [, ...lines] = csv.split('\n');
  const amounts = lines.map((line) => {
    const [, quantity, price] = line.split(',').map(Number);
    return (quantity ?? 0) * (price ?? 0);
  });
  const revenue = amounts.reduce((sum, amount) => sum + amount, 0);
  const cents = (amount: number) => Math.round(amount * 100) / 100;
  return { rows: lines.length, revenue: cents(revenue), average: cents(revenue / lines.length) };
}
