import { AsyncDirective } from 'lit-html/async-directive.js';
import { directive } from 'lit-html/directive.js';
import { afterFrame } from '../../util/async';

/** More than fill the view, and few enough for one frame. */
const FIRST = 50;
const FASTER = 4;

type Draw = (shown: readonly unknown[]) => unknown;

/** Draws the first of many in the frame that answers the tap, and the others in the frames after it. */
class GrowingDirective extends AsyncDirective {
  #count = FIRST;
  #newest: [entries: readonly unknown[], draw: Draw] = [[], () => undefined];

  render(entries: readonly unknown[], draw: Draw): unknown {
    this.#newest = [entries, draw];
    if (entries.length <= this.#count) return draw(entries);
    afterFrame(() => this.#grow());
    return draw(entries.slice(0, this.#count));
  }

  #grow(): void {
    this.#count *= FASTER;
    if (this.isConnected) this.setValue(this.render(...this.#newest));
  }
}

export const growing = directive(GrowingDirective) as <Entry>(
  entries: readonly Entry[],
  draw: (shown: readonly Entry[]) => unknown,
) => unknown;
