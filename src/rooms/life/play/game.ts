import { act } from '../../../shell/kit/account/act';
import { unlessMade } from '../../../shell/kit/account/lost-answer';
import { announce } from '../../../shell/kit/announce';
import { busy } from '../../../shell/kit/busy';
import { t } from '../../../shell/kit/language';
import { redrawScreen } from '../../../shell/screens';
import { accountMark, onAccountChange } from '../../../store/account';
import { state } from '../../../store/live-state';
import { save } from '../../../store/persistence';
import { isGuest } from '../../../store/roles';
import { isNumber } from '../../../util/number';
import { recordsOf } from '../../../util/record';

export const PLAY_GAME_SECONDS = 30;
const PLAY_MOLE_MS = 900;

interface GameOutcome {
  score: number;
  hits: number;
  misses: number;
  /** The length that was set, also when the game ended early. */
  durationMs: number;
}

interface GameOptions {
  seconds?: number;
  moleMs?: number;
  onEnd?: (outcome: GameOutcome) => void;
}

const idle = {
  on: false,
  isOver: false,
  score: 0,
  hits: 0,
  misses: 0,
  left: 0,
  /** The place of the cell that shows the mole, or -1. */
  mole: -1,
  seconds: PLAY_GAME_SECONDS,
};

/** The one game of the page. It runs on while its room is closed. */
export const playGame = {
  ...idle,
  moleTimer: 0,
  tickTimer: 0,
  grid: undefined as Element | undefined,
  scoreEl: undefined as Element | undefined,
  opts: {} as GameOptions,
  /** The account's best score, as the platform told it after a game. */
  best: undefined as number | undefined,
};

const saving = busy(redrawScreen);

// Its result would go to the next user.
onAccountChange(() => {
  playGameStopTimers();
  Object.assign(playGame, idle, { best: undefined });
  paint();
});

/** Starts a game on the cells of a board, in place of one that runs. */
export function playGameStart(grid: Element, scoreEl: Element, opts: GameOptions = {}): void {
  playGameStopTimers();
  const seconds = opts.seconds || PLAY_GAME_SECONDS;
  Object.assign(playGame, idle, { on: true, seconds, left: seconds, grid, scoreEl, opts });
  playGameSpawn();
  playGame.moleTimer = window.setInterval(playGameSpawn, opts.moleMs || PLAY_MOLE_MS);
  playGame.tickTimer = window.setInterval(tick, 1000);
}

export function hitCell(cell: number): void {
  if (!playGame.on) return;
  if (cell === playGame.mole) {
    playGame.hits += 1;
    playGame.score += 1;
    playGame.mole = -1;
  } else playGame.misses += 1;
  paint();
}

/** Ends the game that runs, and keeps its result: a guest's on the device, any other one on the account. */
export async function playGameEnd(): Promise<void> {
  if (!playGame.on) return;
  playGameStopTimers();
  Object.assign(playGame, { on: false, isOver: true, mole: -1 });
  paint();
  if (isInView()) announce(scoreLine());
  const { score, hits, misses, seconds, opts } = playGame;
  const outcome = { score, hits, misses, durationMs: seconds * 1000 };
  const sameAccount = accountMark();
  if (isGuest()) keepOnDevice(score);
  else await keepOnAccount(outcome);
  if (sameAccount()) opts.onEnd?.(outcome);
}

export function isMoleAt(cell: number): boolean {
  return cell === playGame.mole;
}

/** What a cell of the board shows. On the room's own card a style draws the mole over it. */
export function cellText(cell: number): string {
  return isMoleAt(cell) ? '🐹' : '·';
}

export function scoreLine(): string {
  const { on, isOver, score, left } = playGame;
  const points = `${t('gameScore')}: ${score}`;
  return isOver ? `${t('gameOver')} — ${points}` : `${points} · ${t('gameTime')}: ${on ? left : PLAY_GAME_SECONDS}`;
}

function tick(): void {
  playGame.left -= 1;
  if (playGame.left <= 0) void playGameEnd();
  else paint();
}

function playGameSpawn(): void {
  const { length } = cellsOf(playGame.grid);
  playGame.mole = length ? Math.floor(Math.random() * length) : -1;
  paint();
  // By ear the mole is found by the number of its cell.
  if (isInView()) announce(String(playGame.mole + 1));
}

function playGameStopTimers(): void {
  clearInterval(playGame.moleTimer);
  clearInterval(playGame.tickTimer);
}

/** Shows the game where it was started and on the room's own card, which may have been drawn since. */
function paint(): void {
  const { grid, scoreEl } = playGame;
  for (const board of new Set([grid, document.getElementById('playBoard')])) {
    for (const [place, cell] of cellsOf(board).entries()) {
      cell.textContent = cellText(place);
      cell.toggleAttribute('data-mole-up', isMoleAt(place));
      cell.ariaDescription = isMoleAt(place) ? t('gameMole') : null;
    }
  }
  for (const line of new Set([scoreEl, document.getElementById('playScore')])) {
    if (line) line.textContent = scoreLine();
  }
}

function isInView(): boolean {
  return document.getElementById('playBoard')?.checkVisibility() === true;
}

function cellsOf(board: Element | null | undefined): Element[] {
  return [...(board?.querySelectorAll('[data-mole-cell]') ?? [])];
}

function keepOnDevice(score: number): void {
  if (score > state.playLocalBest) {
    state.playLocalBest = score;
    save();
  }
  redrawScreen();
}

async function keepOnAccount(outcome: GameOutcome): Promise<void> {
  await act(saving, {
    // Each result is saved, also while an earlier one is on its way.
    key: outcome,
    send: () => {
      const request = window.BexaroPlatform?.savePlayGameResult({ game: 'whack', ...outcome });
      return request && unlessMade(request, () => isLatest(outcome));
    },
    done: 'gameSaved',
    failed: 'gameSaveFailed',
    after: (reply) => {
      if (isNumber(reply?.best)) playGame.best = reply.best;
    },
  });
}

/** Whether the account lists it as the game that was played last. */
async function isLatest({ score, hits, misses }: GameOutcome): Promise<boolean> {
  const last = recordsOf((await window.BexaroPlatform?.fetchPlayGames())?.sessions)[0];
  return last?.score === score && last.hits === hits && last.misses === misses;
}
