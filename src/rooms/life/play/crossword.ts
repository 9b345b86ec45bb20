import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import type { CrosswordPuzzle, CrosswordSlot } from '../../../platform/endpoints/play';
import { act, causeKnown } from '../../../shell/kit/account/act';
import { remoteSource } from '../../../shell/kit/account/remote-source';
import { busy } from '../../../shell/kit/busy';
import { cardSection } from '../../../shell/kit/card-section';
import { entryForm } from '../../../shell/kit/entry-form';
import { needed, textField } from '../../../shell/kit/form-fields';
import { t } from '../../../shell/kit/language';
import { arabicLine } from '../../../shell/kit/mixed-text';
import { failureNote, loadingSign } from '../../../shell/kit/remote-view';
import { outOf } from '../../../shell/kit/row-texts';
import { emptyNote } from '../../../shell/kit/rows';
import { redrawScreen } from '../../../shell/screens';
import type { TextKey } from '../../../shell/strings';
import { onAccountChange } from '../../../store/account';
import { keepTyped } from '../../../store/kept-typed';
import { isNumber } from '../../../util/number';
import { isRecord, recordsOf } from '../../../util/record';
import { answersOf, marksOf, savedLetters, squareAt, squaresOf } from './crossword-letters';

const USUAL_SIZE = 11;
const DIRECTIONS = { across: 'xwAcross', down: 'xwDown' } as const satisfies Record<CrosswordSlot['dir'], TextKey>;
const LETTERS = { across: 'xwLetterAcross', down: 'xwLetterDown' } as const;

const source = remoteSource(() => window.BexaroPlatform?.fetchPlayCrossword(), redrawScreen);
/** Read only where the answer to a new one got lost. */
const words = remoteSource(() => window.BexaroPlatform?.fetchPlayWords(), redrawScreen);
const checking = busy(redrawScreen);

/** What stands in the boxes and was not checked yet, by the day of the puzzle and the square. */
let typed = new Map<string, string>();
const leavesWith = keepTyped(
  'crossword',
  () => (typed.size ? [...typed] : undefined),
  (left = []) => {
    typed = new Map(left);
  },
);
/** What the platform said of the last check, and of which day's puzzle. */
let verdict: { date: string; marks: Map<string, unknown>; right: number; total: number; solved: boolean } | undefined;

onAccountChange(() => {
  verdict = undefined;
});

/** The day's puzzle, which the platform makes of listed words and judges, and a form for further words. */
export const crossword = {
  load,
  view: () => cardSection({ title: 'xwTitle', sub: 'xwSub' }, [puzzleArea(), wordForm.view()]),
};

/** The puzzle that was drawn last. */
export function playXwPuzzle(): CrosswordPuzzle | undefined {
  return source.reply;
}

function load(): Promise<unknown> {
  verdict = undefined;
  return source.load();
}

const wordForm = entryForm(
  {
    fields: {
      word: textField('xwWordPh', { ...needed('xwWordFailed'), maxLength: 8, asTyped: true }),
      definition: textField('xwWordDefPh', { ...needed('xwWordFailed'), maxLength: 300, wide: true, asTyped: true }),
      topic: textField('xwWordTopicPh', { maxLength: 80, wide: true, asTyped: true }),
    },
    button: 'xwAddWord',
    opener: 'xwWordOpen',
    plain: true,
    save: (word) => causeKnown(window.BexaroPlatform?.savePlayWord(word)),
  },
  {
    texts: { saved: 'xwWordAdded', failed: 'xwWordFailed' },
    source: words,
    reload: load,
    redraw: redrawScreen,
  },
);

function puzzleArea(): unknown {
  const { reply, told } = source;
  const note = told ? failureNote(t('playLoadFailed'), source) : nothing;
  if (!reply) return told ? note : loadingSign();
  if (reply.available !== true) {
    return [note, emptyNote(`${t('xwEmpty')} (${t('xwNeedWords')}: ${reply.wordsAvailable || 0})`)];
  }
  return [note, puzzleView(reply)];
}

function puzzleView(puzzle: CrosswordPuzzle): TemplateResult {
  const letterAt = lettersOf(puzzle);
  const running = checking.isRunning();
  return html`
    ${gridView(puzzle, letterAt)}
    ${Object.entries(DIRECTIONS).map(([dir, label]) =>
      clues(
        recordsOf(puzzle.slots).filter((slot) => slot.dir === dir),
        label,
      ),
    )}
    <div class="game-start">
      <button
        id="xwCheck"
        class="btn main primary ${running ? 'is-disabled' : ''}"
        aria-disabled=${String(running)}
        @click=${() => void check(puzzle, letterAt)}
      >${t('xwCheck')}</button>
      <span id="xwResult" role="status">${outcome(puzzle)}</span>
    </div>`;
}

