import { html, nothing } from 'lit-html';
import { openingMark } from './account/opening-reads';
import { t } from './language';

/** The record on which a list hangs, where each record has one. */
interface Whole {
  id: string;
  title: string;
}

/**
 * A long list of which the first rows show, and the others when they are asked for. The button stays between the two: it
 * is near again for who has seen enough, and a screen reader goes on to what has opened.
 */
export function foldedRows(redraw: () => void) {
  let isSameOpening = openingMark();
  /** The records of which all show; without records, the one list. */
  const opened = new Set<string | undefined>();
  const isOpen = (of?: Whole) => {
    if (!isSameOpening()) opened.clear();
    isSameOpening = openingMark();
    return opened.has(of?.id);
  };
  function view<Entry>(first: Entry[], others: Entry[], draw: (shown: Entry[]) => unknown, of?: Whole) {
    const showsAll = isOpen(of);
    const label = showsAll ? t('goalsShowLess') : `${t('goalsShowMore')} (${others.length})`;
    const turn = () => {
      if (!opened.delete(of?.id)) opened.add(of?.id);
      redraw();
    };
    const more = html`<button
      type="button"
      class="btn ${of ? 'bare small' : 'wide'} ${showsAll ? '' : 'more'}"
      aria-label=${of ? `${label}: ${of.title}` : nothing}
      @click=${turn}
    >${label}</button>`;
    return html`
      ${first.length ? draw(first) : nothing}
      ${others.length ? more : nothing}
      ${showsAll ? draw(others) : nothing}`;
  }
  return Object.assign(view, { isOpen });
}
