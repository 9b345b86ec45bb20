import { beforeEach, expect, test, vi } from 'vitest';
import { closeDialogs } from '../../shell/kit/dialog';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { createButton } from './custom-buttons';
import { maybeOfferGuestButtonsTransfer } from './guest-transfer';

const toast = () => document.getElementById('toast')?.textContent;
const agree = () => document.querySelector<HTMLElement>('.modal .main')?.click();

beforeEach(() => {
  closeDialogs();
  showPage();
  replaceState(blankState());
});

test('a guest’s buttons move one by one, and one that is refused stays where it was', async () => {
  for (const name of ['أول', 'ثانٍ']) await createButton({ name, action: { kind: 'guide' } });
  signInAs('a@example.com');
  const createCustomButton = vi
    .fn()
    .mockResolvedValueOnce({ button: { id: 'b1' } })
    .mockRejectedValueOnce(new Error());
  window.BexaroPlatform = { createCustomButton } as unknown as Window['BexaroPlatform'];
  void maybeOfferGuestButtonsTransfer();
  expect(createCustomButton).not.toHaveBeenCalled();
  agree();
  await vi.waitFor(() => expect(toast()).toContain('1 من 2'));
  expect(state.customButtons).toMatchObject([{ id: 'b1', name: 'أول' }, { name: 'ثانٍ' }]);
  expect(state.customButtons[1]?.id).toMatch(/^cb-local-/);
  void maybeOfferGuestButtonsTransfer();
  expect(document.querySelector('.modal')).toBeNull();
});
