import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { tutorPrompt } from '../../../../src/support/learning/tutor';
import { serveModel, wordsOf } from '../../test-model';
import { cookieOf, servePlatform } from '../../test-server';

const salma = { name: 'Salma', businessName: 'Bakery', email: 'salma@example.com', password: 'seven loaves' };
const omar = { name: 'Omar', businessName: 'Garage', email: 'omar@example.com', password: 'four wheels' };
const ASSISTANT = '/api/vorla/assistant';

let folder: string;
let answer: Parameters<typeof serveModel>[0];
let model: Awaited<ReturnType<typeof serveModel>>;
let platform: Awaited<ReturnType<typeof servePlatform>>;
let cookie: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'platform-'));
  answer = () => 'Try lentils.';
  model = await serveModel((...asked) => answer(...asked));
  const settings = { url: model.url, key: 'secret key', name: 'tiny' };
  platform = await servePlatform({ data: join(folder, 'data.json'), model: settings, admin: omar });
  cookie = await platform.register(salma);
});

afterEach(async () => {
  vi.restoreAllMocks();
  platform.close();
  model.close();
  await rm(folder, { recursive: true });
});

async function ask(command: string, more: object = {}): Promise<string> {
  return (await platform.post(ASSISTANT, { command, lang: 'en', conversationId: 'c1', ...more }, cookie)).text();
}

async function upload(name: string, type: string, body: string) {
  const headers = { 'Content-Type': type, Cookie: cookie };
  const sent = await fetch(`${platform.url}/api/vorla/files?name=${name}`, { method: 'POST', headers, body });
  return (await sent.json()).file;
}

