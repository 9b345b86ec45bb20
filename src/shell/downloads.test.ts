/*
 * Checks where a text or a file ends up for the different answers of a host app, and what the
 * toast then says. Saving goes through the mocked host method when there is one, and a text can
 * fall back to a link download. The second test follows such a link from its click to the host
 * that saves it later.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { showPage } from '../testing/page';
import { handleBlobDownload, saveFile, saveText } from './downloads';
import { t } from './kit/language';
import { byId } from './kit/page';

/**
 * Stops the real click, and keeps the clicked anchor so that a test can read its address.
 */
const download = vi.spyOn(HTMLAnchorElement.prototype, 'click');
const told = () => byId('toast').textContent ?? '';
const where = (folder: 'downloadsFolder' | 'browserDownloads', name: string) =>
  t('downloadSavedName', { name, where: t(folder) });

beforeEach(() => {
  showPage();
  download.mockReset().mockImplementation(() => {});
});

afterEach(() => {
  window.BexaroNative = undefined;
});

const throws = () => {
  throw new Error('no room');
};

// The outcome gives what saveText returns, whether the file counts as saved, and whether a link
// was clicked. An answer that can't be parsed, such as "saved!", sends the text to a link, while
// the file counts as failed.
test.each<[string, () => string, { text: boolean; file: boolean; link: boolean }]>([
  ['saves', () => '{"ok":true,"uri":"u1"}', { text: true, file: true, link: false }],
  ['refuses', () => '{"ok":false}', { text: false, file: false, link: false }],
  ['says nothing', () => '', { text: false, file: false, link: false }],
  ['throws', throws, { text: false, file: false, link: false }],
  ['can’t be understood', () => 'saved!', { text: true, file: false, link: true }],
])('a host that %s has a text and a file saved or not, as it is told', async (_, answer, outcome) => {
  window.BexaroNative = { saveFile: answer };
  expect(saveText('a.txt', 'نص')).toBe(outcome.text);
  expect(told().includes(where('downloadsFolder', 'a.txt'))).toBe(outcome.text);
  // Checked before saveFile runs, so the clicks counted are those of the text alone.
  expect(download.mock.calls.length > 0).toBe(outcome.link);
  await saveFile('b.pdf', new Blob(['x']));
  expect(told()).toContain(outcome.file ? where('downloadsFolder', 'b.pdf') : t('voiceSaveFailed'));
});

test('a link download that the host can’t fetch is saved through the host after all', async () => {
  expect(saveText('خطة.txt', 'نص المحادثة')).toBe(true);
  expect(told()).toContain(where('browserDownloads', 'خطة.txt'));
  const [link] = download.mock.contexts as HTMLAnchorElement[];
  const address = link?.href ?? '';
  await handleBlobDownload(address);
  expect(told()).toContain(t('voiceSaveFailed'));

  const saved = vi.fn(() => '{"ok":true}');
  window.BexaroNative = { saveFile: saved };
  await handleBlobDownload('blob:nobody');
  expect(saved).not.toHaveBeenCalled();
  // The failed attempt above has not used up the address, so the same one works once a host is
  // there.
  await handleBlobDownload(address);
  // The host gets base64 of the UTF-8 bytes, since btoa throws on characters above 255, as Arabic
  // letters are.
  const bytes = new TextEncoder().encode('نص المحادثة');
  expect(saved).toHaveBeenCalledExactlyOnceWith(btoa(String.fromCharCode(...bytes)), 'خطة.txt', expect.any(String));
  expect(told()).toContain(where('downloadsFolder', 'خطة.txt'));
});
