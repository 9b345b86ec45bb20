const LOOK_EVERY_MS = 50;
/** Softer than any speech close to a phone. */
const SOFTEST = 0.03;
/** Speech stands out from the noise around it by so much. */
const ABOVE_NOISE = 2.5;
/** Noise that grows is noticed within seconds; a speaker breathes in between. */
const NOISE_GROWS = 1.02;
/** Whoever is so much softer than the speaker was is somebody else in the room. */
const OTHER_VOICES = 0.3;
/** A first word that was shouted counts less and less. */
const LOUDEST_FADES = 0.998;

/**
 * Watches how loud the microphone is, and tells when somebody has spoken and then paused for so long. `onVoice` is told
 * again and again while they speak. The quietest moments show how loud the place itself is, the loudest ones how loud the
 * speaker.
 */
export function watchForSilence(
  level: () => number,
  pauseMs: number,
  onSilence: () => void,
  onVoice: () => void = () => {},
) {
  let noise = 1;
  let loudest = 0;
  let heardAt: number | undefined;
  const timer = setInterval(() => {
    const loud = level();
    noise = Math.min(loud, noise * NOISE_GROWS + 0.001);
    loudest = Math.max(loud, loudest * LOUDEST_FADES);
    if (loud > Math.max(SOFTEST, noise * ABOVE_NOISE, loudest * OTHER_VOICES)) {
      heardAt = Date.now();
      onVoice();
    } else if (heardAt !== undefined && Date.now() - heardAt >= pauseMs) onSilence();
  }, LOOK_EVERY_MS);
  return { hasSpoken: () => heardAt !== undefined, end: () => clearInterval(timer) };
}
