import { Refusal } from './refusal';

const RATE = 16000;
const HEADER_BYTES = 44;
/** A fiftieth of a second. */
const FRAME = RATE / 50;
/** Softer than this is silence: a hundredth of full loudness. */
const SILENCE = 0x8000 / 100;

/** From the first to the last sound of a recording, in seconds; zero for silence. */
export function secondsOfSpeech(recording: Buffer): number {
  const isWav = recording.length >= HEADER_BYTES && recording.toString('latin1', 8, 12) === 'WAVE';
  if (!isWav || recording.readUInt16LE(22) !== 1 || recording.readUInt32LE(24) !== RATE) {
    throw new Refusal(
      415,
      'المنصة تقبل تسجيل WAV بقناة واحدة و16000 عينة في الثانية',
      'The platform takes WAV recordings with one channel and 16,000 samples a second',
    );
  }
  const loud: number[] = [];
  for (let frame = 0; HEADER_BYTES + (frame + 1) * FRAME * 2 <= recording.length; frame++) {
    if (loudness(recording, HEADER_BYTES + frame * FRAME * 2) > SILENCE) loud.push(frame);
  }
  const [first] = loud;
  const last = loud.at(-1);
  return first === undefined || last === undefined ? 0 : ((last - first + 1) * FRAME) / RATE;
}

function loudness(recording: Buffer, start: number): number {
  let power = 0;
  for (let place = 0; place < FRAME; place++) power += recording.readInt16LE(start + place * 2) ** 2;
  return Math.sqrt(power / FRAME);
}
