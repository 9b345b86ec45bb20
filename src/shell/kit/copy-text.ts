/** Puts a text on the clipboard. False when it did not get there, so that nobody is told that it did. */
export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    // Without a clipboard, or where the web view refuses it.
    return copyFromField(text);
  }
}

/*
 * What is marked by hand leaves without the colours of the page: in a mail or a document, light words from the dark
 * theme could not be read. A field holds plain text anyway.
 */
document.addEventListener('copy', (event) => {
  if (event.target instanceof HTMLInputElement || event.target instanceof HTMLTextAreaElement) return;
  const text = getSelection()?.toString();
  if (!text) return;
  event.clipboardData?.setData('text/plain', text);
  event.preventDefault();
});

function copyFromField(text: string): boolean {
  const focused = document.activeElement;
  const field = document.createElement('textarea');
  field.value = text;
  field.readOnly = true;
  field.style.cssText = 'position: fixed; opacity: 0';
  document.body.append(field);
  field.select();
  try {
    return document.execCommand('copy');
  } catch {
    return false;
  } finally {
    field.remove();
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  }
}
