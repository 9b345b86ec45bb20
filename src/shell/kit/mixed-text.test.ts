/*
 * Checks how text that mixes Arabic with Latin letters, numbers and signs looks once the browser
 * has laid it out. The order tests render a line and let `onScreen` read the signs back by their
 * measured positions, so they hold whatever markup produces that order. Others look at language
 * marks, line breaks and indents, and one times the splitting of very long texts. All that render
 * share `place`, made anew before each test, and the language in force, which is set back to
 * Arabic there.
 */
import { html, render } from 'lit-html';
import { beforeEach, expect, test } from 'vitest';
import '../../style.css';
import { directionOf, piecesOf } from '../../util/mixed-text';
import { useLang } from './language';
import { mixedLines, mixedText, ownSentence } from './mixed-text';
import { dashed, facts } from './row-texts';

let place: HTMLElement;

beforeEach(() => {
  // The language is kept in a module and outlasts a test; those that go through `PAGES` leave it
  // at English.
  useLang('ar');
  place = document.createElement('div');
  // Wide enough for the lines of the order tests: `onScreen` sorts by horizontal position alone,
  // and a wrapped line would be mixed up with the one above it.
  place.style.width = '600px';
  // Only what is in the page has a layout to measure. This also takes away the place of the test
  // before.
  document.body.replaceChildren(place);
});

