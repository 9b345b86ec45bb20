import { html } from 'lit-html';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { byId } from '../../shell/kit/page';
import { openRoom } from '../../shell/rooms';
import { homeStrips } from '../home-strips';
import { customButtons } from './custom-buttons';
import { runCustomButton } from './run';

/** So many take two lines. */
const SHOWN_WHOLE = 4;

/** Who has no buttons sees it when they ask for it. */
homeStrips.customButtonsStrip = () => {
  const buttons = customButtons.entries();
  if (buttons.length === 0 && !byId('customButtonsStrip').matches('.clean-revealed')) return undefined;
  return html`<div class="chips ${buttons.length > SHOWN_WHOLE ? 'many' : ''}">
    <button class="chip" data-my-buttons @click=${() => openRoom('buttons')}>
      ${t('myButtons')} <bdi>(${buttons.length})</bdi>
    </button>
    ${buttons.map(
      (button) => html`<button class="chip" data-custom-button=${button.id} @click=${() => runCustomButton(button)}>
        ${mixedText(button.name)}
      </button>`,
    )}
  </div>`;
};
