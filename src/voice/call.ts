import { messageOf } from '../platform/platform-error';
import { SIGNED_OUT } from '../platform/speech/transcription';
import { announce } from '../shell/kit/announce';
import { onAccountChange } from '../store/account';
import { wait } from '../util/async';
import { clamp, isNumber } from '../util/number';
import { quietly } from '../util/quietly';
import { isSignedOut } from '../util/refusal';
import { isFilled, textOf } from '../util/text';
import { followVoice, showCaption } from './call-caption';
import { endListening, finishListening, type ListenResult, listenOnce } from './listening';
import { chooseVoiceLang, session, voiceLang } from './session';
import { speak, stopSpeaking } from './speaking';
import { currentVoiceParams } from './voice-choice';

/*
 * A call: listen to the user once, hand the sentence to the model component, show and speak the reply, listen again. One
 * call at a time. Each call is an object of its own, so that whatever comes late for an older one finds it over.
 */

export type VoicePhase = 'idle' | 'listening' | 'thinking' | 'speaking';

export interface CallFailure {
  reason: string;
  message: string;
}

export interface VoiceCallOptions {
  lang?: string;
  voiceName?: string;
  rate?: number;
  volume?: number;
  /** Each sentence of the user, then each reply. */
  onText?: (text: string) => void;
  /** Nothing can be heard; the call then ends. */
  onNoVoice?: (result: ListenResult) => void;
  onState?: (phase: VoicePhase) => void;
  /** No reply came; the call then ends. */
  onError?: (failure: CallFailure) => void;
  onEnd?: (reason: { reason: string } | null) => void;
}

type CallEnd = { stopped: true; reason?: string };

const MUTED_LOOK_MS = 500;
/** What a speaker does all the time; the call listens again. */
const PASSING = ['NO_SPEECH', 'TIMEOUT', 'INTERRUPTED', 'NO_FINAL'];
/** A listening that ends sooner has not listened. */
const AT_ONCE_MS = 300;

/** How long a call goes on out of sight without a word, and at most: a television speaks too. */
const LONGEST_SILENCE_MS = 60_000;
const LONGEST_UNSEEN_MS = 600_000;
export const ENDED_UNSEEN = { reason: 'UNSEEN' };

const phases = {
  listening: { avatar: 'listening', ar: 'عم يسمعك…', en: 'Listening…' },
  thinking: { avatar: 'thinking', ar: 'عم يفكر…', en: 'Thinking…' },
  speaking: { avatar: 'speaking', ar: 'عم يحكي…', en: 'Speaking…' },
  idle: { avatar: 'waiting', ar: 'بكسارو جاهز', en: 'Bexaro is ready' },
};

let current: VoiceCallOptions | undefined;
let phase: VoicePhase = 'idle';
/** When somebody has spoken last, the assistant too. */
let spokenAt = 0;
// Nobody else goes on with the call of the account before.
onAccountChange(stop);

export function isCalling(): boolean {
  return current !== undefined;
}

export function callPhase(): VoicePhase {
  return phase;
}

/** Runs a call, and resolves when it is over. */
export async function start(options: VoiceCallOptions = {}): Promise<CallEnd | { started: false; reason: string }> {
  if (current) return { started: false, reason: 'ALREADY_ACTIVE' };
  const call = { ...options };
  current = call;
  Object.assign(session, { muted: false, speaker: true });
  chooseVoiceLang(options.lang);
  setPhase('listening');
  endUnseen(call);
  return converse(call);
}

export function stop(): void {
  if (current || phase !== 'idle') end(null);
  else resetSession();
}

/** Cuts the assistant short: a call listens again, a dictation is over. */
export function interrupt(): void {
  stopSpeaking();
  if (!current) {
    finishListening();
    return;
  }
  endListening();
  setPhase('listening');
}

export function setMuted(muted: boolean): boolean {
  session.muted = muted;
  if (muted) {
    endListening();
    stopSpeaking();
  }
  return muted;
}

export function setSpeaker(on: boolean): boolean {
  session.speaker = on;
  if (!on) stopSpeaking();
  return on;
}

export function setPhase(next: VoicePhase): void {
  phase = next;
  noteVoice();
  const { avatar, ...texts } = phases[next];
  quietly(() => window.BexaroAvatarUI?.setState(avatar));
  const status = document.getElementById('callStatus');
  if (status) status.textContent = texts[voiceLang() === 'en' ? 'en' : 'ar'];
  quietly(() => current?.onState?.(next));
}

