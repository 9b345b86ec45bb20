import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { showScreen } from '../../shell/screens';
import { noteAccountChange } from '../../store/account';
import { noteAccountCopy } from '../../store/account-copies';
import { libraryAdd, libraryGet, libraryList, libraryWipe } from '../../store/file-library';
import { replaceState } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { deleteEverywhere } from './delete-file';
import './library-screen';

const list = () => byId('libraryList');
const tap = (label: string) =>
  [...list().querySelectorAll('button')].find((button) => button.textContent?.trim() === label)?.click();

beforeEach(async () => {
  showPage();
  replaceState(blankState());
  noteAccountChange();
  await libraryWipe();
});

afterEach(() => {
  vi.restoreAllMocks();
  window.BexaroNative = undefined;
  window.BexaroPlatform = undefined;
});

function pick(...names: string[]): void {
  const files = new DataTransfer();
  for (const name of names) files.items.add(new File([name], name, { type: 'text/plain' }));
  const picker = byId('libraryInput') as HTMLInputElement;
  picker.files = files.files;
  picker.dispatchEvent(new Event('change'));
  expect(picker.files).toHaveLength(0);
}

test('a library that can’t be read says so, and reads again', async () => {
  await libraryAdd(new File(['x'], 'عقد.txt'));
  const read = vi.spyOn(IDBObjectStore.prototype, 'getAll').mockImplementation(() => {
    throw new Error('broken');
  });
  showScreen('library');
  await vi.waitFor(() => expect(list().textContent).toContain(t('genericFailNote')));
  read.mockRestore();
  tap(t('retry'));
  await vi.waitFor(() => expect(list().textContent).toContain('عقد.txt'));
});

test('a file stays where nobody knows of its copy on the account, since another account has come meanwhile', async () => {
  signInAs('a@example.com');
  const { id } = await libraryAdd(new File(['x'], 'عقد.txt'));
  noteAccountCopy(id, '7');
  window.BexaroPlatform = {
    async deleteSessionFile() {
      signInAs('b@example.com');
      noteAccountChange();
      return false;
    },
    listSessionFiles: async () => [],
  } as unknown as Window['BexaroPlatform'];
  expect(await deleteEverywhere(id)).toBe(false);
  expect(await libraryGet(id)).not.toBe(null);
});

test('files are stored in their order up to one that fails, those can be picked again, and the newest stands first', async () => {
  showScreen('library');
  const put = IDBObjectStore.prototype.put;
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, file) {
    if (file.name === 'b') throw new Error('full');
    return put.call(this, file);
  });
  pick('a', 'b', 'c');
  await vi.waitFor(() => expect(byId('toast').textContent).toContain(t('libraryAddFailed')));
  await vi.waitFor(() => expect(list().querySelectorAll('.row')).toHaveLength(1));
  vi.restoreAllMocks();
  // Files of the same millisecond have no order.
  let now = Date.now();
  vi.spyOn(Date, 'now').mockImplementation(() => now++);
  pick('b', 'c', 'a');
  await vi.waitFor(() => expect(byId('toast').textContent).toContain(t('fileAdded')));
  // The second "a" of the day is there, and shows when the first has gone.
  await vi.waitFor(() => expect(list().querySelectorAll('.row')).toHaveLength(3));
  expect((await libraryList()).map(({ name }) => name)).toEqual(['a', 'b', 'c', 'a']);
  expect([...list().querySelectorAll('.row b')].map((name) => name.textContent?.trim())).toEqual(['c', 'b', 'a']);
});

test.each([
  ['text/html', undefined, 0, 1],
  ['application/pdf', undefined, 1, 0],
  ['text/html', '{"ok":true,"uri":"u"}', 0, 0],
  ['application/pdf', '{"ok":true}', 0, 0],
])(
  'a file of the type %s, with the host’s answer %s, opens %i window and is downloaded %i times',
  async (type, answer, windows, downloads) => {
    const opened = vi.spyOn(window, 'open').mockReturnValue(null);
    const downloaded = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
    const openFile = vi.fn();
    if (answer) window.BexaroNative = { saveFile: () => answer, openFile };
    await libraryAdd(new File(['x'], 'f', { type }));
    showScreen('library');
    await vi.waitFor(() => expect(list().querySelector('.row')).not.toBeNull());
    tap(t('openFile'));
    await vi.waitFor(() => expect(list().querySelector('[aria-disabled=true]')).toBeNull());
    expect([opened.mock.calls.length, downloaded.mock.calls.length]).toEqual([windows, downloads]);
    if (!answer) return;
    const hasAddress = answer.includes('uri');
    expect(openFile.mock.calls).toEqual(hasAddress ? [['u']] : []);
    expect(byId('toast').textContent).toContain(t(hasAddress ? 'downloadsFolder' : 'voiceSaveFailed'));
  },
);
