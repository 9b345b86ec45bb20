/*
 * Turns speech into a stream of mouth shapes, drawn from estimated letter times, from an
 * utterance's word boundaries or from the loudness of a media element. `startLipSync` ends the
 * current run, chooses the source and puts the new run into `_lipSync`. Timers, animation frames
 * and boundary handlers hold on to their own run and act only while that field still names it.
 * Shapes go out to the UI, the player and the event sink. Once the observer is installed,
 * utterances of the web view start and end runs by themselves.
 */
import { webViewSpeech } from '../platform/speech/web-view';
import { quietly } from '../util/quietly';
import { type AvatarSettings, avatarSettings } from './avatar-settings';
import type { EventSink } from './sign-engine';
import { estimateCharDurationMs, type Viseme, visemeForChar } from './visemes';

/** The word boundaries that a web view reports have begun by then, if it reports any. */
const BOUNDARY_WAIT_MS = 700;
/**
 * Both the analyser's window and the sample buffer have this size, so one reading fills the buffer
 * exactly. The Web Audio API demands a power of two here.
 */
const LOUDNESS_SAMPLES = 512;

type Source = 'estimated' | 'boundary' | 'audio';

export interface VisemeReceiver {
  setViseme?(openness: number, viseme: Viseme, source?: string): unknown;
  setVisemeSource?(source: string): unknown;
}

export interface LipSyncResult {
  provider: 'timed' | 'boundary' | 'audio' | 'none';
  source: Source | null;
  reason?: string;
  error?: string;
}

interface TextRun {
  /**
   * `kind` says what may steer the run, `source` what its shapes rest on so far. A boundary run
   * begins as `estimated` until the first boundary arrives.
   */
  kind: 'timed' | 'boundary';
  source: Source;
  text: string;
  rate: number;
  /**
   * The next letter to show, counted in UTF-16 units as `charIndex` is.
   */
  index: number;
  startAt: number;
  timer?: ReturnType<typeof setTimeout>;
  watchdog?: ReturnType<typeof setTimeout>;
  /** What is being said; a later text's run is none of its business. */
  utterance?: SpeechSynthesisUtterance;
}

interface AudioRun {
  kind: 'audio';
  source: 'audio';
  hook: AudioHook;
  frame: number;
  lastOpen: number;
  lastEmit: number;
}

interface AudioHook {
  context: AudioContext;
  analyser: AnalyserNode;
  samples: Uint8Array<ArrayBuffer>;
}

type Hooked = HTMLMediaElement & { __bexaroLipSync?: AudioHook };
type Chained = SpeechSynthesisUtterance & { __bexaroChained?: boolean };

interface LipSyncOptions {
  audioEl?: HTMLMediaElement;
  utterance?: SpeechSynthesisUtterance;
  text?: string;
  rate?: number;
}

/**
 * The mouth's activity while something is said: a stream of shapes that moves a meter, never the video. There is at most
 * one run of it, and what a replaced run still had under way does nothing.
 */
export abstract class LipSync {
  abstract readonly avatarUI: VisemeReceiver | undefined;
  abstract readonly player: VisemeReceiver | undefined;
  abstract readonly onEvent: EventSink | undefined;

  _lipSync: TextRun | AudioRun | null = null;
  _ttsObserverInstalled = false;
  /**
   * Nothing here sets it back, so it also stays true for later runs.
   */
  _boundarySeen = false;

  /** No listener's fault gets in the way of the next. */
  _emit(type: string, detail: object = {}): void {
    quietly(() => this.onEvent?.(type, detail));
  }

  readAvatarSettings(): AvatarSettings {
    return avatarSettings.load();
  }

  abstract applySettingsToUtterance(utterance: SpeechSynthesisUtterance): SpeechSynthesisUtterance;

  /**
   * Each receiver gets its own `quietly`, so that one that fails doesn't keep the shape from the
   * others.
   */
  _emitViseme(viseme: Viseme, openness: number, source: Source): void {
    quietly(() => this.avatarUI?.setViseme?.(openness, viseme, source));
    quietly(() => {
      if (!this.player?.setViseme) return;
      this.player.setViseme(openness, viseme);
      this.player.setVisemeSource?.(source);
    });
    this._emit('viseme', { viseme, openness, source, at: Date.now() });
  }

  /**
   * An audio element goes before any text, and a given text or rate before the utterance's own. A
   * rate of 0 counts as none. The old run ends even if there turns out to be nothing to say.
   */
  startLipSync({ audioEl, utterance, text, rate }: LipSyncOptions = {}): LipSyncResult {
    this.stopLipSync();
    const settings = this.readAvatarSettings();
    if (audioEl) return this._startAudioLipSync(audioEl);
    const said = text || utterance?.text || '';
    const pace = rate || utterance?.rate || settings.rate || 1;
    if (!said) return { provider: 'none', source: null, reason: 'empty-text' };
    return utterance ? this._startBoundaryLipSync(utterance, said, pace) : this._startTimedLipSync(said, pace);
  }

