import { render } from 'lit-html';
import { expect, test } from 'vitest';
import { textLines } from './text-lines';

test.each([
  ['a phone number', 'اتصلي بالرقم +962 7 9123 4567 اليوم', '+962 7 9123 4567'],
  ['a phone number at home', 'رقمها 079 912 3456', '079 912 3456'],
  ['an address with its last stroke', 'الرابط https://example.com/a?b=1/ للاجتماع', 'https://example.com/a?b=1/'],
  ['the full stop after an address', 'افتح https://example.com.', '.https://example.com'],
  ['brackets below an Arabic line', 'Remind سامر\nوهذا سطر\n3 kg طماطم (5 JOD)', '(5 JOD)'],
  ['an Arabic list below an English line', 'Today:\n1. الطبيب', 'الطبيب .1'],
])('%s stands on screen as it is read', (_, text, seen) => {
  const place = document.createElement('div');
  document.body.replaceChildren(place);
  render(textLines(text), place);
  expect(onScreen(place)).toContain(seen);
});

/** The characters of each line from left to right, but Arabic words as they are written. */
function onScreen(place: HTMLElement): string {
  const lines = [...place.children].map((line) => {
    const words: { text: string; left: number }[] = [];
    const texts = document.createTreeWalker(line, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const node = texts.currentNode as Text;
      for (const { 0: text, index } of node.data.matchAll(/[\u0621-\u064a]+|./gs)) {
        const range = document.createRange();
        range.setStart(node, index);
        range.setEnd(node, index + text.length);
        words.push({ text, left: range.getBoundingClientRect().left });
      }
    }
    return words.sort((one, other) => one.left - other.left).map(({ text }) => text);
  });
  return lines.map((words) => words.join('')).join('\n');
}
