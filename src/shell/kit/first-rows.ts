import { html, nothing } from 'lit-html';
import { t } from './language';

/** A long list of which the first rows show, and the rest when it is asked for. */
export function firstRows(count: number, redraw: () => void) {
  let showsAll = false;
  const turn = () => {
    showsAll = !showsAll;
    redraw();
  };
  return <Entry>(entries: Entry[], draw: (shown: Entry[]) => unknown) => {
    const hidden = entries.length - count;
    const label = showsAll ? t('goalsShowLess') : `${t('goalsShowMore')} (${hidden})`;
    return html`
      ${draw(showsAll ? entries : entries.slice(0, count))}
      ${hidden > 0 ? html`<button type="button" class="btn wide" @click=${turn}>${label}</button>` : nothing}`;
  };
}
