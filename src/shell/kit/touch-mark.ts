let touches = 0;
for (const event of ['pointerdown', 'keydown', 'wheel']) {
  window.addEventListener(event, () => touches++, { capture: true, passive: true });
}

/** Holds until the next touch or key. Whoever has gone on to something else is not called back by a late answer. */
export function touchMark(): () => boolean {
  const before = touches;
  return () => touches === before;
}
