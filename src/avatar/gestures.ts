import type { AvatarSize } from '../store/app-state';
import { clamp } from '../util/number';

export interface Point {
  x: number;
  y: number;
}

/** What fingers can do with the circle. */
interface Circle {
  size(): AvatarSize;
  /** Its upper left corner. */
  corner(): Point;
  openCall(): void;
  cycleSize(): void;
  /** One size up (1) or down (-1). */
  stepSize(direction: 1 | -1): void;
  /** The drag has begun; the finger now belongs to the circle wherever it goes. */
  grab(pointer: number): void;
  moveTo(corner: Point): void;
  /** Stays where it was left. */
  drop(): void;
  /** Back to where it stood. */
  undoMove(): void;
  zoom(factor: number): void;
}

const LONG_PRESS_MS = 500;
const DRAG_THRESHOLD_PX = 6;
const CURTAIN_PX = 48;
/** Who takes longer for it is moving him. */
const STROKE_MS = 400;
const DOUBLE_TAP_MS = 300;
const TAP_FOLLOWS_MS = 500;
const MOST_ZOOM = 4;
/** Below it he counts as not enlarged. */
const ZOOMED = 1.01;
/** A pinch that ends below it was none. */
const LEAST_ZOOM = 1.08;

interface Press {
  pointer: number;
  start: Point;
  corner: Point;
  startedAt: number;
  isDragging: boolean;
}

/** Tells taps, long presses, drags, strokes and pinches apart. It knows pointers, places and time, and nothing of the page. */
export function circleGestures(circle: Circle) {
  const pointers = new Map<number, Point>();
  let press: Press | undefined;
  let pinch: { distance: number; factor: number } | undefined;
  let factor = 1;
  let holding: ReturnType<typeof setTimeout> | undefined;
  let firstTap: ReturnType<typeof setTimeout> | undefined;
  /** The press did something else, so the tap that ends it does nothing. A key press may follow it soon. */
  let isUsed = false;
  let forgetting: ReturnType<typeof setTimeout> | undefined;

  /** `isFirst`: no other finger lies on the screen, whatever became of the last ones. */
  function down(pointer: number, point: Point, isFirst: boolean): void {
    if (isFirst) pointers.clear();
    pointers.set(pointer, point);
    clearTimeout(forgetting);
    if (pointers.size === 1) {
      isUsed = false;
      press = { pointer, start: point, corner: circle.corner(), startedAt: performance.now(), isDragging: false };
      holding = setTimeout(() => {
        isUsed = true;
        circle.cycleSize();
        press = undefined;
      }, LONG_PRESS_MS);
      return;
    }
    clearTimeout(holding);
    endDrag();
    isUsed = true;
    pinch = pointers.size === 2 ? { distance: spread(), factor } : undefined;
  }

  function move(pointer: number, point: Point): void {
    if (!pointers.has(pointer)) return;
    pointers.set(pointer, point);
    if (pinch) zoomTo(clamp((pinch.factor * spread()) / pinch.distance, 1, MOST_ZOOM));
    else if (press) drag(press, point);
  }

  function drag(by: Press, point: Point): void {
    const dx = point.x - by.start.x;
    const dy = point.y - by.start.y;
    if (Math.abs(dx) > DRAG_THRESHOLD_PX || Math.abs(dy) > DRAG_THRESHOLD_PX) {
      clearTimeout(holding);
      isUsed = true;
      if (!by.isDragging) {
        by.isDragging = true;
        circle.grab(by.pointer);
      }
    }
    if (by.isDragging && circle.size() !== 'full') circle.moveTo({ x: by.corner.x + dx, y: by.corner.y + dy });
  }

  /** A quick stroke up or down changes his size. Only its end tells it from a drag. */
  function pullsCurtain(by: Press, end: Point): boolean {
    const dx = end.x - by.start.x;
    const dy = end.y - by.start.y;
    const isStroke = Math.abs(dy) > CURTAIN_PX && Math.abs(dy) >= Math.abs(dx);
    if (!isStroke || factor > ZOOMED || performance.now() - by.startedAt > STROKE_MS) return false;
    const before = circle.size();
    circle.stepSize(dy > 0 ? 1 : -1);
    return before !== circle.size();
  }

  function up(pointer: number): void {
    const end = pointers.get(pointer);
    if (!end) return;
    pointers.delete(pointer);
    clearTimeout(holding);
    pinch = undefined;
    if (press && pullsCurtain(press, end)) endDrag();
    else if (press?.isDragging && circle.size() !== 'full') circle.drop();
    press = undefined;
    if (pointers.size > 0) return;
    forgetting = setTimeout(() => {
      isUsed = false;
    }, TAP_FOLLOWS_MS);
    if (factor > 1 && factor < LEAST_ZOOM) zoomTo(1);
  }

  /** The drag ends as if it had never been. */
  function endDrag(): void {
    if (press?.isDragging) circle.undoMove();
    press = undefined;
  }

  /** A tap opens a call. While he is enlarged, a second one may follow and make him as large as before. */
  function tap(): void {
    if (isUsed) return;
    if (factor <= ZOOMED) {
      circle.openCall();
      return;
    }
    if (firstTap !== undefined) {
      clearTimeout(firstTap);
      firstTap = undefined;
      zoomTo(1);
      return;
    }
    firstTap = setTimeout(() => {
      firstTap = undefined;
      circle.openCall();
    }, DOUBLE_TAP_MS);
  }

  function zoomTo(next: number): void {
    factor = next;
    circle.zoom(factor > ZOOMED ? factor : 1);
  }

  function spread(): number {
    const [one, other] = [...pointers.values()];
    return one && other ? Math.hypot(one.x - other.x, one.y - other.y) || 1 : 1;
  }

  return { down, move, up, tap, zoomTo, factor: () => factor };
}
