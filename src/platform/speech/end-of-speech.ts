/** How long a speaker may pause. */
const PAUSE_MS = 1500;
const LOOK_EVERY_MS = 50;
/** Softer than any speech close to a phone. */
const SOFTEST = 0.03;
/** Speech stands out from the noise around it by so much. */
const ABOVE_NOISE = 2.5;
/** Noise that grows is noticed within seconds; a speaker breathes in between. */
const NOISE_GROWS = 1.02;

/**
 * Watches how loud the microphone is, and tells when somebody has spoken and then fallen silent. The quietest moments
 * show how loud the place itself is.
 */
export function watchForSilence(level: () => number, onSilence: () => void) {
  let noise = 1;
  let heardAt: number | undefined;
  const timer = setInterval(() => {
    const loud = level();
    noise = Math.min(loud, noise * NOISE_GROWS + 0.001);
    if (loud > Math.max(SOFTEST, noise * ABOVE_NOISE)) heardAt = Date.now();
    else if (heardAt !== undefined && Date.now() - heardAt >= PAUSE_MS) onSilence();
  }, LOOK_EVERY_MS);
  return { hasSpoken: () => heardAt !== undefined, end: () => clearInterval(timer) };
}
