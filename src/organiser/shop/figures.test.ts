import { expect, test } from 'vitest';
import { featureOption, insurancePolicy } from '../../store/records/shop';
import { sameCoverage, shpBestPricedOption, shpSpecNames, typedSpecs } from './figures';

test('specs are read line by line, up to the first colon', () => {
  expect(typedSpecs('اللون: أحمر\n\n  Weight \nSize: 10: cm\n: blue\nالضمان:')).toEqual([
    { name: 'اللون', value: 'أحمر' },
    { name: 'Weight', value: null },
    { name: 'Size', value: '10: cm' },
    { name: 'الضمان', value: null },
  ]);
});

test('the best price is the lowest that was named, 0 among them, and each spec has one row', () => {
  const options = [
    { price: null, specs: typedSpecs('RAM: 4') },
    { price: 9, specs: typedSpecs('لون: أحمر\nRAM: 6') },
    { price: 0 },
    { price: 0 },
  ].map(featureOption);
  expect(shpBestPricedOption({ options })).toBe(options[2]);
  expect(shpBestPricedOption({ options: options.slice(0, 1) })).toBeUndefined();
  expect(shpSpecNames({ options })).toEqual(['RAM', 'لون']);
});

/** By the year the first of these are 300, 320 and 360. */
test.each([
  ['yearly 300, half_yearly 160, monthly 30', 'yearly 300'],
  ['yearly 330, half_yearly 160, monthly 30', 'half_yearly 160'],
  ['yearly 399.6, monthly 33.3', 'yearly 399.6'],
  ['other 10, yearly 300, yearly 0', 'yearly 300'],
  ['other 10, other 20', undefined],
])('of the policies %s the cheapest is %s', (entries, cheapest) => {
  const policies = entries.split(', ').map((entry) => {
    const [period, price] = entry.split(' ');
    return insurancePolicy({ insurer: entry, coverage: { fire: true }, period, price: Number(price) });
  });
  expect(sameCoverage(policies).map((group) => group.cheapest?.insurer)).toEqual([cheapest]);
});

test('only policies of the same coverage compare, and none without a price is the cheapest', () => {
  const policies = [
    { insurer: 'بلا سعر', coverage: { theft: true, third_party: true } },
    { insurer: 'A', coverage: { third_party: true, theft: true }, price: 300 },
    { insurer: 'B', coverage: { third_party: true, theft: true, fire: true }, price: 10 },
    { insurer: 'C', coverage: { third_party: true, theft: true }, price: 250 },
    { insurer: 'D', coverage: { third_party: true, theft: true }, price: 250 },
  ].map(insurancePolicy);
  expect(sameCoverage(policies)).toEqual([
    { signature: 'third_party,theft', isCompared: true, cheapest: policies[3] },
    { signature: 'third_party,theft,fire', isCompared: false, cheapest: policies[2] },
  ]);
  expect(sameCoverage(policies.slice(0, 1))).toMatchObject([{ cheapest: undefined }]);
});
