/*
 * Checks how values that an account shares with its devices travel between the two: professions,
 * birth date, student status, workspaces and the protection of a wipe. The platform is reduced to
 * three mocked functions, so a test sets what the account has, starts a pull or a save, and looks
 * at what was sent and what the state holds. Several tests turn on order, such as an answer that
 * comes after a newer save. The offer of a guest's professions is followed through its dialog.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../../store/account';
import type { Label, Owned } from '../../store/app-state';
import { replaceState, state } from '../../store/live-state';
import { keepProfessions } from '../../store/professions';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { closeDialogs } from '../kit/dialog';
import { renderAll } from '../redraw';
import { pullProfile } from './account-fields';
import { maybeOfferGuestProfessionsTransfer } from './professions-offer';
import { saveProfile } from './profile';
import { wipeProtection } from './wipe-protection';

const me = vi.fn();
const save = vi.fn();
const saveWorkspaces = vi.fn();
/**
 * Holds for every later call until it is set again, so one setting serves several pulls.
 */
const accountHas = (user: object) => me.mockResolvedValue({ user });
const question = () => document.querySelector('.modal')?.textContent ?? '';
/**
 * Presses nothing when no dialog is open, which is why the tests wait for the question first.
 */
const answer = (button: '.main' | '.btn:not(.main)') =>
  document.querySelector<HTMLElement>(`.modal ${button}`)?.click();

beforeEach(() => {
  localStorage.clear();
  showPage();
  vi.resetAllMocks();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  closeDialogs();
  // Has to come after the reset, which takes the behaviour from all mocks. By default the account
  // accepts a save and returns the changes as they were sent.
  save.mockImplementation(async (changes) => changes);
  window.BexaroPlatform = { me, saveProfile: save, saveWorkspaces } as unknown as Window['BexaroPlatform'];
});

test('one request at a start brings everything that the account shares with its devices', async () => {
  const workspaceOf = (owner: string): Label & Owned => {
    return { id: owner, name: owner, createdAt: '2026-01-01', ownerEmail: `${owner}@example.com` };
  };
  const [here, others] = [workspaceOf('a'), workspaceOf('b')];
  state.workspaces = [here, others];
  // The account keeps its workspaces as JSON text. The first name needs trimming, and the second
  // is blank, so that workspace is dropped.
  const workspaces = JSON.stringify([
    { id: 'w', name: ' العمل ' },
    { id: 'w2', name: ' ' },
  ]);
  accountHas({
    professions: [' خباز ', 'خباز'],
    birthDate: '1990-01-02',
    isStudent: false,
    workspaces,
    wipeProtection: false,
  });
  renderAll();
  // A second redraw must not lead to a second request.
  renderAll();
  await vi.waitFor(() => expect(saveWorkspaces).toHaveBeenCalledOnce());
  // The account's own workspace comes first, then the one it lacked. The workspace of the other
  // owner stays on the device and is not sent.
  const sent = [
    { id: 'w', name: 'العمل' },
    { id: 'a', name: 'a' },
  ];
  expect(saveWorkspaces).toHaveBeenCalledWith(sent.map((workspace) => expect.objectContaining(workspace)));
  expect(me).toHaveBeenCalledOnce();
  expect(state).toMatchObject({
    professions: ['خباز'],
    profession: 'خباز',
    birthDate: '1990-01-02',
    isStudent: false,
    workspaces: [{ id: 'w', name: 'العمل' }, here, others],
    settings: { wipeProtection: false },
  });
  // An empty list and a null clear what was there, whereas `isStudent`, which this answer leaves
  // out, keeps its value.
  accountHas({ professions: [], birthDate: null });
  await pullProfile();
  expect(state).toMatchObject({ professions: [], profession: '', birthDate: '', isStudent: false });
  expect(question()).toBe('');
});

test('an account lifts the protection of a wipe only where the device can ask nobody', () => {
  const sayOff = () => wipeProtection()({ wipeProtection: false });
  // With a stored PIN the device can ask its user, so the account's "off" is not taken over; once
  // the storage is cleared, it is.
  localStorage.setItem('bexaro.vorla.v2.wipe-pin', 'a digest');
  sayOff();
  expect(state.settings.wipeProtection).toBe(true);
  localStorage.clear();
  sayOff();
  expect(state.settings.wipeProtection).toBe(false);
});

test('professions are changed in the account’s newest list, and an answer from before the save brings nothing back', async () => {
  accountHas({ professions: ['خباز', 'نجار'] });
  let answerLate = (_: object) => {};
  me.mockReturnValueOnce(
    new Promise((resolve) => {
      answerLate = resolve;
    }),
  );
  // The pull has to start first, because the late answer is given to the first call of `me`. The
  // save then asks again and gets the list set above.
  const pulled = pullProfile();
  await saveProfile({ birthDate: null, professions: { before: ['خباز'], after: ['معلم'] } });
  // The change is applied as a difference: خباز is taken out of the account's two, نجار stays
  // although the device did not know of it, and معلم is added at the end.
  expect(save).toHaveBeenCalledWith({ birthDate: null, professions: ['نجار', 'معلم'] });
  answerLate({ user: { professions: ['خباز'], birthDate: '1990-01-02' } });
  await pulled;
  expect(state).toMatchObject({ professions: ['نجار', 'معلم'], birthDate: '' });
});

test('a guest’s professions are offered once, and join the account’s own', async () => {
  keepProfessions(['خباز', 'نجار']);
  accountHas({ professions: ['معلم', 'نجار'] });
  void maybeOfferGuestProfessionsTransfer();
  // The account's own list may come before the answer.
  await pullProfile();
  // The full stop right after خباز shows that نجار is not offered, since the account already has
  // it.
  await vi.waitFor(() => expect(question()).toContain('ضيف: خباز.'));
  answer('.main');
  await vi.waitFor(() => expect(save).toHaveBeenCalledWith({ professions: ['معلم', 'نجار', 'خباز'] }));
  // The account's own entries stay in front, so the main profession is still its first, معلم.
  await vi.waitFor(() => expect(state).toMatchObject({ profession: 'معلم', professionsUntaken: undefined }));
  keepProfessions(['طباخ']);
  void maybeOfferGuestProfessionsTransfer();
  expect(question()).toBe('');
});

test('professions that the account could not take are offered until somebody answers', async () => {
  keepProfessions(['خباز']);
  accountHas({ professions: [] });
  save.mockRejectedValueOnce(new Error('asleep'));
  void maybeOfferGuestProfessionsTransfer();
  await pullProfile();
  await vi.waitFor(() => expect(question()).toContain('خباز'));
  answer('.main');
  await vi.waitFor(() => expect(document.getElementById('toast')?.textContent).toContain('تعذّر نقل المهن'));
  expect(state.professions).toEqual(['خباز']);
  accountHas({ professions: ['معلم'] });
  await pullProfile();
  // The pull replaces the list on the device, but the profession that was not taken is remembered
  // apart from it and offered again.
  expect(state.professions).toEqual(['معلم']);
  await vi.waitFor(() => expect(question()).toContain('خباز'));
  answer('.btn:not(.main)');
  await vi.waitFor(() => expect(state.professionsUntaken).toBeUndefined());
  await pullProfile();
  expect(question()).toBe('');
  // The one call is the failed one: declining sends nothing and ends the offer.
  expect(save).toHaveBeenCalledOnce();
});
