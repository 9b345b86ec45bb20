/*
 * Checks with real typing what the instructions room keeps and what it says about it. The first
 * test makes storage fail and recover around the save button; the second plays the end and restart
 * of the app to see when unsaved words return.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { toast } from '../../shell/kit/toast';
import { renderAll } from '../../shell/redraw';
import { openRoom } from '../../shell/rooms';
import { showScreen } from '../../shell/screens';
import { putTypedBack } from '../../store/kept-typed';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { showPage } from '../../testing/page';
import './instructions-room';

test('instructions are kept as typed, and "saved" is said of nothing else', async () => {
  showPage();
  replaceState({ ...blankState(), instructions: 'باختصار' });
  openRoom('instructions');
  const field = byId('instructionsText') as HTMLTextAreaElement;
  expect(field.value).toBe('باختصار');
  // The text is longer than what is sent along, and the room must quote the part cut off, here the
  // last word.
  await userEvent.fill(field, ` ${'ا'.repeat(2000)}النهاية`);
  expect(byId('roomBody').textContent).toContain('«النهاية»');
  // The leading space and the tags must reach the state unchanged.
  await userEvent.fill(field, ' <b>نادِني أم علي</b>');
  renderAll();
  const refuse = () => {
    throw new DOMException('', 'QuotaExceededError');
  };
  // Both localStorage and IndexedDB refuse, so neither can take the text in place of the other.
  const full = [
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(refuse),
    vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(refuse),
  ];
  for (let taps = 0; taps < 2; taps++) {
    // Clears the message of the round before, which would otherwise satisfy the wait below at
    // once.
    toast('');
    byId('instructionsSave').click();
    await vi.waitFor(() => expect(byId('toast').textContent).toContain(t('saveLocalFailed').slice(0, 20)));
    expect(byId('toast').textContent).toContain(t('retry'));
  }
  // From here on storage works again, and the same button must now report success.
  for (const store of full) store.mockRestore();
  byId('instructionsSave').click();
  await vi.waitFor(() => expect(byId('toast').textContent).toContain(t('saved')));
  expect(state.instructions).toBe(' <b>نادِني أم علي</b>');
  // Typed but not saved: opening the room anew brings back the stored text.
  await userEvent.fill(field, 'لم يُحفظ');
  openRoom('instructions');
  expect(field.value).toBe(state.instructions);
});

test('half-written instructions are there again for who was writing when the phone ended the app, and for nobody who left', async () => {
  showPage();
  replaceState({ ...blankState(), instructions: 'باختصار' });
  const field = () => byId('instructionsText') as HTMLTextAreaElement;
  // Plays an app ended by the phone: `pagehide` is the last event the page gets, then the typed
  // text is put back as at a start and the room opens.
  const endApp = () => {
    window.dispatchEvent(new Event('pagehide'));
    putTypedBack();
    openRoom('instructions');
  };
  putTypedBack();
  openRoom('instructions');
  await userEvent.fill(field(), 'نادِني أم');
  endApp();
  expect(field().value).toBe('نادِني أم');
  // Leaving for another screen first gives the draft up, so the restart finds the stored text.
  showScreen('home');
  endApp();
  expect(field().value).toBe('باختصار');
});
