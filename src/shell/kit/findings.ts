import { html, type TemplateResult } from 'lit-html';
import { remoteSource } from './account/remote-source';
import { loadingSign } from './remote-view';

/** Draws an answer. */
type Finding = () => unknown;

/** The place below a form for what was looked up with it. The newest answer replaces the one before. */
export function findings(redraw: () => void) {
  let ask: () => Promise<Finding | null> = async () => null;
  const source = remoteSource(() => ask(), redraw);

  return {
    forget: source.forget,

    /** Fails where there is no answer; then the last one stays. */
    async find(question: typeof ask): Promise<void> {
      ask = question;
      const answer = source.load();
      redraw();
      await answer;
      if (source.failure) throw source.failure.error;
    },

    view: (): TemplateResult =>
      html`<div class="findings" aria-live="polite">${source.isLoading ? loadingSign() : source.reply?.()}</div>`,
  };
}