async function converse(call: VoiceCallOptions): Promise<CallEnd> {
  let endedAtOnce = 0;
  while (call === current) {
    if (session.muted) {
      await wait(MUTED_LOOK_MS);
      continue;
    }
    if (phase !== 'listening') setPhase('listening');
    const began = Date.now();
    const heard = await listenOnce({
      lang: voiceLang(),
      untilSilence: true,
      onPartial(text) {
        if (call !== current) return;
        showCaption(text);
        if (text.trim()) noteVoice();
      },
      onVoice: noteVoice,
      onRecorded: () => call === current && setPhase('thinking'),
    });
    if (call !== current) break;
    if (session.muted) continue;
    if (!heard.available) {
      if (!PASSING.includes(heard.reason)) return fail(() => call.onNoVoice?.(heard), heard);
      endedAtOnce = Date.now() - began < AT_ONCE_MS ? endedAtOnce + 1 : 0;
      // A recogniser that gives up at once would take the page's whole time.
      if (endedAtOnce >= 3) await wait(MUTED_LOOK_MS);
      continue;
    }
    endedAtOnce = 0;
    const text = heard.text.trim();
    if (!text) continue;
    noteVoice();
    show(call, text);
    if (phase !== 'thinking') setPhase('thinking');
    const reply = await replyTo(text);
    if (call !== current) break;
    if (typeof reply !== 'string') {
      const { reason } = reply;
      return fail(() => call.onError?.(reply), { reason: reason === 'NO_ROUTE_AVAILABLE' ? reason : 'PLATFORM_DOWN' });
    }
    show(call, reply);
    if (!session.muted && session.speaker) {
      setPhase('speaking');
      const spoken = await speak(reply, { ...voiceFor(reply, call), onSentence: followVoice });
      if (spoken.available || spoken.reason === 'INTERRUPTED') continue;
    }
    // Who can't read it has not heard it yet.
    announce(reply);
  }
  return { stopped: true };
}

/** In a pocket it would go on hearing the room, and answering it. */
function endUnseen(call: VoiceCallOptions): void {
  let seenAt = Date.now();
  // After some minutes out of sight, a web view may run it only once a minute.
  const timer = setInterval(() => {
    const now = Date.now();
    if (!document.hidden) {
      seenAt = now;
      noteVoice();
    }
    const isSilent = phase === 'listening' && now - spokenAt >= LONGEST_SILENCE_MS;
    if (call !== current) clearInterval(timer);
    else if (isSilent || now - seenAt >= LONGEST_UNSEEN_MS) end(ENDED_UNSEEN);
  }, 1000);
}

function noteVoice(): void {
  spokenAt = Date.now();
}

function voiceFor(reply: string, { voiceName, rate, volume }: VoiceCallOptions) {
  const automatic = currentVoiceParams(reply);
  return {
    ...(isFilled(voiceName)
      ? { lang: voiceLang(), voiceName }
      : { lang: automatic.lang, voiceName: automatic.voiceName }),
    rate: isNumber(rate) && rate > 0 ? rate : 1,
    volume: isNumber(volume) ? clamp(volume, 0, 1) : 1,
  };
}

function show(call: VoiceCallOptions, text: string): void {
  quietly(() => call.onText?.(text));
  showCaption(text);
}

/** The model component's reply, or why there is none. */
async function replyTo(content: string): Promise<string | CallFailure> {
  const model = window.BexaroModel;
  if (!model?.sendChat) return { reason: 'NO_ROUTE_AVAILABLE', message: 'لا مسار للمحرك — المنصة غير متصلة' };
  try {
    const { text, error, message } = (await model.sendChat([{ role: 'user', content }], {})) ?? {};
    const reply = textOf(text);
    return (
      reply || {
        reason: error || 'PLATFORM_DOWN',
        message: message || 'المنصة غير متاحة الآن — تحقق من اتصالك وحاول مجدداً.',
      }
    );
  } catch (error) {
    if (isSignedOut(error)) return SIGNED_OUT;
    return { reason: 'PLATFORM_DOWN', message: `تعذّر الوصول للمنصة: ${messageOf(error)}` };
  }
}

function fail<Reason extends { reason: string }>(report: () => void, reason: Reason): CallEnd {
  quietly(report);
  end(reason);
  return { stopped: true, reason: reason.reason };
}

function end(reason: { reason: string } | null): void {
  const call = current;
  resetSession();
  endListening();
  stopSpeaking();
  setPhase('idle');
  current = undefined;
  quietly(() => call?.onEnd?.(reason));
}

/** Neither mute nor loudspeaker lasts beyond a call, or nothing would be read aloud after it. */
function resetSession(): void {
  Object.assign(session, { muted: false, speaker: true });
}
