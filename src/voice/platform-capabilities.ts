import type { SpeechCapabilities } from '../platform/speech/readiness';
import { NO_VOICE_PATH, SIGNED_OUT } from '../platform/speech/transcription';
import { accountMark, onAccountChange } from '../store/account';
import { type ReasonResult, unavailable } from '../util/reason';

const KEPT_MS = 60_000;

type Answer = SpeechCapabilities & Partial<ReasonResult>;

let known: { answer: Answer; at: number } | undefined;
// Guests are told of no capability at all.
onAccountChange(() => {
  known = undefined;
});

/** What the platform can hear and say, asked at most once a minute. */
export async function getServerCaps(): Promise<Answer | null> {
  return known && Date.now() - known.at < KEPT_MS ? known.answer : ask();
}

/** What keeps the platform from writing down what is said. Who has spoken waits for no minute after a lost answer. */
export async function hearingObstacle(): Promise<ReasonResult | undefined> {
  const answer = await (known?.answer.available === false ? ask() : getServerCaps());
  if (answer?.server?.speechToText === true) return undefined;
  if (answer?.isSignedOut) return SIGNED_OUT;
  return answer?.available === false ? unavailable('STT_FAILED', answer.reason ?? '') : NO_VOICE_PATH;
}

async function ask(): Promise<Answer | null> {
  const sameAccount = accountMark();
  const answer = await window.BexaroPlatform?.speechCapabilities().catch(() => null);
  if (answer && sameAccount()) known = { answer, at: Date.now() };
  return answer ?? null;
}

/** The last answer, however old. */
export function knownServerCaps(): SpeechCapabilities | undefined {
  return known?.answer;
}
