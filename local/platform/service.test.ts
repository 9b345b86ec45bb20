/*
 * Starts the platform as a server and checks what it answers over HTTP, from sign-in to the
 * refusal of malformed bodies. Each test gets a new folder with its own data file and server, and
 * both go away afterwards, so no account is left over for the next test. Tests that need a session
 * register somebody and pass the cookie along; a request without it comes from nobody. Broken
 * streams and lost answers are ordered in advance through `/local/switch`.
 */
import { readFileSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { type RequestOptions, request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { requests } from '../../src/testing/platform-requests';
import { openPlatform } from './service';
import { cookieOf, servePlatform } from './test-server';

const salma = { name: 'Salma', businessName: 'Bakery', email: 'salma@example.com', password: 'seven loaves' };
const omar = { name: 'Omar', businessName: 'Garage', email: 'omar@example.com', password: 'four wheels' };

let folder: string;
let data: string;
let platform: Awaited<ReturnType<typeof serve>>;

/**
 * A function, because `data` gets its value before each test, and because a test can start a
 * second server on the same file.
 */
const serve = () => servePlatform({ data });

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'platform-'));
  data = join(folder, 'data.json');
  platform = await serve();
});

afterEach(async () => {
  // Comes before the closing, so that the faked process id of one test is gone by the time its
  // server shuts down.
  vi.restoreAllMocks();
  platform.close();
  await rm(folder, { recursive: true });
});

test('a session opens with the right password only, outlives a restart and ends with the sign-out', async () => {
  await platform.post('/api/auth/register', salma);
  expect((await platform.post('/api/auth/login', { ...salma, password: 'eight loaves' })).status).toBe(401);
  const cookie = cookieOf(await platform.post('/api/auth/login', salma));

  // After the restart only the data file can carry the session over. The new server replaces the
  // old one in `platform`, so `afterEach` closes the one that still runs.
  platform.close();
  platform = await serve();
  expect(await (await platform.get('/api/auth/me', cookie)).json()).toMatchObject({
    user: { name: 'Salma', email: 'salma@example.com', role: 'client' },
  });
  const kept = readFileSync(data, 'utf8');
  expect(kept).not.toContain(salma.password);
  // What follows the equals sign in the cookie is the session token, which must not stand in the
  // file as it is.
  expect(kept).not.toContain(cookie.split('=')[1]);

  await platform.post('/api/auth/logout', {}, cookie);
  // The client still sends its old cookie here, so the 401 shows that the platform itself has
  // ended the session.
  expect((await platform.get('/api/auth/me', cookie)).status).toBe(401);
});

test('five wrong passwords lock the account, for the right one too', async () => {
  await platform.post('/api/auth/register', salma);
  const statuses = [];
  // The attempts run one after the other, since the lock depends on their number. The sixth brings
  // the right password and gets 423 all the same.
  for (const password of ['1', '2', '3', '4', '5', salma.password]) {
    statuses.push((await platform.post('/api/auth/login', { ...salma, password })).status);
  }
  expect(statuses).toEqual([401, 401, 401, 401, 401, 423]);
});

test('the platform speaks the language of the account, also when it refuses, and Arabic until it knows one', async () => {
  const cookie = await platform.register(salma);
  // Asks afresh on every call, so the same three addresses can be compared before and after the
  // change of language. Approval 0 stands for the refusals. A single Arabic letter is enough for
  // an answer to count as Arabic.
  const says = async () => {
    const answers = [
      await platform.get('/api/vorla/guide', cookie),
      await platform.get('/api/vorla/assistant/controls/connections/telegram', cookie),
      await platform.post('/api/approvals/0/approve', {}, cookie),
    ];
    return Promise.all(
      answers.map(async (answer) => (/[\u0621-\u064a]/.test(await answer.text()) ? 'Arabic' : 'English')),
    );
  };
  expect(await says()).toEqual(['Arabic', 'Arabic', 'Arabic']);
  // The language comes the way a device sends it, as the shared record `settings` with the id
  // `settings`. Replies look it up under these two names, and any `lang` other than `en` would
  // leave them Arabic.
  const english = { kind: 'settings', op: 'upsert', clientId: 'settings', data: { lang: 'en' } };
  await platform.post('/api/vorla/sync/push', { changes: [english] }, cookie);
  expect(await says()).toEqual(['English', 'English', 'English']);

  // Some of the page's own sentences are Arabic for everybody.
  const replies = ['ترجم Good morning إلى العربية', 'اتصل بمحمد'].map(async (command) =>
    (await platform.ask(command, command, cookie, 'ar')).text(),
  );
  // Both commands are sent with `ar` from an account that now shows English: the translation is
  // announced in English, while the sentence about the call stays Arabic.
  expect(await Promise.all(replies)).toEqual([
    expect.stringContaining('Translating'),
    expect.stringContaining('الاتصال'),
  ]);
});

