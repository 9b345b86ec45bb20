/*
 * Sends whole requests to a served platform to pin down when a command counts as done, failed or
 * still waiting, and what the activity log then shows. Each test gets a new temporary folder and a
 * platform whose data file lies in it. A restart opens that same file again, so an account and its
 * cookie outlive it while a model is brought in or work is broken off. Commands mostly go through
 * one helper that returns the raw answer, where an "error" or a "reply" field tells failure from
 * success.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { serveModel } from './test-model';
import { servePlatform } from './test-server';

const salma = { name: 'Salma', businessName: 'Bakery', email: 'salma@example.com', password: 'seven loaves' };
const PREPARE = '[خبير: خبير بحث]\nالمهمة: Book a table\nالخطوة المطلوبة (نفّذ هذه الخطوة فقط): حلّل: Book a table';
/**
 * The replaced prefix occurs once, in the step's line, so the two commands differ just in whether
 * the step is to analyse or to act.
 */
const CARRY_OUT = PREPARE.replace('حلّل: ', 'نفّذ الطلب المطلوب فعلاً: ');

let folder: string;
let platform: Awaited<ReturnType<typeof servePlatform>>;
let model: Awaited<ReturnType<typeof serveModel>> | undefined;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'platform-'));
  platform = await servePlatform({ data: join(folder, 'data.json') });
});

afterEach(async () => {
  platform.close();
  model?.close();
  // Cleared so that the next test, which begins without a model, does not close this one a second
  // time.
  model = undefined;
  await rm(folder, { recursive: true });
});

async function restart(answer?: Parameters<typeof serveModel>[0]) {
  platform.close();
  // Without an answer function this leaves the model undefined, and the platform comes up with
  // none.
  model = answer && (await serveModel(answer));
  platform = await servePlatform({ data: join(folder, 'data.json'), model });
}

/** As the queue and the experts send it. */
async function carryOut(command: string, cookie?: string, more: object = {}): Promise<string> {
  // The cookie picks the route. A guest's request leaves out `more`, so an `expertRun` flag never
  // reaches the guest route and the command's words alone must decide there.
  const answer = cookie
    ? await platform.post('/api/vorla/assistant', { command, lang: 'en', mode: 'task', ...more }, cookie)
    : await platform.post('/api/vorla/guest-chat', { command, lang: 'en', history: [] });
  return answer.text();
}

