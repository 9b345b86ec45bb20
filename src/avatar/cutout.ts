/** The figure without a ground, which moves over the still picture where no clip can be shown. */
const FOLDER = 'assets/';
const files = new Map([
  ['speaking', 'bexaro-making.webm'],
  ['making', 'bexaro-making.webm'],
  ['working', 'bexaro-working.webm'],
  ['waking', 'bexaro-waking.webm'],
  ['milestone', 'bexaro-milestone.webm'],
]);

/** It follows every request, and loads its file only while it is shown. */
export function setCutoutState(state: string): void {
  const cutout = document.getElementById('cutoutVideo');
  if (!(cutout instanceof HTMLVideoElement)) return;
  const file = files.get(state) ?? 'bexaro-idle.webm';
  if (!cutout.src.endsWith(`/${file}`)) cutout.src = FOLDER + file;
  if (!cutout.hidden) cutout.play().catch(() => {});
}
