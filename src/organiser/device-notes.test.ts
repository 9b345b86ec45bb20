import { beforeEach, expect, test, vi } from 'vitest';
import { byId } from '../shell/kit/page';
import { showScreen } from '../shell/screens';
import type { AppState } from '../store/app-state';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import './appointments-screen';
import './brief-panel';
import './chats/trash-screen';
import { setDock } from './dock';
import './ideas-panel';
import './tasks-screen';

beforeEach(() => {
  showPage();
  replaceState(blankState());
});

const openPanel = (name: 'ideas' | 'brief') => () => {
  setDock('chat');
  setDock(name);
};

test.each<[keyof AppState, list: string, open: () => void]>([
  ['tasks', 'tasksList', () => showScreen('tasks')],
  ['appointments', 'appointmentsList', () => showScreen('appointments')],
  ['conversations', 'trashList', () => showScreen('trash')],
  ['ideas', 'dockPanel', openPanel('ideas')],
  ['brief', 'dockPanel', openPanel('brief')],
])('what is deleted from the %s after a question moves no row until the next opening', async (name, list, open) => {
  const records = ['A', 'B', 'C'].map((title) => ({ id: title, title, date: '', trashed: true, messages: [] }));
  replaceState({ ...blankState(), [name]: records });
  open();
  const rows = () => [...byId(list).querySelectorAll('b')].map(({ textContent }) => textContent.trim().charAt(0));
  const bins = byId(list).querySelectorAll<HTMLElement>('button[aria-label^=حذف]');
  for (const bin of [bins[0], bins[1]]) {
    bin?.click();
    document.querySelector<HTMLElement>('.modal .danger')?.click();
    await vi.waitFor(() => expect(bin?.closest('.left')).toBeTruthy());
  }
  expect([rows(), (state[name] as { title: string }[]).map(({ title }) => title)]).toEqual([['A', 'B', 'C'], ['C']]);
  open();
  expect(rows()).toEqual(['C']);
});
