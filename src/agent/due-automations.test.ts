import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../store/account';
import type { Automation } from '../store/app-state';
import { activeConversation, newConversation } from '../store/conversations';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { addAutomation, automations } from './automations';
import { checkDueAutomations, isCheckDue } from './due-automations';

const summary = { action: 'morning_summary', kind: 'recurring', time: '07:00', runAt: '', note: '' } as const;
const reminder = { ...summary, action: 'chat_reminder', time: '08:00', note: 'اشرب ماء' } as const;

let fetchMorningSummary: () => Promise<unknown>;
let due: Automation[];
const reports: unknown[][] = [];

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-05-10T06:00:00Z') });
  showPage();
  replaceState(blankState());
  noteAccountChange();
  reports.length = 0;
  due = [];
  fetchMorningSummary = async () => ({
    date: '2026-05-10',
    sections: { received: { hasData: true, count: 2, items: [{ text: 'فاتورة' }, { title: 'موعد' }] } },
  });
  window.BexaroPlatform = {
    fetchMorningSummary: () => fetchMorningSummary(),
    fetchDueAutomations: async () => due,
    syncNow: async () => ({ ok: false }),
    reportAutomationRun: async (...report: unknown[]) => void reports.push(report),
  } as unknown as Window['BexaroPlatform'];
});

afterEach(() => {
  vi.useRealTimers();
});

const said = () => activeConversation()?.messages.map(({ text }) => text) ?? [];

test('a guest’s automations run one after the other, each once on its day, and go on after a failure', async () => {
  fetchMorningSummary = async () => {
    throw new Error('المنصة نائمة');
  };
  vi.setSystemTime('2026-05-10T03:00:00Z');
  await addAutomation(summary);
  await addAutomation(reminder);
  expect(await addAutomation(reminder)).toBe('automationDuplicate');
  expect(await checkDueAutomations()).toEqual([]);
  vi.setSystemTime('2026-05-10T06:00:00Z');
  const [ran, meanwhile] = await Promise.all([checkDueAutomations(), checkDueAutomations()]);
  expect(ran.map(({ status }) => status)).toEqual(['failed', 'ok']);
  expect([meanwhile, await checkDueAutomations()]).toEqual([[], []]);
  expect(said()).toEqual(['تذكير بالشات: اشرب ماء']);
  expect(state.automations).toMatchObject([{ lastRunStatus: 'failed', lastRunDetail: 'المنصة نائمة' }, { runs: [{}] }]);

  // The app stays open over night.
  vi.setSystemTime('2026-05-11T06:00:00Z');
  expect(await checkDueAutomations()).toHaveLength(2);
  expect(reports).toEqual([]);
});

test('the platform says what is due on an account, and hears how it went', async () => {
  signInAs('a@example.com');
  due = [{ ...summary, id: 'a1' } as Automation];
  expect(await checkDueAutomations()).toEqual([{ id: 'a1', status: 'ok' }]);
  expect(said()[0]?.split('\n')).toHaveLength(5);
  expect(said()[0]).toContain('(2): فاتورة؛ موعد');
  expect(reports).toEqual([['a1', 'ok', '']]);
});

test('a reminder shows once on its day, although the platform has not heard of it and lists it as due', async () => {
  signInAs('a@example.com');
  due = [{ ...reminder, id: 'a4' } as Automation];
  const heard = window.BexaroPlatform?.reportAutomationRun;
  const lost = vi.fn(() => Promise.reject(new Error('BRIDGE_TIMEOUT')));
  Object.assign(window.BexaroPlatform ?? {}, { reportAutomationRun: lost });
  await checkDueAutomations();
  await checkDueAutomations();
  expect(said()).toHaveLength(1);
  Object.assign(window.BexaroPlatform ?? {}, { reportAutomationRun: heard });
  await checkDueAutomations();
  await checkDueAutomations();
  expect(reports).toEqual([['a4', 'ok', '']]);

  // What is reported tomorrow would count as tomorrow's run.
  Object.assign(window.BexaroPlatform ?? {}, { reportAutomationRun: lost });
  vi.setSystemTime('2026-05-11T06:00:00Z');
  await checkDueAutomations();
  Object.assign(window.BexaroPlatform ?? {}, { reportAutomationRun: heard });
  vi.setSystemTime('2026-05-12T06:00:00Z');
  await checkDueAutomations();
  expect(said()).toHaveLength(3);
  expect(reports).toHaveLength(2);
});

