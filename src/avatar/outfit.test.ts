/*
 * Draws cards from sample answers into a loose element, then checks on the test page that requests
 * are neither doubled nor drawn for the wrong account.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { byId } from '../shell/kit/page';
import { noteAccountChange } from '../store/account';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { avatarOutfit } from './outfit-card';
import { refreshOutfitCard } from './outfit-of-the-day';

const weather = { temperatureC: 21.5, condition: 'مشمس' };
const outfit = { label: 'سترة <b>زرقاء</b>', reason: 'يوم معتدل' };

beforeEach(showPage);

// A row gives a state, texts the card must hold and the exact list of its buttons. The label
// carries tags to prove that they come out as text; renderCard gets no callbacks here, so
// canPropose counts as yes.
test.each([
  [{ status: 'approved', weather, outfit }, ['سترة <b>زرقاء</b>', 'معتمَدة', 'طقس عمّان: 21.5° — مشمس'], []],
  [
    { status: 'proposed', weather: null, outfit: null },
    ['غير متوفرة', 'طقس عمّان: غير متوفر'],
    ['فتح ديوان الموافقات للقرار'],
  ],
  [{ status: 'unavailable', weather }, ['غير متوفرة'], ['اقتراح إطلالة اليوم']],
  [{ status: 'lost' }, ['غير متوفرة'], []],
])('the card of %o', (state, texts, buttons) => {
  const place = document.createElement('div');
  avatarOutfit.renderCard(place, state);
  for (const text of texts) expect(place.textContent).toContain(text);
  expect([...place.querySelectorAll('button')].map(({ textContent }) => textContent)).toEqual(buttons);
});

test('two ways home ask for the outfit once, and never for a guest or for the account before', async () => {
  let answer = (_: unknown) => {};
  // The promise stays open until answer is called, which keeps the first request running while the
  // second is made.
  const fetchAvatarOutfit = vi.fn(() => new Promise((resolve) => (answer = resolve)));
  window.BexaroPlatform = { fetchAvatarOutfit } as unknown as Window['BexaroPlatform'];
  signInAs('');
  void refreshOutfitCard();
  expect(fetchAvatarOutfit).not.toHaveBeenCalled();
  signInAs('a@example.com');
  void refreshOutfitCard();
  void refreshOutfitCard();
  expect(fetchAvatarOutfit).toHaveBeenCalledTimes(1);
  signInAs('');
  // The account changes while the request is open, so the answer given next must be dropped.
  noteAccountChange();
  answer({ status: 'approved', weather, outfit });
  // Lets the promise callbacks run before the card is looked at; without it the check could pass
  // too early.
  await new Promise((resolve) => setTimeout(resolve));
  expect(byId('outfitCard').textContent).toBe('');
  delete window.BexaroPlatform;
});
