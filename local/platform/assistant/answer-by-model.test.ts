import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ammanDay } from '../../../src/util/time';
import { dayAfter } from '../days';
import { serveModel } from '../test-model';
import { servePlatform } from '../test-server';

const salma = { name: 'Salma', businessName: 'Bakery', email: 'salma@example.com', password: 'seven loaves' };
const tomorrow = dayAfter(ammanDay(), 1);
type Call = [name: string, given: object];
const milk: Call = ['shopping_add', { items: [{ name: 'milk', qty: 1 }] }];
const call = (more = {}): Call => ['remind_once', { what: 'call Omar', day: tomorrow, time: '09:00', ...more }];

type Answer = Parameters<typeof serveModel>[0];

let folder: string;
let answer: Answer;
let model: Awaited<ReturnType<typeof serveModel>>;
let platform: Awaited<ReturnType<typeof servePlatform>>;
let cookie: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'platform-'));
  model = await serveModel((...asked) => answer(...asked));
  platform = await servePlatform({ data: join(folder, 'data.json'), model: { url: model.url, name: 'tiny' } });
  cookie = await platform.register(salma);
});

afterEach(async () => {
  vi.restoreAllMocks();
  platform.close();
  model.close();
  await rm(folder, { recursive: true });
});

interface Told {
  reply?: string;
  error?: string;
  receipts?: object[];
  professionButtons?: { prompt: string }[];
}

async function ask(command: string, more: object = {}): Promise<Told> {
  const message = { command, lang: 'en', conversationId: 'c1', ...more };
  const events = await (await platform.post('/api/vorla/assistant', message, cookie)).text();
  return JSON.parse(events.split('data: ').at(-1) ?? '{}');
}

/** What the account's list and reminders hold. */
async function kept(): Promise<string[]> {
  const read = async (path: string) => (await platform.get(path, cookie)).json();
  const { items } = await read('/api/vorla/household-shopping');
  const { automations } = await read('/api/automations');
  return [...items.map(({ name }: { name: string }) => name), ...automations.map(({ note }: { note: string }) => note)];
}

/** Calls these tools, and says this once it has their results. */
const calling =
  (calls: Call[], words = ''): Answer =>
  (_, messages) =>
    messages.some(({ role }) => role === 'tool') ? words : { calls };

test.each<[string, string, Call[], string, string, string[]]>([
  [
    'is done, and told by the platform',
    'We are out of milk, put it on the list! What else does a cake need?',
    [milk, milk],
    'I’ve added milk and sugar to your list. Eggs and flour.',
    'I added to your list: milk.\n\nEggs and flour.',
    ['milk'],
  ],
  [
    'is done at the hour that they have named',
    'I keep forgetting Omar, and have to call him tomorrow at 9 am',
    [call()],
    'Done!',
    'I will remind you tomorrow, Sunday at 9 am: call Omar.',
    ['call Omar'],
  ],
])('what the user has said %s', async (_, said, calls, words, told, records) => {
  answer = calling(calls, words);
  const { reply } = await ask(said);
  expect([reply?.replace(/ It comes while.*/, '').replace(/, \w+day /, ', Sunday '), await kept()]).toEqual([
    told,
    records,
  ]);
});

test.each<[string, string, Call]>([
  ['an hour', 'I keep forgetting Omar, and have to call him tomorrow', call()],
  ['the half of the day', 'I keep forgetting Omar, and have to call him tomorrow at 9', call()],
  ['a day', 'I keep forgetting Omar, and have to call him at 9 am', call()],
  ['a name', 'I keep forgetting my brother, and have to call him tomorrow at 9 am', call()],
  [
    'a rhythm',
    'I keep forgetting Omar, and have to call him at 9 am',
    ['remind_daily', { what: 'call Omar', time: '09:00' }],
  ],
  [
    'an amount',
    'The milk jug is empty, so that should go on our list!',
    ['shopping_add', { items: [{ name: 'milk', qty: 2 }] }],
  ],
])('%s that only the model names is offered, and done after a yes', async (_, said, given) => {
  answer = calling([given], 'It is done.');
  const { reply, professionButtons } = await ask(said);
  expect([reply, professionButtons, await kept()]).toEqual(['Shall I do this?', [expect.anything()], []]);
  await ask('yes');
  expect(await kept()).toHaveLength(1);
});

