/*
 * Checks, on real layout, that rows and cards stay where the eye and the finger are while newer
 * entries come in above them. Each test fills the body with a scrolling place, draws a list, puts
 * entries at the front of the array and redraws through `drawInPlace`. Positions measured before
 * and after are then compared, so the styles in `shell.css` and the inline heights take part in
 * the result.
 */
import { html, render } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { expect, test } from 'vitest';
import '../shell.css';
import { opening } from './account/opening-reads';
import { drawInPlace } from './held-view';
import { rowList } from './rows';

const row = ({ id }: { id: string }) => html`<p style="height: 60px">${id}</p>`;

test('a paper that arrives comes above the one that is being read, and not in its place', () => {
  document.body.innerHTML = '<div style="height: 300px; overflow: auto"></div>';
  const place = document.body.firstElementChild as HTMLElement;
  const papers = ['a', 'b', 'c'];
  // `repeat` goes by the id, so the article of `a` is moved and not filled with another text.
  // Without keys the first element would become `new`, and the test would measure the wrong thing.
  const draw = () =>
    render(
      html`<div class="papers">${repeat(
        papers,
        (id) => id,
        (id) => html`<article style="height: 200px">${id}</article>`,
      )}</div>`,
      place,
    );
  draw();
  const read = place.querySelector('article');
  const before = read?.getBoundingClientRect().top;
  papers.unshift('new');
  drawInPlace(draw);
  expect([read?.textContent, read?.getBoundingClientRect().top]).toEqual(['a', before]);
});

test.each([
  { place: 'a long list', look: 'height: 300px', rows: 20 },
  { place: 'a list too short to scroll', look: 'height: 300px', rows: 1 },
  { place: 'a panel that grows upwards with its list', look: 'position: fixed; bottom: 0; max-height: 300px', rows: 2 },
])('what is read puts nothing else under the finger in $place', ({ look, rows }) => {
  document.body.innerHTML = `<div style="box-sizing: border-box; width: 100%; overflow: auto; ${look}"></div>`;
  const place = document.body.firstElementChild as HTMLElement;
  const entries = Array.from({ length: rows }, (_, number) => ({ id: `${number}` }));
  const draw = () => render(rowList(entries, row), place);
  draw();
  const aimedAt = document.elementFromPoint(100, place.getBoundingClientRect().top + 30)?.closest('li');
  // Rounded, as `drawInPlace` itself compares whole pixels.
  const top = () => Math.round(aimedAt?.getBoundingClientRect().top ?? 0);
  const before = top();
  // Two rows add at least 120px above. One row grown to three may still not fill 300px, so
  // scrolling alone can't make up for them and the place needs padding below.
  entries.unshift({ id: 'newer' }, { id: 'new' });
  drawInPlace(draw);
  expect([aimedAt?.textContent?.trim(), top()]).toEqual(['0', before]);
  // Who opens it anew finds it as high as what it holds.
  opening(draw);
  // Both inline styles in one check: either one left over would make the text non-empty.
  expect(place.style.paddingBlockEnd + place.style.blockSize).toBe('');
});

test('the button that adds to a list lies over none of its rows when a toast takes room after some were read', () => {
  document.body.innerHTML = '<section class="screen active" style="box-sizing: border-box; height: 500px"></section>';
  const place = document.body.firstElementChild as HTMLElement;
  const entries = [{ id: 'known' }];
  const draw = () =>
    render(html`<div class="body">${rowList(entries, row)}<button id="newTaskBtn">+</button></div>`, place);
  draw();
  entries.unshift({ id: 'newer' }, { id: 'new' });
  drawInPlace(draw);
  // 80px less, as when something else takes room on the screen, while the padding set by the
  // redraw still stands.
  place.style.height = '420px';
  const [list, button] = [place.querySelector('ul'), place.querySelector('button')];
  expect(button?.getBoundingClientRect().top).toBeGreaterThanOrEqual(list?.getBoundingClientRect().bottom ?? 0);
});
