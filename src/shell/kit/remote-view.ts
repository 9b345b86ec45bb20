import { html } from 'lit-html';
import { isGuest } from '../../store/roles';
import type { TextKey } from '../strings';
import { t } from './language';
import { remoteSource } from './remote-source';
import { emptyNote } from './rows';

interface RemoteView<Reply> {
  read: () => Promise<Reply | null> | undefined;
  content: (reply: Reply) => unknown;
  /** What a guest sees where the content belongs to an account; without it, guests may read it too. */
  guestNote?: TextKey;
  failed: TextKey;
  /** What stands there while the first answer is on its way. */
  loading?: TextKey;
  /** Draws the place of the view again. */
  redraw: () => void;
}

/**
 * A part of a screen that the platform fills: a note for guests, then loading, then the content or a retry. Cards in the
 * content share its source.
 */
export function remoteView<Reply>({ read, content, guestNote, failed, loading, redraw }: RemoteView<Reply>) {
  const source = remoteSource(read, redraw);

  async function load(): Promise<void> {
    if (!(guestNote && isGuest())) await source.load();
  }

  function view(): unknown {
    if (guestNote && isGuest()) return emptyNote(t(guestNote));
    // A change of account may draw the place anew without opening it again.
    if (source.isNew) void load();
    if (source.failure) return failureNote(t(failed), source);
    // What is there stays while it is read anew: somebody may be typing below it.
    return source.reply === undefined ? loadingSign(loading) : content(source.reply);
  }

  return { load, view, source };
}

export function loadingSign(text: TextKey = 'connConnecting') {
  return html`<div class="loading" role="status" aria-label=${t(text)}></div>`;
}

/** What stands in place of something that could not be read, with the way to try again. */
export function failureNote(text: string, source: { load: () => Promise<unknown>; redraw: () => void }) {
  const again = () => {
    void source.load();
    source.redraw();
  };
  return html`${emptyNote(text)}<button class="btn" @click=${again}>${t('retry')}</button>`;
}
