/*
 * Feeds a textarea a row of dictation results, with at most one edit after the first, and compares
 * the final text. Each result holds the whole dictation so far, so it replaces the earlier one
 * instead of adding to it.
 */
import { expect, test } from 'vitest';
import { dictateInto } from './dictated-text';

interface Case {
  name: string;
  written: string;
  results: string[];
  /** What the user does between the first result and the others. */
  edit?: (text: string) => string;
  expected: string;
}

test.each<Case>([
  {
    name: 'follows the text that is there',
    written: 'ذكّرني',
    results: ['بموعد', 'بموعد Zoom'],
    expected: 'ذكّرني بموعد Zoom',
  },
  { name: 'adds no second space', written: 'ذكّرني ', results: ['بموعد'], expected: 'ذكّرني بموعد' },
  { name: 'begins an empty text', written: '', results: ['بموعد', 'موعد'], expected: 'موعد' },
  {
    name: 'leaves an edit before it',
    written: 'ذكرني',
    results: ['بموعد', 'بموعد غدًا'],
    // This change ends before the dictated part, whose place moves along by the difference in
    // length.
    edit: (text) => text.replace('ذكرني', 'لا تنسَ أن تذكّرني'),
    expected: 'لا تنسَ أن تذكّرني بموعد غدًا',
  },
  {
    name: 'leaves what is written after it',
    written: '',
    results: ['اجتماع', 'اجتماع Zoom الثلاثاء'],
    edit: (text) => `${text}!`,
    expected: 'اجتماع Zoom الثلاثاء!',
  },
  {
    name: 'keeps a correction, and adds only further words',
    written: '',
    results: ['اجتماع زوم', 'اجتماع زوم يوم الثلاثاء'],
    // The two words heard so far become the user's own, so only words three and four of the next
    // result are written.
    edit: (text) => text.replace('زوم', 'Zoom'),
    expected: 'اجتماع Zoom يوم الثلاثاء',
  },
  {
    name: 'brings nothing back that was deleted',
    written: 'قديم',
    results: ['خطأ كبير', 'خطأ كبير والآن الصحيح'],
    edit: () => '',
    expected: 'والآن الصحيح',
  },
])('dictation $name', ({ written, results: [first = '', ...further], edit, expected }) => {
  const field = document.createElement('textarea');
  field.value = written;
  const write = dictateInto(field);
  write(first);
  // Setting the value fires no input event; the edit is found at the next result, by comparing
  // texts.
  if (edit) field.value = edit(field.value);
  for (const result of further) write(result);
  expect(field.value).toBe(expected);
});
