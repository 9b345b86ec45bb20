/*
 * Runs the dialect field against a mocked platform, from a choice through its save to the next
 * pull of the account. Importing the account fields registers that pull for redraws, so a test
 * plays a new start with an account change followed by a full render. The state is shared between
 * the tests, which is why each begins by signing in on a blank one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { showPage } from '../../testing/page';
import './account-fields';
import { t } from '../kit/language';
import { byId } from '../kit/page';
import { renderAll } from '../redraw';
import { chooseTextDialect } from './dialect';

const saveDialect = vi.fn();
const me = vi.fn();
const accountHas = (dialect: string) => me.mockResolvedValue({ user: { dialect } });

beforeEach(() => {
  showPage();
  vi.resetAllMocks();
  signIn('layan@example.com');
  window.BexaroPlatform = { saveDialect, me } as unknown as Window['BexaroPlatform'];
});

function signIn(userEmail: string): void {
  replaceState({ ...blankState(), role: 'user', userEmail, settings: { ...blankState().settings } });
  noteAccountChange();
}

test('a dialect that the account refused stays chosen, and the next start sends it before it takes the account’s', async () => {
  saveDialect.mockRejectedValueOnce(new Error('asleep')).mockResolvedValue({});
  accountHas('gulf');
  await chooseTextDialect('syrian');
  expect(state.settings.dialect).toBe('syrian');
  expect(byId('toast').textContent).toContain(t('dialectSaveFailed'));
  noteAccountChange();
  renderAll();
  // The second call comes from the pull: the choice is still marked unsent, so it goes out and the
  // account's gulf is not adopted.
  await vi.waitFor(() => expect(saveDialect).toHaveBeenCalledTimes(2));
  expect(state.settings.dialect).toBe('syrian');

  // The mark must be gone before the next start, or the pull would send syrian again.
  await vi.waitFor(() => expect(state.settings.dialectUnsentOf).toBeUndefined());
  noteAccountChange();
  renderAll();
  await vi.waitFor(() => expect(state.settings.dialect).toBe('gulf'));
});

test('of two quick choices the account ends with the last, and another account gets neither', async () => {
  const arrived: string[] = [];
  saveDialect.mockImplementation(async (dialect: string) => {
    // Sent side by side, formal would arrive first, after 0 ms against 20.
    await new Promise((resolve) => setTimeout(resolve, dialect === 'iraqi' ? 20 : 0));
    arrived.push(dialect);
  });
  await Promise.all([chooseTextDialect('iraqi'), chooseTextDialect('formal')]);
  expect(arrived).toEqual(['iraqi', 'formal']);

  saveDialect.mockRejectedValueOnce(new Error('asleep'));
  await chooseTextDialect('kuwaiti');
  // Only the address changes, so kuwaiti stays in the settings, marked unsent for the former
  // owner. The mark no longer matches, and the new account's dialect is adopted.
  Object.assign(state, { userEmail: 'sami@example.com' });
  noteAccountChange();
  accountHas('egyptian');
  renderAll();
  await vi.waitFor(() => expect(state.settings.dialect).toBe('egyptian'));
  expect(saveDialect).toHaveBeenCalledTimes(3);
});
