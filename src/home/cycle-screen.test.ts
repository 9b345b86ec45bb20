/*
 * Taps each step of the cycle screen on a full page and checks where it leads: which screen, and
 * for home or a room also which part of it.
 */
import { beforeEach, expect, test } from 'vitest';
import { dockSection } from '../organiser/dock';
import { currentRoom } from '../shell/rooms';
import { currentScreen, showScreen } from '../shell/screens';
import { showPage } from '../testing/page';
import './news-door';

beforeEach(showPage);

test.each<[key: string, screen: string, part?: string]>([
  ['goals', 'home', 'goals'],
  ['ideas', 'home', 'ideas'],
  ['news', 'news'],
  ['run', 'room', 'automations'],
  ['approvals', 'approvals'],
  ['memory', 'room', 'memory'],
])('the step "%s" opens %s %s', (key, screen, part) => {
  showScreen('cycle');
  document.querySelector<HTMLElement>(`[data-step=${key}] button`)?.click();
  expect(currentScreen).toBe(screen);
  if (screen === 'home') expect(dockSection).toBe(part);
  if (screen === 'room') expect(currentRoom).toBe(part);
});

// In a plain object, 'constructor' would find an inherited member. The key must be refused, and
// the screen opened before must stay.
test('a step is run by its key alone', () => {
  expect(window.BexaroNews.goCycleStep('news')).toBe(true);
  expect(window.BexaroNews.goCycleStep('constructor')).toBe(false);
  expect(currentScreen).toBe('news');
});
