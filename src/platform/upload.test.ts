import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../store/account';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { fakeBridge, fakeHost, lateAnswer } from './fake-host';
import { verifyFileSignature } from './file-types';
import { deleteSessionFile, fetchFileBytes, uploadLink } from './session-files';
import { login } from './sign-in';
import { uploadCheck, uploadFile } from './upload';

const UPLOAD = 'POST /api/vorla/files?name=a%20b.png';
const STORED = { id: 'f1', name: 'a b.png' };
const PNG = '\x89PNG\r\n\x1a\n';
const JPEG = '\xff\xd8\xff\xe0';
const FILM = '\0\0\0\x18ftypmp42';

beforeEach(() => {
  replaceState({ ...blankState(), role: 'user' });
});

afterEach(() => {
  delete window.BexaroNative;
});

/** Each character is one byte. */
function file(bytes: string): Blob {
  return new Blob([Uint8Array.from(bytes, (char) => char.charCodeAt(0))]);
}

test.each<[name: string, type: string, size: number, code: string | undefined]>([
  ['PHOTO.JPG', '', 9, undefined],
  ['notes', 'Text/Plain; charset=utf-8', 100000, undefined],
  ['notes.md', '', 100001, 'TEXT_TOO_LARGE'],
  ['room.gltf', '', 150000, undefined],
  ['film.mp4', 'video/mp4', 80 * 1024 * 1024, undefined],
  ['film.mp4', 'video/mp4', 80 * 1024 * 1024 + 1, 'TOO_LARGE'],
  ['voice.m4a', 'audio/x-m4a', 9, undefined],
  ['photo.jpg', 'image/jpeg', 0, 'EMPTY_FILE'],
  ['tool.exe', '', 9, 'UNSUPPORTED_TYPE'],
  ['png', '', 9, 'UNSUPPORTED_TYPE'],
  ['name.', '', 9, 'UNSUPPORTED_TYPE'],
  ['photo.png', 'application/x-msdownload', 9, 'UNSUPPORTED_TYPE'],
])('%s of type "%s" with %i bytes: %s', (name, type, size, code) => {
  expect(uploadCheck({ size } as Blob, name, type)?.code).toBe(code);
});

test.each<[start: string, type: string, verdict: boolean | null]>([
  [PNG, 'image/png', true],
  [JPEG, 'image/png', false],
  ['RIFF....WEBP', 'image/webp', true],
  ['RIFF....WEBP', 'audio/wav', false],
  ['\0\0\0\x18ftypavif', 'image/avif', true],
  [FILM, 'image/avif', false],
  ['\xff\xfb\x90\x64', 'audio/mpeg', true],
  ['\x1aE\xdf\xa3', 'video/webm', true],
  ['PK\x03\x04', 'application/pdf', false],
  ['%PDF-1.7', 'text/plain', null],
  ['nothing known', 'image/png', null],
  ['\xff\xd8\xff', 'image/png', null],
])('bytes %j as %s: %s', async (start, type, verdict) => {
  expect(await verifyFileSignature(file(start), type)).toBe(verdict);
});

test('a file goes out with its bytes, its type and its name', async () => {
  const sent = fakeHost({ [UPLOAD]: [{ status: 201, body: { ok: true, file: STORED } }] });
  // Longer than the pieces in which it is read.
  const bytes = PNG + 'x'.repeat(3 * 1024 * 1024);
  expect(await uploadFile(file(bytes), 'a b.png', 'image/png; v=1')).toEqual(STORED);
  expect(sent).toMatchObject([{ headers: { 'Content-Type': 'image/png; v=1' } }]);
  expect(atob(sent[0]?.body ?? '') === bytes).toBe(true);
});

test('what the phone’s own recorder made goes out under the name that the platform has for it', async () => {
  const sent = fakeHost({ [UPLOAD]: [{ body: { file: STORED } }] });
  await uploadFile(file(FILM), 'a b.png', 'audio/x-m4a');
  expect(sent).toMatchObject([{ headers: { 'Content-Type': 'audio/mp4' } }]);
});

test.each([
  ['a small photo', 0, 180_000],
  ['a photo of 3 MB', 3, 384_000],
  ['a film of 30 MB', 30, 600_000],
])('%s has the time that a weak network needs, but not for ever', async (_, megabytes, timeoutMs) => {
  const sent = fakeHost({ [UPLOAD]: [{ body: { file: STORED } }] });
  await uploadFile(file(PNG.padEnd(megabytes * 1024 * 1024)), 'a b.png');
  expect(sent[0]).toMatchObject({ timeoutMs });
});

