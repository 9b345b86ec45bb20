import { html, nothing, type TemplateResult } from 'lit-html';
import { accountMark } from '../../store/account';
import type { TextKey } from '../strings';
import type { RemoteSource } from './account/remote-source';
import { noteFailure } from './account/told-failure';
import { t } from './language';
import { failureNote, loadingSign } from './remote-view';
import { toast } from './toast';

interface LookUp<Reply> {
  /** Its label, and its id in the page. */
  button: TextKey;
  look?: 'main';
  source: RemoteSource<Reply>;
  result: (reply: Reply) => unknown;
  failed: TextKey;
  /** Whether a failure stands where the result would, and not in a toast. */
  failsInPlace?: boolean;
}

/** Something that is read only when the user asks for it: a button, and below it what was found. */
export function lookUp<Reply>({ button, look, source, result, failed, failsInPlace }: LookUp<Reply>): TemplateResult {
  const { reply, told, isAwaited } = source;
  return html`<button
      type="button"
      id=${button}
      class="btn ${look === 'main' ? 'main primary' : ''} ${isAwaited ? 'is-disabled' : ''}"
      aria-disabled=${String(isAwaited)}
      @click=${() => void readAndTell(source, failsInPlace ? undefined : failed)}
    >${t(button)}</button>
    <div class="sub findings" aria-live="polite">${answer()}</div>`;

  function answer(): unknown {
    if (isAwaited) return loadingSign();
    if (told) return failsInPlace ? failureNote(t(failed), source) : nothing;
    return reply === undefined ? nothing : result(reply);
  }
}

/** Reads something anew, and says `failed` when that fails. */
export async function readAndTell(source: RemoteSource<unknown>, failed?: TextKey): Promise<void> {
  if (source.isLoading) return;
  const sameAccount = accountMark();
  const answer = source.load();
  source.redraw();
  await answer;
  if (failed && source.failure && sameAccount()) noteFailure(toast(t(failed)), source);
}
