/*
 * Tests the list that an account and the device share, with custom buttons as entries. The reads
 * of the account's list stay open until a test answers them, so changes, a new account or a lost
 * answer can fall in between. The tests then compare the ids that the user would see, in their
 * order.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../../../store/account';
import type { CustomButton } from '../../../store/app-state';
import { replaceState, state } from '../../../store/live-state';
import { handRecordsOver } from '../../../store/owner';
import { blankState } from '../../../store/state-fields';
import { signInAs } from '../../../testing/account';
import { accountList } from './account-list';
import { comeBackTo } from './opening-reads';

/**
 * The resolvers of the open reads, oldest first; shift answers the one that was asked for first.
 */
const answers: ((rows: unknown) => void)[] = [];
const pull = vi.fn(() => new Promise((resolve) => answers.push(resolve)));
/**
 * Without emptyCounts, an account's empty list leaves the device's copy as it is. Two buttons
 * count as the same when their names are equal, whatever their ids.
 */
const buttons = accountList<CustomButton>({
  list: () => state.customButtons,
  replace(next) {
    state.customButtons = next;
  },
  localPrefix: 'local-',
  pull,
  clean: (rows) => rows as CustomButton[],
  isSame: (row, made) => row.name === made.name,
  redraw: () => {},
});

const button = (id: string, name = id): CustomButton => ({ id, name, action: { kind: 'guide' }, createdAt: '' });
const ids = () => buttons.entries().map(({ id }) => id);

beforeEach(() => {
  replaceState(blankState());
  // Emptied in place, because pull pushes into this very array.
  answers.length = 0;
  pull.mockClear();
});

test('rows that were asked for before a change neither bring back nor lose anything', async () => {
  signInAs('a@example.com');
  for (const id of ['a', 'b']) buttons.add(button(id));
  const pulled = buttons.pull();
  // Both changes come after the read was asked for. Its answer still has a and lacks c, so it is
  // thrown away and the list is read again.
  buttons.drop('a');
  buttons.add(button('c'));
  answers.shift()?.([button('a'), button('b')]);
  await vi.waitFor(() => expect(pull).toHaveBeenCalledTimes(2));
  expect(ids()).toEqual(['b', 'c']);
  // The second answer is taken, and its order replaces the device's.
  answers.shift()?.([button('c'), button('b')]);
  await pulled;
  expect(ids()).toEqual(['c', 'b']);
});

test('an account without rows empties nothing, and what the device made stays beside the rows', async () => {
  buttons.add(button('local-1'));
  buttons.add(button('local-2', 'moved'));
  signInAs('a@example.com');
  buttons.add(button('old'));
  // The empty answer keeps all three entries. The next one drops old, which the account doesn't
  // list, and local-2, whose name equals that of the new row; local-1 matches nothing and stays
  // behind the rows.
  for (const rows of [[], [button('new', 'moved')]]) {
    const pulled = buttons.pull();
    answers.shift()?.(rows);
    expect(await pulled).toBe(true);
  }
  // The second had gone to the account, though its answer never came.
  expect(ids()).toEqual(['new', 'local-1']);
});

test('of two equal entries the second counts as made only when it is there', async () => {
  signInAs('a@example.com');
  buttons.add(button('a', 'equal'));
  // In both rounds a is known before the sending fails. The first list holds only a, so nothing
  // new was made; in the second, b is new and has the same name, so it counts as the entry.
  for (const rows of [[button('a', 'equal')], [button('b', 'equal'), button('a', 'equal')]]) {
    const made = buttons.create(button('', 'equal'), () => Promise.reject(new Error('offline')));
    // The list is read only after the sending has failed, so the test must wait for that read
    // before it can answer.
    await vi.waitFor(() => expect(answers).toHaveLength(1));
    answers.shift()?.(rows);
    expect((await made)?.id).toBe(rows.length > 1 ? 'b' : undefined);
  }
});

test('what may have been made is looked for before it is asked for again, and what is gone was deleted', async () => {
  signInAs('a@example.com');
  buttons.add(button('old'));
  const send = vi.fn(() => Promise.reject(new Error('offline')));
  const tryWith = async (rows: unknown) => {
    const made = buttons.create(button('', 'new'), send);
    await vi.waitFor(() => expect(answers).toHaveLength(1));
    answers.shift()?.(rows);
    return (await made)?.id;
  };
  // The list didn't come either, twice.
  expect([await tryWith(undefined), await tryWith(undefined)]).toEqual([undefined, undefined]);
  // The first try sent the entry and left it in doubt. The later ones read the list before
  // sending: the second gets none and stops, the third finds b, which wasn't there before. So send
  // ran once.
  expect(await tryWith([button('old'), button('b', 'new')])).toBe('b');
  expect(send).toHaveBeenCalledOnce();

  // The deletion gets no answer either, but a list without b shows that it is gone, so it leaves
  // the device too.
  const removed = buttons.remove(button('b'), send);
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  answers.shift()?.([button('old')]);
  await removed;
  expect(ids()).toEqual(['old']);
});

test('with another account only the rows of the one before leave', async () => {
  buttons.add(button('local-1'));
  signInAs('a@example.com');
  buttons.add(button('of-a'));
  const late = buttons.pull();
  signInAs('b@example.com');
  handRecordsOver('a@example.com');
  noteAccountChange();
  // The answer belongs to the account that has left, so it is neither merged nor reported as read.
  answers.shift()?.([button('secret-of-a')]);
  expect(await late).toBeUndefined();
  expect(ids()).toEqual(['local-1']);
  // The copy of the first account was only hidden from the other one, and shows again when its
  // owner returns.
  signInAs('a@example.com');
  expect(ids()).toEqual(['local-1', 'of-a']);
});

test('who comes back before the network hears of it only after the second try', async () => {
  signInAs('a@example.com');
  pull.mockRejectedValue(new Error('offline'));
  let came: Promise<unknown> | undefined;
  // A read started inside this callback counts as the first try of someone coming back, so its
  // failure isn't noted yet. The plain read below has no such grace.
  comeBackTo(() => {
    came = buttons.pull();
  });
  await came;
  expect(buttons.hasFailed()).toBe(false);
  await buttons.pull();
  expect(buttons.hasFailed()).toBe(true);
});
