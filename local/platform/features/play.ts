/*
 * Serves podcasts with their episodes, game results and a daily crossword. The crossword keeps no
 * grid: an attempt stores the words of its date, and crosswordOf lays them out again for both
 * reading and checking. Therefore the same words and date have to give the same slots each time,
 * or stored answers would land in the wrong place. The first look at a date creates its attempt,
 * and later calls reuse it.
 */
import type {
  CrosswordCheckReply,
  CrosswordPuzzle,
  GameResult,
  GameSession,
  PodcastEpisode,
  PodcastSeries,
} from '../../../src/platform/endpoints/play';
import { webAddress } from '../../../src/util/address';
import { isRecord } from '../../../src/util/record';
import { oneSpelling } from '../../../src/util/spelling';
import { textOf } from '../../../src/util/text';
import { ammanDay } from '../../../src/util/time';
import { type Asked, type Feature, get, post } from '../feature';
import { always, day, needed, number, oneOf, orNull, type Reader, readFields, trimmed } from '../fields';
import { table } from '../records';
import { Refusal } from '../refusal';
import { crosswordOf, type ListedWord } from './crossword';
import { STARTER_WORDS } from './crossword-words';

interface KeptWord extends ListedWord {
  id: number;
  topic: string;
}

/** The puzzle of a day, and what the account has written into it. */
interface Attempt {
  id: number;
  date: string;
  /** Those of the puzzle as it was first seen: it stays the same all day. */
  words: ListedWord[];
  /**
   * The letters written so far, by slot; a slot without letters holds an empty string once
   * progress has been sent.
   */
  filled: Record<string, string>;
  solved: boolean;
}

const SESSIONS_SHOWN = 20;
/**
 * Fewer slots than this and the puzzle is reported as not available.
 */
const LEAST_WORDS = 3;
/** How many puzzles come before a word is asked again. */
const PUZZLES_APART = 12;
const EPISODE_ACTIONS = ['verifyEpisode', 'publishEpisode', 'deleteEpisode', 'setAudio'] as const;

const series = table<PodcastSeries>('podcast-series');
/**
 * Episodes live in a table of their own and point to their series by seriesId; the episodes array
 * in a stored series stays empty and is filled in when podcasts are read.
 */
const episodes = table<PodcastEpisode & { seriesId: number }>('podcast-episodes');
const games = table<GameResult & { id: number }>('games');
const words = table<KeptWord>('crossword-words');
const attempts = table<Attempt>('crossword-attempts');

/** The account's written podcasts, its best games, and the crossword of the day. */
export const playFeatures: Feature[] = [
  get<{ series: PodcastSeries[] }>('/api/vorla/play/podcasts', ({ mine }) => ({
    series: mine(series)
      .all()
      .map((one) => ({
        ...one,
        episodes: mine(episodes)
          .all()
          .filter(({ seriesId }) => seriesId === one.id),
      })),
  })),
  post('/api/vorla/play/podcasts', changePodcast),

  get<{ best: number; sessions: GameSession[] }>('/api/vorla/play/games', ({ mine, account }) => ({
    best: bestOf(mine(games).all()),
    sessions: mine(games)
      .all()
      .slice(-SESSIONS_SHOWN)
      .reverse()
      .map(({ score, hits, misses }) => ({ heroName: account.name, score, hits, misses })),
  })),
  post<{ best: number }>('/api/vorla/play/games/result', ({ mine, body }) => {
    // One reader serves the score and the other counts, so all share the range from 0 to
    // 1,000,000.
    const count = needed(number(0, 1_000_000));
    mine(games).add(
      readFields(body, { game: always('whack' as const), score: count, hits: count, misses: count, durationMs: count }),
    );
    return { best: bestOf(mine(games).all()) };
  }),

  get<CrosswordPuzzle>('/api/vorla/play/crossword', (asked) => {
    const date = day(asked.query.get('date'), 'date') ?? ammanDay();
    // Counts the whole list, including words asked recently, so it can be high while the puzzle
    // itself has few slots.
    const wordsAvailable = listedWords(asked).length;
    // Everything in the attempt except its words goes out as progress; the words would give the
    // solution away.
    const { words: listed, ...progress } = attemptAt(asked, date);
    const { size, cells, slots } = crosswordOf(listed, date);
    return { available: slots.length >= LEAST_WORDS, wordsAvailable, date, size, cells, slots, progress };
  }),
  post<CrosswordCheckReply>('/api/vorla/play/crossword/progress', (asked) => {
    const { date, answers } = readFields(asked.body, { date: needed(day), answers: (value) => value });
    // Answers that aren't a record count as no answers at all, which clears what was filled in.
    const given = new Map(Object.entries(isRecord(answers) ? answers : {}));
    // A blank before a letter is an empty box, and keeps the letter at its place.
    const lettersIn = (slot: string) => textOf(given.get(slot)).trimEnd().slice(0, 8);
    const attempt = attemptAt(asked, date);
    const { solution } = crosswordOf(attempt.words, date);
    // Nothing is said of a slot that is still empty.
    const tried = [...solution].filter(([slot]) => lettersIn(slot));
    // Both sides are brought to one spelling, so a mere variant in spelling still counts as right.
    const correct = tried.map(([slot, word]) => [slot, oneSpelling(lettersIn(slot)) === oneSpelling(word)] as const);
    // Built from the slots of the solution, so answers for unknown slots are dropped.
    attempt.filled = Object.fromEntries([...solution.keys()].map((slot) => [slot, lettersIn(slot)]));
    // Every slot must be tried and right. With five slots, four of them filled correctly, correct
    // has four entries against a size of 5 and the puzzle isn't solved.
    attempt.solved = correct.length === solution.size && correct.every(([, right]) => right);
    return { total: solution.size, progress: { correct: Object.fromEntries(correct), solved: attempt.solved } };
  }),
  get<{ words: ListedWord[] }>('/api/vorla/play/crossword/words', (asked) => ({ words: listedWords(asked) })),
  post<{ word: KeptWord }>('/api/vorla/play/crossword/words', (asked) => {
    const { mine, body } = asked;
    const entry = readFields(body, { word: needed(arabicWord), definition: needed(trimmed(300)), topic: trimmed(80) });
    // Compared with the starter words too, and in one spelling, so a variant of a listed word is
    // also refused.
    if (listedWords(asked).some(({ word }) => oneSpelling(word) === oneSpelling(entry.word))) {
      throw new Refusal(409, 'الكلمة في القائمة من قبل', 'The word is already in the list');
    }
    return { word: mine(words).add(entry) };
  }),
];

