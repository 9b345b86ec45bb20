import { expect, test } from 'vitest';
import type { Question, Said } from '../question';
import { messagesFor } from './prompt';

const question: Question = { command: 'And now?', lang: 'en', instructions: '', history: [] };
const exchange = (n: number, length: number): Said[] => [
  { role: 'user', content: `question ${n}` },
  { role: 'assistant', content: `answer ${n} ${'x'.repeat(length)}` },
];

test('what is remembered keeps to its room: the newest cards whole, then the imported texts', async () => {
  const notebook = 'notebook '.repeat(3000);
  const cards = ['oldest', 'a'.repeat(2980), 'allergic to nuts'];
  const system = async (known: Partial<Question>) => (await messagesFor({ ...question, ...known }))[0]?.text ?? '';
  const [before, both] = [await system({}), await system({ cards, imports: notebook })];
  expect(both).toContain('allergic to nuts\nnot');
  expect(both).not.toContain('oldest');
  expect(both.length - before.length).toBeLessThan(3100);
});

test('a model that can call tools learns how people delete, which it can’t', async () => {
  const [system] = await messagesFor(question, true);
  expect(system?.text).toContain('\nDelete the reminder: …');
});

test('a long conversation loses its older half at once, and begins with the same words for the next questions', async () => {
  const all = Array.from({ length: 40 }, (_, n) => exchange(n, 500));
  const firstOf = async (length: number) =>
    (await messagesFor({ ...question, history: all.slice(0, length).flat() }))[1]?.text;
  const first = await Promise.all(all.map((_, place) => firstOf(place + 1)));
  // Of some twelve exchanges with room, half goes each time.
  expect(new Set(first).size).toBeLessThan(8);
  expect(first.at(-1)).toMatch(/^question 3\d$/);

  const long = await messagesFor({ ...question, history: [...exchange(1, 10), ...exchange(2, 9000)] });
  expect(long.map(({ text }) => text.slice(0, 10)).slice(1, 3)).toEqual(['question 2', 'answer 2 x']);
});

test('what comes along takes its room from the conversation before', async () => {
  const history = Array.from({ length: 10 }, (_, n) => exchange(n, 500)).flat();
  const cards = ['a'.repeat(2900)];
  const files = [{ name: 'contract.txt', mime: 'text/plain', path: 'package-lock.json' }];
  const long = await messagesFor({ ...question, command: 'x'.repeat(4000), cards, files, history }, true);
  expect(long.map(({ text }) => text).join('').length).toBeLessThan(13_000);
  expect(long.length).toBeGreaterThan(3);
});

test('beside a long message less is known of the user: the newest cards and the first tasks', async () => {
  const tasks = Array.from({ length: 20 }, (_, n) => `task ${n} ${'t'.repeat(90)}`);
  const known = {
    instructions: 'i'.repeat(2000),
    cards: ['c'.repeat(900), 'allergic to nuts'],
    imports: 'n'.repeat(3000),
    tasks,
  };
  const files = [{ name: 'contract.txt', mime: 'text/plain', path: 'package-lock.json' }];
  const told = await messagesFor({ ...question, ...known, command: 'x'.repeat(4000), files }, true);
  const all = told.map(({ text }) => text).join('');
  // The tools take their own room.
  expect(all.length).toBeLessThan(12_500);
  expect(all).toMatch(/allergic to nuts[\s\S]*open tasks: task 0/);
});

test('nobody speaks twice in a row, and the user begins', async () => {
  const [, ...said] = await messagesFor({
    ...question,
    history: [
      { role: 'assistant', content: 'Good morning' },
      { role: 'user', content: 'open room memory' },
      { role: 'user', content: 'Who are you?' },
      { role: 'assistant', content: '' },
    ],
  });
  expect(said).toHaveLength(1);
  expect(said[0]?.text).toMatch(/^open room memory\n\nWho are you\?\n\n\(It is \w+day, .*\n\nAnd now\?$/);
});

test('of a long file the model knows that it reads the beginning alone', async () => {
  const files = [{ name: 'contract.txt', mime: 'text/plain', path: 'package-lock.json' }];
  expect((await messagesFor({ ...question, files })).at(-1)?.text).toMatch(/^contract\.txt \(only its beginning\):\n/);
});