  _startTimedLipSync(text: string, rate: number): LipSyncResult {
    this.#begin({ kind: 'timed', source: 'estimated', text, rate, index: 0, startAt: Date.now() });
    return { provider: 'timed', source: 'estimated' };
  }

  _startBoundaryLipSync(utterance: SpeechSynthesisUtterance, text: string, rate: number): LipSyncResult {
    const run: TextRun = {
      kind: 'boundary',
      source: 'estimated',
      text,
      rate,
      index: 0,
      startAt: Date.now(),
      utterance,
    };
    // Starting again with the same utterance adds another step to its handler; the comparison lets
    // only the current run's step act.
    chain(utterance, 'onboundary', (event) => {
      if (this._lipSync === run) this._onTtsBoundary(event);
    });
    run.watchdog = setTimeout(() => {
      if (this._lipSync !== run) return;
      // From here on `_onTtsBoundary` turns boundaries away, so one that comes too late can't make
      // the mouth jump.
      run.kind = 'timed';
      // The step timer already under way is left alone and goes on from this index.
      run.index = this._estimatedIndexForElapsed(text, rate, Date.now() - run.startAt);
      const change = { from: 'boundary', to: 'estimated', reason: 'no-boundary-events' };
      this._emit('lip-sync-source-changed', change);
    }, BOUNDARY_WAIT_MS);
    this.#begin(run);
    return { provider: 'boundary', source: 'boundary' };
  }

  /**
   * The field must be set first, since the step does nothing for a run that isn't current. The
   * first shape goes out before this returns.
   */
  #begin(run: TextRun): void {
    this._lipSync = run;
    this._runTimedStep(run);
  }

  _runTimedStep(run: TextRun): void {
    if (this._lipSync !== run) return;
    const char = run.text[run.index];
    // Past the last letter: the mouth comes to rest and the run ends by itself.
    if (char === undefined) {
      this._emitViseme('rest', 0.05, run.source);
      // Emptied before the event goes out, so that a listener already finds no active run.
      this._lipSync = null;
      clearTimeout(run.watchdog);
      this._emit('lip-sync-ended', { source: run.source });
      return;
    }
    const { viseme, openness } = visemeForChar(char);
    this._emitViseme(viseme, openness, run.source);
    run.index++;
    run.timer = setTimeout(() => this._runTimedStep(run), estimateCharDurationMs(char, run.rate));
  }

  /**
   * Finds the letter whose time covers `elapsed`. With 140 ms for each letter, 300 ms gives index
   * 2: two letters reach only 280, the third 420. Once the whole text is used up it gives the
   * length, which the next step takes as the end.
   */
  _estimatedIndexForElapsed(text: string, rate: number, elapsed: number): number {
    let sum = 0;
    for (let index = 0; index < text.length; index++) {
      sum += estimateCharDurationMs(text.charAt(index), rate);
      if (sum >= elapsed) return index;
    }
    return text.length;
  }

  /** The web view says where it is: the estimate goes on from there. */
  _onTtsBoundary(event: { charIndex?: unknown }): void {
    const run = this._lipSync;
    if (run?.kind !== 'boundary') return;
    this._boundarySeen = true;
    if (run.source !== 'boundary') {
      run.source = 'boundary';
      this._emit('lip-sync-source-changed', { from: 'estimated', to: 'boundary' });
    }
    if (typeof event.charIndex === 'number') {
      // An index past the end is cut to the length and so ends the run. An event without a number
      // leaves the estimate's place as it is.
      run.index = Math.min(run.text.length, Math.max(0, event.charIndex));
    }
    // Without this the waiting step would go on beside the new one, and two chains of timers would
    // move the same index.
    clearTimeout(run.timer);
    clearTimeout(run.watchdog);
    this._runTimedStep(run);
  }

  /**
   * Gives a reason instead of throwing when audio can't be used. `_lipSync` is set only after the
   * hook has succeeded, so a failure leaves no run behind.
   */
  _startAudioLipSync(element: HTMLMediaElement): LipSyncResult {
    const none = { provider: 'none', source: null } as const;
    if (!('AudioContext' in window)) return { ...none, reason: 'webaudio-unavailable' };
    if (!('requestAnimationFrame' in window)) return { ...none, reason: 'raf-unavailable' };
    try {
      const hook = hookOf(element);
      // Stopping a run suspends the context, which stays with the element; the next run has to
      // wake it.
      if (hook.context.state === 'suspended') hook.context.resume().catch(() => {});
      // No openness is near -1, so the first reading is sure to be sent.
      const run: AudioRun = { kind: 'audio', source: 'audio', hook, frame: 0, lastOpen: -1, lastEmit: 0 };
      this._lipSync = run;
      run.frame = requestAnimationFrame(() => this.#listen(run));
      return { provider: 'audio', source: 'audio' };
    } catch (error) {
      return { ...none, reason: 'audio-hook-failed', error: error instanceof Error ? error.message : String(error) };
    }
  }

  #listen(run: AudioRun): void {
    if (this._lipSync !== run) return;
    // A loudness of 0.1 becomes 0.4 and shows `mid`; from 0.25 upwards the mouth is fully open,
    // and silence stays at 0.05.
    const openness = Math.min(1, Math.max(0.05, loudness(run.hook) * 4));
    const now = Date.now();
    // Frames come far faster than the mouth needs. A shape goes out when the openness has changed
    // by more than 0.05, or after 120 ms in any case.
    if (Math.abs(openness - run.lastOpen) > 0.05 || now - run.lastEmit > 120) {
      this._emitViseme(openness > 0.6 ? 'open' : openness > 0.25 ? 'mid' : 'closed', openness, 'audio');
      run.lastOpen = openness;
      run.lastEmit = now;
    }
    run.frame = requestAnimationFrame(() => this.#listen(run));
  }

  attachAudioElement(element?: HTMLMediaElement): LipSyncResult {
    if (!element) return { provider: 'none', source: null, reason: 'no-element' };
    return this.startLipSync({ audioEl: element });
  }

  detachAudioElement(): boolean {
    return this.stopLipSync();
  }

  /**
   * Returns false and tells nobody if nothing was running. A run stopped here reports
   * `lip-sync-stopped`; a text that reaches its end reports `lip-sync-ended`.
   */
  stopLipSync(): boolean {
    const run = this._lipSync;
    if (!run) return false;
    // Cleared before anything is told, so a listener that starts a new run from the events below
    // doesn't have it wiped out.
    this._lipSync = null;
    if (run.kind === 'audio') {
      cancelAnimationFrame(run.frame);
      run.hook.context.suspend().catch(() => {});
    } else {
      clearTimeout(run.timer);
      clearTimeout(run.watchdog);
    }
    this._emitViseme('rest', 0, run.source);
    this._emit('lip-sync-stopped', { source: run.source });
    return true;
  }

  /** Puts this engine before the web view's voices; the first one on a page keeps the place. */
  installTtsObserver(): boolean {
    if (!webViewSpeech.available()) return false;
    webViewSpeech.beforeEach ??= (utterance) => quietly(() => this._onUtteranceStart(utterance));
    this._ttsObserverInstalled = true;
    return true;
  }

  _onUtteranceStart(utterance: Chained): void {
    // Comes before the rate is read, because the settings may change it.
    quietly(() => this.applySettingsToUtterance(utterance));
    const { text, rate } = utterance;
    if (!text) return;
    // The mark sits on the utterance itself, so one that comes through twice doesn't collect a
    // second pair of end handlers.
    if (!utterance.__bexaroChained) {
      utterance.__bexaroChained = true;
      let isOver = false;
      const end = () => {
        const run = this._lipSync;
        // The first of `onend` and `onerror` counts, and it stops the mouth only if the current
        // run belongs to this utterance.
        if (!isOver && run && run.kind !== 'audio' && run.utterance === utterance) this.stopLipSync();
        isOver = true;
      };
      chain(utterance, 'onend', end);
      chain(utterance, 'onerror', end);
    }
    this.startLipSync({ utterance, text, rate });
  }

  getLipSyncStatus() {
    return {
      lipSyncLive: false,
      visemeActive: this._lipSync !== null,
      visemeSource: this._lipSync?.source ?? null,
      visemeProvider: this._lipSync?.kind ?? null,
      boundaryEventsSeen: this._boundarySeen,
      ttsObserved: this._ttsObserverInstalled,
      audioAvailable: 'AudioContext' in window,
    };
  }
}

