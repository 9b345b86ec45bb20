import { beforeEach, expect, test, vi } from 'vitest';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { openRoom } from '../../shell/rooms';
import { currentScreen } from '../../shell/screens';
import { noteAccountChange } from '../../store/account';
import type { Conversation } from '../../store/app-state';
import { newConversation } from '../../store/conversations';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import './public-review-room';

const setFileVisibility = vi.fn();
const fetchPublicReview = vi.fn();

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  setFileVisibility.mockReset();
  fetchPublicReview.mockReset().mockResolvedValue({});
  // Each attempt to change a conversation's visibility fails, so the tests see what the room does
  // when the platform can't be reached.
  const setConversationVisibility = () => Promise.reject(new Error('asleep'));
  window.BexaroPlatform = {
    fetchPublicReview,
    setFileVisibility,
    setConversationVisibility,
  } as unknown as Window['BexaroPlatform'];
});

/**
 * Object.assign writes into the conversation that newConversation made and returns that same
 * object, so a test can later read changes from it. Values in more come last: visibility 'private'
 * there wins over 'public'.
 */
function publicConversation(more: Partial<Conversation>): Conversation {
  return Object.assign(newConversation(), { visibility: 'public', ...more });
}

const says = (text: string) => vi.waitFor(() => expect(byId('toast').textContent).toContain(text));
const buttons = (list: string) => [...byId(list).querySelectorAll<HTMLElement>('button')];

test('what is public and of the user is listed, and an archived conversation comes back when it is opened', async () => {
  publicConversation({ title: 'trashed', trashed: true });
  publicConversation({ title: 'of another', ownerEmail: 'b@example.com' });
  publicConversation({ title: 'private', visibility: 'private' });
  const untitled = publicConversation({ title: '' });
  const archived = publicConversation({ title: 'archived', archived: true });
  openRoom('publicReview');
  expect(byId('publicChats').querySelectorAll('.list-row')).toHaveLength(2);
  buttons('publicChats')
    .find((button) => button.textContent?.includes(t('newChat')))
    ?.closest('.list-row')
    ?.querySelector<HTMLElement>('.controls button')
    ?.click();
  // The change on the device comes before the platform answers, so it is checked without waiting;
  // the failed request is told later by the toast.
  expect(untitled.visibility).toBe('private');
  await says(t('visibilitySyncFailed'));
  buttons('publicChats')[0]?.click();
  expect([currentScreen, state.activeConversationId, archived.archived]).toEqual(['home', archived.id, false]);
});

test('a file that stayed public is not said to be hidden on this device', async () => {
  fetchPublicReview.mockResolvedValue({ files: [{ id: 'f1', name: 'عرض.pdf', mime: 'application/pdf' }] });
  // Only the first request fails; a second would succeed and so hide the failure this test is
  // about.
  setFileVisibility.mockRejectedValueOnce(new Error('asleep')).mockResolvedValue({});
  openRoom('publicReview');
  await vi.waitFor(() => expect(buttons('publicFiles')).toHaveLength(1));
  buttons('publicFiles')[0]?.click();
  // The second click comes while the first request is still running and must not send another,
  // which the list of calls below proves.
  buttons('publicFiles')[0]?.click();
  await says(t('genericFailNote'));
  expect(setFileVisibility.mock.calls).toEqual([['f1', 'private']]);
  fetchPublicReview.mockResolvedValue({ files: [] });
  // The click is repeated with each retry until the reread list, now without f1, turns the row
  // into one that has left.
  await vi.waitFor(() => {
    buttons('publicFiles')[0]?.click();
    expect(byId('publicFiles').querySelector('.left')?.textContent).toMatch(/عرض\.pdf\s+لم يعد هنا/);
  });
});

test.each([
  [{}, 'publicReviewEmpty'],
  [{ ok: false }, 'publicReviewLoadFailed'],
  ['<html>', 'publicReviewLoadFailed'],
  [null, 'publicReviewLoadFailed'],
] as const)('the answer %j is told as what it is', async (reply, text) => {
  fetchPublicReview.mockResolvedValue(reply);
  openRoom('publicReview');
  await vi.waitFor(() => expect(byId('publicFiles').textContent).toContain(t(text)));
});
