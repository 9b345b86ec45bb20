import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { t } from '../../shell/kit/language';
import { redrawScreen, showScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { noteAccountChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { handRecordsOver } from '../../store/owner';
import { type NewsCard, newsCard } from '../../store/records/news';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { settled } from '../../testing/settled';
import { answer, asked, slowPlatform } from '../../testing/slow-platform';
import './news-screen';

const refused = Object.assign(new Error('no'), { status: 400 });
const unanswered = new Error('timeout');

beforeEach(() => {
  showPage();
  replaceState(blankState());
  slowPlatform();
  changeAccount('');
});
afterEach(() => vi.useRealTimers());

function changeAccount(email: string): void {
  const before = state.userEmail;
  signInAs(email);
  handRecordsOver(before ?? '');
  noteAccountChange();
  redrawScreen();
}

async function openNewsOf(email: string, ...cards: Partial<NewsCard>[]): Promise<void> {
  showScreen('cycle');
  changeAccount(email);
  showScreen('news');
  await answer('fetchNews', replyWith(...cards));
}

const replyWith = (...cards: Partial<NewsCard>[]) => ({ ok: true, cards: cards.map(newsCard), filter: 'all' });
const list = () => document.querySelector('#newsList')?.textContent.trim();
const toastText = () => document.querySelector('#toast span')?.textContent;
const sentOf = (name: string) => asked.filter((request) => request.name === name);

function tap(label: TextKey): void {
  const buttons = [...document.querySelectorAll<HTMLElement>('#screen-news button')];
  buttons.find((button) => button.textContent.trim().startsWith(t(label)))?.click();
}

function type(texts: Record<string, string>): void {
  for (const [id, text] of Object.entries(texts)) (document.getElementById(id) as HTMLInputElement).value = text;
}

test("a guest's cards stay on the device and with the guest", async () => {
  showScreen('news');
  type({ newsAddTitleIn: 'معرض الخبز', newsAddUrlIn: 'https://example.com/a', newsAddDeadlineIn: '2099-01-05T09:30' });
  tap('newsAddSave');
  await vi.waitFor(() => expect(list()).toContain('معرض الخبز'));
  expect(state.newsCards).toMatchObject([{ deadlineAt: new Date('2099-01-05T09:30').toISOString(), imageUrl: null }]);
  tap('newsLike');
  await settled();
  tap('newsDoIt');
  await settled();
  expect(state.newsCards).toMatchObject([{ liked: true, convertedToTask: true }]);
  expect(state.tasks).toMatchObject([{ title: 'معرض الخبز', note: 'https://example.com/a', date: '' }]);

  await openNewsOf('a@example.com');
  expect(list()).toBe(t('newsEmpty'));
  changeAccount('');
  expect(list()).toContain('معرض الخبز');
});

test.each<Record<string, string>>([
  { newsAddTitleIn: ' ' },
  { newsAddTitleIn: 'A', newsAddUrlIn: 'javascript://a' },
  { newsAddTitleIn: 'A', newsAddImageIn: 'https://example.com/a b' },
])('%j is no card', (typed) => {
  showScreen('news');
  type(typed);
  tap('newsAddSave');
  expect(toastText()).toBe(t('newsAddFailed'));
  expect(state.newsCards).toEqual([]);
});

test.each<[string, Error, TextKey, string, string]>([
  ['that was refused keeps its text', refused, 'newsAddFailed', 'B', 'A'],
  ['without an answer that is nowhere keeps its text', unanswered, 'genericFailNote', 'B', 'A'],
  ['without an answer that stands in the list was added', unanswered, 'newsAddSaved', 'A', ''],
])('a card %s', async (_, failure, text, listed, left) => {
  await openNewsOf('a@example.com');
  type({ newsAddTitleIn: 'A' });
  tap('newsAddSave');
  tap('newsAddSave');
  await settled();
  expect(sentOf('addNewsCard')).toHaveLength(1);
  await answer('addNewsCard', failure);
  if (failure === unanswered) await answer('fetchNews', replyWith({ title: listed }));
  expect(toastText()).toBe(t(text));
  expect(document.querySelector<HTMLInputElement>('#newsAddTitleIn')?.value).toBe(left);
});

test('a task is made once, however often it takes to note it on the card', async () => {
  const card = { id: 'c1', title: 'A', summary: 'B' };
  await openNewsOf('a@example.com', card);
  tap('newsDoIt');
  tap('newsDoIt');
  await answer('convertNewsCard', refused);
  expect(toastText()).toBe(t('newsConvertFailed'));
  tap('newsDoIt');
  await answer('convertNewsCard', { ok: true });
  await answer('fetchNews', replyWith({ ...card, convertedToTask: true }));
  expect(toastText()).toBe(t('newsConverted'));
  expect(state.tasks).toMatchObject([{ title: 'A', note: 'B', ownerEmail: 'a@example.com' }]);
  tap('newsDoIt');
  expect(sentOf('convertNewsCard')).toEqual([]);
});

test('a deleted card stays struck out where it stood, but under no other filter', async () => {
  await openNewsOf('a@example.com', { id: 'c1', title: 'A' }, { id: 'c2', title: 'B' });
  const titles = () => [...document.querySelectorAll('#newsList h2')].map(({ textContent }) => textContent.trim());
  tap('newsDelete');
  document.querySelector<HTMLElement>('.modal .danger')?.click();
  await answer('deleteNewsCard', { ok: true });
  await answer('fetchNews', replyWith({ id: 'c2', title: 'B' }));
  expect(titles()).toEqual([`A ${t('rowDeleted')}`, 'B']);
  tap('newsFilterLiked');
  await answer('setNewsFilter', { ok: true });
  await answer('fetchNews', { ...replyWith({ id: 'c2', title: 'B', liked: true }), filter: 'liked' });
  expect(titles()).toEqual(['B']);
});

test('a failed like blames no title, and the answer for one account shows nothing to the next', async () => {
  await openNewsOf('a@example.com', { title: 'A' });
  tap('newsLike');
  await answer('likeNewsCard', refused);
  expect(toastText()).toBe(t('genericFailNote'));
  tap('newsLike');
  await openNewsOf('b@example.com', { title: 'B' });
  await answer('likeNewsCard', replyWith({ title: 'A' }));
  expect(sentOf('fetchNews')).toEqual([]);
  expect(list()).toContain('B');
  expect(list()).not.toContain('A');
});

test('the countdowns run while the screen is shown, and a card whose time is up stays until the next drawing', () => {
  vi.useFakeTimers({ now: new Date('2027-01-01T10:00:00.000Z') });
  state.newsCards = [newsCard({ title: 'A', deadlineAt: '2027-01-01T10:00:40.000Z' })];
  state.newsFilter = 'deadline';
  showScreen('news');
  expect(list()).toContain('0 دقيقة 40 ثانية');
  vi.advanceTimersByTime(30_000);
  expect(list()).toContain('0 دقيقة 10 ثوانٍ');
  vi.advanceTimersByTime(30_000);
  expect(list()).toContain(t('newsExpired'));
  showScreen('cycle');
  showScreen('news');
  expect(list()).toBe(t('newsFilteredOut'));
});

test('a new card stands among all, whatever the filter is, which is there again at the next opening', async () => {
  const liked = { ...replyWith({ title: 'A' }), filter: 'liked' };
  await openNewsOf('a@example.com');
  showScreen('news');
  await answer('fetchNews', liked);
  expect(list()).toBe(t('newsFilteredOut'));
  type({ newsAddTitleIn: 'B' });
  tap('newsAddSave');
  await answer('addNewsCard', { ok: true, card: newsCard({ title: 'B' }) });
  await answer('fetchNews', { ...liked, cards: [newsCard({ title: 'B' }), ...liked.cards] });
  expect(list()).toMatch(/B.*A/s);
  expect(sentOf('setNewsFilter')).toEqual([]);
  showScreen('news');
  expect(list()).toBe(t('newsFilteredOut'));
});
