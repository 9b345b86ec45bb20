import { repeat } from 'lit-html/directives/repeat.js';

/**
 * Draws anew what stands here for another key than before, and lets go of what stood here: `keyed` would keep it in
 * memory for as long as the page lives.
 */
export function anewFor(key: unknown, content: unknown): unknown {
  return repeat(
    [key],
    () => key,
    () => content,
  );
}
