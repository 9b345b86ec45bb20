import { beforeEach, expect, test, vi } from 'vitest';
import { closeDialogs } from '../../shell/kit/dialog';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { createButton } from './custom-buttons';
import { maybeOfferGuestButtonsTransfer, maybeOfferGuestProfessionsTransfer } from './guest-transfer';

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

test('a guest’s professions join the account’s own, and replace none', async () => {
  state.professions = ['خباز', 'نجار'];
  signInAs('a@example.com');
  const saveProfile = vi.fn(async (profile) => profile);
  const me = vi.fn(async () => ({ user: { professions: ['معلم', 'نجار'] } }));
  window.BexaroPlatform = { me, saveProfile } as unknown as Window['BexaroPlatform'];
  void maybeOfferGuestProfessionsTransfer();
  expect(document.querySelector('.modal')?.textContent).toContain('خباز، نجار');
  agree();
  await vi.waitFor(() => expect(saveProfile).toHaveBeenCalledWith({ professions: ['معلم', 'نجار', 'خباز'] }));
  await vi.waitFor(() => expect(state).toMatchObject({ profession: 'معلم', professions: ['معلم', 'نجار', 'خباز'] }));
});

test('professions stay on the device when the account’s own can’t be read', async () => {
  state.professions = ['خباز'];
  signInAs('a@example.com');
  const saveProfile = vi.fn();
  window.BexaroPlatform = { me: async () => null, saveProfile } as unknown as Window['BexaroPlatform'];
  void maybeOfferGuestProfessionsTransfer();
  agree();
  await vi.waitFor(() => expect(toast()).toContain('تعذّر نقل المهن'));
  expect(saveProfile).not.toHaveBeenCalled();
  expect(state.professions).toEqual(['خباز']);
});