function changePodcast({ mine, body }: Asked): object {
  const { action } = readFields(body, {
    action: needed(oneOf(['createSeries', 'addEpisode', ...EPISODE_ACTIONS], undefined)),
  });
  const title = needed(trimmed(200));
  if (action === 'createSeries') {
    return { series: mine(series).add({ ...readFields(body, { title, topic: trimmed(200) }), episodes: [] }) };
  }
  const { seriesId, episodeId } = readFields(body, { seriesId: (value) => value, episodeId: (value) => value });
  // Every action below needs an existing series, so it is looked up before any episode is added or
  // changed.
  const { id } = mine(series).get(seriesId);
  if (action === 'addEpisode') {
    const episode = { ...readFields(body, { title, script: needed(trimmed(20_000)) }), audioUrl: null };
    return { episode: mine(episodes).add({ ...episode, status: 'draft', seriesId: id }) };
  }
  const episode = mine(episodes).get(episodeId);
  if (action === 'deleteEpisode') {
    mine(episodes).remove(episodeId);
    return {};
  }
  // An episode moves from 'draft' to 'verified' to 'published'. Publishing a draft is refused, and
  // verifying one that is already past draft changes nothing.
  if (action === 'publishEpisode' && episode.status === 'draft')
    throw new Refusal(409, 'راجع الحلقة قبل نشرها', 'Review the episode before you publish it');
  if (action === 'setAudio') episode.audioUrl = readFields(body, { audioUrl }).audioUrl;
  else if (action === 'publishEpisode') episode.status = 'published';
  else if (episode.status === 'draft') episode.status = 'verified';
  return { episode };
}

/**
 * Reading has a side effect here: the first call for a date picks the words and stores them, so
 * words added later don't alter that day's puzzle.
 */
function attemptAt(asked: Asked, date: string): Attempt {
  const kept = asked.mine(attempts);
  const earlier = kept.all().find((attempt) => attempt.date === date);
  if (earlier) return earlier;
  // The last attempts in the order they were kept, not by date. With 15 attempts, the words of the
  // first three may be asked again.
  const recent = kept.all().slice(-PUZZLES_APART);
  const known = new Set(recent.flatMap((attempt) => attempt.words.map(({ word }) => word)));
  const fresh = listedWords(asked).filter(({ word }) => !known.has(word));
  const chosen = [...crosswordOf(fresh, date).solution.values()];
  // Only words that found a place in the grid are kept. The rest don't count as asked and remain
  // candidates for the next puzzle.
  return kept.add({ date, words: fresh.filter(({ word }) => chosen.includes(word)), filled: {}, solved: false });
}

function listedWords({ mine }: Asked): ListedWord[] {
  return [...STARTER_WORDS, ...mine(words).all()];
}

/**
 * The zero covers an account without games, for which Math.max alone would give -Infinity.
 */
function bestOf(results: GameResult[]): number {
  return Math.max(0, ...results.map(({ score }) => score));
}

/**
 * Accepts two to eight characters from the given range and nothing else; a space inside or a
 * single letter gives null, which needed then deals with.
 */
const arabicWord: Reader<string | null> = (value) => {
  const word = textOf(value).trim();
  return /^[\u0621-\u064a]{2,8}$/.test(word) ? word : null;
};

const audioUrl = orNull(needed((value) => webAddress(value, '')));
