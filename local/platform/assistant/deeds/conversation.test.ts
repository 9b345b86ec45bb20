import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { TurnMessage } from '../../../../src/platform/chat-turn';
import { ammanDay } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import { READ_ALOUD } from '../../remarks';
import { servePlatform } from '../../test-server';
import { understand } from './understand';

const PHONE_SENDS = 8;

let folder: string;
let platform: Awaited<ReturnType<typeof servePlatform>>;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'platform-'));
  platform = await servePlatform({ data: join(folder, 'data.json') });
});

afterEach(async () => {
  platform.close();
  await rm(folder, { recursive: true });
});

/** Says one sentence after the other as a guest, whose page sends the last messages along, and gives the last answer. */
async function asGuest(sentences: string[], remarks: TurnMessage[] = []): Promise<string> {
  const said: TurnMessage[] = [];
  for (const command of sentences) {
    const question = { role: 'user' as const, content: command };
    const history = [...said, ...remarks, question].slice(-PHONE_SENDS);
    const answer = await platform.post('/api/vorla/guest-chat', { command, lang: 'ar', history });
    said.push(question, { role: 'assistant', content: (await answer.json()).reply });
  }
  return said.at(-1)?.content ?? '';
}

test('a guest’s list outlives the messages that it came of, and a yes takes what was offered', async () => {
  const sentences = ['بدنا بندورة كيلوين وخيار وربطة نعنع', 'وكمان طبق بيض', 'زيت زيتون', 'نعم', 'جبت الخيار', 'شكرا'];
  expect(await asGuest([...sentences, 'شيل النعنع من القائمة'])).toContain(
    'بقي على قائمتك: بندورة 2 كيلو، طبق بيض، زيت زيتون.',
  );
});

test('in a call a guest hears what is offered, and answers it', async () => {
  const inCall: TurnMessage[] = [{ role: 'user', content: READ_ALOUD }];
  expect(await asGuest(['ذكّرني بطلب الزبون'], inCall)).toMatch(/^متى أذكّرك.*\n«ذكّرني .*» أو «/);
  expect(await asGuest(['ذكّرني بطلب الزبون', 'بعد بكرا الساعة 9 الصبح'], inCall)).toMatch(
    /تذكير مرة واحدة: طلب الزبون \S+ 09:00 ص$/,
  );
});

test('what a guest asks for in the queue is not told as done', async () => {
  const answer = await platform.post('/api/vorla/guest-chat', {
    command: 'Add milk to the list',
    lang: 'en',
    history: [],
  });
  expect([answer.status, await answer.text()]).toEqual([422, expect.stringContaining('set in the chat')]);
});

test('a reminder that the app has already made is not made a second time', async () => {
  const cookie = await platform.register({
    name: 'Salma',
    businessName: 'Bakery',
    email: 'salma@example.com',
    password: 'seven loaves',
  });
  const day = dayAfter(ammanDay(), 7);
  const reminder = { action: 'chat_reminder', kind: 'once', runAt: `${day}T14:00:00.000Z`, note: 'dentist' };
  await platform.post('/api/automations', reminder, cookie);
  const answer = await (await platform.ask(`remind once: dentist ${day} at 5:00 pm`, 'm1', cookie)).text();
  expect(answer).toContain('already set');
  const { automations } = await (await platform.get('/api/automations', cookie)).json();
  expect(automations).toHaveLength(1);
});

test('of a long talk in which each message begins with «و», only the last ones are read again', () => {
  let reads = 0;
  const message = (role: 'user' | 'assistant', text: string) => ({
    role,
    get content() {
      reads++;
      return text;
    },
  });
  const talk = Array.from({ length: 200 }, () => [message('user', 'ورجعنا على البيت'), message('assistant', 'تمام.')]);
  understand({ command: 'وبعدين نمنا', lang: 'ar', history: talk.flat(), instructions: '' });
  expect(reads).toBeLessThan(60);
});
