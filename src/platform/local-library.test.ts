/*
 * Checks the library on the device by writing and reading real local storage, then by making that
 * storage fail. Storage is emptied before each test and the spies are removed after it, so neither
 * entries nor failures carry over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loadLibrary, saveConversation, saveLibrary, saveNotebook } from './local-library';

const KEY = 'bexaro.library.v1';

beforeEach(() => localStorage.clear());
afterEach(() => vi.restoreAllMocks());

test('new entries stand first, within their limits', () => {
  const first = saveConversation([{ role: 'user', text: 'x'.repeat(9000) }, { role: 'bexaro' }], 't'.repeat(100));
  // The title is cut from 100 to 80 characters and the message from 9000 to 8000; a message
  // without a text gets an empty one. A notebook's content, below, keeps its full 9000.
  expect(first).toMatchObject({ title: 't'.repeat(80), messages: [{ text: 'x'.repeat(8000) }, { text: '' }] });
  const second = saveConversation([]);
  const notebook = saveNotebook('', 'y'.repeat(9000));
  expect([second.title, notebook.title, notebook.content.length]).toEqual(['محادثة', 'دفتر', 9000]);
  expect(loadLibrary()).toEqual({ conversations: [second, first], notebooks: [notebook] });
});

// A field that is no list counts as empty without an error; only text that can't be parsed gives
// one. Entries inside a list come back unchecked, as the one with nothing but an id shows.
test.each([
  ['nothing', '', [], undefined],
  ['a list that is none', '{"conversations":[{"id":"c-1"}],"notebooks":7}', [{ id: 'c-1' }], undefined],
  ['a broken text', '{"conversations":[', [], expect.stringContaining('JSON')],
])('%s is read as far as it can be', (_, text, conversations, error) => {
  localStorage.setItem(KEY, text);
  expect(loadLibrary()).toEqual({ conversations, notebooks: [], error });
});

test('a write that did not happen is no success, and harms nothing', () => {
  saveNotebook('kept');
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  expect(() => saveNotebook('lost')).toThrow('full');
  // Only writing fails here, so reading still shows the entry from before.
  expect(loadLibrary().notebooks).toHaveLength(1);
  // Now even touching the storage throws, as browsers do when it is denied. Loading then gives an
  // empty library, and saving gives the message of its own.
  vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new Error('denied');
  });
  expect(() => saveLibrary(loadLibrary())).toThrow('التخزين المحلي غير متاح على هذا الجهاز');
});
