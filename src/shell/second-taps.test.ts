import { beforeEach, expect, test } from 'vitest';
import './second-taps';

/** What the taps have done. */
let done: string[];

beforeEach(() => {
  done = [];
  document.body.innerHTML = `<form><input type="text" id="field"><button id="send"></button></form>
    <button id="delete"></button><button id="plus" data-quick></button>`;
  document.querySelector('form')?.addEventListener('submit', (event) => {
    event.preventDefault();
    done.push('sent');
  });
  for (const button of document.querySelectorAll('[id]:not(#send)')) {
    button.addEventListener('click', () => done.push(button.id));
  }
});

/** Taps that the browser counts as one after the other in the same place. */
test.each([
  ['what has moved under the finger is left alone', ['delete', 'delete'], ['delete']],
  ['a form is sent once', ['send', 'send'], ['sent']],
  ['what a tap has opened is not answered by the next', ['send', 'delete', 'delete'], ['sent']],
  ['a control for quick taps takes each', ['plus', 'plus', 'plus'], ['plus', 'plus', 'plus']],
  ['but none that began elsewhere', ['delete', 'plus'], ['delete']],
  ['a text field takes them too', ['field', 'field'], ['field', 'field']],
])('%s', (_, taps, expected) => {
  for (const [place, id] of taps.entries()) {
    const tap = new MouseEvent('click', { detail: place + 1, bubbles: true, cancelable: true });
    document.getElementById(id)?.dispatchEvent(tap);
  }
  expect(done).toEqual(expected);
});

test('a held key presses a button once', () => {
  const press = (repeat: boolean) => {
    const key = new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true });
    return document.getElementById('delete')?.dispatchEvent(key);
  };
  expect([press(false), press(true)]).toEqual([true, false]);
});
