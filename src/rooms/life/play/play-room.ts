import { html } from 'lit-html';
import { t } from '../../../shell/kit/language';
import { signInNote } from '../../../shell/kit/sign-in-door';
import { openRoom, rooms } from '../../../shell/rooms';
import { isGuest } from '../../../store/roles';
import { crossword, playXwPuzzle } from './crossword';
import { PLAY_GAME_SECONDS, playGame, playGameEnd, playGameStart } from './game';
import { gameCard } from './game-card';
import { podcasts } from './podcasts';

/** A game for everybody, and the podcasts and the daily crossword of an account. */
rooms.play.onOpen = () => {
  gameCard.load();
  if (isGuest()) return;
  void podcasts.load();
  void crossword.load();
};
rooms.play.content = () => html`
  <p class="meta note-box">${t('playSub')}</p>
  ${gameCard.view()}
  ${isGuest() ? signInNote('playGuest') : [podcasts.view(), crossword.view()]}`;

/** For the host app and tools. */
export const playDoor = {
  open: () => openRoom('play'),
  startGame: playGameStart,
  endGame: () => void playGameEnd(),
  state() {
    const { on, score, hits, misses, left, mole } = playGame;
    return { on, score, hits, misses, left, mole };
  },
  puzzle: playXwPuzzle,
  gameSeconds: PLAY_GAME_SECONDS,
};
window.BexaroPlay = playDoor;
