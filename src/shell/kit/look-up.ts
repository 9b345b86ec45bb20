import { html, nothing, type TemplateResult } from 'lit-html';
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
  const ask = async () => {
    if (source.isLoading) return;
    const answer = source.load();
    source.redraw();
    await answer;
    if (source.failure) toast(t(failed));
  };
  return html`<button
      type="button"
      id=${button}
      class="btn ${look === 'main' ? 'main primary' : ''} ${isLoading ? 'is-disabled' : ''}"
      aria-disabled=${String(isLoading)}
      @click=${ask}
    >${t(button)}</button>
    <div class="sub" aria-live="polite">
      ${isLoading ? loadingSign() : failure || reply === undefined ? nothing : result(reply)}
    </div>`;
}
