import speechSynthesizer from 'espeak-ng';
import { clamp } from '../../src/util/number';
import { LOCAL_VOICES } from './voices';

const WORDS_A_MINUTE = 160;
const MIDDLE_PITCH = 50;

interface Manner {
  voice?: string | undefined;
  rate?: number;
  pitch?: number;
}

/** Speaks a text, and gives the sound as a WAV file. */
export async function synthesize(text: string, { voice, rate = 1, pitch = 1 }: Manner = {}): Promise<Buffer> {
  const known = LOCAL_VOICES.find(({ name }) => name === voice);
  const level = (value: number, middle: number) => String(Math.round(clamp(value, 0.1, 2) * middle));
  const { FS } = await speechSynthesizer({
    // It would take the path of the running script, and breaks off when that holds other letters than English ones.
    thisProgram: 'speech',
    arguments: [
      ...['-v', known?.voice ?? 'ar'],
      ...['-s', level(rate, WORDS_A_MINUTE), '-p', level(pitch, MIDDLE_PITCH)],
      // From a file, since a text may begin like an option.
      ...['-f', 'text', '-w', 'speech.wav'],
    ],
    preRun: [(program) => program.FS.writeFile('text', text)],
  });
  return Buffer.from(FS.readFile('speech.wav'));
}
