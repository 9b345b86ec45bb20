export interface Microphone {
  stream: MediaStream;
  /** How loud it is now, from 0 to 1; missing where the web view can't tell. */
  level?: () => number;
  close: () => void;
}

/** A few milliseconds are enough to tell how loud somebody speaks. */
const FFT_SIZE = 256;

export function hasMicrophone(): boolean {
  return typeof navigator.mediaDevices?.getUserMedia === 'function';
}

/** Opens the microphone, which stays open until `close`. */
export async function openMic(): Promise<Microphone> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const release = () => {
    for (const track of stream.getTracks()) track.stop();
  };
  try {
    const context = new AudioContext();
    const analyser = new AnalyserNode(context, { fftSize: FFT_SIZE });
    context.createMediaStreamSource(stream).connect(analyser);
    const close = () => {
      release();
      context.close().catch(() => {});
    };
    return { stream, level: levelOf(analyser), close };
  } catch {
    return { stream, close: release };
  }
}

function levelOf(analyser: AnalyserNode): () => number {
  const samples = new Uint8Array(analyser.frequencyBinCount);
  return () => {
    analyser.getByteTimeDomainData(samples);
    const power = samples.reduce((sum, sample) => sum + ((sample - 128) / 128) ** 2, 0) / samples.length;
    return Math.min(1, 3 * Math.sqrt(power));
  };
}
