/** Rows and cards, on which people tap. */
const HELD = '.rows > li, .papers > article, .stack > article';
/** No row is lower. */
const ROW_PX = 44;

/** What was given room, so that rows could stay. */
const roomy = new Set<HTMLElement>();

/**
 * Draws what was read anew. The row nearest to the middle of the view stays there, since somebody may be about to tap it:
 * new rows grow upwards from it. Who writes in a form is looked after where the screen is drawn.
 */
export function drawInPlace(draw: () => void): void {
  const row = document.activeElement?.closest('form') ? undefined : rowInView();
  const scroller = row && scrollerOf(row);
  const top = () => Math.round(row?.getBoundingClientRect().top ?? 0);
  const [before, height] = [top(), scroller?.offsetHeight];
  draw();
  if (!scroller || !row.isConnected || top() === before) return;
  // A panel grows with what it holds, and would take the row along.
  if (scroller.offsetHeight !== height) {
    scroller.style.blockSize = `${height}px`;
    roomy.add(scroller);
  }
  scroller.scrollBy(0, top() - before);
  if (top() > before) makeRoom(scroller, top() - before);
}

/** A place that is opened anew begins as high as what it holds. */
export function takeRoomBack(): void {
  for (const { style } of roomy) {
    Object.assign(style, { blockSize: '', minBlockSize: '', paddingBlockEnd: '' });
    style.removeProperty('--room-below');
  }
  roomy.clear();
}

/** What a tap does to a row may leave less to say of it. Those below it stay all the same, under the next tap. */
export function keepHeight(row: HTMLElement): void {
  row.style.minBlockSize = `${row.getBoundingClientRect().height}px`;
  roomy.add(row);
}

/** A short list has nothing below it to which it could scroll: it gets just as much as it needs. */
function makeRoom(scroller: HTMLElement, distance: number): void {
  const { clientHeight, style } = scroller;
  style.paddingBlockEnd = `${clientHeight}px`;
  scroller.scrollBy(0, distance);
  const spare = scroller.scrollHeight - clientHeight - scroller.scrollTop;
  style.paddingBlockEnd = `${clientHeight - spare}px`;
  // A button that sticks to the lower edge would keep above the room, and lie over the last rows.
  style.setProperty('--room-below', style.paddingBlockEnd);
  roomy.add(scroller);
}

function rowInView(): Element | undefined {
  const middle = innerHeight / 2;
  for (let distance = 0; distance < middle; distance += ROW_PX) {
    for (const height of [middle + distance, middle - distance]) {
      const row = document.elementFromPoint(innerWidth / 2, height)?.closest(HELD);
      if (row) return row;
    }
  }
  return undefined;
}

function scrollerOf(part: Element): HTMLElement | undefined {
  const { parentElement } = part;
  if (!parentElement || getComputedStyle(parentElement).overflowY === 'auto') return parentElement ?? undefined;
  return scrollerOf(parentElement);
}
