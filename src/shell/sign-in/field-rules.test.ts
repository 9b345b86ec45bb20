import { afterEach, expect, test, vi } from 'vitest';
import { validateProfileEmail, validateProfileName, validBirthDate } from './field-rules';

afterEach(() => vi.useRealTimers());

test.each([
  ['  ليان ', null],
  ['   ', 'nameEmpty'],
  [` ${'ا'.repeat(100)} `, null],
  ['ا'.repeat(101), 'nameTooLong'],
])('the name "%s": %s', (name, wrong) => {
  expect(validateProfileName(name)).toBe(wrong);
});

test.each([
  [' layan@example.com ', true],
  ['ليان@مثال.شركة', true],
  ['layan@example', false],
  ['layan@.com', false],
  ['lay an@example.com', false],
  ['layan@\u00a0example.com', false],
  ['layan@home@example.com', false],
  ['', false],
])('the e-mail "%s" is valid: %s', (email, valid) => {
  expect(validateProfileEmail(email)).toBe(valid ? null : 'emailInvalid');
});

test.each([
  [' 2024-02-29 ', true],
  ['2023-02-29', false],
  ['1900-01-01', true],
  ['1899-12-31', false],
  ['2000-1-1', false],
  ['2024-06-15', true],
  ['2024-06-16', false],
  ['', false],
])('somebody can be born on "%s": %s', (day, valid) => {
  vi.useFakeTimers({ now: Date.parse('2024-06-15T23:59:00Z') });
  expect(validBirthDate(day)).toBe(valid);
});
