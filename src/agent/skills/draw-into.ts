import { render } from 'lit-html';

/** Draws something new into a region, and again whenever it changes. `open` begins it and gives what draws it. */
export function drawInto(region: HTMLElement, open: (redraw: () => void) => () => unknown): void {
  const place = document.createElement('div');
  region.replaceChildren(place);
  const draw = () => render(content(), place);
  const content = open(draw);
  draw();
}
