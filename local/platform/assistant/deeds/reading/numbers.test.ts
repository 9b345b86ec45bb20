import { expect, test } from 'vitest';
import { numberAt } from './numbers';
import { wordsOf } from './words';

test.each([
  ['12,5', 12.5, 1],
  ['٣ ونص كيلو', 3.5, 2],
  ['تسعه ونص', 9.5, 2],
  ['أربعة وعشرين دينار', 24, 2],
  ['ميه وثمانين دينار', 180, 2],
  ['الف وتسعميه وخمسه وخمسين', 1955, 4],
  ['ثلاث الاف وميتين', 3200, 3],
  ['خمسة إلا ربع', 4.75, 3],
  ['خمسة ستة', 5, 1],
  ['ثلاثة وواحد', 3, 1],
  ['twenty three seventy five', 23, 2],
  ['two hundred and fifty JD', 250, 4],
  ['one and a half', 1.5, 4],
  ['five and six', 5, 1],
])('«%s» begins with %d, in %d words', (said, value, length) => {
  expect(numberAt(wordsOf(said))).toEqual({ value, length });
});

test('what joins figures otherwise is no number', () => {
  for (const said of ['17/1', '9:30', '2027-01-03', 'خبز', 'constructor'])
    expect(numberAt(wordsOf(said))).toBeUndefined();
});
