import { expect, test, vi } from 'vitest';
import { renderAll } from '../shell/redraw';
import { noteAccountChange } from '../store/account';
import type { Automation } from '../store/app-state';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { automationCreatedText, automationDisplayName } from './automation-texts';
import { automations } from './automations';

const daily = { id: 'a1', action: 'chat_reminder', kind: 'recurring', time: '23:59', note: 'الدواء' } as Automation;

test('an automation is named with its time in Amman', () => {
  expect(automationDisplayName(daily)).toBe('تذكير بالشات 23:59');
  const once = { ...daily, kind: 'once', time: '', runAt: '2026-05-09T22:30:00.000Z' } as const;
  expect(automationCreatedText(once)).toContain('«تذكير بالشات 10/05/2026 01:30»');
  expect(automationDisplayName({ ...once, runAt: 'soon' })).toBe('تذكير بالشات ');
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
