/*
 * Checks how files get onto a ticket, leave it again and are copied out through the host app. Each
 * test starts with empty storage, an empty file library and one fresh ticket; the host is put on
 * `window` just where a test needs it and taken away afterwards, so that it can't leak into the
 * next one.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { libraryAdd, libraryList, libraryWipe } from '../store/file-library';
import { addFileAttachment, attachFromLibrary, removeAttachment, shareAttachment } from './attachments';
import { createTicket, getTicket } from './tickets';

let ticketId: string;

beforeEach(async () => {
  localStorage.clear();
  await libraryWipe();
  const made = createTicket({ title: 'عطل', body: 'نص' });
  ticketId = made.ok ? made.ticket.id : '';
});

afterEach(() => {
  delete window.BexaroNative;
});

/**
 * Installs a host that notes the arguments of each `saveFile` call before it answers or throws, so
 * the returned list also shows calls that failed.
 */
const host = (answer: string | Error) => {
  const saved: string[][] = [];
  const saveFile = (...file: string[]) => {
    saved.push(file);
    if (answer instanceof Error) throw answer;
    return answer;
  };
  window.BexaroNative = { saveFile } as never;
  return saved;
};

async function attach(file = new File(['abc'], 'ملف')) {
  await addFileAttachment(ticketId, file);
  return getTicket(ticketId)?.attachments.at(-1)?.id ?? '';
}

test.each([
  ['{"ok":true,"uri":"content://1"}', { ok: true, uri: 'content://1', name: 'ملف' }],
  ['{"ok":false,"error":"denied"}', { ok: false, error: 'denied' }],
  ['', { ok: false, error: 'save-failed' }],
  ['<html>', { ok: false, error: 'save-failed' }],
  [new Error('full'), { ok: false, error: 'full' }],
])('a host that answers a copy with %s', async (answer, outcome) => {
  const saved = host(answer);
  expect(await shareAttachment(ticketId, await attach())).toEqual(outcome);
  // The three bytes of `abc` are `YWJj` in base64, and the file was made without a type, so the
  // general binary type is passed on.
  expect(saved).toEqual([['YWJj', 'ملف', 'application/octet-stream']]);
});

test('without a host, or without the file, no copy is saved', async () => {
  const id = await attach();
  expect(await shareAttachment(ticketId, id)).toEqual({ ok: false, error: 'no-bridge' });
  await libraryWipe();
  // Now the host is there, so only the emptied library can be what stops the copy.
  host('{"ok":true}');
  expect(await shareAttachment(ticketId, id)).toEqual({ ok: false, error: 'no-file-on-device' });
  expect(await shareAttachment(ticketId, 'x')).toEqual({ ok: false, error: 'not-found' });
});

test('a file can be attached twice, and stays in the library when it is taken off', async () => {
  const file = await libraryAdd(new File(['abc'], 'ملف'));
  attachFromLibrary(ticketId, file);
  attachFromLibrary(ticketId, file);
  const [first, second] = getTicket(ticketId)?.attachments ?? [];
  // Both entries name the same library file but differ in their own ids, so only the first goes.
  removeAttachment(ticketId, first?.id ?? '');
  expect(getTicket(ticketId)?.attachments).toEqual([second]);
  expect(second?.libraryId).toBe(file.id);
  expect(await libraryList()).toHaveLength(1);
});
