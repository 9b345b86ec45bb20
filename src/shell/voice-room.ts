/*
 * Fills the voice room with a card of two theme buttons, whose click stores the theme, applies it
 * to the page and redraws the screen.
 */
import { html } from 'lit-html';
import type { Theme } from '../store/app-state';
import { state } from '../store/live-state';
import { save } from '../store/persistence';
import { t } from './kit/language';
import { rooms } from './rooms';
import { redrawScreen } from './screens';
import { applyTheme } from './theme';

/** The voice and appearance room; so far it holds the theme. */
rooms.voice.content = () => html`
  <div class="card">
    <b>${t('theme')}</b>
    <p class="meta">${t('themeSub')}</p>
    <div class="buttons start" role="group" aria-label=${t('theme')}>
      ${themeButton('dark', t('themeDark'))}${themeButton('light', t('themeLight'))}
    </div>
  </div>`;

function themeButton(theme: Theme, label: string) {
  // An unset theme counts as dark, as in `applyTheme`, so one button is marked from the start.
  const chosen = (state.theme || 'dark') === theme;
  return html`<button class="btn ${chosen ? 'main' : ''}" aria-pressed=${String(chosen)} @click=${() => choose(theme)}>${label}</button>`;
}

/**
 * The state must change first: `applyTheme` and the redrawn buttons both read it.
 */
function choose(theme: Theme): void {
  state.theme = theme;
  save();
  applyTheme();
  redrawScreen();
}