test('a reminder of an earlier day names it, and a daily one that was made today after its time waits', async () => {
  signInAs('a@example.com');
  const appointment = { ...reminder, kind: 'once', note: 'موعد ليان' } as const;
  due = [
    { ...appointment, id: 'b1', runAt: '2026-05-07T13:30:00Z' } as Automation,
    { ...appointment, id: 'b2', runAt: '2026-05-10T05:30:00Z' } as Automation,
    { ...reminder, id: 'b3', createdAt: '2026-05-10T05:30:00Z' } as Automation,
  ];
  await checkDueAutomations();
  expect(said()).toEqual(['تذكير بالشات: موعد ليان — 07/05/2026', 'تذكير بالشات: موعد ليان']);
});

test('where another phone was faster by a moment, this one says the reminder too, but none from before', async () => {
  vi.setSystemTime('2026-05-10T04:59:00Z');
  document.dispatchEvent(new Event('visibilitychange'));
  signInAs('a@example.com');
  noteAccountChange();
  const rows = ['08:00', '07:58', '08:00'].map(
    (time, place) => ({ ...reminder, time, id: `c${place}`, note: `c${place}` }) as Automation,
  );
  for (const row of rows) automations.add({ ...row });
  const ran = { lastRunStatus: 'ok', lastRunAt: '2026-05-10T05:00:01Z', lastRunDate: '2026-05-10' };
  // The third was deleted there.
  const fetchAutomations = async () => rows.slice(0, 2).map((row) => ({ ...row, ...ran }));
  Object.assign(window.BexaroPlatform ?? {}, { fetchAutomations });
  vi.setSystemTime('2026-05-10T05:00:02Z');
  await checkDueAutomations();
  expect(said()).toEqual(['تذكير بالشات: c0']);
  expect(isCheckDue()).toBe(false);
});

test.each([
  [404, true],
  [401, false],
])('after a check that was answered with %d, it is %s that there is another', async (status, isNext) => {
  signInAs('a@example.com');
  const fetchDueAutomations = () => Promise.reject(Object.assign(new Error(), { status }));
  Object.assign(window.BexaroPlatform ?? {}, { fetchDueAutomations });
  await checkDueAutomations();
  expect(isCheckDue()).toBe(isNext);
});

test('a summary that another phone has told is not told again when the day has gone on', async () => {
  signInAs('a@example.com');
  due = [{ ...summary, id: 'a5' } as Automation];
  await checkDueAutomations();
  const messages = activeConversation()?.messages ?? [];
  // The other phone has the conversation, and has not run it.
  signInAs('b@example.com');
  noteAccountChange();
  newConversation().messages = messages;
  fetchMorningSummary = async () => ({ date: '2026-05-10', sections: {} });
  expect(await checkDueAutomations()).toEqual([{ id: 'a5', status: 'ok' }]);
  expect(said()).toHaveLength(1);
});

test('a summary is said to nobody but who it is about', async () => {
  signInAs('a@example.com');
  due = [{ ...summary, id: 'a2' } as Automation, { ...reminder, id: 'a3' } as Automation];
  const read = fetchMorningSummary;
  fetchMorningSummary = async () => {
    signInAs('b@example.com');
    noteAccountChange();
    return read();
  };
  expect(await checkDueAutomations()).toEqual([]);
  expect([said(), reports]).toEqual([[], []]);
});

test('what a guest made can still be deleted after a sign-in, and so can what another device deleted', async () => {
  await addAutomation(reminder);
  signInAs('a@example.com');
  noteAccountChange();
  automations.add({ ...(state.automations[0] as Automation), id: 'gone' });
  const deleteAutomation = vi.fn(() => Promise.reject(Object.assign(new Error('HTTP 404'), { status: 404 })));
  for (const entry of automations.entries()) await automations.remove(entry, deleteAutomation);
  expect(state.automations).toEqual([]);
  expect(deleteAutomation).toHaveBeenCalledTimes(1);
});
