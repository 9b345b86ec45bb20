import { html, nothing } from 'lit-html';
import { isGuest } from '../../store/roles';
import { isSignedOut } from '../../util/refusal';
import type { TextKey } from '../strings';
import { type RemoteSource, remoteSource } from './account/remote-source';
import { t } from './language';
import { emptyNote, wayOn } from './rows';
import { signInNote } from './sign-in-door';

interface RemoteView<Reply> {
  read: () => Promise<Reply | null> | undefined;
  content: (reply: Reply) => unknown;
  /** What a guest sees where the content belongs to an account; without it, guests may read it too. */
  guestNote?: TextKey;
  /** A way to sign in stands near it already. */
  nearSignIn?: true;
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
export function remoteView<Reply>({
  read,
  content,
  guestNote,
  nearSignIn,
  failed,
  loading,
  redraw,
}: RemoteView<Reply>) {
  const source = remoteSource(read, redraw);

  async function load(): Promise<void> {
    if (!(guestNote && isGuest())) await source.load();
  }

  function view(): unknown {
    if (guestNote && isGuest()) return nearSignIn ? emptyNote(t(guestNote)) : signInNote(guestNote);
    // A change of account may draw the place anew without opening it again.
    if (source.isNew) void load();
    return answerView(source, { failed, loading }, content);
  }

  return { load, view, source };
}

/**
 * What was read, below a note when it could not be read again. What is there stays in any case: somebody may be typing
 * there.
 */
export function answerView<Reply>(
  source: Pick<RemoteSource<Reply>, 'reply' | 'told' | 'redraw'> & { load: () => Promise<unknown> },
  { failed, loading }: { failed: TextKey; loading?: TextKey | undefined },
  content: (reply: Reply) => unknown,
): unknown {
  const { reply, told } = source;
  const note = told ? failureNote(t(failed), source) : nothing;
  if (reply === undefined) return told ? note : loadingSign(loading);
  return [note, content(reply)];
}

/** With a text of its own, it says what is on its way. */
export function loadingSign(text?: TextKey) {
  const sign = html`<div class="loading" role="status" aria-label=${t(text ?? 'connConnecting')}></div>`;
  return text ? html`${sign}<p class="meta loading-text" aria-hidden="true">${t(text)}</p>` : sign;
}

/** A list of the account that the device keeps too. */
export interface KeptList {
  isKnown: () => boolean;
  hasFailed: () => boolean;
  pull: () => Promise<unknown>;
  redraw: () => void;
}

/** What stands where such a list has no records. That there are none is said once the account's have been read. */
export function emptyList(list: KeptList, none: string, failed: TextKey = 'listUnread') {
  if (list.isKnown()) return emptyNote(none);
  return list.hasFailed() ? failureNote(t(failed), { load: list.pull, redraw: list.redraw }) : loadingSign();
}

interface FailedSource extends Partial<Pick<RemoteSource<unknown>, 'told'>> {
  load: () => Promise<unknown>;
  redraw: () => void;
}

/** What stands in place of something that could not be read, with the way to try again. One tap does so for all there. */
export function failureNote(text: string, source: FailedSource) {
  if (!isGuest() && isSignedOut(source.told?.error)) return signInNote('sessionExpiredWhy');
  return html`<div class="unread" .source=${source}>${wayOn(text, t('retry'), () => readUnread(source))}</div>`;
}

/** Reads again what the notes on the open screen are about. */
function readUnread(tapped: FailedSource): void {
  const notes = document.querySelectorAll<HTMLElement & { source: FailedSource }>('.screen.active .unread');
  const sources = new Set([tapped, ...[...notes].map(({ source }) => source)]);
  for (const source of sources) void source.load();
  for (const redraw of new Set([...sources].map((source) => source.redraw))) redraw();
}