/** Each line as it was written, and as it stands on screen from left to right; Arabic words count as one sign. */
test.each([
  ['(079) 123-4567 رقم المحل', 'المحل رقم (079) 123-4567'],
  ['اتصلي بالرقم +962 7 9123 4567 اليوم', 'اليوم +962 7 9123 4567 بالرقم اتصلي'],
  ['الرقم \u200e+962 79 123 4567\u200e جديد', 'جديد +962 79 123 4567 الرقم'],
  ['079 - 1234567 سامر', 'سامر 079 - 1234567'],
  ['٠٧٩ ١٢٣ ٤٥٦٧ رقمي', 'رقمي ٠٧٩ ١٢٣ ٤٥٦٧'],
  ['بتاريخ ٥-٣-٢٠٢٤ مساء', 'مساء ٥-٣-٢٠٢٤ بتاريخ'],
  ['الموعد 5/3 أو 2024-03-05', '2024-03-05 أو 5/3 الموعد'],
  ['من 9:00 - 10:30 صباحا', 'صباحا 10:30 - 9:00 من'],
  ['الاجتماع 10:30 AM على Zoom', 'Zoom على 10:30 AM الاجتماع'],
  ['الساعة 9 Zoom مع سامر', 'سامر مع Zoom 9 الساعة'],
  ['درجة الحرارة -5 اليوم', 'اليوم -5 الحرارة درجة'],
  ['12 × 4 = 48 دينار', 'دينار 12 × 4 = 48'],
  // Doses, shopping, dyes, sizes and ranges: between words, signs are read as the words are.
  ['حبة الضغط 1 × 3 يوميا', 'يوميا 3 × 1 الضغط حبة'],
  ['حبة 1×3 بعد الأكل أو 2-0-1', '1-0-2 أو الأكل بعد 3×1 حبة'],
  ['دواء Panadol 1 × 3 يوميا', 'يوميا 3 × 1 Panadol دواء'],
  ['الشراب 5 ml × 2 والحبة 1 x 3', '3 x 1 والحبة 2 × 5 ml الشراب'],
  ['خبز 3 + 2 حليب', 'حليب 2 + 3 خبز'],
  ['خبز+2 حليب +3 بيض', 'بيض 3+ حليب 2+خبز'],
  ['العدد:3 حبة×2 فيتامين د-3', '3-د فيتامين 2×حبة 3:العدد'],
  ['1- خبز', 'خبز -1'],
  ['الصف 3/ب', 'ب/3 الصف'],
  ['خبز 2+حليب 1', '1 حليب+2 خبز'],
  ['2- Nutella 3- بيض', 'بيض -3 Nutella -2'],
  ['الموعد 5/3/2026- سامر', 'سامر -5/3/2026 الموعد'],
  ['دواء Panadol/بندول للصداع', 'للصداع بندول/Panadol دواء'],
  ['KitKat- فصيلة الدم O- لسامر', 'لسامر O- الدم فصيلة -KitKat'],
  ['حليب/Nido-بيض-2 kg خبز', 'خبز 2 kg-بيض-Nido/حليب'],
  ['1_ خبز 2=1.5', '1.5=2 خبز _1'],
  ['* خبز', 'خبز *'],
  ['أحمد (0791234567) في المحل', 'المحل في (0791234567) أحمد'],
  ['اطلب *123# الآن', 'الآن *123# اطلب'],
  ['خبز ٣ + ٢ حليب', 'حليب ٢ + ٣ خبز'],
  ['صبغة 7.1 40 + 8.3 20 على 30 دقيقة', 'دقيقة 30 على 20 8.3 + 40 7.1 صبغة'],
  ['مقاسات 38 40 42 44', '44 42 40 38 مقاسات'],
  ['من 5-7 أو 9:00-10:30 سنة 2024-2025', '2025-2024 سنة 10:30-9:00 أو 7-5 من'],
  ['الموعد 5 / 3 / 2026', '2026 / 3 / 5 الموعد'],
  ['المجموع 3 + 2 = 5', '3 + 2 = 5 المجموع'],
  ['48 = 12 × 4', '48 = 12 × 4'],
  ['7/1 30g + 8/0 60g', '7/1 30g + 8/0 60g'],
  ['7/1 + 8/0', '7/1 + 8/0'],
  ['٦٠ + ٤٠', '٤٠ + ٦٠'],
  ['Take 1 × 3 with سامر 3 + 2 times', 'Take 1 × 3 with سامر 3 + 2 times'],
  ['البطاقة 4567 1234 5678 9012 تنتهي 12/27', '12/27 تنتهي 4567 1234 5678 9012 البطاقة'],
  ['إلى JO94 CBJO 0010 0000 0000 0131 0003 02 الآن.', '.الآن JO94 CBJO 0010 0000 0000 0131 0003 02 إلى'],
  ['الفاتورة INV-2024/001 واللوحة 12-34567', '12-34567 واللوحة INV-2024/001 الفاتورة'],
  ['الملف report (2).pdf جاهز', 'جاهز report (2).pdf الملف'],
  ['الملف تقرير أحمد.pdf جاهز', 'جاهز pdf.أحمد تقرير الملف'],
  ['iPhone 15 Pro سعره 1,299.00 $ (شامل الضريبة).', '.(الضريبة شامل) $ 1,299.00 سعره iPhone 15 Pro'],
  ['اشتراك Netflix 12 دينار شهريا', 'شهريا دينار 12 Netflix اشتراك'],
  ['شاهدت The Lord of the Rings أمس', 'أمس The Lord of the Rings شاهدت'],
  ['3 kg طماطم (5 JOD)', '(5 JOD) طماطم 3 kg'],
  ['استخدم C++ في Windows 11؟', '؟Windows 11 في C++ استخدم'],
  ['خبز، Nutella، 2 بيض', 'بيض 2 ،Nutella ،خبز'],
  ['افتح https://example.com/a?b=1/.', '.https://example.com/a?b=1/ افتح'],
  ['الصفحة https://example.com/عمان، ثم ارجع', 'ارجع ثم ،https://example.com/عمان الصفحة'],
  ['Ask سامر (079) 123-4567 about order 12', 'Ask سامر (079) 123-4567 about order 12'],
  ['Meet ليلى at 5 PM (قاعة 3).', 'Meet ليلى at 5 PM (قاعة 3).'],
  ['سامر 3 and ليلى 4 came home.', 'سامر 3 and ليلى 4 came home.'],
])('«%s» is read in its order', (line, seen) => {
  render(mixedLines(line), place);
  // Between Arabic words `3 + 2` is expected as `2 + 3` from the left, but a whole sum, `3 + 2 =
  // 5`, keeps its order.
  expect(onScreen(place)).toBe(seen);
});

