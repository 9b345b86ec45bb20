/**
 * Decodes a recording with Web Audio, takes its first channel, brings it to 16000 samples a second
 * and writes it behind a 44-byte WAV header. One second of sound becomes 32044 bytes.
 */
const WAV_RATE = 16000;
const HEADER_BYTES = 44;

/** Turns a recording into what the platform understands: one channel at 16000 samples a second. */
export async function blobToWav(recording: Blob): Promise<Blob> {
  if (typeof AudioContext === 'undefined') throw new Error('WebAudio غير متاح — لا يمكن تحويل التسجيل إلى WAV');
  const context = new AudioContext();
  try {
    const decoded = await context.decodeAudioData(await recording.arrayBuffer());
    return encodeWav(resample(decoded.getChannelData(0), decoded.sampleRate), WAV_RATE);
  } finally {
    context.close().catch(() => {});
  }
}

function resample(samples: Float32Array, rate: number): Float32Array {
  // How many source samples make one new sample. At 48000 it is 3, so every third sample is taken;
  // at 44100 it is 2.75625, and place 4 takes sample 11. Nothing is averaged.
  const ratio = rate / WAV_RATE;
  return Float32Array.from(
    { length: Math.floor(samples.length / ratio) },
    (_, place) => samples[Math.floor(place * ratio)] ?? 0,
  );
}

/** One channel of samples from -1 to 1, as 16-bit PCM. */
export function encodeWav(samples: Float32Array, rate: number): Blob {
  const bytes = new DataView(new ArrayBuffer(HEADER_BYTES + samples.length * 2));
  const mark = (at: number, name: string) => {
    for (let place = 0; place < name.length; place++) bytes.setUint8(at + place, name.charCodeAt(place));
  };
  mark(0, 'RIFF');
  // The RIFF size leaves out the first eight bytes, which are the mark and the size itself.
  bytes.setUint32(4, bytes.byteLength - 8, true);
  mark(8, 'WAVEfmt ');
  bytes.setUint32(16, 16, true);
  // PCM, one channel.
  bytes.setUint16(20, 1, true);
  bytes.setUint16(22, 1, true);
  bytes.setUint32(24, rate, true);
  bytes.setUint32(28, rate * 2, true);
  bytes.setUint16(32, 2, true);
  bytes.setUint16(34, 16, true);
  mark(36, 'data');
  bytes.setUint32(40, samples.length * 2, true);
  samples.forEach((sample, place) => {
    // Without the clamp a sample beyond 1 would wrap round to the other sign. 1 becomes 32767 and
    // -1 becomes -32767.
    bytes.setInt16(HEADER_BYTES + place * 2, Math.max(-1, Math.min(1, sample)) * 0x7fff, true);
  });
  return new Blob([bytes], { type: 'audio/wav' });
}
