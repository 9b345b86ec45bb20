/*
 * Checks how the pins of this device and those of the account are brought together when answers
 * come late, get lost, or another device has changed the list. The fake platform holds the
 * account's pins in `rows` and logs writes in `asked`. A create hangs until the test calls
 * `answer`, so a test can act while a pin is still on its way.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { PlatformPin } from '../platform/endpoints/notebooks';
import { t } from '../shell/kit/language';
import { noteAccountChange } from '../store/account';
import type { SpacePin } from '../store/app-state';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { accountPins, allPins, localPinFor, toggleSpacePin, unpinSpacePin } from './space-pins';

let rows: PlatformPin[];
let asked: string[];
/** Lets the account take a pin. */
let answer: () => void;

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  rows = [];
  asked = [];
  window.BexaroPlatform = {
    // The reply is a copy, so later changes of `rows` cannot reach an answer already given.
    fetchSpacePins: async () => ({ pins: structuredClone(rows) }),
    createSpacePin({ kind, refId, title }: PlatformPin) {
      asked.push('create');
      return new Promise((resolve) => {
        answer = () => {
          // A repeated create for the same `refId` gets the existing pin back. With no rows yet, a
          // new one gets id 7.
          const pin = rows.find((row) => row.refId === refId) ?? { id: 7 + rows.length, kind, refId, title };
          if (!rows.includes(pin)) rows.push(pin);
          resolve({ pin });
        };
      });
    },
    async deleteSpacePin(id: number) {
      asked.push('delete');
      rows = rows.filter((row) => row.id !== id);
    },
  } as unknown as NonNullable<Window['BexaroPlatform']>;
});

/**
 * A timer fires after the promise callbacks already queued, so answered requests have been dealt
 * with by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test('what is unpinned before the account has its pin is unpinned there too', async () => {
  toggleSpacePin('file', 'f1', 'عقد الإيجار');
  // The second tap removes the local pin at once, but its delete waits for the create. That is why
  // `asked` holds just the create so far.
  toggleSpacePin('file', 'f1', 'عقد الإيجار');
  expect([allPins(), asked]).toEqual([[], ['create']]);
  answer();
  await settled();
  expect([rows, asked]).toEqual([[], ['create', 'delete']]);
});

test('a pin that the account has taken, or dropped, counts as such though the answer got lost', async () => {
  const lost = new Error('no answer');
  rows = [{ id: 7, kind: 'file', refId: 'f1', title: 'عقد الإيجار' }];
  // Both calls fail at first. The second create returns the pin with id 7; the second delete gets
  // a 404, which has to count as done.
  const createSpacePin = vi.fn().mockRejectedValueOnce(lost).mockResolvedValue({ pin: rows[0] });
  const deleteSpacePin = vi.fn().mockRejectedValueOnce(lost).mockRejectedValue({ status: 404 });
  Object.assign(window.BexaroPlatform ?? {}, { createSpacePin, deleteSpacePin });
  toggleSpacePin('file', 'f1', 'عقد الإيجار');
  await settled();
  expect(state.spacePins[0]?.serverId).toBe(7);
  await unpinSpacePin(state.spacePins[0] as SpacePin);
  await vi.waitFor(() => expect(document.getElementById('toast')?.textContent).toContain(t('spaceUnpinned')));
});

test('a thing that another device pinned is one pin, with the account’s title, and goes as one', async () => {
  rows = [{ id: 3, kind: 'file', refId: 'f1', title: 'من الهاتف الآخر' }];
  toggleSpacePin('file', 'f1', 'من هنا');
  answer();
  await settled();
  expect(allPins().map(({ title, serverId }) => [title, serverId])).toEqual([['من الهاتف الآخر', 3]]);
  await unpinSpacePin(allPins()[0] as SpacePin);
  expect([allPins(), state.spacePins, rows]).toEqual([[], [], []]);
});

test('what another device unpins goes here too, and what is pinned during the reading stays', async () => {
  toggleSpacePin('file', 'f1', 'عقد الإيجار');
  answer();
  await settled();
  rows = [];
  // The reply lacks f1, which has a server id, so f1 goes. f2 was not yet pinned when the reading
  // began and must not be judged by it.
  const reading = accountPins.load();
  toggleSpacePin('file', 'f2', 'فاتورة');
  answer();
  await reading;
  await settled();
  expect(allPins().map(({ refId }) => refId)).toEqual(['f2']);
  expect(localPinFor('file', 'f1')).toBeUndefined();
});

test('a guest’s pins stay on the device and ask nothing', async () => {
  signInAs('');
  toggleSpacePin('localfile', 'l1', 'صورة');
  await accountPins.load();
  // The server id stays null because nothing is sent for a guest.
  expect([localPinFor('localfile', 'l1')?.serverId, allPins().length, asked]).toEqual([null, 1, []]);
});
