/**
 * Takes from a page what the oldest web view that the app runs in does not have, so that nothing newer slips in unnoticed:
 * the type check knows no age of what belongs to the page.
 */
export function becomeOld(): void {
  const newer: [owner: object, names: string[]][] = [
    [Object, ['hasOwn']],
    [Array.prototype, ['at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with']],
    [String.prototype, ['at']],
    [Element.prototype, ['checkVisibility', 'getHTML', 'moveBefore', 'role', 'setHTMLUnsafe']],
    [HTMLElement.prototype, ['hidePopover', 'popover', 'showPopover', 'togglePopover']],
    [HTMLInputElement.prototype, ['showPicker']],
    [HTMLSelectElement.prototype, ['showPicker']],
    [Document.prototype, ['startViewTransition']],
    [AbortSignal, ['abort', 'any', 'timeout']],
    [AbortSignal.prototype, ['reason', 'throwIfAborted']],
    [URL, ['canParse', 'parse']],
    [URLSearchParams.prototype, ['size']],
    [Blob.prototype, ['bytes']],
    [Response, ['json']],
    [Response.prototype, ['bytes']],
    [Crypto.prototype, ['randomUUID']],
    [Intl, ['supportedValuesOf']],
    [window, ['reportError', 'scheduler', 'structuredClone']],
  ];
  for (const [owner, names] of newer) for (const name of names) Reflect.deleteProperty(owner, name);
}
