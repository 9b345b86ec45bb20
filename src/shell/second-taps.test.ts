/*
 * Sends made-up events through the listeners that the imported module puts on the window, and
 * compares what still reaches the page with what should. `beforeEach` builds a page whose elements
 * log their taps in `done`. One table sends bare clicks with a rising count, the other plays a
 * touch step by step through `finger`, at times that it sets itself. The module is loaded once and
 * remembers the last tap across tests, which is why the clock in `now` never starts again.
 */
import { beforeEach, expect, test } from 'vitest';
import './second-taps';

/** What the taps have done. */
let done: string[];
/** The time of the events, which goes on from test to test. */
let now = 0;

beforeEach(() => {
  done = [];
  // The steps below end at 2300 ms, so the next test starts at least 7700 ms later, well beyond
  // the 1000 ms for which a tap can hold back another.
  now += 10_000;
  // Both rows stand in one `.screen`, since only rows of the same layer count as having changed
  // places. The events carry no coordinates and so lie at 0,0, where the ground covers all else.
  document.body.innerHTML = `<form><input type="text" id="field"><button id="send"></button></form>
    <button id="delete"></button><button id="plus" data-quick></button>
    <ul class="screen"><li><button id="first"></button></li><li><button id="second"></button></li></ul>
    <p id="scrim"></p><p id="ground" style="position: fixed; inset: 0; margin: 0">All taps fall here.</p>`;
  document.querySelector('form')?.addEventListener('submit', (event) => {
    event.preventDefault();
    done.push('sent');
  });
  // The send button is left out because the form's submit already logs it.
  for (const button of document.querySelectorAll('[id]:not(#send)')) {
    button.addEventListener('click', () => done.push(button.id));
  }
  // Runs after the listener that logs, so the tap is noted before the scrim goes.
  element('scrim').addEventListener('click', () => element('scrim').remove());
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
  // A `detail` above 1 is enough to make a second tap, without finger or time.
  for (const [place, id] of taps.entries()) send(new MouseEvent('click', { detail: place + 1, ...BUBBLES }), id);
  expect(done).toEqual(expected);
});

/** Each step is a time, what happens then, and where: a tap is all that a finger does there. */
test.each([
  ['goes to the control on which the finger came down', ['0 down first', '90 click second'], ['first']],
  ['also where that has moved off every control', ['0 down first', '90 click ground'], ['first']],
  ['goes to nobody else when that has left', ['0 down first', '50 remove first', '90 click second'], []],
  ['stays where it is when it began on no control', ['0 down ground', '90 click first'], ['first']],
  ['knows no swipe before it', ['0 down first', '50 pointercancel first', '90 click second'], ['second']],
  ['knows no long press before it', ['0 down first', '10 contextmenu first', '90 click second'], ['second']],
  ['knows no touch that came to nothing', ['0 down first', '900 click second'], ['second']],
  [
    'does nothing on a row that has come to lie under the finger, however often',
    ['0 tap first', '600 tap second', '1200 tap second', '2300 tap second'],
    ['first', 'second'],
  ],
  [
    'may follow soon on the same row, and on none',
    ['0 tap first', '450 tap first', '900 tap delete'],
    ['first', 'first', 'delete'],
  ],
  ['may follow at once on a tap beside the control', ['0 tap ground', '100 tap delete'], ['ground', 'delete']],
  ['but not on one that has closed something', ['0 tap scrim', '100 tap delete'], ['scrim']],
])('a tap %s', (_, steps, expected) => {
  // In the row case, the tap at 600 does nothing and renews the time, so the one at 1200 is again
  // only 600 ms late. The one at 2300 comes after 1100 ms and counts.
  for (const step of steps) {
    const [time, act, id] = step.split(' ') as [string, string, string];
    finger(Number(time), act, id);
  }
  expect(done).toEqual(expected);
});

/**
 * A `down` includes the lift, because the module hands a click back to its control only once it
 * knows when the finger left. Acts other than `remove`, `down` and `tap` are event types
 * themselves.
 */
function finger(time: number, act: string, id: string): void {
  const event = (type: string) => {
    // With `detail` at 1, time and place alone decide whether a tap is a second one.
    const made = new PointerEvent(type, { pointerType: 'touch', isPrimary: true, detail: 1, ...BUBBLES });
    // Not as long as the machine takes.
    Object.defineProperty(made, 'timeStamp', { value: now + time });
    send(made, id);
  };
  if (act === 'remove') element(id).remove();
  else if (act === 'down') for (const type of ['pointerdown', 'pointerup']) event(type);
  else if (act === 'tap') for (const type of ['pointerdown', 'pointerup', 'mousedown', 'click']) event(type);
  else event(act);
}

test('a held key presses a button once', () => {
  const press = (repeat: boolean) => send(new KeyboardEvent('keydown', { key: 'Enter', repeat, ...BUBBLES }), 'delete');
  // `dispatchEvent` returns false once a listener has prevented the default, so false means that
  // the press was held back.
  expect([press(false), press(true)]).toEqual([true, false]);
});

/**
 * Without `cancelable`, `preventDefault` would do nothing and the key test would see true twice.
 */
const BUBBLES = { bubbles: true, cancelable: true };

function send(event: Event, id: string): boolean {
  return element(id).dispatchEvent(event);
}

function element(id: string): HTMLElement {
  return document.getElementById(id) as HTMLElement;
}
