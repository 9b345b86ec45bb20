import { html } from 'lit-html';
import { homeReads, homeStrips } from '../../chat/home-strips';
import { withFoldedForms } from '../../shell/kit/folding';
import { t } from '../../shell/kit/language';
import { isGuest } from '../../store/roles';
import { modeCard } from './mode-card';
import { placesCard } from './places';
import { currentModes, isWanted, loadNewModes, MODES_KEY, MODES_LIST, type Mode, setUserMode } from './user-modes';

homeReads.push(() => {
  if (!isGuest()) loadNewModes();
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
