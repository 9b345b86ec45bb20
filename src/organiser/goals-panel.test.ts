import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import '../shell/focus-heir';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { applyLang } from '../shell/language';
import type { Lang } from '../store/app-state';
import { replaceState, state } from '../store/live-state';
import { goal } from '../store/records/goals';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { recordSaid } from '../testing/said';
import { setDock } from './dock';
import { goalStatusLine } from './goal-clarity';
import './goals-panel';

beforeEach(() => {
  showPage();
  replaceState(blankState());
});

afterAll(() => {
  state.lang = 'ar';
  applyLang();
});

test.each([
  [{ answers: {} }, t('goalStatusWaiting')],
  [{ answers: { q1: 'خمسة كيلو' } }, t('goalStatusReady')],
  [{ answers: { q2: 'الوقت $&' } }, 'العائق: الوقت $& — التحرك منك'],
  [{ answers: { q1: 'خمسة كيلو', q2: 'الوقت' }, done: true }, t('goalStatusDone')],
])('a goal with %o stands at “%s”', (fields, line) => {
  expect(goalStatusLine(goal({ title: 'مشي', ...fields }))).toBe(line);
});

test('the first five goals show, and a finished one is noted while tracking is on', () => {
  state.goals = Array.from({ length: 6 }, (_, number) => goal({ title: `هدف ${number}`, progress: 95 }));
  setDock('goals');
  const rows = () => byId('dockPanel').querySelectorAll('.goal-row');
  const tap = (name: string) => byId('dockPanel').querySelector<HTMLElement>(`[aria-label^="${name}"]`)?.click();
  expect(rows()).toHaveLength(5);
  [...byId('dockPanel').querySelectorAll('button')].find(({ textContent }) => textContent?.includes('(1)'))?.click();
  expect(rows()).toHaveLength(6);
  tap('التقدم +');
  tap('منجز: هدف 0');
  tap('منجز: هدف 0');
  tap(t('goalsTrack'));
  tap('منجز: هدف 1');
  expect(state.audit.map(({ action, detail }) => `${action} ${detail}`)).toEqual(['إنجاز هدف هدف 0']);
  expect(state.goals.slice(0, 2).map(({ progress, done }) => [progress, done])).toEqual([
    [100, false],
    [95, true],
  ]);
});

test('a goal that is taken up again keeps its place', () => {
  state.goals = [true, false].map((done, number) => goal({ title: `هدف ${number}`, done }));
  setDock('chat');
  setDock('goals');
  const boxes = () => [...byId('dockPanel').querySelectorAll<HTMLElement>('.goal-row [role=checkbox]')];
  const names = boxes().map(({ ariaLabel }) => ariaLabel);
  boxes()[1]?.click();
  expect([state.goals[0]?.done, boxes().map(({ ariaLabel }) => ariaLabel)]).toEqual([false, names]);
});

test.each<[Lang, added: string]>([
  ['ar', 'تم الحفظ: المشي'],
  ['en', 'Saved: المشي'],
])('by ear a new goal is told of once, and one that is deleted where it stands: %s', async (lang, added) => {
  state.lang = lang;
  applyLang();
  state.goals = [goal({ title: 'قراءة' })];
  setDock('goals');
  const press = (label: string) => {
    const buttons = [...document.querySelectorAll('button')].reverse();
    const button = buttons.find((each) => (each.ariaLabel ?? each.textContent?.trim()) === label);
    button?.focus();
    button?.click();
  };
  const said = recordSaid();
  press(t('newGoal'));
  (byId('glTitle') as HTMLInputElement).value = 'المشي';
  press(t('save'));
  await vi.waitFor(() => expect(said).toEqual([added]));
  press(`${t('del')}: المشي`);
  press(t('del'));
  await vi.waitFor(() => expect(document.activeElement?.textContent).toContain(`المشي ${t('rowDeleted')}`));
  expect([document.activeElement?.localName, said]).toEqual(['li', [added]]);
});
