import { guarded } from './kit/guard';

const steps: (() => void)[] = [];

/** Adds a step to the full redraw, after those that are there already. */
export function onRedraw(step: () => void): void {
  steps.push(step);
}

/** Draws everything that is shown again, after a change of language or account or of what several places show. */
export function renderAll(): void {
  for (const step of steps) guarded(step);
}
