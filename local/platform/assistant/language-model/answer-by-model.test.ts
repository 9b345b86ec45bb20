import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ammanDay } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import { serveModel } from '../../test-model';
import { servePlatform } from '../../test-server';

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
  expect(await kept()).toEqual([given[0] === 'shopping_add' ? 'milk' : 'call Omar']);
});

test('a yes in any words does what was offered, or what the model has asked', async () => {
  answer = calling([call()]);
  await ask('I keep forgetting Omar, and have to call him tomorrow');
  expect((await ask('Wait, later')).receipts).toBeUndefined();
  expect((await ask('That sounds good')).receipts).toMatchObject([{ name: 'call Omar' }]);
  answer = () => 'Friday, how nice! Shall I put “order the cake” on your tasks?';
  await ask('The party is on Friday!');
  answer = calling([['task_add', { title: 'order the cake', day: tomorrow }]]);
  expect((await ask('yes, for tomorrow')).receipts).toMatchObject([{ name: 'order the cake' }]);
});

test('the same thing at another hour takes the place of the last one, if the user says so', async () => {
  answer = calling([call()]);
  await ask('I keep forgetting Omar, and have to call him tomorrow at 9 am');
  answer = calling([call({ time: '11:00' })]);
  const said = 'Omar cannot talk so early, his mother visits him, and after her coffee suits us all better';
  const { reply, professionButtons } = await ask(said);
  expect(reply).toBe('Is this in place of the last one?');
  expect((await ask(professionButtons?.[0]?.prompt ?? '')).reply).toMatch(/ at 11 am: call Omar/);
  expect(await kept()).toEqual(['call Omar']);
});

test('a correction that names nothing means the last one, and nothing is recorded until the user says yes or no', async () => {
  const petrol = (amount: number): Call => ['expense_add', { amount, what: 'petrol' }];
  const spent = async () => {
    const { expenses } = await (await platform.get('/api/vorla/household-budget', cookie)).json();
    return expenses.map(({ amount }: { amount: number }) => amount);
  };
  await ask('I paid 85 JD for fuel');
  answer = calling([petrol(75)]);
  for (const said of ['Oh no wait, of the 85 they gave me 10 back', 'Hm, well'])
    expect((await ask(said)).reply).toBe('Is this in place of the last one?');
  expect(await spent()).toEqual([85]);
  await ask('Sure');
  expect(await spent()).toEqual([75]);
  // What is named meanwhile is another thing.
  await ask('Oh no wait, of the 85 they gave me 10 back');
  answer = calling([['expense_add', { amount: 3, what: 'bread' }]]);
  await ask('And the bread, by the way, has cost me 3 JD');
  expect((await spent()).toSorted()).toEqual([3, 75]);
});

test('who says yes to another hour has not said yes to the one that was offered', async () => {
  answer = calling([call()]);
  const said = 'I keep forgetting Omar, and have to call him tomorrow';
  for (const words of [said, 'Yes, but at 11 am']) expect((await ask(words)).reply).toBe('Shall I do this?');
  expect((await ask('Yes, that sounds good')).receipts).toHaveLength(1);
});

test('what is paid for every day takes no place', async () => {
  await ask('I paid 3 JD for a taxi yesterday');
  answer = calling([['expense_add', { amount: 4, what: 'taxi' }]]);
  expect((await ask('Crazy, the taxi home was 4 JD today, put it down')).reply).toMatch(/^Noted 4 JD: taxi/);
});

test('what people only tell is offered, below the answer to their question', async () => {
  answer = calling([['shopping_add', { items: [{ name: 'tomatoes' }] }]], 'Shakshuka.');
  const { reply } = await ask('My husband has brought tomatoes, what can I cook with them?');
  expect([reply, await kept()]).toEqual(['Shakshuka.\n\nShall I do this?', []]);
});

