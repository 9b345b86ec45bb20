import { render } from 'lit-html';
import { beforeEach, expect, test, vi } from 'vitest';
import { replaceState } from '../../store/live-state';
import { writeDue } from '../../store/persistence';
import { blankState } from '../../store/state-fields';
import { wait } from '../../util/async';
import { toggleRow } from './setting-row';

beforeEach(() => replaceState(blankState()));

/** A switch that is off, and shown. */
function shownSwitch(set: (on: boolean) => unknown): HTMLElement {
  const place = document.createElement('div');
  render(
    toggleRow('highContrast', null, () => false, set),
    place,
  );
  return place.querySelector('button') as HTMLElement;
}

test.each([
  ['refused', false, 'false'],
  ['agreed to', undefined, 'true'],
])('a change that has to be %s is asked for once, and kept only then', async (_, outcome, shown) => {
  // What an earlier test has saved is not this one's.
  writeDue();
  const write = vi.spyOn(Storage.prototype, 'setItem');
  const set = vi.fn(() => wait(5).then(() => outcome));
  const button = shownSwitch(set);
  button.click();
  button.click();
  expect([set.mock.calls.length, write.mock.calls.length]).toEqual([1, 0]);
  await vi.waitFor(() => expect(button.ariaDisabled).toBeNull());
  writeDue();
  expect([button.ariaChecked, write.mock.calls.length > 0]).toEqual([shown, outcome !== false]);
  write.mockRestore();
});
