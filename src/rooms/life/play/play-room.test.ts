import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CrosswordPuzzle } from '../../../platform/endpoints/play';
import { readAnew } from '../../../shell/kit/account/opening-reads';
import { t } from '../../../shell/kit/language';
import { byId } from '../../../shell/kit/page';
import { openRoom } from '../../../shell/rooms';
import { redrawScreen } from '../../../shell/screens';
import { noteAccountChange } from '../../../store/account';
import { replaceState, state } from '../../../store/live-state';
import { blankState } from '../../../store/state-fields';
import { signInAs } from '../../../testing/account';
import { showPage } from '../../../testing/page';
import { settled } from '../../../testing/settled';
import { answer, asked, slowPlatform } from '../../../testing/slow-platform';
import './play-room';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  use('a@example.com');
  slowPlatform();
});

afterEach(async () => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  // What waits for its answer could not be changed in the next test.
  for (const { settle } of [...asked]) await settle({});
});

function use(email: string): void {
  signInAs(email);
  noteAccountChange();
}

const cells = () => [...document.querySelectorAll<HTMLElement>('#playBoard [data-mole-cell]')];
const moleCell = () => cells().findIndex(({ textContent }) => textContent === '🐹');
const says = (id: string) => byId(id).textContent;
const toasted = () => document.querySelector('#toast span')?.textContent;
const waiting = (name: string) => asked.filter((request) => request.name === name);

function startGame(): void {
  vi.useFakeTimers();
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  openRoom('play');
  byId('gameStart').click();
}

test('a round shows the mole 34 times and ends after 30 seconds, through redraws and another room', async () => {
  startGame();
  const spawned = vi.mocked(Math.random);
  vi.advanceTimersByTime(10_000);
  redrawScreen();
  expect([moleCell(), says('playScore')]).toEqual([4, 'نقاط: 0 · الوقت: 20']);
  expect([says('said'), cells()[4]?.ariaDescription]).toEqual(['5', 'الخُلد هنا']);
  openRoom('usage');
  vi.advanceTimersByTime(10_000);
  openRoom('play');
  expect([moleCell(), says('playScore')]).toEqual([4, 'نقاط: 0 · الوقت: 10']);
  byId('gameStart').click();
  // The second tap meets an empty cell.
  for (const _ of [1, 2]) cells()[4]?.click();
  expect([moleCell(), says('playScore')]).toEqual([-1, 'نقاط: 1 · الوقت: 10']);
  vi.advanceTimersByTime(9_999);
  expect([window.BexaroPlay.state().on, moleCell()]).toEqual([true, 4]);
  vi.advanceTimersByTime(1);
  expect([spawned.mock.calls.length, moleCell(), says('playScore')]).toEqual([34, -1, 'انتهت الجولة — نقاط: 1']);
  vi.useRealTimers();
  const sent = await answer('savePlayGameResult', { best: 20 });
  expect(sent).toEqual([{ game: 'whack', score: 1, hits: 1, misses: 1, durationMs: 30_000 }]);
  await answer('fetchPlayGames', { best: 0, sessions: [] });
  await vi.waitFor(() => expect(byId('roomBody').textContent).toContain('أفضل نتيجة: 20'));
  expect(byId('roomBody').textContent).not.toContain(t('gameNoSessions'));
  expect(toasted()).toBe(t('gameSaved'));
});

test('another account ends the round, and gets none of it', () => {
  startGame();
  cells()[4]?.click();
  use('b@example.com');
  redrawScreen();
  vi.advanceTimersByTime(40_000);
  expect([waiting('savePlayGameResult'), moleCell(), says('playScore')]).toEqual([[], -1, 'نقاط: 0 · الوقت: 30']);
});

test('a guest keeps only a better score, on the device', () => {
  use('');
  const scores = [];
  for (const hits of [2, 1, 3]) {
    startGame();
    for (let hit = 0; hit < hits; hit++) {
      cells()[moleCell()]?.click();
      vi.advanceTimersByTime(900);
    }
    window.BexaroPlay.endGame();
    scores.push(state.playLocalBest);
  }
  expect([scores, asked]).toEqual([[2, 2, 3], []]);
  expect(byId('roomBody').textContent).toContain('أفضل نتيجة على هذا الجهاز: 3');
});

