import { html } from 'lit-html';
import { accountMark, onAccountChange } from '../../store/account';
import { isGuest } from '../../store/roles';
import { latest } from '../../util/async';
import type { TextKey } from '../strings';
import { safeErrMsg } from './failure-text';
import { t } from './language';
import { emptyNote } from './rows';

interface RemoteView<Reply> {
  read: () => Promise<Reply>;
  content: (reply: Reply) => unknown;
  /** What a guest sees, since the content belongs to an account. */
  guestNote: TextKey;
  failed: TextKey;
  /** Draws the place of the view again. */
  redraw: () => void;
}

type Shown<Reply> = { kind: 'loading' } | { kind: 'failed'; error: unknown } | { kind: 'ready'; reply: Reply };

/** A part of a screen that the platform fills: a note for guests, then loading, then the content or a retry. */
export function remoteView<Reply>({ read, content, guestNote, failed, redraw }: RemoteView<Reply>) {
  /** Nothing before the first request of an account. */
  let shown: Shown<Reply> | undefined;
  const request = latest();
  onAccountChange(() => {
    shown = undefined;
  });

  async function load(): Promise<void> {
    if (isGuest()) return;
    const isNewest = request();
    const sameAccount = accountMark();
    shown = { kind: 'loading' };
    const next = await read().then(
      (reply): Shown<Reply> => ({ kind: 'ready', reply }),
      (error: unknown): Shown<Reply> => ({ kind: 'failed', error }),
    );
    if (!isNewest() || !sameAccount()) return;
    shown = next;
    redraw();
  }

  function view(): unknown {
    if (isGuest()) return emptyNote(t(guestNote));
    // A change of account draws the screen anew without opening it again.
    if (!shown) void load();
    if (shown?.kind === 'ready') return content(shown.reply);
    if (shown?.kind !== 'failed')
      return html`<div class="loading" role="status" aria-label=${t('connConnecting')}></div>`;
    const again = () => {
      void load();
      redraw();
    };
    return html`${emptyNote(safeErrMsg(shown.error, failed))}
      <button class="btn" @click=${again}>${t('retry')}</button>`;
  }

  return { load, view };
}
