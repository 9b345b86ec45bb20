import { afterEach, expect, test } from 'vitest';
import { cleanToastMsg, safeErrMsg } from './failure-text';
import { t, useLang } from './language';

afterEach(() => useLang('ar'));

test('every error that the platform client words in Arabic has its English', () => {
  const files = import.meta.glob(['../../platform/*.ts', '!**/*.test.ts'], {
    query: '?raw',
    import: 'default',
    eager: true,
  });
  const worded = /(?:new PlatformError\([^'\n]*|failed: |SESSION_ENDED = |ASLEEP = )'([^']*[\u0600-\u06ff][^']*)'/g;
  const found = Object.values(files).flatMap((source) =>
    Array.from(String(source).matchAll(worded), ([, text]) => text),
  );
  expect(found.length).toBeGreaterThan(15);
  useLang('en');
  expect(found.filter((text) => safeErrMsg(text) === text)).toEqual([]);
});

test.each([
  ['تعذّر الحفظ — server said no', 'تعذّر الحفظ'],
  ['تعذّر الحفظ - server said no', 'تعذّر الحفظ'],
  ['أرسلته إلى e-mail', 'أرسلته إلى e-mail'],
  ['بقي لك — 30 دقيقة', 'بقي لك — 30 دقيقة'],
  ['Saved as draft', 'Saved as draft'],
  ['رد الخادم HTTP 502', 'ما اكتمل الإجراء هالمرة — تحقق من الاتصال ثم أعد المحاولة.'],
])('in Arabic the toast «%s» reads «%s»', (text, shown) => {
  expect(cleanToastMsg(text)).toBe(shown);
});

test('in English a toast keeps its text', () => {
  useLang('en');
  expect(cleanToastMsg('HTTP 502')).toBe('HTTP 502');
});

test.each([
  [new Error('البريد مسجّل'), 'البريد مسجّل', 'البريد مسجّل'],
  [{ message: 'Email already taken' }, undefined, 'Email already taken'],
  [new TypeError('Failed to fetch'), undefined, undefined],
  [new TypeError('network error'), undefined, undefined],
  [new Error('HTTP 0'), undefined, undefined],
  [{}, undefined, undefined],
  [new Error(''), undefined, undefined],
  [null, undefined, undefined],
  ['abc', 'abc', 'abc'],
])('%o is told in words that can be read', (error, arabic, english) => {
  expect(safeErrMsg(error, 'loginFailed')).toBe(arabic ?? t('loginFailed'));
  useLang('en');
  expect(safeErrMsg(error, 'loginFailed')).toBe(english ?? t('loginFailed'));
});
