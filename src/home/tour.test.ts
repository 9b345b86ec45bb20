/*
 * Checks that an answer which arrives after the user has begun a conversation doesn't open the
 * tour.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import '../boot/bridge';
import { sendMessage } from '../chat/turn';
import { fakeHost, lateAnswer } from '../platform/fake-host';
import { closeDialogs } from '../shell/kit/dialog';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { published } from './tour';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
});
afterEach(closeDialogs);

test('the tour opens over no conversation that has begun: the next start asks again', async () => {
  // Resolved only after the message is sent, so maybeShow has passed its first checks and is
  // waiting when the conversation begins.
  const answer = lateAnswer();
  fakeHost({ 'GET /api/vorla/tour': [answer.promise] });
  const asking = published.maybeShow();
  sendMessage('كم سعر الخبز اليوم؟');
  answer.resolve({ body: { ok: true, seen: false } });
  await asking;
  // Neither shown nor marked as seen, so the local mark won't stop a later start from asking.
  expect([published.state().shown, state.tourSeenLocal]).toEqual([false, false]);
});
