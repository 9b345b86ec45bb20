import { expect, test } from 'vitest';
import page from '../../../index.html?raw';
import { packs, textIn, texts } from './index';

/** The keys whose two texts hold different tokens; their callers fill all of them. */
const OWN_TOKENS = ['automationCreated', 'goalStatusBlocker'];

const code = Object.values(import.meta.glob<string>(['/src/**/*.ts', '!/src/shell/strings/*', '!/src/**/*.test.ts'], { query: '?raw', import: 'default', eager: true })).join('\n');

/** Whether any caller fills a placeholder: one that is misspelt would stay in the text. */
const isFilled = (token: string) => new RegExp(`[{,]\\s*${token.slice(1, -1)}\\s*[:,}]`).test(code);

const tokensOf = (text: string) => (text.match(/\{[^}]*\}/g) ?? []).sort();

test('every text stands in both languages, whole and with the same placeholders', () => {
  const { ar, en } = packs();
  expect(Object.keys(ar).length).toBeGreaterThanOrEqual(2566);
  expect(Object.keys(en)).toEqual(Object.keys(ar));
  const faulty = Object.keys(texts).filter((key) => {
    const [inArabic = '', inEnglish = ''] = [ar[key], en[key]];
    const whole = [inArabic, inEnglish].every((one) => one.trim() !== '' && !/[\r\n]/.test(one));
    const [arabic, english] = [tokensOf(inArabic), tokensOf(inEnglish)];
    const filled = OWN_TOKENS.includes(key) || (String(arabic) === String(english) && arabic.every(isFilled));
    return !whole || !filled || [arabic, english].some((tokens) => new Set(tokens).size < tokens.length);
  });
  expect(faulty).toEqual([]);
});

test.each([
  [0, '0 تغيير بانتظار المزامنة', '0 changes waiting to sync'],
  [1, 'تغيير واحد بانتظار المزامنة', '1 change waiting to sync'],
  [2, 'تغييران بانتظار المزامنة', '2 changes waiting to sync'],
  [10, '10 تغييرات بانتظار المزامنة', '10 changes waiting to sync'],
  [11, '11 تغييراً بانتظار المزامنة', '11 changes waiting to sync'],
  [100, '100 تغيير بانتظار المزامنة', '100 changes waiting to sync'],
  [103, '103 تغييرات بانتظار المزامنة', '103 changes waiting to sync'],
])('the noun behind %s has the form that belongs there', (n, arabic, english) => {
  expect(['ar', 'en'].map((lang) => textIn('syncPending', lang, n).replace('{n}', `${n}`))).toEqual([arabic, english]);
});

test('every text that the page’s own markup names is there', () => {
  const named = Array.from(page.matchAll(/ data-i18n[a-z-]*="(.*?)"/g), ([, key]) => key);
  expect(named).toContain('menu');
  expect(named.filter((key) => !Object.hasOwn(texts, key ?? ''))).toEqual([]);
});

test('a family takes no key from another', async () => {
  const families = import.meta.glob<Record<string, object>>('./*.ts', { eager: true });
  const rows = Object.entries(families)
    .filter(([file]) => !/(index|text|forms)(\.test)?\.ts$/.test(file))
    .flatMap(([, family]) => Object.values(family).flatMap(Object.keys));
  expect(rows.filter((key, place) => rows.indexOf(key) !== place)).toEqual([]);
});

test('an unknown language reads Arabic, and an unknown key itself', () => {
  expect(textIn('save', 'fr')).toBe('حفظ');
  expect(textIn('save')).toBe('حفظ');
  expect(textIn('toString', 'en')).toBe('toString');
});
