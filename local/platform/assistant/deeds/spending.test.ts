import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { together } from './testing/together';
import { understand } from './understand';

beforeAll(() => {
  vi.useFakeTimers({ now: Date.parse('2027-01-03T10:00:00+03:00'), toFake: ['Date'] });
});
afterAll(() => {
  vi.useRealTimers();
});

/** What the last of these messages asks for, each deed with what it is given; with a question mark where it is only offered. */
function meaningOf(...said: string[]): string {
  const history = said.slice(0, -1).flatMap((content) => [
    { role: 'user' as const, content },
    { role: 'assistant' as const, content: 'متى؟' },
  ]);
  const meaning = understand({ command: said.at(-1) ?? '', lang: 'ar', history, instructions: '' });
  const { wishes = [], asks } = together(meaning);
  const meant = wishes
    .filter(({ deed }) => deed.name !== 'shopping_bought')
    .map(({ deed, given }) => [deed.name, ...Object.values(given)].join(' '));
  return meant.join(' | ') + (asks ? ' ?' : '');
}

const today = '2027-01-03';

test.each([
  ['دفعت ٣ ليرات ونص خضرة', `expense_add 3.5 خضرة ${today}`],
  ['صرفت ليرة ونص مواصلات وليرتين شاورما', `expense_add 1.5 مواصلات ${today} | expense_add 2 شاورما ${today}`],
  ['صرفت على الدوا 24 دينار و30 قرش', `expense_add 24.3 دوا ${today}`],
  ['دفعت للخضرجي ٣٨ وسبعين قرش', `expense_add 38.7 خضرجي ${today}`],
  ['اشتريت خبز بعشرين ليرة', `expense_add 20 خبز ${today}`],
  ['دفعت 10 دنانير غدا', `expense_add 10 غدا ${today}`],
  ['دفعت للتكسي ليرة ونص وللقهوة نص ليرة', `expense_add 1.5 تكسي ${today} | expense_add 0.5 قهوة ${today}`],
  ['Just paid two dinars thirty for parking', `expense_add 2.3 parking ${today}`],
  ['I spent 12 JD at the pharmacy yesterday', 'expense_add 12 pharmacy 2027-01-02'],
  ['Put down 3.5 dinars for bus fare in my expenses.', `expense_add 3.5 bus fare ${today}`],
  ['صرفت النهارده تلاته دينار ونص في المواصلات اكتبهم عندك', `expense_add 3.5 مواصلات ${today}`],
  ['دفعت دينارين وثلاثين للباص', `expense_add 2.3 باص ${today}`],
  ['paid twenty three seventy five for groceries', `expense_add 23.75 groceries ${today}`],
  ['taxi 3.50 going to church last friday', 'expense_add 3.5 taxi 2027-01-01'],
  ['اعطيت حفيدي خمس نيرات لأنه طلع الأول', `expense_add 5 حفيدي ${today}`],
  ['i send 120 jd to my mama yesterday', 'expense_add 120 mama 2027-01-02'],
  ['I paid 5 JD for milk because my brother forgot his wallet', `expense_add 5 milk ${today}`],
  ['كم صرفت هذا الشهر؟', 'expense_total 2027-01'],
  ['What did I spend money on this month?', 'expense_total 2027-01'],
  ['قديش صرفنا الشهر الماضي؟', 'expense_total 2026-12'],
  ['كم دافع على الدوا من أول الشهر', 'expense_total 2027-01 الدوا'],
  ['فاتورة المي 18 دينار لازم تندفع قبل 15 الشهر', 'bill_add مي 18 2027-01-15'],
  ['water bill 14.350, due on the 20th', 'bill_add water 14.35 2027-01-20'],
  ['فاتورة التلفون طالعة إلها 20 دينار يوم 25', 'bill_add تلفون 20 2027-01-25'],
  ['Save the rent as a bill, 350 dinars, due February 1st.', 'bill_add rent 350 2027-02-01'],
  ['دخّل قسط السيارة مع الفواتير 150 دينار يستحق 28 الشهر', 'bill_add قسط السيارة 150 2027-01-28'],
  ['The internet bill is paid.', 'bill_paid internet'],
  ['علّم على فاتورة النت إنها مدفوعة', 'bill_paid نت'],
  ['خلص دفعت الكهربا الحمدلله', 'bill_paid كهربا'],
  ['دفعت الكهربا 24 دينار', 'bill_paid كهربا 24'],
  ['دفعنا فاتورة المي والكهربا', 'bill_paid مي | bill_paid كهربا'],
  ['سجلي سعر البيض 3 دنانير وربع الكرتونة', 'price_note بيض كرتونة 3.25'],
  ['Is rice cheaper than tomatoes?', 'price_ask rice | price_ask tomatoes'],
  ['قديش دفعت آخر مرة على البندورة؟', 'price_ask بندورة'],
  ['كم سعر كيلو البندورة اليوم؟', 'price_ask البندورة'],
  ['مبارح دفعت 12 دينار للميكانيكي', 'expense_add 12 ميكانيكي 2027-01-02'],
  ['The plumber cost me a dinar and a half', `expense_add 1.5 plumber ${today}`],
  ['كيلو الجاج ب 1.85 عند اللحام اللي تحت', 'price_note كيلو الجاج 1.85'],
  ['كيلو البندورة بدينار', 'price_note كيلو البندورة 1'],
  ['A kilo of chicken costs 2.4 dinars', 'price_note kilo of chicken 2.4'],
  ["The rice is 1.35 now, they've put it up again", 'price_note rice 1.35'],
  // It may be what one charges for it.
  ['كفر التلفون ب 3 دنانير', 'price_note كفر التلفون 3'],
  ['فاتورة الكهربا 24 دينار', 'bill_add كهربا 24'],
  ['دفعت عشرين دينار للمدرسة وعشرة للباص', `expense_add 20 مدرسة ${today} | expense_add 10 باص ${today}`],
])('«%s» means %s', (said, meant) => {
  // Whether it is done at once or offered, is up to how sure the assistant is.
  expect(meaningOf(said).replace(' ?', '')).toBe(meant);
});

