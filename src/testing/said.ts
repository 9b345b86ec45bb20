const LIVE = new Map([
  ['status', 'polite'],
  ['log', 'polite'],
  ['alert', 'assertive'],
]);

/** Records what a screen reader would say by itself from now on. */
export function recordSaid(): string[] {
  const said: string[] = [];
  const watch = new MutationObserver((changes) => {
    for (const { type, target, addedNodes } of changes) {
      const appeared = type === 'attributes' && !(target as HTMLElement).hidden;
      for (const node of type === 'childList' ? addedNodes : type === 'characterData' || appeared ? [target] : []) {
        const text = node.textContent?.replace(/\s+/g, ' ').trim();
        if (text && node.nodeType !== Node.COMMENT_NODE && isHeard(node)) said.push(text);
      }
    }
  });
  const hidden = { attributes: true, attributeFilter: ['hidden'] };
  watch.observe(document.body, { subtree: true, childList: true, characterData: true, ...hidden });
  return said;
}

/** Whether the nearest place that says anything of its changes says them all. */
function isHeard(node: Node): boolean {
  const start = node instanceof Element ? node : node.parentElement;
  const region = start?.closest('[aria-live], [role=status], [role=log], [role=alert]');
  if (!region?.checkVisibility() || region.closest('[inert], [aria-hidden=true]')) return false;
  return (region.getAttribute('aria-live') ?? LIVE.get(region.role ?? '')) !== 'off';
}