test('a file that shares the network with another one has the time for both', async () => {
  const first = lateAnswer();
  const sent = fakeHost({ [UPLOAD]: [first.promise, { body: { file: STORED } }, { body: { file: STORED } }] });
  const photo = file(PNG.padEnd(2.25 * 1024 * 1024));
  const takenOut = uploadFile(photo, 'a b.png');
  // A busy device may read the second file first.
  await vi.waitFor(() => expect(sent).toHaveLength(1), 30_000);
  await uploadFile(photo, 'a b.png');
  first.resolve({ body: { file: STORED } });
  await takenOut;
  await uploadFile(photo, 'a b.png');
  expect(sent.map(({ timeoutMs }) => timeoutMs)).toEqual([288_000, 576_000, 288_000]);
});

test('a file that belies its type is not sent', async () => {
  const sent = fakeHost({});
  await expect(uploadFile(file(JPEG), 'a.png')).rejects.toMatchObject({ status: 415, code: 'SIGNATURE_MISMATCH' });
  expect(sent).toEqual([]);
});

test.each([
  ['the session is over', { status: 401, body: { error: 'x' } }, { status: 401, message: /انتهت الجلسة/ }],
  ['the platform gives a reason', { status: 413, body: { error: 'كبير' } }, { status: 413, message: /كبير/ }],
  ['the platform gives none', 502, { status: 502, message: /تعذّر الرفع/ }],
  ['no record of it comes back', { body: { ok: true } }, { message: /لم يصل مرجع الملف/ }],
])('an upload fails when %s', async (_, answer, { message, ...failure }) => {
  fakeHost({ [UPLOAD]: [answer] });
  const expected = { ...failure, message: expect.stringMatching(message) };
  await expect(uploadFile(file(PNG), 'a b.png')).rejects.toMatchObject(expected);
});

test('a file that was picked in one account is not sent to another', async () => {
  const signIn = lateAnswer();
  const sent = fakeHost({ 'POST /api/auth/login': [signIn.promise], [UPLOAD]: [{ body: { file: STORED } }] });
  fakeBridge().setRole.mockImplementation(noteAccountChange);
  const signedIn = login('omar@example.com', 'secret');
  const upload = expect(uploadFile(file(PNG), 'a b.png')).rejects.toMatchObject({ status: 401 });
  signIn.resolve(200);
  await signedIn;
  await upload;
  expect(sent).toHaveLength(1);
});

test.each(['ftp://example.com/a', '/etc/passwd', 'https://', 'example.com', 'javascript:alert(1)'])(
  'the link %s is refused on the device',
  async (url) => {
    const sent = fakeHost({});
    await expect(uploadLink(url)).rejects.toMatchObject({ status: 400, code: 'BAD_LINK' });
    expect(sent).toEqual([]);
  },
);

test.each(['ftp://example.com/a', 'example.com', 'https://elsewhere.example/a.png', '//elsewhere.example/a.png'])(
  'the host app, which sends the session along, is never asked for %s',
  async (url) => {
    const sent = fakeHost({});
    await expect(fetchFileBytes(url)).rejects.toMatchObject({ code: 'BAD_URL' });
    expect(sent).toEqual([]);
  },
);

test('a file’s bytes come from the platform, or the failure is told', async () => {
  const sent = fakeHost({ 'GET /api/vorla/files/f1': [{ bytes: 'iVBO', type: 'image/png' }, 200, 401] });
  const photo = await fetchFileBytes('/api/vorla/files/f1', 10 * 1024 * 1024);
  expect([photo, sent[0]?.timeoutMs]).toEqual([{ base64: 'iVBO', mime: 'image/png' }, 320_000]);
  await expect(fetchFileBytes('/api/vorla/files/f1')).rejects.toMatchObject({ message: 'تعذّر تحميل الملف' });
  await expect(fetchFileBytes('/api/vorla/files/f1')).rejects.toMatchObject({ status: 401 });
});

test('a deletion tells whether the platform has confirmed it', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const sent = fakeHost({ 'DELETE /api/vorla/files/a%2Fb': [200, 404] });
  expect([await deleteSessionFile('a/b'), await deleteSessionFile('a/b'), await deleteSessionFile('')]).toEqual([
    true,
    false,
    false,
  ]);
  expect(sent).toHaveLength(2);
  expect(log).toHaveBeenCalledWith('[bexaro-attach] server delete unconfirmed id=a/b status=404');
  log.mockRestore();
});
