import { vi } from 'vitest';
import './voice-engine';

/** Puts a host app into the page that hears and speaks as the test says. */
export function fakeSpeechHost() {
  const started: { tag: string; id: string }[] = [];
  const spoken: { text: string; id: string }[] = [];
  const host = {
    startListening: (tag: string, id: string) => void started.push({ tag, id }),
    stopListening: vi.fn(),
    speakText: (text: string, _: string, __: number, ___: number, id: string) => void spoken.push({ text, id }),
    stopSpeaking: vi.fn(),
  };
  window.BexaroNative = host;
  return {
    host,
    /** The tag of every listening that was started. */
    tags: () => started.map(({ tag }) => tag),
    /** Everything that was said. */
    said: () => spoken.map(({ text }) => text),
    /** Answers a listening, the newest unless told otherwise. */
    async hear(type: string, more: object = {}, listening = started.length - 1) {
      window.BexaroVoice.__onSttResult(started[listening]?.id ?? '', JSON.stringify({ type, ...more }));
      await settle();
    },
    /** Ends an utterance, the newest unless told otherwise. */
    async haveSpoken(answer: unknown = { ok: true }, utterance = spoken.length - 1) {
      window.BexaroVoice.__onTtsDone(spoken[utterance]?.id ?? '', answer);
      await settle();
    },
  };
}

/** Lets everything happen that waits for no timer. */
export async function settle(): Promise<void> {
  for (let turn = 0; turn < 20; turn++) await Promise.resolve();
}
