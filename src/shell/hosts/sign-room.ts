/*
 * Shows the room of recorded signs: a card with the counts, and below it the list that the
 * avatar's sign engine draws. Opening the room loads the sign map if the engine has none. Until
 * the map is there, the room shows a loading mark or a way to try again. The counts come out of
 * drawing the list, so the first drawing is followed by another one for the card.
 */
import { html } from 'lit-html';
import { guarded } from '../../util/guard';
import { hostModule } from '../kit/host-module';
import { t } from '../kit/language';
import { outOf } from '../kit/row-texts';
import { emptyNote, wayOn } from '../kit/rows';
import { currentRoom, openRoom, rooms } from '../rooms';
import { currentScreen, redrawScreen } from '../screens';
import type { SignEngine, SignSummary } from './modules';

const SIGNS = '../signs/';

/** The avatar's own engine, which knows his language and theme; nothing in a build without one. */
function getSignEngine(): SignEngine | undefined {
  return window.BexaroAvatarEngineInstance?.signEngine;
}

/**
 * The counts of the last drawn list; undefined until a list has given some.
 */
let summary: SignSummary | undefined;
let loading = false;

const list = hostModule({
  module: getSignEngine,
  draw(signs, place) {
    place.id = 'signList';
    const { summary: counts } = signs.renderSignList(place);
    // The card is drawn before these counts exist, so the first ones need another drawing. That
    // drawing can come back here, and without this check it would ask for the next one without
    // end.
    const known = summary !== undefined;
    summary = counts;
    if (!known && counts) redrawRoom();
  },
  missing: 'signNoEngine',
});

/** The recorded signs, and what is still missing among them. */
rooms.sign.content = () => {
  const signs = getSignEngine();
  if (!signs) return emptyNote(t('signNoEngine'));
  return html`
    <div id="signStatusCard" class="card">
      <b>${t('signListTitle')}</b>
      <p id="signStatusLine" role="status">${statusLine()}</p>
      <p class="meta">${t('signUnionNote')}</p>
      <p class="meta">${t('signGateNote')}</p>
      <p class="meta">${t('signVedalNote')}</p>
    </div>
    ${signs.map ? list.content() : withoutMap()}`;
};

rooms.sign.onOpen = () => {
  list.onOpen();
  void loadMap();
};

async function loadMap(): Promise<void> {
  const signs = getSignEngine();
  // One load at a time: opening the room again or pressing retry during a load changes nothing.
  if (!signs || signs.map || loading) return;
  loading = true;
  // A rejected load ends like an unsuccessful one, so the loading flag is always reset. Whether
  // there is a map is then read from the engine, not from the reply.
  await signs.loadMap(`${SIGNS}sign-map.json`).catch(() => undefined);
  loading = false;
  redrawRoom();
}

function withoutMap() {
  if (loading) return html`<div class="loading" role="status" aria-label=${t('connConnecting')}></div>`;
  // loadMap runs up to its first await at once, so loading is already true when the redraw
  // follows, and the loading mark replaces the button.
  return wayOn(t('signMapFailed'), t('retry'), () => {
    void loadMap();
    redrawRoom();
  });
}

function statusLine() {
  if (!summary) return `${t('signAwaiting')} — ${t('signRecorded')}: 0`;
  const { recordedSigns, totalSigns, recordedSpeech, totalSpeech } = summary;
  const signs = html`${t('signRecorded')}: ${outOf(recordedSigns, totalSigns)}`;
  return html`${signs} — ${t('signAwaiting')} · ${t('signSpeechTitle')}: ${outOf(recordedSpeech, totalSpeech)}`;
}

function redrawRoom(): void {
  if (currentScreen === 'room' && currentRoom === 'sign') guarded(redrawScreen);
}

/** The sign room, as other modules open it. */
export const signRoom = {
  // Looked up at each access, so an engine that is created after this module has loaded is found
  // too.
  get engine() {
    return getSignEngine();
  },
  open: () => openRoom('sign'),
};
window.BexaroSignRoom = signRoom;