/** What rows and notices say, as it stands from left to right on the Arabic page and on the English one. */
test.each([
  [() => mixedText('LG 8 kg'), 'LG 8 kg'],
  [() => mixedText('1080 × 1920'), '1080 × 1920'],
  [() => facts('60 + 40', '35 - 45'), '35 - 45 · 60 + 40', '60 + 40 · 35 - 45'],
  [() => mixedText('عرض بطاقة Loyalty card (10% off) جديد حتى الغد'), 'الغد حتى جديد Loyalty card (10% off) بطاقة عرض'],
  [() => mixedText('بطاقة Loyalty card (10% off)'), 'Loyalty card (10% off) بطاقة', 'بطاقة Loyalty card (10% off)'],
  [() => mixedText('خطة Trip plan (2 days) لنا معا كلنا'), 'كلنا معا لنا Trip plan (2 days) خطة'],
  [() => ownSentence('هاتف Galaxy A15 (6 GB RAM)'), 'Galaxy A15 (6 GB RAM) هاتف', 'هاتف Galaxy A15 (6 GB RAM)'],
  [() => mixedText('تقرير (1).pdf'), 'pdf.(1) تقرير'],
  [() => mixedText('تقرير [2].pdf'), 'pdf.[2] تقرير'],
  [() => mixedText('(نسخة v2) beta للفريق'), 'للفريق beta (v2 نسخة)'],
  [
    () => mixedLines('رقم المطعم +962 6 461 1221 والحجز يوم 2027-01-05'),
    '2027-01-05 يوم والحجز +962 6 461 1221 المطعم رقم',
  ],
  [() => dashed('دفع الفاتورة', '✓ Done'), '✓ Done — الفاتورة دفع', 'الفاتورة دفع — ✓ Done'],
  [() => facts('05/01/2027', 'Bring papers'), 'Bring papers · 05/01/2027', '05/01/2027 · Bring papers'],
])('%s is read in its order', (draw, onArabicPage, onEnglishPage = onArabicPage) => {
  // The language has to be set before `draw` runs, since the texts are built for the page in
  // force.
  const seen = PAGES.map(([lang, dir]) => {
    useLang(lang);
    place.dir = dir;
    render(draw(), place);
    return onScreen(place);
  });
  // A case without a third value expects the same on both pages. With `facts('60 + 40', '35 -
  // 45')` the two facts change sides, while each stays as written inside.
  expect(seen).toEqual([onArabicPage, onEnglishPage]);
});

test('letters that are not the page’s say their language', () => {
  const written = ['سامر', 'Sam', 'اتصل على Sam', 'Ask سامر about it', '12'];
  const languages = PAGES.map(([lang]) => {
    useLang(lang);
    render(written.map(mixedText), place);
    // Outer parts come before those inside them, and their text includes the inner one: the
    // English sentence is listed whole, then the Arabic name in it. `12` has no letters and
    // appears on neither page.
    return [...place.querySelectorAll('[lang]')].map((part) => `${part.getAttribute('lang')}: ${part.textContent}`);
  });
  expect(languages).toEqual([
    ['en: Sam', 'en: Sam', 'en: Ask سامر about it', 'ar: سامر'],
    ['ar: سامر', 'ar: اتصل على Sam', 'en: Sam', 'ar: سامر'],
  ]);
});

test('a run of thousands of letters breaks between characters, and the words around it stay whole', () => {
  // 700 times 2 and 200 times 8 UTF-16 units: 3,000 in a row without a space.
  const laugh = `${'هـ'.repeat(700)}${'👩‍👩‍👧'.repeat(200)}`;
  render(mixedText(`مضحك ${laugh} جدا`), place);
  // Takes out lit's comments and each tag except `wbr`, which leaves the bare text, cut where a
  // line may break.
  const parts = place.innerHTML.replaceAll(/<!--.*?-->|<(?!wbr).*?>/g, '').split('<wbr>');
  expect(parts.join('')).toBe(`مضحك ${laugh} جدا`);
  // A part that began with a joiner or the second half of a surrogate pair would mean a break
  // inside an emoji.
  expect(parts.every((part) => part.length < 520 && !/^[\u200d\udc00-\udfff]/.test(part))).toBe(true);
});

test('a code stays on one line, and an empty line between paragraphs keeps its height', () => {
  place.style.width = '140px';
  render(html`<p>الطلب رقم ${mixedText('KQ-20261220-0001')}</p>${mixedLines('أولا\n\nثانيا')}`, place);
  // An inline element has one rectangle for each line that it touches, so a single one means that
  // the code was not broken.
  expect(place.querySelector('bdo')?.getClientRects()).toHaveLength(1);
  // The first child is the paragraph with the code; the lines of `mixedLines` follow it.
  const [, first, empty] = place.children as HTMLCollectionOf<HTMLElement>;
  expect(empty?.offsetHeight).toBe(first?.offsetHeight);
});

