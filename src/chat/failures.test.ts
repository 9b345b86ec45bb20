/*
 * Checks which texts `failureCardFor` takes for a platform failure, with which kind and noun, and
 * that long texts which almost match do not hold it up. The rows mix both languages with stray
 * whitespace, a missing full stop and replies that merely quote a failure.
 */
import { expect, test } from 'vitest';
import { failureCardFor } from './failures';

test.each([
  ['لم يكتمل قراءة البريد الآن. أعد المحاولة بعد قليل.', 'failed', 'البريد'],
  [' لم يكتمل تنفيذ ملف في Drive الآن. أعد المحاولة بعد قليل\n', 'failed', 'ملف في Drive'],
  ['Sending email did not complete just now. Try again shortly', 'failed', 'email'],
  ['ملاحظة: لم يكتمل قراءة البريد الآن. أعد المحاولة بعد قليل.', undefined, ''],
  ['المزوّد رفض الطلب مؤقتًا لتجاوز الحصة.', 'quota', ''],
  ['المزوّد رفض الطلب مؤقتاً لتجاوز الحصة.', undefined, ''],
  ['استغرق الإجراء وقتًا أطول من المهلة، أعد المحاولة.', 'timeout', ''],
  ['قلت: The action took longer than the allowed time', undefined, ''],
  ['الخدمة غير مفعّلة على الخادم', 'disabled', ''],
  ['This request needs full edit permission.', 'role', ''],
  ['حسابك المربوط لا يمنح المواعيد، اربطه من جديد.', 'scope', 'المواعيد'],
  ['تحتاج صلاحية جديدة: صلاحية البريد انتهت أو أُلغيت', 'scope', 'البريد'],
  ['The account is linked. The Calendar permission expired', 'scope', 'Calendar'],
  ['Your account does not grant Sheets.', 'scope', 'Sheets'],
  ['كل شيء تمام.', undefined, ''],
])('«%s» is a failure of the kind %s', (text, kind, noun) => {
  // A row without a kind expects `undefined`, that is, no card.
  expect(failureCardFor(text)).toEqual(kind && { kind, noun });
});

test.each([['لا يمنح '], ['صلاحية '], ['The '], ['لم يكتمل قراءة '], [' الآن. أعد']])(
  '100,000 characters of «%s» are read at once',
  (part) => {
    // For example, «The » has 4 characters and is repeated 25,000 times: many beginnings, but no
    // ending that would complete a match.
    const start = performance.now();
    failureCardFor(`لم يكتمل قراءة ${part.repeat(100_000 / part.length)}`);
    expect(performance.now() - start).toBeLessThan(2000);
  },
);
