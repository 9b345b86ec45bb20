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
