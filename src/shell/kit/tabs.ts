import { html, type TemplateResult } from 'lit-html';
import type { TextKey } from '../strings';
import { t } from './language';

interface Tabs<Name extends string> {
  /** The open tab; the first one at each start of the app. */
  readonly current: Name;
  bar(): TemplateResult;
}

/** Several views in one place, of which one shows. */
export function tabs<Name extends string>(labels: Record<Name, TextKey>, redraw: () => void): Tabs<Name> {
  const names = Object.keys(labels) as [Name, ...Name[]];
  let current = names[0];
  const open = (name: Name) => {
    current = name;
    redraw();
  };
  return {
    get current() {
      return current;
    },
    bar: () => html`<div class="dock-tabs" role="tablist">
      ${names.map(
        (name) => html`<button
          type="button"
          role="tab"
          class="tab ${name === current ? 'active' : ''}"
          aria-selected=${String(name === current)}
          @click=${() => open(name)}
        >${t(labels[name])}</button>`,
      )}
    </div>`,
  };
}
