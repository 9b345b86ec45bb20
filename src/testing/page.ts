import page from '../../index.html?raw';

/** Puts the page's own markup into the test's document, without its scripts. */
export function showPage(): void {
  const { body } = new DOMParser().parseFromString(page, 'text/html');
  for (const script of body.querySelectorAll('script')) script.remove();
  document.body.replaceChildren(...body.childNodes);
}
