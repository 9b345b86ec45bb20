import { html } from 'lit-html';
import { beforeEach, expect, test, vi } from 'vitest';
import { stripReads } from '../chat/home-strips';
import { once } from '../shell/kit/account/once';
import { readAgain } from '../shell/kit/account/opening-reads';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { openChat, openNewChat } from '../shell/open-chat';
import { currentScreen } from '../shell/screens';
import { noteAccountChange } from '../store/account';
import { newConversation } from '../store/conversations';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { type DockSection, panels, renderDockPanel, setDock } from './dock';
import { revealHomeBlock } from './home-blocks';
import './more-panel';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  setDock('chat');
});

const panel = () => byId('dockPanel');

test.each<[DockSection, string[]]>([
  ['chat', ['chat']],
  ['goals', ['goals']],
  ['more', ['more']],
  ['savings', ['more', 'savings']],
])('the section %s lights its button, or the one that leads to it', (section, lit) => {
  setDock(section);
  const buttons = [...document.querySelectorAll<HTMLElement>('[data-dock][aria-selected=true]')];
  expect(buttons.map(({ dataset }) => dataset.dock)).toEqual(lit);
  expect([panel().hidden, panel().textContent === '']).toEqual([section === 'chat', section === 'chat']);
});

test('what is typed into a panel survives a redraw, but neither another panel nor another account', () => {
  const field = () => panel().querySelector('input') as HTMLInputElement;
  for (const name of ['shop', 'savings'] as const) panels[name].content = () => html`<input>`;
  setDock('shop');
  field().value = 'خبز';
  renderDockPanel();
  setDock('shop');
  expect(field().value).toBe('خبز');
  noteAccountChange();
  renderDockPanel();
  expect(field().value).toBe('');
  field().value = 'خبز';
  setDock('savings');
  expect(field().value).toBe('');
});

test('who comes back finds the cards above the panels as they are now, also after a panel was open', () => {
  vi.useFakeTimers();
  signInAs('a@example.com');
  const read = vi.fn(async () => true as const);
  stripReads.push(once(read));
  for (const section of ['goals', 'chat'] as const) {
    setDock(section);
    read.mockClear();
    vi.advanceTimersByTime(2 * 60_000);
    readAgain();
    expect(read).toHaveBeenCalledOnce();
  }
  vi.useRealTimers();
});

test('a conversation that somebody opens has the whole screen, though a panel was open', () => {
  for (const lead of [() => openChat(newConversation().id), openNewChat]) {
    setDock('goals');
    lead();
    expect(panel().hidden).toBe(true);
  }
});

test('an empty block has one note with the way on, until it is filled', async () => {
  const notes = () => [...document.querySelectorAll<HTMLElement>('[id^=moreEmpty-]')];
  setDock('more');
  revealHomeBlock(['professionChips', 'professionIdeas'], { noteKey: 'moreProfessionNote' });
  signInAs('a@example.com');
  revealHomeBlock(['professionChips', 'professionIdeas']);
  expect(notes().map(({ id }) => id)).toEqual(['moreEmpty-professionChips']);
  expect(notes()[0]?.textContent).toContain(t('moreProfessionNote'));
  expect([panel().hidden, byId('professionIdeas').className]).toEqual([true, 'on-request clean-revealed']);
  byId('professionIdeas').textContent = 'فكرة';
  await new Promise((resolve) => setTimeout(resolve));
  expect(notes()).toEqual([]);
  signInAs('');
  revealHomeBlock(['outfitCard']);
  notes()[0]?.querySelector('button')?.click();
  expect(currentScreen).toBe('login');
});