test('the model is told what the account has, and what a message brings along, also for the next question', async () => {
  await platform.send('PATCH', '/api/auth/profile', cookie, { professions: ['Baker'] });
  await platform.post('/api/memory/items', { text: 'Allergic to nuts' }, cookie);
  await platform.post('/api/vorla/user-tasks', { title: 'Some day' }, cookie);
  await platform.post('/api/vorla/user-tasks', { title: 'Order flour', date: '2030-01-02' }, cookie);
  const list = await upload('list.txt', 'text/plain', 'Flour, yeast');
  const plan = await upload('plan.pdf', 'application/pdf', '%PDF');

  expect(
    await ask('Is it all?', { attachments: [list, plan], replyText: 'For bread…', instructions: 'Be brief.' }),
  ).toContain('Try lentils.');
  await ask('And salt?');
  const [first, second] = model.asked.map(({ messages }) => messages);
  const told = wordsOf(first?.[0]);
  for (const part of ['Be brief.', 'jordanian', 'Baker', 'Allergic to nuts', 'Order flour 2030-01-02; Some day']) {
    expect(told).toContain(part);
  }
  expect(wordsOf(first?.[1])).toMatch(
    /^\(.*«For bread…»\)\n\nlist\.txt:\nFlour, yeast\n\n.*plan\.pdf.*\n\n\(It is .*\n\nIs it all\?$/,
  );
  expect(second?.map(wordsOf)).toMatchObject([
    expect.not.stringContaining('Be brief.'),
    expect.stringMatching(/«For bread…».*Flour, yeast.*Is it all\?$/s),
    'Try lentils.',
    expect.stringMatching(/And salt\?$/),
  ]);
  expect(model.asked[0]?.authorization).toBe('Bearer secret key');
});

test('an expert is told nothing of the user until they allow it', async () => {
  await platform.post('/api/memory/items', { text: 'Allergic to nuts' }, cookie);
  await platform.send('PATCH', '/api/auth/profile', cookie, { professions: ['Baker'] });
  const step = { expertRun: true, mode: 'task', instructions: 'Be brief.' };
  await ask('Compare flours', step);
  await platform.send('PATCH', '/api/vorla/expert-consent', cookie, { granted: true });
  await ask('Compare flours', step);
  const [before, after] = model.asked.map(({ messages }) => wordsOf(messages[0]));
  expect(before).not.toMatch(/Baker|brief|nuts|Salma/);
  expect(after).toMatch(/brief.*Baker.*Salma/s);
  expect(after).not.toContain('nuts');
});

test('a guest’s question goes out once', async () => {
  const history = [
    { role: 'user', content: 'Hello' },
    { role: 'assistant', content: 'Hi' },
    { role: 'user', content: 'How are you?' },
  ];
  await platform.post('/api/vorla/guest-chat', { command: 'How are you?', lang: 'en', history });
  const [system, ...said] = model.asked[0]?.messages ?? [];
  expect(wordsOf(system)).toMatch(/• One-time reminder\n.*\nremind once: .* \d{4}-\d\d-\d\d 09:00\n/);
  expect(said.map(wordsOf)).toEqual(['Hello', 'Hi', expect.stringMatching(/^\(It is .*\n\nHow are you\?$/)]);
});

test('who signs up goes on with the conversation that they began as a guest', async () => {
  const said = [
    ['user', 'Where is Petra?'],
    ['assistant', 'In Jordan.'],
    ['user', 'list.txt'],
  ];
  const changes = said.map(([role, text], place) => ({
    kind: 'message',
    op: 'upsert',
    clientId: `m${place}`,
    data: { conversationClientId: 'c1', role, text, createdAt: `2024-05-08T10:00:0${place}.000Z` },
  }));
  await platform.post('/api/vorla/sync/push', { deviceId: 'phone', changes }, cookie);
  await ask('How old is it?', { messageId: 'q1' });
  await ask('And who built it?', { messageId: 'q2' });
  const before = ['Where is Petra?', 'In Jordan.', expect.stringMatching(/^(\(It is .*\n\n)?How old is it\?$/)];
  expect(model.asked.map(({ messages }) => messages.slice(1).map(wordsOf))).toEqual([
    before,
    [...before, 'Try lentils.', expect.stringMatching(/^\(It is .*\n\nAnd who built it\?$/)],
  ]);
});

test('the newest photo is seen, also by the next question, until the server refuses it or it is deleted', async () => {
  const show = async (photo: { id: string; url: string }, picture: string) => {
    const headers = { Cookie: cookie };
    await fetch(`${platform.url}${photo.url}/picture`, { method: 'PUT', headers, body: picture });
  };
  const photos = [await upload('a.png', 'image/png', 'A'), await upload('b.png', 'image/png', 'B')];
  await show(photos[0], 'small A');
  await show(photos[1], 'small B');
  const seen = () =>
    model.asked
      .splice(0)
      .map(({ messages }) =>
        messages
          .flatMap(({ content }) =>
            typeof content === 'string' ? [] : content.flatMap(({ image_url }) => image_url?.url.split(',')[1] ?? []),
          )
          .map((data) => Buffer.from(data, 'base64').toString()),
      );
  await ask('What is this?', { attachments: [photos[0]] });
  await ask('Which colour?');
  await ask('And this?', { attachments: [photos[1]] });
  expect(seen()).toEqual([['small A'], ['small A'], ['small B']]);

  answer = (_, messages) =>
    messages.some(({ content }) => Array.isArray(content)) ? { status: 500, body: '' } : 'Blue';
  expect(await ask('Which colour?')).toContain('Blue');
  expect(seen()).toEqual([['small B'], []]);
  await platform.send('DELETE', `/api/vorla/files/${photos[1].id}`, cookie);
  await ask('And now?');
  expect(seen()).toEqual([['small A'], []]);
});

test('a file that another phone has put into the conversation goes along with the question about it', async () => {
  const file = await upload('list.txt', 'text/plain', 'flour and salt');
  const data = { conversationClientId: 'c1', role: 'user', text: 'list.txt', createdAt: new Date().toISOString() };
  const change = { kind: 'message', op: 'upsert', clientId: 'm1', data: { ...data, attachments: [file] } };
  await platform.post('/api/vorla/sync/push', { deviceId: 'phone', changes: [change] }, cookie);
  await ask('What is missing?', { messageId: 'q1' });
  await ask('Anything else?', { messageId: 'q2' });
  const told = model.asked.map(({ messages }) => messages.slice(-1).map(wordsOf).join().includes('flour and salt'));
  expect(told).toEqual([true, false]);
});

test('the local rules leave to the model what it knows better', async () => {
  const questions = [
    'شو بتعرف عن البترا؟',
    'What do you know about medicine?',
    'ترجمة',
    'شكراً كثير',
    'Write an apology for being late tomorrow',
    'اكتب إعلان عرض',
    tutorPrompt('جمع المذكر السالم', 'beginner', false),
  ];
  for (const question of questions) expect(await ask(question)).toContain('lentils');
  const words = ['Send me a sample mail', 'كيف أرسل رسالة بالبريد؟', 'أرسلت المدرسة رسالة، فاكتب الرد عليها'];
  for (const task of words) expect(await ask(task, { mode: 'task' })).toContain('lentils');
  await platform.post('/api/google/connect', { need: 'gmail.send' }, cookie);
  expect(await ask('ابعث ليوسف رسالة', { mode: 'task' })).toContain('"requests":[{');
  const { sections } = await (await platform.get('/api/vorla/guide')).json();
  expect(await ask(sections.at(-1).services[0].example)).not.toContain('lentils');
  expect(await ask('What do you know about me?')).toContain('nothing else in my memory');
});

test.each([
  ['a refused key', { status: 401, body: 'Wrong: secret key, timeout' }, 'LOCAL_MODEL_KEY'],
  ['an unknown model', { status: 404, body: 'no such model' }, 'LOCAL_MODEL_NAME'],
  ['a page for people', { body: '<html>' }, 'LOCAL_MODEL_URL'],
  ['a model that is not ready', { status: 503, body: 'loading' }, 'still loading'],
  ['thoughts alone', '<think>Hm', 'Ask again'],
])('%s is told in one sentence, and the server’s words in the terminal without the key', async (_, given, sentence) => {
  const told = vi.spyOn(console, 'error').mockReturnValue();
  answer = () => given;
  const events = await ask('And now?');
  expect(events).toMatch(new RegExp(`event: error\ndata: {"error":".*${sentence}`));
  expect(events).not.toMatch(/timeout|network/i);
  expect(told).toHaveBeenCalledOnce();
  expect(String(told.mock.lastCall)).not.toContain('secret');
});

test('an answer that the server cut says so, and a missing server is named', async () => {
  answer = () => ({ body: JSON.stringify({ choices: [{ message: { content: 'First' }, finish_reason: 'length' }] }) });
  expect(await ask('Tell me all')).toContain('"First…"');
  model.close();
  vi.spyOn(console, 'error').mockReturnValue();
  expect(await ask('And now?')).toContain('Start it, or correct LOCAL_MODEL_URL');
});

test('an administrator can switch the model off', async () => {
  expect(await (await platform.get('/api/auth/me', cookie)).json()).toMatchObject({
    ai: { configured: true, model: 'tiny', missingKeys: { provider: [] } },
  });
  const admin = cookieOf(await platform.post('/api/auth/login', omar));
  await platform.send('PATCH', '/api/vorla/providers/model', admin, { enabled: false });
  expect(await ask('And now?')).toContain('I can remind you');
});
