/*
 * Checks the nested parts of shop records, which are built anew from their named keys, and the
 * exact fields of a profile.
 */
import { expect, test } from 'vitest';
import { featureOption, insurancePolicy, shopProfile } from './shop';

test('an option keeps 30 details, counted without the nameless ones', () => {
  const named = Array.from({ length: 40 }, (_, index) => ({ name: ` n${index} `, value: index, unit: 'cm' }));
  const { specs } = featureOption({ specs: [{ name: ' ' }, { value: 1 }, 'text', ...named] });
  expect(specs).toHaveLength(30);
  // The three nameless entries in front don't use up places. The name is trimmed, 0 is written out
  // as text and `unit` is gone.
  expect(specs[0]).toStrictEqual({ name: 'n0', value: '0' });
});

test.each([
  [{ theft: true, fire: 'true', flood: true }, true],
  [[true], false],
  [undefined, false],
])('a policy with the coverage %j has all six flags and no other', (coverage, theft) => {
  // The text 'true' doesn't count as true, `flood` has no row, and a list is no record.
  expect(insurancePolicy({ coverage }).coverage).toStrictEqual({
    third_party: false,
    comprehensive: false,
    theft,
    fire: false,
    roadside: false,
    agency_repair: false,
  });
});

test('the profile has no id', () => {
  expect(Object.keys(shopProfile(null))).toEqual(['sizes', 'colors', 'styles', 'budget', 'notes', 'updatedAt']);
});
