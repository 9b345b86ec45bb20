import { expect, test, vi } from 'vitest';
import { sendChat } from '../platform/assistant-chat';
import { fakeHost } from '../platform/fake-host';
import { __onHttpResult } from '../platform/transport';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { renderAll } from '../shell/redraw';
import { openRoom } from '../shell/rooms';
import { noteAccountChange } from '../store/account';
import type { Automation } from '../store/app-state';
import { putTypedBack } from '../store/kept-typed';
import { replaceState, state } from '../store/live-state';
import { storedText } from '../store/own-texts';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { automationCreatedText, automationDisplayName } from './automation-texts';
import { addAutomation, automations, moveToAccount } from './automations';
import { tellOfResting } from './resting-automations';
import './automations-room';

const daily = { id: 'a1', action: 'chat_reminder', kind: 'recurring', time: '23:59', note: 'الدواء' } as Automation;

test('an automation is named with its time in Amman', () => {
  expect(automationDisplayName(daily)).toBe('تذكير بالشات 23:59');
  const once = { ...daily, kind: 'once', time: '', runAt: '2026-05-09T22:30:00.000Z' } as const;
  expect(automationCreatedText(once)).toContain('«تذكير بالشات 10/05/2026 01:30»');
  expect(automationDisplayName({ ...once, runAt: 'soon' })).toBe('تذكير بالشات ');
});

test('a reminder whose one moment has passed has no next run', () => {
  showPage();
  const once = { ...daily, kind: 'once', time: '', runs: [] } as unknown as Automation;
  const runsAt = ['2020-05-09T22:30:00.000Z', '2999-05-09T22:30:00.000Z'];
  replaceState({ ...blankState(), automations: runsAt.map((runAt, id) => ({ ...once, id: `a${id}`, runAt })) });
  openRoom('automations');
  const rows = [...byId('automationsList').querySelectorAll('li')];
  expect(rows.map(({ textContent }) => textContent?.includes(t('automationNextRun')))).toEqual([false, true]);
});

test('the account’s automations are read once, and only those that can run', async () => {
  showPage();
  replaceState(blankState());
  const fetchAutomations = vi.fn(async () => [daily, { ...daily, id: 'a2', time: '24:00' }, { id: 'a3' }]);
  window.BexaroPlatform = { fetchAutomations } as unknown as Window['BexaroPlatform'];
  renderAll();
  expect(fetchAutomations).not.toHaveBeenCalled();
  signInAs('a@example.com');
  noteAccountChange();
  for (let drawing = 0; drawing < 3; drawing++) renderAll();
  await vi.waitFor(() => expect(automations.entries()).toMatchObject([{ id: 'a1', ownerEmail: 'a@example.com' }]));
  expect(fetchAutomations).toHaveBeenCalledTimes(1);
  expect(state.automations).toHaveLength(1);
});

test('a reminder that the assistant has made is on the phone with its answer, and other answers cost no request', async () => {
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  const reply = { reply: 'سأذكّرك بعد دقيقة' };
  fakeHost({
    'POST /api/vorla/assistant': [
      { body: { reply: 'أهلاً', receipts: [] } },
      { body: { ...reply, receipts: [{ id: 'a1' }] } },
    ],
  });
  const fetchAutomations = vi.fn(async () => [daily]);
  window.BexaroPlatform = { __onHttpResult, fetchAutomations } as unknown as Window['BexaroPlatform'];
  await sendChat('مرحبا');
  expect(fetchAutomations).not.toHaveBeenCalled();
  await sendChat('ذكرني بعد دقيقة بالدواء');
  await vi.waitFor(() => expect(automations.entries()).toMatchObject([{ id: 'a1' }]));
});

test('the only automation of an account can be made again once another phone has deleted it', async () => {
  signInAs('a@example.com');
  noteAccountChange();
  automations.add({ ...daily });
  const fetchAutomations = vi.fn(async (): Promise<object[]> => [daily]).mockRejectedValueOnce(new Error('offline'));
  const createAutomation = vi.fn(async () => ({ automation: { ...daily, id: 'a4' } }));
  window.BexaroPlatform = { fetchAutomations, createAutomation } as unknown as Window['BexaroPlatform'];
  const asked = { ...daily, runAt: '' };
  expect(await addAutomation(asked)).toBe('automationCreateFailed');
  expect(await addAutomation(asked)).toBe('automationDuplicate');
  expect(createAutomation).not.toHaveBeenCalled();
  fetchAutomations.mockResolvedValue([]);
  expect(await addAutomation(asked)).toMatchObject({ id: 'a4' });
  expect(automations.entries()).toMatchObject([{ id: 'a4' }]);
});

test('who signs in is told once that a guest’s reminders rest, and can have them on the account', async () => {
  showPage();
  replaceState(blankState());
  noteAccountChange();
  const made = await addAutomation({ ...daily, runAt: '' });
  await addAutomation({ ...daily, runAt: '', note: 'الماء' });
  const signIn = () => {
    signInAs('a@example.com');
    noteAccountChange();
    tellOfResting();
    return document.querySelector('#toast')?.textContent?.includes(t('automationsRest'));
  };
  // The app may end before anybody has answered.
  expect([signIn(), signIn()]).toEqual([true, true]);
  // Who goes where they rest needs the toast no more.
  openRoom('automations');
  expect([byId('toast').textContent?.trim(), signIn()]).toEqual(['', false]);
  const createAutomation = async () => ({ automation: { ...daily, id: 'a5' } });
  window.BexaroPlatform = { createAutomation } as unknown as Window['BexaroPlatform'];
  const rows = () => [...byId('automationsList').querySelectorAll('li')];
  const before = rows();
  await moveToAccount(made as Automation);
  expect(automations.entries()).toMatchObject([{ id: 'a5' }, { note: 'الماء' }]);
  // The next tap is meant for the second.
  expect(rows().map((row) => before.indexOf(row))).toEqual([0, 1]);
});

test('the only automation of an account leaves this phone once another one has deleted it, a guest’s stays', async () => {
  replaceState({ ...blankState(), automations: [{ ...daily, id: 'au-local-1', note: 'الماء' }] });
  signInAs('a@example.com');
  noteAccountChange();
  automations.add({ ...daily });
  window.BexaroPlatform = { fetchAutomations: async () => [] } as unknown as Window['BexaroPlatform'];
  await automations.pull();
  expect(automations.entries().map(({ id }) => id)).toEqual(['au-local-1']);
});

test('the words of a reminder stay until the account has answered, on the device and for who comes back to them', async () => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  putTypedBack();
  const createAutomation = vi.fn(() => new Promise(() => {}));
  window.BexaroPlatform = { fetchAutomations: async () => [], createAutomation } as unknown as Window['BexaroPlatform'];
  openRoom('automations');
  const action = byId('automationCreateForm').querySelector<HTMLSelectElement>('[name=action]') as HTMLSelectElement;
  action.value = 'chat_reminder';
  renderAll();
  const note = () => byId('automationCreateForm').querySelector<HTMLInputElement>('[name=note]') as HTMLInputElement;
  note().value = 'دواء الوالدة';
  note().dispatchEvent(new Event('input', { bubbles: true }));
  byId('automationCreate').click();
  await vi.waitFor(() => expect(createAutomation).toHaveBeenCalled());
  window.dispatchEvent(new Event('pagehide'));
  expect(storedText('bexaro.vorla.typed.v1')).toContain('دواء الوالدة');

  // Only a reminder has such a field.
  showPage();
  openRoom('automations');
  await vi.waitFor(() => expect(note().value).toBe('دواء الوالدة'));
});
