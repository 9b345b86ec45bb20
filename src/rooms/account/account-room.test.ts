/*
 * Runs the whole account room in a browser page against a fake platform. A proxy stands in for the
 * platform: it logs what is called in `asked` and takes the reply from `answers`, which a test
 * fills before it opens the room. The tests then type and tap as a user would and look at the
 * page, the live state or the calls that were made. Page, state, account and log are set up anew
 * before a test, but the modules of the room are loaded once and keep their own variables from one
 * test to the next.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { PlatformError } from '../../platform/platform-error';
import { closeDialogs } from '../../shell/kit/dialog';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { renderAll } from '../../shell/redraw';
import { openRoom } from '../../shell/rooms';
import { currentScreen } from '../../shell/screens';
import { noteAccountChange, noteSessionChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import './account-room';

/** What the account answers, by the operation; anything else is never answered. */
let answers: Record<string, (...sent: never[]) => unknown>;
/**
 * An entry is the operation's name and its arguments joined by spaces, so the same call made twice
 * gives two equal strings.
 */
const asked: string[] = [];
/**
 * Whatever name is read gives a function, so no operation seems to be missing. `answers` is looked
 * up at the call and not at the read, which lets a test replace it at any time before.
 */
const platform = new Proxy({} as Record<string, unknown>, {
  get:
    (_, name: string) =>
    async (...sent: never[]) => {
      asked.push([name, ...sent].join(' '));
      // A promise that never settles leaves the asking card waiting instead of failing, so a test
      // lists just the operations that matter to it. An answer that throws or rejects reaches the
      // room as a rejected call.
      return answers[name] ? answers[name](...sent) : new Promise(() => {});
    },
});

beforeEach(() => {
  // The test about kept professions ends with its dialog still open, so that has to go before the
  // next page is set up.
  closeDialogs();
  showPage();
  asked.length = 0;
  replaceState({
    ...blankState(),
    userName: 'ليان',
    professions: ['خباز'],
    profession: 'خباز',
    professionsFrom: 'account',
  });
  signInAs('a@example.com');
  noteAccountChange();
  window.BexaroPlatform = platform as unknown as Window['BexaroPlatform'];
  answers = {};
});

const input = (id: string) => byId(id) as HTMLInputElement;
/**
 * Polls, because a toast comes only after the awaited replies have been handled.
 */
