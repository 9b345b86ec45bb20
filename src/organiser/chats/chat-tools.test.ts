/*
 * Drives the tools menu as a user would: the import of `./chat-tools` sets the drawer entry, the
 * tests open that entry and then tap the menu's buttons by their labels. What comes of it is read
 * from the toast, from the dialog, or from what reached the clipboard and the native `saveFile`.
 * Both tests need a conversation in the live state, which is blank again before each.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { drawerEntries } from '../../shell/drawer';
import { closeDialogs } from '../../shell/kit/dialog';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import type { TextKey } from '../../shell/strings';
import { addMessage, newConversation } from '../../store/conversations';
import { replaceState } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { showPage } from '../../testing/page';
import { fromBase64 } from '../../util/base64';
import './chat-tools';

const told = () => byId('toast').textContent ?? '';

beforeEach(() => {
  closeDialogs();
  showPage();
  replaceState(blankState());
  vi.restoreAllMocks();
});

/**
 * Finds the button by its translated label in the dialogs that are open. Without a match nothing
 * is tapped, and the expectation after it fails.
 */
function tap(label: TextKey): void {
  const buttons = [...document.querySelectorAll<HTMLElement>('.modal button')];
  buttons.find((button) => button.textContent?.trim() === t(label))?.click();
}

test('“copied” is said of what was copied alone', async () => {
  // Here both the clipboard and `execCommand` fail, so the first copy has no way left to succeed.
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('refused'));
  vi.spyOn(document, 'execCommand').mockReturnValue(false);
  drawerEntries.tools.open?.();
  expect(told()).toContain(t('noChatYet'));
  const { id } = newConversation();
  addMessage(id, 'sys', 'انقطع الاتصال');
  addMessage(id, 'user', 'كم السعر؟');
  drawerEntries.tools.open?.();
  tap('copyChat');
  await vi.waitFor(() => expect(told()).toContain(t('genericFailNote')));
  write.mockResolvedValue();
  drawerEntries.tools.open?.();
  tap('copyChat');
  await vi.waitFor(() => expect(told()).toContain(t('copied')));
  // The text of the system message stands without a speaker, that of the user has one before it.
  expect(write).toHaveBeenLastCalledWith('انقطع الاتصال\nأنت: كم السعر؟');
});

test('a conversation that is too long for a mail is offered as a file', () => {
  const saveFile = vi.fn((_: string) => '{"ok":true}');
  window.BexaroNative = { saveFile };
  const { id } = newConversation();
  // Percent-encoded, this letter takes six characters, so the text alone comes to 2,100,000, just
  // above the limit of 2,097,152.
  addMessage(id, 'user', 'ع'.repeat(350_000));
  drawerEntries.tools.open?.();
  tap('openInMail');
  expect(document.querySelector('.modal')?.textContent).toContain(t('mailTooLong'));
  tap('downloadTxt');
  // The native side is given base64, so the text is decoded before it is compared in full.
  const text = new TextDecoder().decode(fromBase64(saveFile.mock.lastCall?.[0] ?? ''));
  expect(text).toBe(`أنت: ${'ع'.repeat(350_000)}`);
  window.BexaroNative = undefined;
});