test('an answer brings what was missing', () => {
  expect(meaningOf('دفعت 5 دنانير', 'تاكسي')).toBe(`expense_add 5 تاكسي ${today}`);
  expect(meaningOf('I paid the internet bill', '24 JD')).toBe('bill_paid internet 24');
  expect(meaningOf('كم سعر البندورة؟', 'والرز؟')).toBe('price_ask رز');
  expect(meaningOf('كم سعر البندورة؟', '0.75')).toBe('price_note البندورة 0.75 ?');
  expect(meaningOf('فاتورة الكهربا 24 دينار', 'يوم 20')).toBe('bill_add كهربا 24 2027-01-20');
});

test.each([
  'bought my son a bike for 90 JD',
  // What went back may cost nothing.
  'سجل مصروف 15 دينار بلوزة ورجعتها',
  'اشتريت خبز بدينار من الفرن ورجعته',
  // She may have paid herself.
  'دفعت سلمى 20 دينار',
  'spent about 40 JD on groceries',
  'الصالون 5.20 ب 4.10 كم متر مربع',
  // It may have been the bill before this one.
  'المي دفعتها الأسبوع الماضي ونسيت أقلك',
  'water bill of 19 JD due next Thursday',
  'دفعت 5 دنانير',
  'paid 100 dollars for the hotel',
  'paid 2,250 JD for the car',
  'اشتريت بلوزة بخمسطعش دينار ورجعتها لأنها ضيقة',
  'دفعت 5 مرات',
  'I paid 5 JD for milk from the shop and returned half, note it down',
  'نص كيلو كنافة بثلاثة وربع يعني الكيلو بقديش',
  'paid the babysitter for 3 hours',
  'We spent 3 nights in Aqaba',
  'spent two hours and 10 JD at the garage',
  'I paid dearly for that falafel, up all night',
  'بعت الخروف بمية وثمانين دينار',
  'got 20 JD from my dad for my birthday',
  'زمان كنا نشتري كيلو اللحمة بدينارين ونص',
  'امي دفعت 20 دينار',
  'أختي دفعت فاتورة النت',
  "My neighbour's water bill is 90 dinars, due on the 20th",
  "The water bill isn't paid",
  'نفسي أصحى يوم وألاقي كل الفواتير مدفوعة',
  'طلبت من أخوي 50 دينار',
  'If I have 1 JD every time this baby throw the spoon I can go home already',
  'رح أدفع 50 دينار للكراج بكرا',
  'paid a hundred JD for the dress',
  'ابعث 50 دينار لأختي',
  'how much is 100 JD in peso today',
])('«%s» notes nothing at once', (said) => {
  expect(meaningOf(said)).toMatch(/^$|\?$/);
});