const says = (text: string) => vi.waitFor(() => expect(byId('toast').textContent).toContain(text));
/**
 * A timer fires after the promise callbacks already queued, so replies that resolve at once have
 * been dealt with by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test('each thing is asked for once at an opening, never at a redraw, and never for a guest', async () => {
  answers = {
    me: () => ({ user: { name: 'ليان', professions: ['خباز'] } }),
    fetchProfessionStudy: () => ({ ok: true, status: 'catalog', items: [] }),
    fetchUserAssets: () => ({ ok: true, assets: [] }),
    fetchControlView: () => null,
    fetchHowIWork: () => ({ ok: false }),
  };
  // Draws once and lets that settle before the log is emptied, so that what follows is counted for
  // the opening alone.
  renderAll();
  await settled();
  asked.length = 0;
  openRoom('account');
  // The refused `fetchHowIWork` ends in a visible failure text, which serves as the sign that the
  // replies have come in.
  await vi.waitFor(() => expect(byId('howWork').textContent).toContain(t('howWorkLoadFailed')));
  expect(byId('controlView').textContent).toContain(t('controlViewError'));
  const once = [...asked];
  // A set drops duplicates: had one call been made twice, the list would be longer than the set.
  expect(once).toHaveLength(new Set(once).size);
  for (let times = 0; times < 10; times++) renderAll();
  await settled();
  expect(asked).toEqual(once);

  signInAs('');
  noteAccountChange();
  asked.length = 0;
  openRoom('account');
  // Matches by the start of the entry, since arguments may follow the name. These three may be
  // asked for a guest too; anything else left in the list fails the test.
  expect(asked.filter((name) => !/^(googleMobileReady|providerAvailable|checkSessionSignedIn)/.test(name))).toEqual([]);
});

test('when the session has ended, the room says so and leads to the sign-in', async () => {
  // `unknown: false` makes this a definite no, as opposed to a check that could not be made.
  answers = { checkSessionSignedIn: () => ({ signedIn: false, unknown: false }) };
  openRoom('account');
  const room = byId('screen-room');
  await vi.waitFor(() => expect(room.textContent).toContain(t('sessionEnded')));
  expect(document.getElementById('controlView')).toBeNull();
  room.querySelector<HTMLElement>('.warn button')?.click();
  expect(currentScreen).toBe('login');
  noteSessionChange();
  // The fake platform would still say that the session is over, but it answers asynchronously. The
  // next line runs before that, so it sees the effect of `noteSessionChange` alone.
  openRoom('account');
  expect(room.textContent).not.toContain(t('sessionEnded'));
});

test('what is typed outlives slow answers and another language, and only that is sent', async () => {
  // The promise runs its function at once, so this placeholder is replaced before anything can
  // call it.
  let answerPull = (_: object) => {};
  const slow = new Promise((resolve) => {
    answerPull = resolve;
  });
  const saveProfile = vi.fn(async (changes) => changes);
  answers = { me: () => slow, saveProfile };
  state.birthDate = '1990-01-02';
  openRoom('account');
  await userEvent.fill(input('acc-name'), 'ليان خالد');
  state.lang = 'en';
  renderAll();
  // Arrives after the name was typed. Untouched fields take the account's values, so the birth
  // date 1990-01-02 becomes empty and the student field turns to yes, while the typed name stays.
  answerPull({ user: { name: 'ليان', birthDate: null, isStudent: true, professions: ['معلمة'] } });
  await vi.waitFor(() => expect(input('acc-isStudent').value).toBe('yes'));
  expect([input('acc-name').value, input('acc-birthDate').value]).toEqual(['ليان خالد', '']);
  expect(document.querySelector<HTMLInputElement>('.accProfessionInput')?.value).toBe('معلمة');
  byId('accSave').click();
  // The second tap falls into the running save and must not send again, hence the single call
  // expected below, with the name as its one field.
  byId('accSave').click();
  await vi.waitFor(() => expect(state.userName).toBe('ليان خالد'));
  expect(saveProfile.mock.calls).toEqual([[{ name: 'ليان خالد' }]]);
});

test('half a birth date is no empty one', async () => {
  const saveProfile = vi.fn();
  answers = { saveProfile };
  state.birthDate = '1990-01-02';
  openRoom('account');
  input('acc-birthDate').focus();
  // Removes one part of the date. The browser then reports an empty `value` together with
  // `badInput`, so the value alone would look like a date deleted on purpose.
  await userEvent.keyboard('{Backspace}');
  renderAll();
  byId('accSave').click();
  await says(t('profileBadDate'));
  expect(input('acc-birthDate').validity.badInput).toBe(true);
  expect(saveProfile).not.toHaveBeenCalled();
});

test('professions that meet an ended session stay on the device and are offered again', async () => {
  answers = {
    me: () => ({ user: { professions: ['خباز', 'نجار'] } }),
    saveProfile: () => Promise.reject(new PlatformError('', 401)),
  };
  openRoom('account');
  // The state starts with one profession, so two of them show that the reply to `me` has arrived.
  await vi.waitFor(() => expect(state.professions).toHaveLength(2));
  await userEvent.fill(document.querySelector('.accProfessionInput') as HTMLElement, 'طباخ');
  byId('accSave').click();
  await says(t('professionsSavedLocal'));
  // The typed word replaces the first of the account's two professions and the second stays, even
  // though the save was refused with 401.
  expect(state.professions).toEqual(['طباخ', 'نجار']);
  openRoom('account');
  await vi.waitFor(() => expect(document.querySelector('.modal')?.textContent).toContain('طباخ'));
});

test('only what the account has taken counts as reviewed', async () => {
  // The first save fails and later ones succeed, so the same button can be tapped through both
  // outcomes.
  const saveProfessionStudy = vi.fn().mockRejectedValueOnce(new PlatformError('', 500)).mockResolvedValue({});
  const reviewProfessionStudy = vi.fn(async () => ({}));
  // The second item has no text in either language and is left out of what is sent; the third
  // falls back to its English text.
  const items = [{ id: '1', ar: 'العجن' }, { id: '2' }, { id: '3', en: 'Baking' }];
  answers = {
    me: () => ({ user: {} }),
    fetchProfessionStudy: () => ({ ok: true, status: 'draft', items, notes: '' }),
    saveProfessionStudy,
    reviewProfessionStudy,
  };
  openRoom('account');
  await vi.waitFor(() => byId('studyNotes'));
  await userEvent.fill(byId('studyNotes'), 'بلا خميرة');
  byId('studyReviewBtn').click();
  await says(t('studySaveFailed'));
  expect(reviewProfessionStudy).not.toHaveBeenCalled();
  byId('studyReviewBtn').click();
  await says(t('studyReviewed'));
  expect(saveProfessionStudy).toHaveBeenLastCalledWith({ notes: 'بلا خميرة', items: ['العجن', 'Baking'] });
});

test('what was corrected in the draft can be ticked off, and who types on loses nothing', async () => {
  const setStudyProgress = vi.fn(async () => ({ ok: true, done: ['2'], doneCount: 1, total: 1 }));
  // Three versions of one item with the ids 1, 2 and 3. Each fetch below shifts the next one off
  // the list, as if saving a corrected text had given it a new id.
  const items = ['العجن', 'الخَبز', 'الخَبز والبيع'].map((ar, id) => ({ id: String(id + 1), ar }));
  answers = {
    me: () => ({ user: {} }),
    fetchProfessionStudy: () => ({ ok: true, status: 'draft', items: [items.shift()], notes: '' }),
    saveProfessionStudy: () => ({}),
    setStudyProgress,
  };
  openRoom('account');
  const item = () => document.querySelector('[name=item]') as HTMLInputElement;
  await vi.waitFor(() => item().focus());
  await userEvent.fill(item(), 'الخَبز');
  byId('studySave').click();
  // The field's id carries the item's id, so this waits until the draft has been fetched again
  // after the save.
  await vi.waitFor(() => expect(item().id).toBe('studyItem2'));
  await vi.waitFor(() => expect(byId('studySave').ariaDisabled).toBe('false'));
  document.querySelector<HTMLElement>('#professionStudyBox .chip')?.click();
  await says(t('studyProgressSaved'));
  expect(setStudyProgress).toHaveBeenCalledWith('2', true);

  await userEvent.fill(item(), 'الخَبز والبيع');
  byId('studySave').click();
  // Typed while the second save is still under way. The fetch that follows brings the shorter
  // text, which must not replace this one.
  item().value = 'الخَبز والبيع والتوصيل';
  await vi.waitFor(() => expect(byId('studySave').ariaDisabled).toBe('false'));
  expect(item().value).toBe('الخَبز والبيع والتوصيل');
});

test('a shade is only ever a colour', async () => {
  // The second value begins like a colour but carries further declarations, which would take
  // effect if it were put into the style as it is.
  const colors = ['#D4AF37', 'red;position:fixed;background-image:url(//other.example)'].map((hex, id) => ({
    id,
    name: 'x',
    hex,
  }));
  answers = {
    fetchProfessionStudy: () => ({ ok: true, status: 'catalog', matched: 'hairdresser', items: [] }),
    fetchHairColors: () => ({ colors }),
  };
  openRoom('account');
  await vi.waitFor(() => byId('hairColorsBtn').click());
  await vi.waitFor(() => expect(document.querySelectorAll('.swatch')).toHaveLength(2));
  const styles = [...document.querySelectorAll('.swatch')].map((swatch) => swatch.getAttribute('style') ?? '');
  // Both swatches are drawn, but the one with the bad value has no style at all.
  expect(styles).toEqual([expect.stringContaining('background-color'), '']);
});

test('a late answer leads nobody away from the question at which they are', async () => {
  // Set once the first answer is being saved, so the test decides when that save ends.
  let answerLate = () => {};
  answers = {
    fetchMemoryItems: async () => ({ items: [] }),
    addIntroMemoryItem: () =>
      new Promise<void>((resolve) => {
        answerLate = resolve;
      }),
  };
  openRoom('account');
  const tap = (text: string) =>
    [...byId('intro').querySelectorAll('button')].find((button) => button.textContent?.includes(text))?.click();
  tap(t('introStart'));
  await userEvent.fill(input('introAnswer0'), 'خباز');
  tap(t('introSaveAnswer'));
  // Moves on to the second question while the first answer is still being saved.
  tap(t('introSkip'));
  await userEvent.fill(input('introAnswer1'), 'المواعيد');
  answerLate();
  await says(t('introSavedPending'));
  // The late reply brings its toast, yet the second question is still there with the text typed
  // into it.
  expect(input('introAnswer1').value).toBe('المواعيد');
});