test('a caller’s own board runs a game of the length that it sets', () => {
  vi.useFakeTimers();
  use('');
  const [grid, score] = [document.createElement('div'), document.createElement('p')];
  grid.innerHTML = '<b data-mole-cell="0"></b>';
  const onEnd = vi.fn();
  window.BexaroPlay.startGame(grid, score, { seconds: 5, moleMs: 300, onEnd });
  expect([grid.textContent, score.textContent]).toEqual(['🐹', 'نقاط: 0 · الوقت: 5']);
  vi.advanceTimersByTime(5000);
  expect(onEnd.mock.calls).toEqual([[{ score: 0, hits: 0, misses: 0, durationMs: 5000 }]]);
  expect(grid.textContent).toBe('·');
});

/** Two words that cross in their second and first letters. */
const puzzle = (filled: Record<string, string> = {}): CrosswordPuzzle => ({
  available: true,
  wordsAvailable: 3,
  date: '2027-01-01',
  size: 4,
  cells: [
    [0, 0],
    [0, 1],
    [0, 2],
    [1, 1],
    [2, 1],
  ].map(([row = 0, col = 0]) => ({ row, col })),
  slots: [
    { id: 'a', number: 1, dir: 'across', row: 0, col: 0, length: 3, clue: 'يدور حول الأرض' },
    { id: 'd', number: 2, dir: 'down', row: 0, col: 1, length: 3, clue: 'ينزل من الغيوم' },
  ],
  progress: { filled, solved: false },
});

const boxes = () => [...document.querySelectorAll<HTMLInputElement>('[data-xw-cell]')];
const letters = () => boxes().map(({ value }) => value || '_');

function write(square: string, letter: string): void {
  const box = document.querySelector<HTMLInputElement>(`[data-xw-cell="${square}"]`);
  if (!box) throw new Error(`No box at ${square}`);
  box.value = letter;
  box.dispatchEvent(new Event('input', { bubbles: true }));
}

test('by ear each box says of which words it is a letter', async () => {
  openRoom('play');
  await answer('fetchPlayCrossword', puzzle());
  expect(boxes().map(({ ariaDescription }) => ariaDescription)).toEqual([
    '1 أفقياً، الحرف 1 من 3: يدور حول الأرض',
    '1 أفقياً، الحرف 2 من 3: يدور حول الأرض. 2 عمودياً، الحرف 1 من 3: ينزل من الغيوم',
    '1 أفقياً، الحرف 3 من 3: يدور حول الأرض',
    '2 عمودياً، الحرف 2 من 3: ينزل من الغيوم',
    '2 عمودياً، الحرف 3 من 3: ينزل من الغيوم',
  ]);
});

test('half a word keeps its boxes through a check and a new start', async () => {
  openRoom('play');
  await answer('fetchPlayCrossword', puzzle());
  write('0,2', 'ر');
  write('2,1', 'ر');
  byId('xwCheck').click();
  const [sent] = (await answer('savePlayCrosswordProgress', {
    progress: { correct: { a: true, d: false }, solved: false },
  })) as [{ answers: Record<string, string> }];
  expect(sent).toEqual({ date: '2027-01-01', answers: { a: '  ر', d: '  ر' } });
  expect(says('xwResult')).toBe('الإجابات الصحيحة: 1 / 2');
  // The shared box shows the verdict of the slot that comes later.
  expect(boxes().map((box) => box.parentElement?.className.trim())).toEqual(
    ['right', 'wrong', 'right', 'wrong', 'wrong'].map((mark) => `xw-box ${mark}`),
  );
  use('a@example.com');
  openRoom('play');
  await vi.waitFor(() => expect(waiting('fetchPlayCrossword')).not.toEqual([]));
  for (const _ of waiting('fetchPlayCrossword')) await answer('fetchPlayCrossword', puzzle(sent.answers));
  expect(letters()).toEqual(['_', '_', 'ر', '_', 'ر']);
});

test('the next day’s puzzle, which comes for who left the room open, has no verdict yet', async () => {
  openRoom('play');
  await answer('fetchPlayCrossword', puzzle({ a: 'قمر', d: 'مطر' }));
  byId('xwCheck').click();
  await answer('savePlayCrosswordProgress', { progress: { correct: { a: true, d: true }, solved: true } });
  expect(says('xwResult')).toBe(t('xwSolved'));
  readAnew();
  await answer('fetchPlayCrossword', { ...puzzle(), date: '2027-01-02' });
  expect([says('xwResult'), document.querySelector('.xw-box.right')]).toEqual(['', null]);
});

