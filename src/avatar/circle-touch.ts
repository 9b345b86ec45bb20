import { avatarSize, cycleSize, drop, moveTo, onShrink, place, stepSize } from './circle-place';
import { setCutoutState } from './cutout';
import { circleGestures } from './gestures';

/** Binds the gestures to the circle on the page. */
export function bindTouch(wrap: HTMLElement, stage: HTMLElement): void {
  const at = ({ clientX, clientY }: PointerEvent) => ({ x: clientX, y: clientY });
  const up = ({ pointerId }: PointerEvent) => gestures.up(pointerId);
  wrap.addEventListener('pointerdown', (event) => {
    const onStage = stage.contains(event.target as Node);
    if (onStage && event.button === 0) gestures.down(event.pointerId, at(event), event.isPrimary);
  });
  wrap.addEventListener('pointermove', (event) => gestures.move(event.pointerId, at(event)));
  wrap.addEventListener('pointerup', up);
  wrap.addEventListener('pointercancel', up);
  // A quick mouse is outside before its first move is told.
  wrap.addEventListener('pointerleave', (event) => {
    gestures.move(event.pointerId, at(event));
    if (!wrap.hasPointerCapture(event.pointerId)) up(event);
  });
  stage.addEventListener('click', gestures.tap);
  // A long press is ours, and so is a drag of the picture.
  wrap.addEventListener('contextmenu', (event) => event.preventDefault());
  wrap.addEventListener('dragstart', (event) => event.preventDefault());
}

const gestures = circleGestures({
  size: avatarSize,
  corner() {
    const { left, top } = circle().getBoundingClientRect();
    return { x: left, y: top };
  },
  openCall,
  cycleSize,
  stepSize,
  grab: (pointer) => circle().setPointerCapture(pointer),
  moveTo,
  drop,
  undoMove: place,
  zoom(factor) {
    const stage = document.getElementById('avatarStage');
    if (stage) stage.style.transform = factor > 1 ? `scale(${factor.toFixed(3)})` : '';
  },
});

// Enlarged he would hang over the heading.
onShrink(() => gestures.zoomTo(1));

function circle(): HTMLElement {
  return document.getElementById('avatarWrap') ?? document.body;
}

function openCall(): void {
  if (window.BexaroBridge?.openCall) window.BexaroBridge.openCall();
  else cycleSize();
}

/** What the gestures have made of him, for tools. */
export const blueIdentity = {
  version: '2.0.32',
  scale: gestures.factor,
  size: avatarSize,
  curtain: stepSize,
  resetZoom: () => gestures.zoomTo(1),
  setCutoutState,
};
window.BexaroBlueIdentity = blueIdentity;
