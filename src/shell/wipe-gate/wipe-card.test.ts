/*
 * Drives the wipe card through its real buttons and dialogs, from the tap to the toast or the
 * redrawn card. One test wipes with the gate open, the other meets a closed gate and sets a PIN
 * there.
 */
import { render } from 'lit-html';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { showPage } from '../../testing/page';
import { waitingTask } from '../../testing/waiting-records';
import { closeDialogs } from '../kit/dialog';
import { t } from '../kit/language';
import { byId } from '../kit/page';
import { openRoom, rooms } from '../rooms';
import { wipeCard } from './wipe-card';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  // With protection off the gate passes without a dialog, so the confirmation is the only one to
  // answer.
  state.settings.wipeProtection = false;
  waitingTask({ title: 'خبز' });
  render(wipeCard(), byId('screen-room'));
});

afterEach(() => {
  closeDialogs();
  localStorage.clear();
  // Otherwise indexedDB.open would go on throwing in the next test.
  vi.restoreAllMocks();
});

test.each([
  ['are gone', false, 'wiped'],
  ['could not be removed', true, 'wipedButFiles'],
] as const)('a wipe says whether the files %s', async (_, filesStay, text) => {
  if (filesStay) {
    vi.spyOn(indexedDB, 'open').mockImplementation(() => {
      throw new Error('No object store');
    });
  }
  byId('wipeAll').click();
  // The question opens only after the awaited gate, so it isn't there right after the tap.
  const yes = await vi.waitUntil(() => document.querySelector<HTMLElement>('.modal-wrap .danger'));
  yes.click();
  await vi.waitFor(() => expect(byId('toast').textContent).toContain(t(text).split(' — ')[0]));
  expect(state.tasks).toEqual([]);
  // Was false before the tap: a wipe puts the protection back on.
  expect(state.settings.wipeProtection).toBe(true);
});

test('a PIN that a wipe has asked for stands on the card', async () => {
  state.settings.wipeProtection = true;
  rooms.privacy.content = wipeCard;
  openRoom('privacy');
  byId('wipeAll').click();
  const fields = await vi.waitUntil(() => document.querySelectorAll<HTMLInputElement>('.modal [type=password]'));
  for (const input of fields) input.value = '2468';
  document.querySelector<HTMLElement>('.modal .main')?.click();
  // Saving is asynchronous and the redraw follows it, so the card shows the new method a little
  // later.
  await vi.waitFor(() => expect(byId('wipeMethod').textContent).toContain(t('wipeGatePin')));
});
