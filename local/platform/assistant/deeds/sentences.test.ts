import { expect, test } from 'vitest';
import { ammanDay } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import { type Wish, wish } from './deed';
import { remindDaily, remindOnce } from './reminders';
import { understand } from './understand';

/*
 * A button holds the whole sentence of a deed. Whoever sends it means just that, also in the other language.
 */

const tomorrow = dayAfter(ammanDay(), 1);

test.each<Wish>([
  wish(remindOnce, { what: 'طلب الزبون', day: tomorrow, time: '09:00' }),
  wish(remindDaily, { what: 'call mom', time: '21:30' }),
])('the sentence of $deed.name asks for it, and for nothing else', ({ deed, given }) => {
  for (const command of Object.values(deed.sentence(given as never))) {
    const { wishes, asks } = understand({ command, lang: 'ar', history: [], instructions: '' }) ?? {};
    expect([command, asks, wishes]).toMatchObject([command, undefined, [{ deed, given }]]);
  }
});
