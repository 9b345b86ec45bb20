import { expect, test } from 'vitest';
import { isEitherAmount, typedAmount } from './number';

test.each([
  ['', null],
  ['  ', null],
  ['12', 12],
  ['12.5', 12.5],
  ['12,5', 12.5],
  ['12،5', 12.5],
  ['١٢٫٥', 12.5],
  ['١٫٢٥٠', 1.25],
  ['۱۲', 12],
  ['1,250', 1250],
  ['\u2067٢,٢٥٠\u2069', 2250],
  ['١٬٢٥٠٫٧٥', 1250.75],
  ['1,250.75', 1250.75],
  ['1.250,75', 1250.75],
  ['1,250,000', 1250000],
  ['1.250.000', 1250000],
  ['1.250', 1.25],
  ['0,250', 0.25],
  ['-3', -3],
  ['.5', 0.5],
  ['12 دينار', undefined],
  ['1,2,3', undefined],
  ['12.5.1', undefined],
  ['1e5', undefined],
  ['--1', undefined],
])('the amount in “%s”', (typed, amount) => expect(typedAmount(typed)).toBe(amount));

test.each([
  ['٢,٢٥٠', true],
  ['2،250 ', true],
  ['2.250', false],
  ['٢٬٢٥٠', false],
  ['2٫250', false],
  ['0,250', false],
  ['12,5', false],
  ['1,250,000', false],
  ['1,250.5', false],
])('the comma in “%s” may mean either: %s', (typed, either) => expect(isEitherAmount(typed)).toBe(either));
