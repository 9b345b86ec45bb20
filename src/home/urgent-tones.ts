const TONES = [
  { at: 0, hertz: 880 },
  { at: 0.35, hertz: 880 },
  { at: 0.7, hertz: 660 },
];
const SILENCE = 0.0001;
const LOUD = 0.25;

/**
 * Three short tones, made without a sound file. Before the first tap a browser holds all sound back; they come after it
 * if they are still wanted then. Gives whether the device can make them.
 */
export function playUrgentAlert(isStillWanted: () => boolean): boolean {
  try {
    const context = new AudioContext();
    const start = context.currentTime || 0;
    const tones = TONES.map(({ at, hertz }) => addTone(context, start + at, hertz));
    tones.at(-1)?.addEventListener('ended', () => void context.close());
    if (context.state === 'suspended') resume(context, isStillWanted);
    return true;
  } catch {
    return false;
  }
}

function addTone(context: AudioContext, start: number, hertz: number): OscillatorNode {
  const tone = context.createOscillator();
  const volume = context.createGain();
  tone.type = 'sine';
  tone.frequency.value = hertz;
  volume.gain.setValueAtTime(SILENCE, start);
  volume.gain.exponentialRampToValueAtTime(LOUD, start + 0.02);
  volume.gain.exponentialRampToValueAtTime(SILENCE, start + 0.3);
  tone.connect(volume).connect(context.destination);
  tone.start(start);
  tone.stop(start + 0.32);
  return tone;
}

function resume(context: AudioContext, isStillWanted: () => boolean): void {
  context.resume().catch(() => {});
  const afterTap = () => {
    if (context.state !== 'suspended') return;
    void (isStillWanted() ? context.resume() : context.close()).catch(() => {});
  };
  window.addEventListener('click', afterTap, { once: true });
}