/** Arabic words run from right to left, whatever the language of the page. */
function gridView(puzzle: CrosswordPuzzle, letterAt: (square: string) => string): TemplateResult {
  const lines = [...Array(puzzle.size || USUAL_SIZE).keys()];
  const boxes = new Map(recordsOf(puzzle.cells).map(({ row, col, number }) => [squareAt(row, col), number]));
  const places = placesOf(puzzle);
  const marks = verdictOn(puzzle)?.marks;
  const square = (row: number, col: number) => {
    const at = squareAt(row, col);
    if (!boxes.has(at)) return html`<span></span>`;
    const mark = marks?.get(at);
    const look = mark === true ? 'right' : mark === false ? 'wrong' : '';
    return html`<span class="xw-box ${look}">
      <input
        data-xw-cell=${at}
        aria-label="${t('xwTitle')} ${squareAt(row + 1, col + 1)}"
        aria-description=${(places.get(at) ?? []).join('. ')}
        aria-invalid=${String(mark === false)}
        lang="ar"
        autocomplete="off"
        .value=${live(letterAt(at))}
        @focus=${selectAll}
        @input=${({ target }: Event) => {
          const input = target as HTMLInputElement;
          input.value = newestLetter(input.value);
          // What was left of other days is no use any more.
          for (const key of typed.keys()) if (!key.startsWith(puzzle.date)) typed.delete(key);
          typed.set(keyOf(puzzle, at), input.value);
        }}
      >${boxes.get(at) ? html`<small aria-hidden="true">${boxes.get(at)}</small>` : nothing}
    </span>`;
  };
  return html`<div class="xw-grid" dir="rtl" style="--size: ${lines.length}">
    ${lines.map((row) => lines.map((col) => square(row, col)))}
  </div>`;
}

/** A square has room for one, without its vowel marks. */
function newestLetter(typed: string): string {
  return typed.match(/[^\s\p{M}]/gu)?.at(-1) ?? '';
}

/** What a square is part of, for who does not see it in the grid. */
function placesOf({ slots }: CrosswordPuzzle): Map<string, string[]> {
  const places = new Map<string, string[]>();
  for (const slot of recordsOf(slots)) {
    const { dir, number: n, length: total, clue } = slot;
    for (const [place, at] of squaresOf(slot).entries()) {
      const letter = t(LETTERS[dir] ?? LETTERS.across, { n, m: place + 1, total });
      places.set(at, [...(places.get(at) ?? []), `${letter}: ${clue}`]);
    }
  }
  return places;
}

function clues(slots: CrosswordSlot[], label: TextKey): unknown {
  if (slots.length === 0) return nothing;
  const texts = slots.map(({ number, clue, length }) =>
    [isNumber(number) && `${number}.`, clue, isNumber(length) && `(${length})`].filter(Boolean).join(' '),
  );
  return html`<p>${t(label)}: ${arabicLine(texts.join(' · '))}</p>`;
}

function outcome(puzzle: CrosswordPuzzle) {
  const told = verdictOn(puzzle);
  if (!told) return puzzle.progress?.solved === true ? t('xwSolvedToday') : '';
  return told.solved ? t('xwSolved') : html`${t('xwCorrectCount')}: ${outOf(told.right, told.total)}`;
}

/** The next day's puzzle may have come since, for who left the room open. */
function verdictOn({ date }: CrosswordPuzzle): typeof verdict {
  return verdict?.date === date ? verdict : undefined;
}

async function check(puzzle: CrosswordPuzzle, letterAt: (square: string) => string): Promise<void> {
  const { date, slots } = puzzle;
  const answers = answersOf(slots, letterAt);
  const sent = new Map(typed);
  const saved = act(checking, {
    send: () => window.BexaroPlatform?.savePlayCrosswordProgress({ date, answers }),
    failed: 'xwCheckFailed',
    after: (reply) => {
      const { total, progress } = reply ?? {};
      const correct = isRecord(progress?.correct) ? progress.correct : {};
      const right = Object.values(correct).filter((one) => one === true).length;
      const solved = progress?.solved === true;
      verdict = { date, marks: marksOf(slots, correct), right, total: isNumber(total) ? total : slots.length, solved };
      if (source.reply?.date !== date) return;
      // The account has these letters now, and another device may change them.
      source.reply.progress = { filled: answers, solved };
      for (const [key, letter] of sent) if (typed.get(key) === letter) typed.delete(key);
      // What was asked before the check would bring back the letters of before.
      if (source.isLoading) void source.load();
    },
  });
  leavesWith(saved);
  await saved;
}

/** What stands in a box: what was typed, and else what the account keeps. */
function lettersOf(puzzle: CrosswordPuzzle): (square: string) => string {
  const saved = savedLetters(puzzle);
  return (square) => typed.get(keyOf(puzzle, square)) ?? saved.get(square) ?? '';
}

function keyOf({ date }: CrosswordPuzzle, square: string): string {
  return `${date} ${square}`;
}

/** So that the next letter takes the place of the one that stands there. */
function selectAll({ target }: Event): void {
  (target as HTMLInputElement).select();
}
