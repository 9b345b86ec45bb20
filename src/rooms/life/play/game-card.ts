import { html, nothing, type TemplateResult } from 'lit-html';
import type { GameSession } from '../../../platform/endpoints/play';
import { remoteSource } from '../../../shell/kit/account/remote-source';
import { cardSection } from '../../../shell/kit/card-section';
import { t } from '../../../shell/kit/language';
import { mixedText, ownSentence } from '../../../shell/kit/mixed-text';
import { byId } from '../../../shell/kit/page';
import { failureNote, loadingSign } from '../../../shell/kit/remote-view';
import { displayName } from '../../../shell/role-label';
import { redrawScreen } from '../../../shell/screens';
import { state } from '../../../store/live-state';
import { isGuest } from '../../../store/roles';
import { isNumber } from '../../../util/number';
import { recordsOf } from '../../../util/record';
import { cellText, hitCell, isMoleAt, playGame, playGameStart, scoreLine } from './game';

const CELLS = [...Array(9).keys()];
const SESSIONS_SHOWN = 5;

const games = remoteSource(() => window.BexaroPlatform?.fetchPlayGames(), redrawScreen);

/** The game, which everybody can play, and what came of the earlier ones. */
export const gameCard = {
  load(): void {
    // What an earlier game left there.
    playGame.isOver = false;
    playGame.best = undefined;
    if (!isGuest()) void games.load();
  },
  view: () =>
    cardSection({ title: 'gameTitle', sub: 'gameSub' }, [
      html`<p>${t('gameHero')}: ${mixedText(displayName())}</p>
        <p>${t('gameBest')}: <b>${best()}</b></p>
        <div id="playBoard" class="mole-board" data-quick>${CELLS.map(cellView)}</div>
        <div class="game-start">
          <button
            id="gameStart"
            class="btn main primary ${playGame.on ? 'is-disabled' : ''}"
            aria-disabled=${String(playGame.on)}
            @click=${start}
          >${t('gameStart')}</button>
          <span id="playScore" .textContent=${scoreLine()}></span>
        </div>
        <div class="meta sub">${earlierGames()}</div>`,
    ]),
};

// The game writes into the cells between two drawings, so nothing of a template may stand in them.
function cellView(cell: number): TemplateResult {
  return html`<button
    type="button"
    data-mole-cell=${cell}
    ?data-mole-up=${isMoleAt(cell)}
    aria-label="${t('gameTitle')} ${cell + 1}"
    .textContent=${cellText(cell)}
    @click=${() => hitCell(cell)}
  ></button>`;
}

function start(): void {
  if (playGame.on) return;
  playGameStart(byId('playBoard'), byId('playScore'));
  redrawScreen();
}

function best(): number | string {
  if (isGuest()) return state.playLocalBest;
  const told = playGame.best ?? games.reply?.best;
  return isNumber(told) ? told : '…';
}

function earlierGames(): unknown {
  if (isGuest()) return `${t('gameLocalBest')}: ${state.playLocalBest}`;
  if (games.told) return failureNote(t('playLoadFailed'), games);
  if (!games.reply) return loadingSign();
  const sessions = recordsOf(games.reply.sessions);
  // The list is as old as the opening, and a round may have ended since.
  const hasPlayed = playGame.best !== undefined || games.reply.best > 0;
  if (sessions.length === 0) return hasPlayed ? nothing : t('gameNoSessions');
  return sessions.slice(0, SESSIONS_SHOWN).map((session) => html`<p>${ownSentence(sessionLine(session))}</p>`);
}

function sessionLine({ heroName, score, hits, misses }: GameSession): string {
  const counts = [t('gamePoints', { n: score }), t('gameHits', { n: hits }), t('gameMisses', { n: misses })];
  return `${heroName || displayName()} — ${counts.join(' · ')}`;
}
