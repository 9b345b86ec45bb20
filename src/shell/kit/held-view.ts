/**
 * Draws what was read anew. The row in the middle of the view stays there, since somebody may be about to tap it: new
 * rows grow upwards from it. Who writes in a form is looked after where the screen is drawn.
 */
export function drawInPlace(draw: () => void): void {
  const isWriting = document.activeElement?.closest('form');
  const middle = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
  const row = isWriting ? null : middle?.closest('.rows > li');
  const top = () => Math.round(row?.getBoundingClientRect().top ?? 0);
  const before = top();
  draw();
  if (row?.isConnected && top() !== before) scrollerOf(row)?.scrollBy(0, top() - before);
}

function scrollerOf(part: Element): Element | null {
  const { parentElement } = part;
  if (!parentElement || getComputedStyle(parentElement).overflowY === 'auto') return parentElement;
  return scrollerOf(parentElement);
}
