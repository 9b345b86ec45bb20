import { html, render } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { expect, test } from 'vitest';
import { anewFor } from './anew-for';

test('a part for another key is a new one, and the one before is let go of', () => {
  const place = document.createElement('div');
  const held: boolean[] = [];
  const hold = (part?: Element) => held.push(part !== undefined);
  const draw = (key: string) => render(html`${anewFor(key, html`<b ${ref(hold)}>${key}</b>`)}`, place);
  draw('first');
  const first = place.querySelector('b');
  draw('first');
  expect(place.querySelector('b')).toBe(first);
  draw('second');
  expect(place.querySelector('b')).not.toBe(first);
  expect(held).toEqual([true, false, true]);
});
