import { html, nothing } from 'lit-html';
import { t } from './language';

/** The record on which a list hangs, where each record has one. */
interface Whole {
  id: string;
  title: string;
}

/** A long list of which the first rows show, and the rest when it is asked for. */
export function firstRows(count: number, redraw: () => void) {
  /** The records of which all show; without records, the one list. */
  const opened = new Set<string | undefined>();
  return <Entry>(entries: Entry[], draw: (shown: Entry[]) => unknown, of?: Whole) => {
    const hidden = entries.length - count;
    const showsAll = opened.has(of?.id);
    const label = showsAll ? t('goalsShowLess') : `${t('goalsShowMore')} (${hidden})`;
    const turn = () => {
      if (!opened.delete(of?.id)) opened.add(of?.id);
      redraw();
    };
    const more = html`<button
      type="button"
      class="btn ${of ? 'bare small' : 'wide'}"
      aria-label=${of ? `${label}: ${of.title}` : nothing}
      @click=${turn}
    >${label}</button>`;
    return html`
      ${draw(showsAll ? entries : entries.slice(0, count))}
      ${hidden > 0 ? more : nothing}`;
  };
}