test('an account neither reads, reuses nor clears the records of another', async () => {
  const [mine, other] = [await platform.register(salma), await platform.register(omar)];
  await (await platform.ask('My secret recipe', 'm1', mine)).text();
  // Both accounts use the message id `m1`. Were answers kept by message id alone, Omar would get
  // the reply to Salma's recipe here.
  const reply = await (await platform.ask('help', 'm1', other)).text();
  await platform.send('DELETE', '/api/vorla/assistant/history', other);

  expect(reply).toContain('I can remind you');
  expect(await (await platform.get('/api/vorla/assistant/history', other)).json()).toMatchObject({ messages: [] });
  // Omar's clearing came before this read, so both of Salma's messages must have survived it.
  expect(await (await platform.get('/api/vorla/assistant/history', mine)).json()).toMatchObject({
    messages: [{ role: 'user', text: 'My secret recipe' }, { role: 'assistant' }],
  });
  expect((await platform.get('/api/vorla/assistant/history')).status).toBe(401);
});

test('a message is answered once: asked twice at the same time, after a broken stream, and again later', async () => {
  const cookie = await platform.register(salma);
  // With a count of 1 only the next question is cut off, and the later ones with the same id get
  // through.
  await platform.post('/local/switch', { mode: 'cut', count: 1 });
  await expect(platform.ask('show me stages', 'm1', cookie).then((answer) => answer.text())).rejects.toThrow();

  // Both requests are under way before either stream is read, so the second arrives while the
  // first may still be in work.
  const both = await Promise.all([
    platform.ask('show me stages', 'm1', cookie),
    platform.ask('show me stages', 'm1', cookie),
  ]);
  const [first, second] = await Promise.all(both.map((answer) => answer.text()));
  const later = await (await platform.ask('show me stages', 'm1', cookie)).text();

  expect(first).toContain('event: result');
  expect(second).toBe(first);
  // The late repeat need not bring the stages again, so its text only has to occur within the
  // first stream.
  expect(first).toContain(later);
  // Four questions went out, the broken one included, and they count as one turn.
  expect((await (await platform.get('/local/switch')).json()).turns).toEqual({ [salma.email]: 1 });
});

test('what a reply leaves to the user waits on the platform', async () => {
  const cookie = await platform.register(salma);
  const read = async (path: string) => (await platform.get(path, cookie)).json();
  await (await platform.ask('show me decisions', 'm1', cookie)).text();
  const command = 'As a business expert, work on «show me request to act» and report.';
  const step = { command, messageId: 'm2', lang: 'en', expertRun: true };
  const answer = await (await platform.post('/api/vorla/assistant', step, cookie)).text();

  const { decisions } = await read('/api/vorla/decisions?status=open');
  expect(decisions).toHaveLength(2);
  await platform.post(`/api/vorla/decisions/${decisions[0].id}/answer`, { note: 'At noon' }, cookie);
  // Answering one of the two open decisions must leave exactly the other.
  expect((await read('/api/vorla/decisions?status=open')).decisions).toEqual([decisions[1]]);

  const [request] = (await read('/api/assistant/requests')).requests;
  expect(answer).toMatch(new RegExp(`"requests":.*{"id":${request.id},`));
  // A function, since the same request is resumed twice: before the approval it ends with 409,
  // after it with a reply.
  const resume = () => platform.post(`/api/assistant/requests/${request.id}/resume`, { thread_id: null }, cookie);
  expect((await resume()).status).toBe(409);
  await platform.post(`/api/approvals/${request.id}/approve`, {}, cookie);
  expect((await (await resume()).json()).reply).toContain('Salma');
});

