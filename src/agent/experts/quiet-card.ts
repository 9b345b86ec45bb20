import { html } from 'lit-html';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { digestLine, loadQuiet, quietToggle } from '../../shell/quiet-mode';

const toggle = quietToggle({ id: 'expertQuiet', end: () => ({ until: null }), reload: loadQuiet });

/** The quiet mode of the whole account, where its experts work. */
export function quietCard() {
  return cardSection(
    { title: 'quietFollowupTitle' },
    html`<p class="meta">${t('quietFollowupSub')}</p>${toggle()}${digestLine()}`,
  );
}
