import { expect, test } from 'vitest';
import { recall } from './memory';
import { understand } from './understand';

const question = { lang: 'ar' as const, history: [], instructions: '' };

test.each([
  ['remember Lara is allergic to peanuts', 'Lara is allergic to peanuts'],
  ['remember that the door code is 4471', 'the door code is 4471'],
  ['احفظلي رقم عداد الكهربا 452178', 'رقم عداد الكهربا 452178'],
  ['تذكر ابو احمد عليه 12 دينار', 'ابو احمد عليه 12 دينار'],
])('«%s» is kept', (command, text) => {
  const { wishes, asks } = understand({ ...question, command }) ?? {};
  expect([asks, wishes]).toMatchObject([undefined, [{ given: { text } }]]);
});

const cards = [
  '• Lara is allergic to peanuts',
  '• the door code is 4471',
  '• رقم عداد الكهربا 452178',
  '• ابو احمد عليه 12 دينار',
];

test.each([
  ['what is Lara allergic to?', /^• Lara is allergic to peanuts$/],
  ["what's the door code", /^• the door code is 4471$/],
  ['شو رقم عداد الكهربا', /^• رقم عداد الكهربا 452178$/],
  ['كم على ابو احمد؟', /^• ابو احمد عليه 12 دينار$/],
  ['what is the rent of the flat?', undefined],
  ['كم باقي على امتحان عمر', undefined],
])('«%s» is answered from what was kept', async (command, told) => {
  const { reply } = (await recall({ ...question, command, cards })?.compose?.()) ?? {};
  expect(reply).toEqual(told && expect.stringMatching(told));
});

test('who owes money stands among what was kept', async () => {
  const { tell } = understand({ ...question, command: 'مين عليه مصاري؟' }) ?? {};
  expect(await tell?.({ ...question, command: '', cards })).toMatchObject({ result: { ar: cards[3] } });
});