test('an expert knows of the user only what they allow, and a task sends no mail by itself', async () => {
  const cookie = await platform.register(salma);
  const imports = '/api/vorla/batch11a/imports';
  const { import: card } = await (await platform.post(imports, { content: 'Likes cardamom' }, cookie)).json();
  await platform.post(`${imports}/${card.id}`, { action: 'approve' }, cookie);
  await platform.post('/api/google/connect', { need: 'gmail.send' }, cookie);
  // Each run needs its own message id. The same command under `m1` again would bring back the
  // first answer and hide the effect of the consent.
  const run = async (command: string, messageId: string) => {
    const step = { command, messageId, lang: 'en', mode: 'task', expertRun: true };
    return (await platform.post('/api/vorla/assistant', step, cookie)).text();
  };
  expect(await run('Sort the shelves', 'm1')).toContain('no data of your profile');
  await platform.send('PATCH', '/api/vorla/expert-consent', cookie, { granted: true });
  expect(await run('Sort the shelves', 'm2')).toMatch(/Salma.*cardamom/);
  // The consent covers what the expert may know, not what it may do: the mail still ends up as a
  // request that waits for the user.
  expect(await run('Send a mail to Omar', 'm3')).toContain('"requests":[{');
});

test('the assistant answers with an event stream', async () => {
  const answer = await platform.ask('أرني انتقال', 'm1', await platform.register(salma), 'ar');
  expect(answer.headers.get('content-type')).toContain('text/event-stream');
  // A blank line closes each event, so the split leaves an empty last part. A third event would
  // land in `end` and fail the last check.
  const [stage, result, end] = (await answer.text()).split('\n\n');
  expect(stage).toBe('event: stage\ndata: "thinking"');
  expect(result).toMatch(/^event: result\ndata: \{.*\}$/);
  expect(JSON.parse(result?.split('data: ')[1] ?? '')).toMatchObject({
    reply: 'فتحت لك غرفة الذاكرة.',
    actions: [{ type: 'navigate', route: 'memory' }],
  });
  expect(end).toBe('');
});

test('the assistant knows what the user has approved of other tools, and nothing else', async () => {
  const cookie = await platform.register(salma);
  const path = '/api/vorla/batch11a/imports';
  // One import is approved, one rejected and one left undecided; only the approved one may show up
  // in the answer.
  for (const [content, action] of [
    ['Likes cardamom', 'approve'],
    ['Owes money', 'reject'],
    ['Sleeps late', ''],
  ]) {
    const { import: card } = await (await platform.post(path, { content }, cookie)).json();
    if (action) await platform.post(`${path}/${card.id}`, { action }, cookie);
  }
  const answer = await (await platform.ask('What do you know about me?', 'm1', cookie)).text();
  expect(answer).toContain('Likes cardamom');
  expect(answer).not.toMatch(/Owes money|Sleeps late/);
});

test('the assistant remembers what is told to it while the user wants that, and says what it knows', async () => {
  const cookie = await platform.register(salma);
  // The command serves as its own message id, so the repeated sentence about Irbid is also the
  // same message sent twice.
  const say = async (command: string) => (await platform.ask(command, command, cookie)).text();
  await say('I live in Irbid.');
  await say('I live in Irbid.');
  await say('Keep in mind that I work from home on Mondays.');
  // Switched off between two statements: what was collected before has to stay, and the cardamom
  // that follows must not be added.
  await platform.send('PUT', '/api/memory/settings', cookie, { autoCollect: false });
  await say('I love cardamom.');
  const { items } = await (await platform.get('/api/memory/items', cookie)).json();
  // The newest item comes first. `toMatchObject` also compares the length of an array, so a second
  // Irbid or a third item would fail.
  expect(items).toMatchObject([
    { text: 'I work from home on Mondays' },
    { text: 'I live in Irbid', group: 'personal', origin: 'auto' },
  ]);
  const known = await say('What do you know about me?');
  expect(known).toContain('I live in Irbid');
  expect(known).not.toContain('cardamom');
});

test('a switch hits the requests that it names, as often as it says', async () => {
  // The first request lies outside `/api/v1/`, so it gets its usual 401 without using up the
  // count. The first health check then takes the 503, and the second finds the switch spent.
  await platform.post('/local/switch', { mode: 'refusing', status: 503, count: 1, path: '/api/v1/' });
  const paths = ['/api/auth/me', '/api/v1/health', '/api/v1/health'];
  const statuses = [];
  for (const path of paths) statuses.push((await platform.get(path)).status);
  expect(statuses).toEqual([401, 503, 200]);

  // Without a count or a path this one also hits the health check that has just worked, and the
  // client gets no answer at all.
  await platform.post('/local/switch', { mode: 'offline' });
  await expect(platform.get('/api/v1/health')).rejects.toThrow();
});

test('an answer can get lost after its work is done', async () => {
  await platform.post('/local/switch', { mode: 'losing', count: 1, path: '/api/auth/register' });
  // Reading the body belongs to the attempt, so the promise fails whether the connection breaks
  // before the head or after it.
  const answer = platform.post('/api/auth/register', salma).then((head) => head.json());
  await expect(answer).rejects.toThrow();
  // The sign-in works only if the account was made, although its owner never got the answer.
  expect((await platform.post('/api/auth/login', salma)).status).toBe(200);
});

