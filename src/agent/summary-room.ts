/*
 * Shows the morning summary in its room. Opening the room loads it through one remoteView, which
 * hands a reply to day() for drawing; the refresh button reads the same source, so the view and
 * the button go by one state. A redraw calls the content function again, and that looks at the
 * source anew.
 */
import { html, nothing } from 'lit-html';
import type { MorningSummary } from '../platform/endpoints/activity';
import { byAmman } from '../shell/kit/by-amman';
import { t } from '../shell/kit/language';
import { readAndTell } from '../shell/kit/look-up';
import { remoteView } from '../shell/kit/remote-view';
import { emptyNote, listRow, rowList } from '../shell/kit/rows';
import { rooms } from '../shell/rooms';
import { redrawScreen } from '../shell/screens';
import { isGuest } from '../store/roles';
import { displayDate } from '../util/time';
import { summarySections } from './morning-summary';

const summary = remoteView({
  read: () => window.BexaroPlatform?.fetchMorningSummary(),
  content: day,
  guestNote: 'summaryGuest',
  failed: 'summaryError',
  redraw: redrawScreen,
});

/** What reached the user today, what was answered, and what is left to do. */
rooms.summary.onOpen = () => void summary.load();
rooms.summary.content = () => html`${summary.view()}${refreshButton()}`;

/**
 * Everything but the date goes to summarySections, which makes the cards. An item without text is
 * headed by its title, and one without a time that can be told shows its action instead.
 */
function day({ date, ...reply }: MorningSummary) {
  return html`
    <p class="meta">${displayDate(date)}</p>
    ${summarySections(reply).map(
      ({ title, items }) => html`<section class="card">
        <h2>${title}</h2>
        ${
          items.length
            ? rowList(items, ({ text, title = '', time, action }) =>
                listRow({ title: text || title, details: byAmman(time ?? '') || action || '' }),
              )
            : emptyNote(t('summaryEmpty'))
        }
      </section>`,
    )}`;
}

function refreshButton() {
  const { reply, told, isAwaited } = summary.source;
  // Until something is there, the sign of its loading or the way to try again stands alone.
  if (isGuest() || told || !reply) return nothing;
  // The button stays in the page while a reply is awaited, with only its look, label and
  // aria-disabled changed. Unlike the disabled attribute, aria-disabled lets it keep the focus.
  return html`<button
    id="summaryRefresh"
    class="btn wide ${isAwaited ? 'is-disabled' : ''}"
    aria-disabled=${String(isAwaited)}
    @click=${() => void readAndTell(summary.source, 'summaryError')}
  >${t(isAwaited ? 'summaryLoading' : 'summaryRefresh')}</button>`;
}
