import { given, path } from '../path';
import { read, slowPost } from '../request';

/** The play room: written podcasts, the game's best results, and the crossword of the day. */
export const play = {
  fetchPlayPodcasts: () => read<{ series: PodcastSeries[] }>('/api/vorla/play/podcasts'),
  savePlayPodcast: (change: PodcastChange) => slowPost('/api/vorla/play/podcasts', change),

  fetchPlayGames: () => read<{ best: number; sessions: GameSession[] }>('/api/vorla/play/games'),
  savePlayGameResult: (result: GameResult) => slowPost<{ best: number }>('/api/vorla/play/games/result', result),

  fetchPlayCrossword: (date?: string) => read<CrosswordPuzzle>(path`/api/vorla/play/crossword${given({ date })}`),
  savePlayCrosswordProgress: (check: { date: string; answers: Record<string, string> }) =>
    slowPost<CrosswordCheckReply>('/api/vorla/play/crossword/progress', check),
  fetchPlayWords: () => read('/api/vorla/play/crossword/words'),
  savePlayWord: (word: { word: string; definition: string; topic: string }) =>
    slowPost('/api/vorla/play/crossword/words', word),
};

export interface PodcastSeries {
  id: number;
  title: string;
  topic: string;
  episodes: PodcastEpisode[];
}

export interface PodcastEpisode {
  id: number;
  title: string;
  script: string;
  status: 'draft' | 'verified' | 'published';
  audioUrl: string | null;
}

/** Only a verified episode can be published. */
export type PodcastChange =
  | { action: 'createSeries'; title: string; topic: string }
  | { action: 'addEpisode'; seriesId: number; title: string; script: string }
  | { action: 'verifyEpisode' | 'publishEpisode' | 'deleteEpisode'; seriesId: number; episodeId: number }
  | { action: 'setAudio'; seriesId: number; episodeId: number; audioUrl: string | null };

export interface GameResult {
  game: 'whack';
  score: number;
  hits: number;
  misses: number;
  durationMs: number;
}

export interface GameSession {
  heroName: string;
  score: number;
  hits: number;
  misses: number;
}

/** Without its solution. */
export interface CrosswordPuzzle {
  /** False while the user's list holds too few words. */
  available: boolean;
  wordsAvailable: number;
  date: string;
  /** The rows, and the columns, of the grid. */
  size: number;
  /** The squares for letters, with the number that is printed in them. */
  cells: { row: number; col: number; number?: number | null }[];
  slots: CrosswordSlot[];
  progress?: {
    /** The letters of each slot, by its id. */
    filled: Record<string, string>;
    solved: boolean;
  };
}

export interface CrosswordSlot {
  id: string;
  number: number;
  dir: 'across' | 'down';
  /** Of its first square, counted from 0. */
  row: number;
  col: number;
  length: number;
  clue: string;
}

export interface CrosswordCheckReply {
  /** The number of slots. */
  total: number;
  progress: {
    /** By the slot's id. */
    correct: Record<string, boolean>;
    solved: boolean;
  };
}