test('letters that were not checked outlast a new word and another room, and no other account sees them', async () => {
  openRoom('play');
  await answer('fetchPlayCrossword', puzzle({ a: 'قمر' }));
  write('0,0', 'ن');
  for (const part of ['word', 'definition']) (byId(`xwAddWordForm-${part}`) as HTMLInputElement).value = 'نجم';
  byId('xwAddWord').click();
  await answer('savePlayWord', {});
  await answer('fetchPlayCrossword', puzzle({ a: 'قمر' }));
  openRoom('usage');
  openRoom('play');
  expect(letters()).toEqual(['ن', 'م', 'ر', '_', '_']);
  const handOver = async (from: string, to: string) => {
    signInAs(to);
    noteAccountChange(from, to);
    openRoom('play');
    for (const _ of waiting('fetchPlayCrossword')) await answer('fetchPlayCrossword', puzzle());
  };
  await handOver('a@example.com', 'b@example.com');
  expect(letters()).toEqual(['_', '_', '_', '_', '_']);
  await handOver('b@example.com', 'a@example.com');
  expect(letters()).toEqual(['ن', '_', '_', '_', '_']);
});

const episode = { id: 7, title: 'الأولى', script: 'سطر\nوآخر', status: 'verified', audioUrl: 'example.com/a.mp3' };
const series = [{ id: 1, title: 'قصص', topic: 'أطفال', episodes: [episode] }];
const buttonNamed = (name: string) =>
  [...document.querySelectorAll('button')].find(
    ({ textContent, ariaLabel }) => textContent?.trim() === name || ariaLabel?.startsWith(`${name}: `),
  ) as HTMLElement;

test('what is no web address is no link, and a saved episode leaves the other forms as they are', async () => {
  openRoom('play');
  await answer('fetchPlayPodcasts', { series });
  expect(document.querySelector('.pod-episode a')).toBeNull();
  const field = (id: string) => byId(id) as HTMLInputElement;
  field('podCreateSeriesForm-title').value = 'سلسلة جديدة';
  field('podAddEpisodeForm-1-title').value = ' الثانية';
  field('podAddEpisodeForm-1-script').value = 'سطر\nوآخر';
  byId('podAddEpisode-1').click();
  const sent = await answer('savePlayPodcast', {});
  expect(sent).toEqual([{ action: 'addEpisode', seriesId: 1, title: ' الثانية', script: 'سطر\nوآخر' }]);
  const linked = { ...episode, audioUrl: 'https://example.com/a.mp3' };
  await answer('fetchPlayPodcasts', { series: [{ ...series[0], episodes: [linked] }] });
  expect(document.querySelector('.pod-episode a')?.getAttribute('href')).toBe('https://example.com/a.mp3');
  expect([field('podCreateSeriesForm-title').value, field('podAddEpisodeForm-1-title').value]).toEqual([
    'سلسلة جديدة',
    '',
  ]);
});

test.each([
  ['a refusal names its cause', Object.assign(new Error('HTTP 409'), { status: 409 }), 'podPublishNeedsVerify'],
  ['where no answer came, nobody knows one', new Error('offline'), 'genericFailNote'],
] as const)('%s', async (_, failure, text) => {
  openRoom('play');
  await answer('fetchPlayPodcasts', { series });
  buttonNamed(t('podPublish')).click();
  await answer('savePlayPodcast', failure);
  // Where nobody knows, the list is read first.
  if (text === 'genericFailNote') await answer('fetchPlayPodcasts', { series });
  expect(toasted()).toBe(t(text));
});

test('an episode is deleted only after a yes', async () => {
  openRoom('play');
  await answer('fetchPlayPodcasts', { series });
  const confirm = vi.spyOn(window, 'confirm').mockReturnValueOnce(false).mockReturnValueOnce(true);
  buttonNamed(t('podDeleteEp')).click();
  await settled();
  expect(waiting('savePlayPodcast')).toEqual([]);
  buttonNamed(t('podDeleteEp')).click();
  expect(waiting('savePlayPodcast').map(({ sent }) => sent)).toEqual([
    [{ action: 'deleteEpisode', seriesId: 1, episodeId: 7 }],
  ]);
  expect(confirm).toHaveBeenCalledWith(t('podDeleteConfirm'));
});
