import { beforeEach, expect, test, vi } from 'vitest';
import '../../shell/hosts/hosted-views';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { showScreen } from '../../shell/screens';
import { noteAccountChange } from '../../store/account';
import { putTypedBack } from '../../store/kept-typed';
import { replaceState } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import './index';
import { analyseTask, createRun } from './planning';
import { getRun, listRuns } from './runs';
import { showRun } from './view';

const platform = {
  sendChat: vi.fn(() => new Promise(() => {})),
  fetchExpertConsent: async () => ({ granted: true }),
  fetchQuietPrefs: vi.fn(async () => ({ enabled: true })),
  saveQuietPrefs: vi.fn(),
  fetchQuietDigest: async () => ({ deferredCount: 0 }),
  createExpertAppointment: async () => ({ appointment: { approvalId: 3 } }),
  fetchExpertAppointments: vi.fn(async () => ({
    appointments: ['راجع الأسعار', 'راجع العقود'].map((task, id) => ({ id, task, status: 'pending' })),
  })),
  cancelExpertAppointment: async () => {},
};

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  window.BexaroPlatform = platform as unknown as Window['BexaroPlatform'];
});

const screen = () => byId('screen-experts');
const button = (label: string) =>
  [...screen().querySelectorAll('button')].find((one) => one.textContent?.trim() === label);
const shows = (text: string) => vi.waitFor(() => expect(screen().textContent).toContain(text));

test('a run’s page follows the run, and what is half typed on the main page stays', async () => {
  showScreen('experts');
  await shows(t('expConsentGranted'));
  const task = byId('expertTaskText') as HTMLTextAreaElement;
  task.value = 'رتّب الرفوف';
  byId('expertTask').querySelector('button')?.click();
  await shows(t('expPlanTitle'));
  expect(byId('expertTaskText')).toBe(task);
  button(t('expStart'))?.click();
  await shows(t('expStepRunning'));
  button(t('expPause'))?.click();
  await shows(t('expPaused'));
  expect(button(t('expResume'))).toBeDefined();
});

test('who corrects a task after its plan was made sees the new plan before it starts', async () => {
  showScreen('experts');
  await shows(t('expConsentGranted'));
  const write = (task: string) => {
    (byId('expertTaskText') as HTMLTextAreaElement).value = task;
    byId('expertTaskText').dispatchEvent(new Event('input', { bubbles: true }));
  };
  const runs = listRuns().length;
  write('اجتماع الساعة 5');
  byId('expertTask').querySelector('button')?.click();
  await shows(t('expPlanTitle'));
  write('اجتماع الساعة 6');
  button(t('expStart'))?.click();
  expect(listRuns()).toHaveLength(runs);
  button(t('expStart'))?.click();
  expect(listRuns()[0]?.title).toBe('اجتماع الساعة 6');
});

test('a task is not shown as finished whose deed the user has refused', async () => {
  const run = createRun('حوّل 500 دينار لسامر', analyseTask('حوّل 500 دينار لسامر'));
  for (const step of run.steps) step.status = step.sensitive ? 'skipped' : 'done';
  run.status = 'completed';
  showScreen('experts');
  await shows(`${t('rejected')} · 2/3`);
});

test('a task leaves with its results only after a question', async () => {
  const { id } = createRun('رتّب الرفوف', analyseTask('رتّب الرفوف'));
  showScreen('experts');
  showRun(id);
  await shows(t('expLog'));
  button(t('del'))?.click();
  expect(getRun(id)).not.toBeNull();
  document.querySelector<HTMLElement>('.modal .danger')?.click();
  await vi.waitFor(() => expect(getRun(id)).toBeNull());
});

test('what one writes for an expert is there again after a look elsewhere, until it is sent', async () => {
  const ids = ['expertTaskText', 'expertAppointTask'];
  const texts = () => ids.map((id) => (byId(id) as HTMLTextAreaElement).value);
  const comeBack = async () => {
    showScreen('home');
    showScreen('experts');
    await shows(t('expConsentGranted'));
  };
  await comeBack();
  for (const id of ids) {
    (byId(id) as HTMLTextAreaElement).value = `رتّب ${id}`;
    byId(id).dispatchEvent(new Event('input', { bubbles: true }));
  }
  await comeBack();
  expect(texts()).toEqual(['رتّب expertTaskText', 'رتّب expertAppointTask']);
  byId('expertAppointSend').click();
  await shows(t('expAppointSent'));
  byId('expertTask').querySelector('button')?.click();
  await shows(t('expPlanTitle'));
  button(t('expStart'))?.click();
  await comeBack();
  expect(texts()).toEqual(['', '']);
});

test('an expert gets a task once, and on its way there it stays on the device', async () => {
  putTypedBack();
  showScreen('experts');
  await shows(t('expAppointListTitle'));
  const give = vi.spyOn(platform, 'createExpertAppointment');
  const write = (task: string) => {
    const area = byId('expertAppointTask') as HTMLTextAreaElement;
    area.value = task;
    area.dispatchEvent(new Event('input', { bubbles: true }));
    byId('expertAppointSend').click();
  };
  // The phone had ended the app before the answer came.
  const expertId = (byId('expertAppointExpert') as HTMLSelectElement).value;
  const known = { id: 9, expertId, task: 'راجع الفواتير', status: 'pending', approvalId: 9 };
  platform.fetchExpertAppointments.mockResolvedValueOnce({ appointments: [known] });
  write('راجع الفواتير');
  await shows('#9');
  expect(give).not.toHaveBeenCalled();

  give.mockReturnValueOnce(new Promise(() => {}));
  write('راجع الرواتب');
  await vi.waitFor(() => expect(give).toHaveBeenCalled());
  window.dispatchEvent(new Event('pagehide'));
  expect(JSON.stringify(localStorage)).toContain('راجع الرواتب');
  give.mockRestore();
});

test('an appointment that may have been decided since is read anew, and not shown as it was', async () => {
  showScreen('experts');
  await shows(t('expAppointListTitle'));
  byId('expAppointListBtn').click();
  await shows('راجع الأسعار');
  showScreen('approvals');
  showScreen('experts');
  await shows(t('expAppointListTitle'));
  expect(screen().textContent).not.toContain('راجع الأسعار');
});

test('who reads that quiet mode could not be read tries again, and switches nothing', async () => {
  platform.fetchQuietPrefs.mockRejectedValueOnce(new Error('HTTP 500'));
  showScreen('experts');
  await shows(t('quietLoadFailed'));
  byId('expertQuiet').click();
  await shows(t('quietOn'));
  expect(platform.saveQuietPrefs).not.toHaveBeenCalled();
});

test('assignments stay on view while one after the other is cancelled on a slow network', async () => {
  const cancels = (state: string) => screen().querySelectorAll<HTMLElement>(`.findings button[aria-disabled=${state}]`);
  showScreen('experts');
  await shows(t('expAppointListTitle'));
  byId('expAppointListBtn').click();
  await vi.waitFor(() => expect(cancels('false')).toHaveLength(2));
  platform.fetchExpertAppointments.mockClear().mockReturnValue(new Promise(() => {}));
  cancels('false')[0]?.click();
  await vi.waitFor(() => expect(platform.fetchExpertAppointments).toHaveBeenCalled());
  cancels('false')[0]?.click();
  await vi.waitFor(() => expect(cancels('true')).toHaveLength(2));
});
