/*
 * Plays made-up fingers against the gesture recognizer, with a fake clock and a circle that only
 * writes down what is asked of it. Each test then compares that list, so the order of calls counts
 * as much as the calls themselves. The helpers move pointer 1, and pinches add pointer 2.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AvatarSize } from '../store/app-state';
import { circleGestures } from './gestures';

const SIZES: AvatarSize[] = ['small', 'half', 'full'];
let size: AvatarSize;
let done: string[];
let fingers: ReturnType<typeof circleGestures>;

beforeEach(() => {
  vi.useFakeTimers();
  size = 'small';
  done = [];
  const note = (what: string) => () => void done.push(what);
  fingers = circleGestures({
    size: () => size,
    corner: () => ({ x: 100, y: 100 }),
    openCall: note('call'),
    cycleSize: note('cycle'),
    // Beyond either end the size stays as it is, which the recognizer must be able to see by
    // asking `size` again.
    stepSize(direction) {
      size = SIZES[SIZES.indexOf(size) + direction] ?? size;
      done.push(size);
    },
    grab: note('grab'),
    moveTo: ({ x, y }) => void done.push(`${x},${y}`),
    drop: note('drop'),
    undoMove: note('undo'),
    zoom: (factor) => void done.push(`×${factor}`),
  });
});
afterEach(() => vi.useRealTimers());

const down = (x: number, y: number) => fingers.down(1, { x, y }, true);
const move = (x: number, y: number) => fingers.move(1, { x, y });
/**
 * A browser sends a click after the release, so each lift is followed by a tap that a used press
 * has to swallow.
 */
const up = () => {
  fingers.up(1);
  fingers.tap();
};
/**
 * The fingers start 100 apart, so a distance of 200 means a zoom of 2.
 */
const pinchTo = (distance: number) => {
  down(0, 0);
  fingers.down(2, { x: 100, y: 0 }, false);
  fingers.move(2, { x: distance, y: 0 });
};
const letGo = () => {
  fingers.up(2);
  up();
};

// Six pixels is exactly the threshold, and only more than that is a drag.
test('a tap calls, also with a trembling finger', () => {
  down(0, 0);
  move(6, -6);
  up();
  expect(done).toEqual(['call']);
});

test('a long press changes the size once and calls nobody; the next tap does', () => {
  down(0, 0);
  move(1, 0);
  vi.advanceTimersByTime(500);
  move(40, 0);
  up();
  expect(done).toEqual(['cycle']);
  down(0, 0);
  up();
  expect(done).toEqual(['cycle', 'call']);
});

// The corner stood at 100,100, so a finger 7 to the right puts it at 107,100. The 600 ms that
// follow bring no `cycle`, because the drag has cancelled the long press.
test('a drag begins at the seventh pixel and keeps the place', () => {
  down(0, 0);
  move(7, 0);
  vi.advanceTimersByTime(600);
  move(30, 20);
  up();
  expect(done).toEqual(['grab', '107,100', '130,120', 'drop']);
});

// The circle follows the finger until the release, when the stroke is recognized: first the new
// size, then the undo. In the second half 600 ms have passed, more than a stroke may take.
test('a quick stroke down makes him larger once and moves him nowhere; a slow one only moves him', () => {
  down(0, 0);
  move(0, 49);
  move(0, 300);
  up();
  expect(done).toEqual(['grab', '100,149', '100,400', 'half', 'undo']);
  done = [];
  down(0, 0);
  move(0, 90);
  vi.advanceTimersByTime(600);
  move(0, 300);
  up();
  expect(done).toEqual(['grab', '100,190', '100,400', 'drop']);
});

// The first finger rests at 10 and the second lands at 110, which makes 100 the base. At 160 that
// gives 150 / 100 = 1.5; at 900 it would be 8.9, and the limit of 4 holds.
test('a second finger ends the drag and enlarges him up to four times', () => {
  down(0, 0);
  move(10, 0);
  fingers.down(2, { x: 110, y: 0 }, false);
  fingers.move(2, { x: 160, y: 0 });
  fingers.move(2, { x: 900, y: 0 });
  letGo();
  expect(done).toEqual(['grab', '110,100', 'undo', '×1.5', '×4']);
});

test('while he is enlarged, one tap calls after a moment and two make him as large as before', () => {
  pinchTo(200);
  letGo();
  done = [];
  down(0, 0);
  up();
  expect(done).toEqual([]);
  vi.advanceTimersByTime(300);
  expect(done).toEqual(['call']);
  down(0, 0);
  up();
  down(0, 0);
  up();
  vi.advanceTimersByTime(1000);
  expect(done).toEqual(['call', '×1']);
});

// 105 / 100 is 1.05, short of the 1.08 that a pinch must reach to last.
test('a pinch that hardly changes anything was none', () => {
  pinchTo(105);
  letGo();
  expect(fingers.factor()).toBe(1);
});

// Pointer 1 is never lifted. Were it still counted, pointer 7 would make a pinch and its tap would
// call nobody.
test('a finger whose end never came is forgotten at the next press', () => {
  down(0, 0);
  fingers.down(7, { x: 5, y: 5 }, true);
  fingers.up(7);
  fingers.tap();
  expect(done).toEqual(['call']);
});