/** An element can feed only one source, so what listens to it stays with it. */
function hookOf(element: Hooked): AudioHook {
  // `createMediaElementSource` throws for an element that already has a source node, so a second
  // run must find the first hook again.
  if (!element.__bexaroLipSync) {
    const context = new AudioContext();
    const analyser = context.createAnalyser();
    analyser.fftSize = LOUDNESS_SAMPLES;
    // Once hooked, the element is heard only through the context; without the last connection it
    // would fall silent.
    context.createMediaElementSource(element).connect(analyser).connect(context.destination);
    element.__bexaroLipSync = { context, analyser, samples: new Uint8Array(LOUDNESS_SAMPLES) };
  }
  return element.__bexaroLipSync;
}

/**
 * The root mean square of the wave, from 0 to 1. The bytes are centred on 128, so silence gives 0,
 * and samples that all lie at 64 or 192 give 0.5.
 */
function loudness({ analyser, samples }: AudioHook): number {
  analyser.getByteTimeDomainData(samples);
  const squares = samples.reduce((sum, sample) => sum + ((sample - 128) / 128) ** 2, 0);
  return Math.sqrt(squares / samples.length);
}

/** Adds a step to what the speaker of an utterance does at an event, whatever becomes of that. */
function chain<Name extends 'onboundary' | 'onend' | 'onerror'>(
  utterance: SpeechSynthesisUtterance,
  name: Name,
  step: (event: SpeechSynthesisEvent) => void,
): void {
  // Read before the slot is overwritten. A handler assigned later replaces the whole chain,
  // including this step.
  const before = utterance[name] as ((event: SpeechSynthesisEvent) => void) | null;
  utterance[name] = (event: SpeechSynthesisEvent) => {
    quietly(() => before?.call(utterance, event));
    step(event);
  };
}
