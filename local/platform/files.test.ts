/*
 * Tests the file routes over HTTP against a platform that is started anew for each test. The
 * checks look at the replies and also at the folder where the bytes lie, since a record and its
 * bytes have to come and go together. Folder, platform and Salma's session are shared variables,
 * set before every test, so no test finds files of another.
 */
import { mkdtemp, readdir, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { servePlatform } from './test-server';

const salma = { name: 'Salma', businessName: 'Bakery', email: 'salma@example.com', password: 'seven loaves' };
const FILES = '/api/vorla/files';

let folder: string;
let platform: Awaited<ReturnType<typeof servePlatform>>;
let mine: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'platform-'));
  platform = await servePlatform({ data: join(folder, 'data.json') });
  mine = await platform.register(salma);
});

afterEach(async () => {
  // The platform is closed first, as its data lies in the folder that is removed next.
  platform.close();
  await rm(folder, { recursive: true });
});

/**
 * Empty text as the cookie means no session, while undefined falls back to Salma's. The table of
 * refusals below uses both.
 */
function upload(body: Uint8Array<ArrayBuffer>, type: string, cookie = mine) {
  const headers = { 'Content-Type': type, Cookie: cookie };
  return fetch(`${platform.url}${FILES}?name=a%20b.png&conversation_id=c1`, { method: 'POST', headers, body });
}

const list = async () => (await (await platform.get(FILES, mine)).json()).files;
/**
 * Fails while the folder doesn't exist, which is so until a first upload is written.
 */
const kept = () => readdir(join(folder, 'data.json.files'));

test('a file comes back as it was sent, to its owner only, until it is deleted', async () => {
  // Random bytes would show it if anything on the way treated the content as text.
  const bytes = crypto.getRandomValues(new Uint8Array(5000));
  const answer = await upload(bytes, 'image/png');
  expect(answer.status).toBe(201);
  const { file } = await answer.json();
  expect(file).toMatchObject({ name: 'a b.png', mime: 'image/png', size: 5000, url: `/vorla-files/${file.id}` });
  expect(await list()).toMatchObject([{ id: file.id, visibility: 'private' }]);

  const back = await platform.get(file.url, mine);
  expect(back.headers.get('content-type')).toBe('image/png');
  expect(new Uint8Array(await back.arrayBuffer())).toEqual(bytes);

  const other = await platform.register({ ...salma, email: 'omar@example.com' });
  const record = `${FILES}/${file.id}`;
  for (const [method, path] of [
    ['GET', file.url],
    ['DELETE', record],
    ['PATCH', `${record}/visibility`],
  ] as const) {
    // Another account gets 404, the same as for a file that doesn't exist, so the answer doesn't
    // tell that the id is in use.
    expect((await platform.send(method, path, other)).status).toBe(404);
  }

  await platform.send('PATCH', `${record}/visibility`, mine, { visibility: 'public' });
  expect(await list()).toMatchObject([{ visibility: 'public' }]);
  await platform.send('DELETE', record, mine);
  // The record and the bytes must both be gone.
  expect([await list(), await kept()]).toEqual([[], []]);

  // Another phone may still hold it ready for its next question.
  const question = { command: 'help', messageId: 'm1', lang: 'en', attachments: [file] };
  // The question still names the deleted file; it must be answered as usual, without that file's
  // name.
  const reply = await (await platform.post('/api/vorla/assistant', question, mine)).text();
  expect(reply).toContain('I can remind you');
  expect(reply).not.toContain('a b.png');
});

test.each([
  ['nobody is signed in', 10, 'image/png', '', 401],
  ['its type is not taken', 10, 'text/html', undefined, 415],
  ['its text is too long', 100001, 'text/plain', undefined, 413],
  ['it is too long', 80 * 1024 * 1024 + 1, 'video/mp4', undefined, 413],
])('a file is refused, and nothing of it stays, when %s', async (_, size, type, cookie, status) => {
  expect((await upload(new Uint8Array(size), type, cookie)).status).toBe(status);
  // A refusal before any writing leaves no folder, so a failed listing counts as empty here.
  expect(await kept().catch(() => [])).toEqual([]);
});

test('a web address is kept beside the files', async () => {
  const add = (url: string) => platform.post(`${FILES}/link`, { url }, mine);
  // Only the refusal of a script address is checked here; the next request shows what is kept of a
  // web address.
  expect((await add('javascript:alert(1)')).status).toBe(400);
  const { file } = await (await add('https://example.com/plan')).json();
  expect(file).toMatchObject({ name: 'example.com', mime: 'text/uri-list', url: 'https://example.com/plan' });
});