test('a line of nothing but numbers follows the others, and a phone number stands on one line', () => {
  place.style.width = '170px';
  render(mixedLines('الحساب لهذا الشهر:\n20 + 30\nاتصل على 079 123 4567'), place);
  const [, sum, phone] = place.children as HTMLCollectionOf<HTMLElement>;
  // The sum has no letters to tell its direction, so it has to take that of the lines around it.
  expect(sum?.dir).toBe('rtl');
  expect(phone?.querySelector('bdo')?.getClientRects()).toHaveLength(1);
  // An inline block would give one rectangle even if its inside wrapped; the height rules that
  // out.
  expect(phone?.querySelector('bdo')?.offsetHeight).toBeLessThan(30);
});

test('the further lines of a list entry stand below its words, and wide spaces stay wide', () => {
  place.style.width = '170px';
  render(mixedLines('1. اشرب كوب ماء قبل القهوة\nا    ب\nا ب'), place);
  const [entry = [], wide = [], narrow = []] = [...place.children].map(rectsOf);
  // In a line that runs from the right, the right edge is where it starts. The first rectangle is
  // the mark `1.`, the others belong to the words.
  const [mark, ...lines] = entry.map(({ right }) => Math.round(right));
  expect(new Set(lines.slice(-2)).size).toBe(1);
  // Further lines start to the left of the mark's edge, so they stand below the words and not
  // below the number.
  expect(lines.at(-1)).toBeLessThan(mark ?? 0);
  // Collapsed spaces would make both lines equally wide.
  expect(wide[0]?.width).toBeGreaterThan((narrow[0]?.width ?? 0) + 8);
});

/**
 * A range around the contents gives the rectangles of the text itself, line by line; the element
 * would give just its own box.
 */
function rectsOf(line: Element): DOMRect[] {
  const range = document.createRange();
  range.selectNodeContents(line);
  return [...range.getClientRects()];
}

test.each([['مرحبا 079 12 '], ['1'], ['1 + '], ['(A '], ['Aa b '], ['https://']])(
  '100,000 characters of «%s» are read at once',
  (part) => {
    // `repeat` drops the fraction: a part of 3 signs is repeated 33,333 times, which makes 99,999.
    const text = `${part.repeat(100_000 / part.length)} س`;
    const start = performance.now();
    piecesOf(text, directionOf(text) ?? 'rtl');
    // Time that grows with the square of the length would mean some 10 billion steps here, far
    // over the limit.
    expect(performance.now() - start).toBeLessThan(2000);
  },
);

/**
 * Gives the text as the eye meets it from left to right: each sign is measured by a range of its
 * own, then all are sorted by their middles.
 */
function onScreen(line: HTMLElement): string {
  const signs: { text: string; middle: number }[] = [];
  const texts = document.createTreeWalker(line, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const node = texts.currentNode as Text;
    // The text keeps the bracket as typed, while the browser draws it mirrored where the direction
    // is from right to left. The nearest `dir` decides.
    const mirrored = node.parentElement?.closest<HTMLElement>('[dir]')?.dir === 'rtl';
    // A run of Arabic letters is one sign, so a word stays readable in the expected texts. The
    // invisible left-to-right mark is left out, as it has no place on screen.
    for (const { 0: text, index } of node.data.matchAll(/[\u0621-\u064a]+|[^\u200e]/g)) {
      const range = document.createRange();
      range.setStart(node, index);
      range.setEnd(node, index + text.length);
      const { left, right } = range.getBoundingClientRect();
      signs.push({ text: (mirrored && MIRRORED[text]) || text, middle: (left + right) / 2 });
    }
  }
  return signs
    .sort((one, other) => one.middle - other.middle)
    .map(({ text }) => text)
    .join('');
}

/**
 * Declared below its uses, which works because the tests run after the whole module was read; a
 * `test.each` table could not use it up there.
 */
const PAGES = [
  ['ar', 'rtl'],
  ['en', 'ltr'],
] as const;

/**
 * Only round and square brackets: a case with other paired signs in text from right to left needs
 * them added here.
 */
const MIRRORED: Record<string, string> = { '(': ')', ')': '(', '[': ']', ']': '[' };
