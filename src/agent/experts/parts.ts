import { html } from 'lit-html';
import { t } from '../../shell/kit/language';
import type { RemoteSource } from '../../shell/kit/remote-source';
import { loadingSign } from '../../shell/kit/remote-view';
import { emptyNote } from '../../shell/kit/rows';
import type { TextKey } from '../../shell/strings';

export function section(title: TextKey, content: unknown, id = '') {
  return html`<section class="card record-card" id=${id}><h2>${t(title)}</h2>${content}</section>`;
}

interface Asked<Reply> {
  button: TextKey;
  source: RemoteSource<Reply>;
  view: (reply: Reply) => unknown;
  failed: TextKey;
}

/** What the platform tells when its button is pressed, and not before. */
export function askedFor<Reply>({ button, source, view, failed }: Asked<Reply>) {
  const { isLoading, failure, reply } = source;
  const ask = () => {
    if (source.isLoading) return;
    void source.load();
    source.redraw();
  };
  return html`
    <button class="btn wide ${isLoading ? 'is-disabled' : ''}" aria-disabled=${String(isLoading)} @click=${ask}>
      ${t(button)}
    </button>
    <div class="stack" role="status">${answer()}</div>`;

  function answer(): unknown {
    if (isLoading) return loadingSign();
    if (failure) return emptyNote(t(failed));
    return reply === undefined ? '' : view(reply);
  }
}
