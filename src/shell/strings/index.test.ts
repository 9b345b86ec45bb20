import { expect, test } from 'vitest';
import { lookUp, packs, texts } from './index';

/** The keys whose two texts hold different tokens; their callers fill all of them. */
const OWN_TOKENS = ['automationCreated', 'goalStatusBlocker'];

const tokensOf = (text: string) => (text.match(/\{[^}]*\}/g) ?? []).sort();

test('every text stands in both languages, whole and with the same placeholders', () => {
  const { ar, en } = packs();
  expect(Object.keys(ar)).toHaveLength(2566);
  expect(Object.keys(en)).toEqual(Object.keys(ar));
  const faulty = Object.entries(texts).filter(([key, text]) => {
    const whole = [text.ar, text.en].every((one) => one.trim() !== '' && !/[\r\n]/.test(one));
    const tokens = [tokensOf(text.ar), tokensOf(text.en)].map(String);
    return !whole || (tokens[0] !== tokens[1] && !OWN_TOKENS.includes(key));
  });
  expect(faulty).toEqual([]);
});

test('a family takes no key from another', async () => {
  const families = import.meta.glob<Record<string, object>>('./*.ts', { eager: true });
  const rows = Object.entries(families)
    .filter(([file]) => !/(index|text)(\.test)?\.ts$/.test(file))
    .flatMap(([, family]) => Object.values(family).flatMap(Object.keys));
  expect(rows).toHaveLength(new Set(rows).size);
});

test('an unknown language reads Arabic, and an unknown key itself', () => {
  expect(lookUp('save', 'fr')).toBe('حفظ');
  expect(lookUp('save')).toBe('حفظ');
  expect(lookUp('toString', 'en')).toBe('toString');
});
