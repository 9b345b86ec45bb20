import { html } from 'lit-html';
import { homeReads, homeStrips, stripReads } from '../../chat/home-strips';
import { once } from '../../shell/kit/account/once';
import { cameWhole } from '../../shell/kit/account/tried-again';
import { withFoldedForms } from '../../shell/kit/folding';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { isGuest } from '../../store/roles';
import { modeCard } from './mode-card';
import { placesCard } from './places';
import { book } from './price-book';
import { recipes } from './recipes';
import {
  currentModes,
  isWanted,
  loadNewModes,
  MODES_KEY,
  MODES_LIST,
  type Mode,
  modesSource,
  setUserMode,
} from './user-modes';

homeReads.push(() => {
  if (!isGuest()) loadNewModes();
});

/** What the bar has read already: the rest is asked for when it shows. */
const readAgain = once(async () => {
  const known = [modesSource, book, recipes].filter(({ isNew }) => !isNew);
  return cameWhole(await Promise.all(known.map((source) => source.load())));
});
stripReads.push(() => {
  if (byId('modesBar').matches('.clean-revealed')) readAgain();
});

/** Where the user is, chosen by hand, with what suits that place and the places that they keep. */
homeStrips.modesBar = () => (isGuest() ? undefined : withFoldedForms(modesView));

function modesView() {
  const { currentMode } = currentModes();
  return html`
    <section class="card room-card">
      <h2 class="room-sec">${t('modesTitle')}</h2>
      <div id="modesRow" class="chips">${MODES_LIST.map((mode) => modeButton(mode, mode === currentMode))}</div>
      <p class="meta">${t('modesNote')}</p>
    </section>
    <div id="modesCard">${modeCard(currentMode)}</div>
    <div id="modesPlaces">${placesCard()}</div>`;
}

function modeButton(mode: Mode, isCurrent: boolean) {
  return html`<button
    class="chip ${isCurrent ? 'primary' : ''} ${isWanted(mode) ? 'is-disabled' : ''}"
    data-mode=${mode}
    aria-pressed=${String(isCurrent)}
    @click=${() => setUserMode(mode)}
  >${t(MODES_KEY[mode])}</button>`;
}
