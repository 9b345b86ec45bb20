import { html, nothing, type TemplateResult } from 'lit-html';
import { accountMark } from '../../store/account';
import type { TextKey } from '../strings';
import { t } from './language';
import type { RemoteSource } from './remote-source';
import { loadingSign } from './remote-view';
import { toast } from './toast';

interface LookUp<Reply> {
  /** Its label, and its id in the page. */
  button: TextKey;
  look?: 'main';
  source: RemoteSource<Reply>;
  result: (reply: Reply) => unknown;
  failed: TextKey;
}

/** Something that is read only when the user asks for it: a button, and below it what was found. */
export function lookUp<Reply>({ button, look, source, result, failed }: LookUp<Reply>): TemplateResult {
  const { reply, failure, isLoading } = source;
  return html`<button
      type="button"
      id=${button}
      class="btn ${look === 'main' ? 'main primary' : ''} ${isLoading ? 'is-disabled' : ''}"
      aria-disabled=${String(isLoading)}
      @click=${() => void ask(source, failed)}
    >${t(button)}</button>
    <div class="sub" aria-live="polite">
      ${isLoading ? loadingSign() : failure || reply === undefined ? nothing : result(reply)}
    </div>`;
}

/** Reads something anew, and says so when that fails. */
export async function ask(source: RemoteSource<unknown>, failed: TextKey): Promise<void> {
  if (source.isLoading) return;
  const sameAccount = accountMark();
  const answer = source.load();
  source.redraw();
  await answer;
  if (source.failure && sameAccount()) toast(t(failed));
}