test.each([
  '<tool_call>\n{"name": "shopping_add", "arguments": {"items": [{"name": "milk"}]}}\n</tool_call>',
  'Sure!\n```json\n{"name": "shopping_add", "parameters": {"items": [{"name": "milk"}]}}\n```',
  '[TOOL_CALLS][{"name": "shopping_add", "arguments": {"items": [{"name": "milk"}]}}]',
  '<function=shopping_add>{"items": [{"name": "milk"}]}</function>',
  '<|python_tag|>{"type": "function", "function": {"name": "shopping_add", "parameters": {"items": [{"name": "milk"}]}}}',
])('a call that is written as text is done: %s', async (written) => {
  answer = (_, messages) => (messages.some(({ role }) => role === 'tool') ? '' : written);
  expect((await ask('The milk jug is empty, that should go on our list!')).reply).toBe('I added to your list: milk.');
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
  expect((await ask('What a long week!')).reply).toMatch(/your list\.\n\n.*changed nothing in your records/);
  // What the rules have heard as well, they offer.
  expect((await ask(said)).reply).toMatch(/^(?:Do you mean|Shall I do) this\?$/);
  expect((await ask(said, { mode: 'task' })).error).toMatch(/^(?:Do you mean|Shall I do) this/);
  // At a second word many a model calls.
  answer = (last, ...more) => (last.endsWith(said) ? 'I’ve added milk!' : calling([milk])(last, ...more));
  expect((await ask(said)).reply).toBe('I added to your list: milk.');
  // Where that fails, the first answer is still one.
  answer = (last) => (last.endsWith('week!') ? 'I’ve added milk!' : { status: 429, body: '' });
  expect((await ask('What a long week!')).reply).toMatch(/^I’ve added milk!/);
  // Where the rules know what is missing, they ask.
  answer = () => 'I’ll remind you!';
  expect(await ask('Remind me to call Omar')).toMatchObject({
    reply: expect.stringMatching(/^When shall I/),
    professionButtons: expect.anything(),
  });
  // However the model words it.
  answer = () => 'Consider it done.';
  expect((await ask('Remind me to call Omar')).reply).toMatch(/^Consider it done.\n\nWhen shall I/);
  expect((await ask('Please book a table for two')).reply).toMatch(/^Consider it done.\n\n.*has done nothing/);
  answer = () => 'Siddhartha.';
  expect((await ask('Book titles like The Alchemist')).reply).toBe('Siddhartha.');
  // At the second word it may ask what it needs.
  answer = (last) => (last.endsWith(said) ? 'I’ve added milk!' : 'How many bottles?');
  expect((await ask(said)).reply).toBe('How many bottles?');
});

test('a text that was asked for stays whole', async () => {
  answer = () => 'لقد سجّلت الموعد عندي.';
  const command = 'Translate to Arabic: I have noted the appointment';
  for (const more of [{}, { mode: 'task' }])
    expect((await ask(command, more)).reply).toMatch(/^لقد سجّلت الموعد عندي\./);
  // Nobody asks the model to do what the text only says.
  expect(model.asked).toHaveLength(2);
  // Without the words that let the app offer a new skill.
  answer = () => 'لا أستطيع النوم.';
  expect((await ask('Translate to Arabic: I can’t sleep')).reply).toBe('لا\u00a0أستطيع النوم.');
});

test('nothing is said below a letter that tells of deeds', async () => {
  const letter = `Dear Mr Haddad,\nI have added the invoice, and will remind you on Monday.\nThank you for ${'everything '.repeat(4)}`;
  answer = () => letter;
  expect((await ask('Write to Mr Haddad about the invoice')).reply).toBe(letter.trim());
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
  answer = () => 'Sorry, I can’t book tables.';
  expect((await ask('Book a table for two tonight', { mode: 'task' })).error).toMatch(/^Nothing has happened/);
  expect((await ask('Send Ahmad the price list', { mode: 'task' })).error).toMatch(/^Nothing has happened/);
  expect((await ask('حوّل 20 دينار لحساب أحمد', { mode: 'task' })).error).toMatch(/^Nothing has happened/);
  answer = () => '14.2';
  expect((await ask('حوّل 20 دولار لدينار', { mode: 'task' })).reply).toBe('14.2');
  answer = () =>
    'Fresh bread from six in the morning, warm biscuits at ten, and on Fridays our cheese pies. Come and taste them!';
  expect((await ask('Post for Instagram about my bakery', { mode: 'task' })).reply).toMatch(/^Fresh/);
  answer = () => 'Which print shop do you mean?';
  expect((await ask('Have the flyers printed', { mode: 'task' })).error).toBe('Which print shop do you mean?');
});

test.each([
  [400, 'Function calling is not enabled for models/tiny'],
  [500, 'Value is not callable: null at row 62'],
  [422, 'Extra inputs are not permitted'],
])('a server that refuses tools with %i, "%s" is asked without them', async (status, message) => {
  answer = (_, _messages, tools) => (tools ? { status, body: JSON.stringify({ error: { message } }) } : 'A cake.');
  expect(await ask('What do I bake?')).toMatchObject({ reply: 'A cake.' });
});

test('a server that is busy is not asked again at once', async () => {
  answer = () => ({ status: 429, body: '' });
  await ask('What do I bake?');
  expect(model.asked).toHaveLength(1);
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
