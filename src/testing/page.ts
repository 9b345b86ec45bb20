import page from '../../index.html?raw';

/** Puts the page's own markup into the test's document, without its scripts and as it is once the splash has left. */
export function showPage(): void {
  const { body } = new DOMParser().parseFromString(page, 'text/html');
  for (const part of body.querySelectorAll('script, #splash')) part.remove();
  document.body.replaceChildren(...body.childNodes);
}