test.each(['a guest', 'an account'])(
  'what nobody can do for %s fails, and says that nothing has happened',
  async (who) => {
    const cookie = who === 'an account' ? await platform.register(salma) : undefined;
    const step = { expertRun: true };
    expect(await carryOut('Book a table', cookie)).toMatch(/"error":"Nothing has happened/);
    expect(await carryOut('Send a mail to Omar and book a table', cookie)).toContain('the local assistant cannot');
    expect(await carryOut(CARRY_OUT, cookie, step)).toMatch(/"error":"Nothing has happened/);
    // The same task as in the line before, but its step asks for analysis, which words can fulfil,
    // so it gets a reply instead of an error.
    expect(await carryOut(PREPARE, cookie, step)).toMatch(/"reply":"[^"]*a trial result/);
    expect(await carryOut('Show me decisions', cookie)).toMatch(cookie ? /"reply":"I have two/ : /sign in first/);
    expect(await carryOut('Send a mail to Omar', cookie)).toMatch(
      cookie ? /"error":"No mailbox is linked/ : /"error":"[^"]*sign in first/,
    );
  },
);

test('what the assistant did not understand in a conversation is nothing that it has done', async () => {
  const cookie = await platform.register(salma);
  const message = { command: 'Book a table', lang: 'en', conversationId: 'c', messageId: 'm' };
  expect(await (await platform.post('/api/vorla/assistant', message, cookie)).text()).toContain('no way to book');
  // `toMatchObject` compares array lengths, so the empty list demands an empty log.
  expect(await (await platform.get('/api/vorla/activity-log?filter=all', cookie)).json()).toMatchObject({ items: [] });
});

test('no paper is announced for what the user always allows', async () => {
  const cookie = await platform.register(salma);
  const ask = async () => (await platform.ask('Show me request to act', crypto.randomUUID(), cookie)).text();
  expect(await ask()).toContain('"requests"');
  // Saved between two identical questions, so this preference accounts for the difference: the
  // "requests" field is then absent, not merely empty.
  await platform.post('/api/approvals/prefs', { action: 'memory.save' }, cookie);
  expect(await ask()).not.toContain('"requests"');
});

test('a model says whether words were enough, and what it did not do fails in its words', async () => {
  const cookie = await platform.register(salma);
  // The model admits failure only if the question holds both the instruction about "NOT DONE:" and
  // the word "table". "Lentils." for a command that names a table therefore shows that the
  // instruction was not sent, as with PREPARE and in the conversation below. The expected "Call
  // them." also shows that the marker and its asterisks are stripped.
  await restart((question) =>
    question.includes('begin with "NOT DONE:"') && question.includes('table') ? '**NOT DONE:** Call them.' : 'Lentils.',
  );
  expect(await carryOut('Book a table', cookie)).toContain('"error":"Call them."');
  expect(await carryOut(CARRY_OUT, cookie, { expertRun: true })).toContain('"error":"Call them."');
  expect(await carryOut(PREPARE, cookie, { expertRun: true })).toContain('"reply":"Lentils."');
  expect(await carryOut('An inexpensive dinner', cookie, { messageId: 'queue-1' })).toContain('"reply":"Lentils."');
  expect(await carryOut('Book a table')).toContain('"error":"Call them."');
  // In a conversation nobody says so.
  expect(await (await platform.ask('Book a table', 'm', cookie)).text()).toContain('"reply":"Lentils."');
  const log = await platform.get('/api/vorla/activity-log?filter=all', cookie);
  // One entry is the whole log: the failed commands, the expert's steps and the conversation leave
  // none.
  expect((await log.json()).items).toMatchObject([{ title: 'An inexpensive dinner', status: 'done' }]);
});

test('an expert who is to send a mail asks for the user’s word once more', async () => {
  const cookie = await platform.register(salma);
  await platform.post('/api/google/connect', { need: 'gmail.send' }, cookie);
  const read = async (address: string) => (await platform.get(address, cookie)).json();
  const task = { expertId: 'business', task: 'Send a mail to Omar and remind him of the offer' };
  await platform.post('/api/vorla/expert-appointments', task, cookie);
  // Each pass reads first and approves afterwards, so a status reflects the approvals of earlier
  // passes. The card still says "thinking" after the first approval, and the log may show "done"
  // in the third pass alone.
  for (const status of ['thinking', 'thinking', 'done']) {
    expect((await read('/api/vorla/expert-cards')).cards).toMatchObject([{ status, task: task.task }]);
    const log = JSON.stringify(await read('/api/vorla/activity-log?filter=all'));
    expect(log.includes('"status":"done"')).toBe(status === 'done');
    const [request] = (await read('/api/assistant/requests')).requests;
    if (request) await platform.post(`/api/approvals/${request.id}/approve`, {}, cookie);
  }
});

test('an approval waits for no slow model, and what broke off with the platform has failed', async () => {
  const cookie = await platform.register(salma);
  // This promise never settles, so the approval below can answer just by not waiting for the
  // model, with the status "executing".
  await restart(() => new Promise(() => {}));
  const task = { expertId: 'business', task: 'Plan the opening' };
  const { appointment } = await (await platform.post('/api/vorla/expert-appointments', task, cookie)).json();
  const approved = await platform.post(`/api/approvals/${appointment.approvalId}/approve`, {}, cookie);
  expect(await approved.json()).toMatchObject({ approval: { status: 'executing' } });

  // Breaks the work off while it is executing. The card read next comes from the same data file
  // and must have turned to "failed", not stayed in progress.
  await restart();
  const { cards } = await (await platform.get('/api/vorla/expert-cards', cookie)).json();
  expect(cards).toMatchObject([{ status: 'failed', error: expect.stringContaining('stopped') }]);
});

test('a queued mail waits for the user’s word, and then tells what became of it', async () => {
  const cookie = await platform.register(salma);
  await platform.post('/api/google/connect', { need: 'gmail.read,gmail.send' }, cookie);
  const path = '/api/vorla/request-queue';
  const { item } = await (
    await platform.post(path, { command: 'Send a mail to Omar', channel: 'chat' }, cookie)
  ).json();
  await platform.post(`${path}/${item.id}/claim`, {}, cookie);
  // The message id carries the queue item's id, which ties this run to the claimed item.
  await carryOut(item.command, cookie, { messageId: `queue-${item.id}` });
  // The caller reports "done", yet the item must stay "waiting" and both log entries "pending"
  // until the approval below.
  await platform.post(`${path}/${item.id}/complete`, { status: 'done', replyExcerpt: 'Ready' }, cookie);
  const read = async (address: string) => (await platform.get(address, cookie)).json();
  const log = async () => (await read('/api/vorla/activity-log?filter=all')).items;
  expect(await read(path)).toMatchObject({ queue: [{ status: 'waiting' }] });
  expect(await log()).toMatchObject([{ status: 'pending' }, { status: 'pending' }]);

  const { requests } = await read('/api/assistant/requests');
  await platform.post(`/api/approvals/${requests[0].id}/approve`, {}, cookie);
  // Serves two checks: the item's result must match it, and its excerpt matcher must also fit the
  // log entry's description, so "Ready" has given way to what the sending reported.
  const result = { status: 'done', replyExcerpt: expect.stringContaining('Sent') };
  expect(await read(`${path}/${item.id}`)).toMatchObject({ item: { status: 'done', result } });
  const { received } = (await read('/api/vorla/morning-summary')).sections;
  expect(received.items).not.toContainEqual(expect.objectContaining({ text: item.command }));
  expect(await log()).toMatchObject([{ status: 'done', description: result.replyExcerpt }, { status: 'done' }]);
});
