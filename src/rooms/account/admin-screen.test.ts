/*
 * Checks when the administrator's screen asks the platform for entry and what it shows before and
 * after the reply. `openControlPanel` is a mock whose promises wait in `prompts` until `answer`
 * settles the oldest, so a test controls the order of events. The screen's module remembers a
 * question that is still open beyond the end of a test, which is why the tests answer what they
 * have caused, down to the last line.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Gate } from '../../platform/control-panel';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { renderAll } from '../../shell/redraw';
import { roleLabel } from '../../shell/role-label';
import { showScreen } from '../../shell/screens';
import { noteAccountChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { userPermissions } from '../../store/roles';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import './admin-screen';

/** The questions that stand open, and how to answer them. */
let prompts: ((gate: Partial<Gate>) => void)[];
const openControlPanel = vi.fn(
  () =>
    new Promise((resolve) => {
      prompts.push(resolve);
    }),
);

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAsAdmin('admin@example.com');
  prompts = [];
  openControlPanel.mockClear();
  window.BexaroPlatform = { openControlPanel } as unknown as Window['BexaroPlatform'];
});

function signInAsAdmin(email: string): void {
  signInAs(email);
  state.role = 'admin';
  noteAccountChange();
}

const settled = () => new Promise((resolve) => setTimeout(resolve));
/**
 * Empty while a check is under way, because the loading sign is drawn outside `adminBody`.
 */
const shown = () => byId('adminBody').textContent?.trim() ?? '';
async function answer(gate: Partial<Gate>): Promise<void> {
  prompts.shift()?.(gate);
  // The reply passes through several promises before the screen is drawn again, so the test waits
  // for a timer.
  await settled();
}

test('one question serves an opening, whatever is drawn or opened meanwhile, and nothing shows before its yes', async () => {
  showScreen('admin');
  for (let times = 0; times < 10; times++) renderAll();
  showScreen('home');
  // Coming back starts a new check, but the first question is still open and serves it too, so the
  // count stays at 1.
  showScreen('admin');
  await settled();
  expect([shown(), openControlPanel.mock.calls.length]).toEqual(['', 1]);
  await answer({ allowed: true });
  expect(shown()).toContain(t('roleAdmin'));
  for (let times = 0; times < 10; times++) renderAll();
  expect(openControlPanel).toHaveBeenCalledTimes(1);
  showScreen('home');
  showScreen('admin');
  // The earlier yes was good for its own opening; this one asks a second time and shows nothing
  // until then.
  expect([shown(), openControlPanel.mock.calls.length]).toEqual(['', 2]);
  await answer({ allowed: true });
});

test('a yes to one account opens nothing for the next, which is asked once the first question is gone', async () => {
  showScreen('admin');
  signInAs('');
  noteAccountChange();
  renderAll();
  expect(shown()).toContain(t('adminOnly'));
  signInAsAdmin('other@example.com');
  renderAll();
  // The former account's question is still open, so the new one has to wait and no second call is
  // made yet.
  expect([shown(), openControlPanel.mock.calls.length]).toEqual(['', 1]);
  await answer({ allowed: true });
  // The yes belonged to the former account: it is dropped, and the second question goes out.
  expect([shown(), openControlPanel.mock.calls.length]).toEqual(['', 2]);
  await answer({ allowed: false, message: 'لا', reason: 'WEBAUTHN_FAILED' });
  expect(shown()).toContain(t('adminNeedsEnrolment'));
  byId('adminEnrol');
});

test('a demoted administrator is out at once, and back only after a new question', async () => {
  showScreen('admin');
  await answer({ allowed: true });
  state.role = 'user';
  renderAll();
  expect(shown()).toContain(t('adminOnly'));
  state.role = 'admin';
  // The draw with the role of a user has thrown the check away, so this one starts anew without
  // the screen being opened again.
  renderAll();
  expect([shown(), openControlPanel.mock.calls.length]).toEqual(['', 2]);
  await answer({ allowed: true });
});

test('who looks at the app as a user does sees a user’s role and finds the way back', async () => {
  state.audit = Array.from({ length: 45 }, (_, place) => ({ id: `${place}`, action: `a${place}`, detail: '', ts: '' }));
  showScreen('admin');
  await answer({ allowed: true });
  expect(byId('adminBody').querySelectorAll('.list-row')).toHaveLength(30);
  // Places count from 0, so of the 45 entries the thirtieth and last one shown is a29.
  expect(shown()).toContain('a29');
  byId('adminPreview').click();
  expect([shown(), roleLabel()]).toEqual(['', t('roleUser')]);
  await answer({ allowed: true });
  // The preview changes the label of the role, but the right to open the panel remains; without it
  // there would be no way back.
  expect(userPermissions()).toContain('openAdminPanel');
  byId('adminPreview').click();
  expect(roleLabel()).toBe(t('roleAdmin'));
  await answer({ allowed: true });
});
