import type { SpeechCapabilities } from '../platform/speech/readiness';
import { accountMark, onAccountChange } from '../store/account';

const KEPT_MS = 60_000;

let known: { answer: SpeechCapabilities; at: number } | undefined;
// Guests are told of no capability at all.
onAccountChange(() => {
  known = undefined;
});

/** What the platform can hear and say, asked at most once a minute. */
export async function getServerCaps(): Promise<SpeechCapabilities | null> {
  if (known && Date.now() - known.at < KEPT_MS) return known.answer;
  const sameAccount = accountMark();
  const answer = await window.BexaroPlatform?.speechCapabilities().catch(() => null);
  if (answer && sameAccount()) known = { answer, at: Date.now() };
  return answer ?? null;
}

/** The last answer, however old. */
export function knownServerCaps(): SpeechCapabilities | undefined {
  return known?.answer;
}