test('another machine reads no addresses, and none passes for the platform by what it calls itself', async () => {
  const cookie = await platform.register(salma);
  // The second loopback address plays the other machine, so one computer is enough to test both
  // sides of `onlyHere`.
  const answers = await Promise.all(
    ['127.0.0.1', '127.0.0.2'].map((localAddress) => statusFrom(localAddress, '/local/accounts')),
  );
  expect(answers).toEqual([200, 403]);
  const download = { url: 'http://other.example/a.pdf', filename: 'a.pdf' };
  // The `Host` header names the same host as the download. If the platform took its own name from
  // that header, the file would pass for one of its own.
  const headers = { Host: 'other.example', Cookie: cookie, 'Content-Type': 'application/json' };
  expect(await statusFrom('127.0.0.1', '/api/vorla/downloads/request', { method: 'POST', headers }, download)).toBe(
    403,
  );
});

/** What a request gets that comes from one of this machine's addresses. */
function statusFrom(localAddress: string, path: string, options: RequestOptions = {}, body?: object) {
  // Uses `request` from Node because `fetch` has no option for the local address. `family: 4` fits
  // the IPv4 addresses that are passed in.
  return new Promise<number | undefined>((resolve, reject) => {
    const call = request(`${platform.url}${path}`, { localAddress, family: 4, ...options }, (answer) => {
      // Only the status matters, but the body has to be drained, or the connection stays occupied.
      answer.resume();
      resolve(answer.statusCode);
    });
    call.on('error', reject).end(body && JSON.stringify(body));
  });
}

test('a second server stays off the data file', async () => {
  // The test would otherwise open the file under its own process id; the faked one makes it look
  // like a different process.
  vi.spyOn(process, 'pid', 'get').mockReturnValue(1);
  await expect(openPlatform({ data })).rejects.toThrow(`is using ${data}`);
});

// Some seven hundred requests, one after the other.
test('every operation of the platform client gets an answer, and few of them without a session', {
  timeout: 30_000,
}, async () => {
  const cookie = await platform.register(salma);
  // Takes the method, the path and, where there is one, the JSON body out of each listed request;
  // the number that ends the line is left out.
  const lines = requests.matchAll(/ = (\w+) (\S+)(?: (.+))? \d+$/gm);
  // An empty part of a path names no record, whatever the rest is.
  const complete = [...lines].filter(([, , path = '']) => !/\/(\/|$)/.test(path));
  const unanswered: string[] = [];
  const open = new Set<string>();
  for (const [, method = '', path = '', body] of complete) {
    const send = async (as?: string) => platform.send(method, path, as, body && JSON.parse(body));
    // Each request goes out twice, first without a session. Any status but 401 marks its path as
    // open, even when it is another refusal.
    if ((await send()).status !== 401) open.add(path);
    const answer = await send(cookie);
    // A body may be the JSON value `null`, which can't be destructured.
    const { error } = (await answer.json()) ?? {};
    // Other refusals, such as a 404 for a missing record, count as answers.
    if (answer.status >= 500 || error?.includes('هذا العنوان')) unanswered.push(`${method} ${path}: ${error}`);
  }
  // If the pattern stopped matching the list, nothing would be sent and `unanswered` would be
  // empty too; this count rules that out.
  expect(complete.length).toBeGreaterThan(300);
  expect(unanswered).toEqual([]);
  // A set keeps the order of insertion, so the paths have to stand here in the order in which the
  // list first names them.
  expect([...open]).toEqual(['/api/vorla/guide', '/api/vorla/app/latest-version?current=2.0.19', '/api/auth/config']);
});

// `null` is valid JSON and gets through the parser; it is refused only because the sign-in needs
// fields. The huge body has 1,048,576 letters and two quotation marks, which puts it two bytes
// over the limit.
test.each([
  ['another type', 'text/plain', '{}', 415],
  ['broken JSON', 'application/json', '{"email":', 400],
  ['no record', 'application/json', 'null', 400],
  ['a huge body', 'application/json', `"${'x'.repeat(1024 * 1024)}"`, 413],
])('refuses %s', async (_, type, body, status) => {
  // Calls `fetch` directly, so that the content type and the broken text go out exactly as the
  // table gives them.
  const answer = await fetch(`${platform.url}/api/auth/login`, {
    method: 'POST',
    headers: { 'Content-Type': type },
    body,
  });
  expect(answer.status).toBe(status);
});