test('what the model has asked for is the user’s own word, and its answer is the model’s', async () => {
  answer = () => 'At what time?';
  await ask('I keep forgetting Omar, and have to call him tomorrow');
  answer = calling([call()]);
  expect((await ask('9 am')).receipts).toMatchObject([{ deed: 'remind_once', name: 'call Omar' }]);
});

test('a model says of nothing that it is done', async () => {
  answer = () => 'Sure! I’ve added milk to your list.';
  const said = 'The milk is gone again!';
  expect((await ask(said)).reply).toMatch(/^I have done nothing yet/);
  expect((await ask(said, { mode: 'task' })).error).toMatch(/^I have done nothing yet/);
  answer = () => 'Eggs and flour. I’ve added them to your list.';
  expect((await ask(said)).reply).toMatch(/^Eggs and flour.*\n\n.*changed nothing in your records/);
  // Where the rules know what is missing, they ask.
  answer = () => 'I’ll remind you!';
  expect(await ask('Remind me to call Omar')).toMatchObject({
    reply: expect.stringMatching(/^When shall I/),
    professionButtons: expect.anything(),
  });
});

test('what a feature refuses is told, and the rest is done', async () => {
  const past = dayAfter(ammanDay(), -1);
  answer = calling([call({ day: past }), milk]);
  const { reply, receipts } = await ask('I had to call Omar yesterday at 9 am, and we are out of milk');
  expect(reply).toBe('I added to your list: milk.\n\nThat time has passed. When shall I remind you?');
  expect(receipts).toHaveLength(1);
});

test('what was done is told though the model then says nothing, and is not done again', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(AbortSignal, 'timeout').mockReturnValue(AbortSignal.timeout(1500));
  answer = (_, messages) => (messages.some(({ role }) => role === 'tool') ? new Promise(() => {}) : { calls: [milk] });
  const message = { messageId: 'm1' };
  const said = 'The milk jug is empty, so that should go on our list!';
  const [first, second] = await Promise.all([ask(said, message), ask(said, message)]);
  expect([first.reply, second, await ask(said, message)]).toEqual(['I added to your list: milk.', first, first]);
  expect(await kept()).toEqual(['milk']);
});

test('a task is done or fails, and nobody is asked', async () => {
  answer = calling([milk, call()], 'NOT DONE: The hour is missing.');
  const said = 'We are out of milk, and I have to call Omar tomorrow';
  expect((await ask(said, { mode: 'task' })).reply).toMatch(
    /^I added to your list: milk\.\n\nThe hour is missing\.\n\nThis is set in the chat. Write there: “Remind me tomorrow/,
  );
  answer = calling([call()], 'I’ll remind you.');
  expect((await ask(said, { mode: 'task' })).error).toMatch(
    /^This is set in the chat. Write there: “Remind me tomorrow/,
  );
});

test('tools and pictures that a server refuses are left out, and tools for good', async () => {
  const headers = { 'Content-Type': 'image/png', Cookie: cookie };
  const upload = await fetch(`${platform.url}/api/vorla/files?name=a.png`, { method: 'POST', headers, body: 'A' });
  const { file } = await upload.json();
  await fetch(`${platform.url}${file.url}/picture`, { method: 'PUT', headers, body: 'small A' });
  answer = (_, messages, tools) => {
    if (tools) return { status: 400, body: '{"error":{"message":"tiny:latest does not support tools"}}' };
    return messages.some(({ content }) => Array.isArray(content)) ? { status: 500, body: '' } : 'A cat.';
  };
  expect(await ask('What is this?', { attachments: [file] })).toMatchObject({ reply: 'A cat.' });
  expect(await ask('And now?')).toMatchObject({ reply: 'A cat.' });
  expect(model.asked.map(({ tools }) => Boolean(tools))).toEqual([true, false, false, false, false]);
  // Then it learns which sentences the user can write.
  const told = model.asked.map(({ messages }) => JSON.stringify(messages[0]).includes('to the shopping list'));
  expect(told).toEqual([false, true, true, true, true]);
});

test('an expert and a guest get no tools', async () => {
  answer = () => 'Lentils.';
  await ask('Compare flours', { expertRun: true, mode: 'task' });
  await platform.post('/api/vorla/guest-chat', { command: 'What to cook?', lang: 'en', history: [] });
  expect(model.asked.map(({ tools }) => tools)).toEqual([undefined, undefined]);
});
