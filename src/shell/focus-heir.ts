import { leadTo } from './kit/page';

/*
 * Who deletes a row, answers a paper or sends a button away goes on where they were, and not at the beginning of the
 * page: the focus of what has left goes to its neighbour, to the note that nothing is left, or to what held it. It goes
 * to no button there, so that a further press does nothing that nobody meant.
 */

/** What can be read as a whole. */
const PLACES = 'li, article, form, [role="group"], [role="tabpanel"]';

let focused: Element | null = null;

document.addEventListener('focusin', ({ target }) => {
  focused = target as Element;
});

new MutationObserver((changes) => {
  if (!focused || focused.isConnected) return;
  const left = focused.getRootNode() as Element;
  focused = null;
  const change = changes.find(({ removedNodes }) => [...removedNodes].includes(left));
  if (change && document.activeElement === document.body) leadTo(heirOf(left, change));
}).observe(document.body, { childList: true, subtree: true });

function heirOf(left: Element, { target, nextSibling }: MutationRecord): HTMLElement | null {
  const holder = target as Element;
  return (
    likeAfter(left, nextSibling) ||
    // It was the last one.
    [...holder.children].findLast((node) => isLike(left, node)) ||
    holder.querySelector<HTMLElement>(':scope > .empty') ||
    holder.closest<HTMLElement>(PLACES) ||
    document.querySelector<HTMLElement>('#screenHead h1')
  );
}

function likeAfter(left: Element, next: Node | null): HTMLElement | undefined {
  for (let node = next; node; node = node.nextSibling) if (isLike(left, node)) return node;
  return undefined;
}

/** Both are rows of a list, or papers. */
function isLike(left: Element, node: Node): node is HTMLElement {
  return left.matches('li, article') && node.nodeName === left.nodeName && node.isConnected;
}
