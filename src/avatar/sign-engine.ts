/*
 * Takes requests for a sign, a spoken phrase or a motion, looks the entry up in one of two loaded
 * maps, and puts its file on a single stage over the video element. Requests answer with a
 * PlaybackStatus, and outcomes also reach the host as status text and events. The fields that
 * describe the running clip are set before the video starts, and becomeIdle clears them together.
 * Maps have to be loaded first; until then lookups find nothing.
 */
import type { Lang } from '../store/app-state';
import { quietly } from '../util/quietly';
import { loadMap } from './load-map';
import { countClips, type MotionMap, type MotionStateEntry, motionFile, motionMapChecks } from './motion-map';
import {
  counted,
  displaySign,
  drawSignList,
  SIGN_BUTTON_LABEL,
  SIGNER_DEADLINE,
  statusSummary,
  UNION_EMAIL,
  UNION_EMAILED,
  VEDAL_FROZEN_AT,
  VEDAL_TOTAL,
} from './sign-lists';
import {
  DIALECT,
  isMechanismTest,
  isRecorded,
  isSign,
  isSpeech,
  normalizeArabic,
  type SignMap,
  type SignMapEntry,
  signMapChecks,
} from './sign-map';
import { stageFor } from './stage';

export interface SignEngineOptions {
  videoEl?: HTMLVideoElement | null;
  posterEl?: HTMLImageElement | null;
  statusEl?: HTMLElement | null;
  signsBase?: string;
  motionBase?: string;
  darkMode?: boolean;
  lang?: string;
  avatarUI?: StateHost | undefined;
  onEvent?: EventSink | undefined;
  mode?: string;
}

export type EventSink = (type: string, detail: object) => void;
/** Who shows the avatar's states; it is told when a clip has led back to idle. */
export interface StateHost {
  setState?(state: string): void;
}

/** How a request came out. */
export interface PlaybackStatus {
  status:
    | 'playing'
    | 'speaking-loop'
    | 'motion-loop'
    | 'missing'
    | 'not-found'
    | 'refused'
    | 'no-speech-clip'
    | 'no-video-element'
    | 'play-error'
    | 'engine-unavailable'
    | 'error';
  id?: string;
  /**
   * A motion is named by its state, in the place that id has for signs and spoken phrases.
   */
  state?: string;
  phrase?: string;
  topic?: string;
  reason?: string;
  dialect?: string;
  deadline?: string;
  loop?: boolean;
  duration_s?: number | null;
  mechanismTest?: boolean;
  source?: string;
  requested?: string;
  error?: string;
}

type Mode = 'signing' | 'speaking';
const MODES: Mode[] = ['signing', 'speaking'];
/**
 * Added to the status text of an entry that isn't marked as reviewed.
 */
const LABEL_UNTIL_REVIEWED = 'تجريبي — غير مراجَعة';

const TOPICS_AR = new Map([
  ['medicine', 'دواء'],
  ['payment', 'دفع'],
  ['emergency', 'طوارئ'],
  ['contract', 'عقد'],
]);

/** The two kinds of recorded performance: what the requests for each look for, and what they say when it is not there. */
const performances = {
  sign: {
    matches: isSign,
    noSuchId: ['لا توجد إشارة بهذا الاسم', 'No such sign'],
    noSuchPhrase: ['لا توجد إشارة لهذه العبارة بعد', 'No sign for this phrase yet'],
    awaited: ['بانتظار موقّع حتى 7 شهر 12', 'awaiting a signer until 7 Dec'],
  },
  speech: {
    // The speaking loop is left out of the search by phrase; it is started through startSpeaking.
    matches: (entry: SignMapEntry) => isSpeech(entry) && !entry.loop,
    noSuchId: ['لا يوجد مقطع كلام بهذا الاسم', 'No such speech clip'],
    noSuchPhrase: ['لا يوجد مقطع كلام لهذه العبارة بعد', 'No speech clip for this phrase yet'],
    awaited: ['بانتظار متحدث حتى 7 شهر 12', 'awaiting a speaker until 7 Dec'],
  },
} as const;
type Performance = keyof typeof performances;

/**
 * Replays recorded clips on one video element: the avatar's motions, signs and spoken phrases. It makes up no motion,
 * joins no clips, and plays each one whole.
 */
export class SignEngine {
  static readonly SIGN_GENERATION_LIVE = false;
  static readonly ONE_CLIP_PER_PHRASE = true;
  static readonly NO_STITCHING = true;
  static readonly LABEL_UNTIL_REVIEWED = LABEL_UNTIL_REVIEWED;
  static readonly SIGNER_DEADLINE = SIGNER_DEADLINE;
  static readonly SPEAKER_DEADLINE = SIGNER_DEADLINE;
  static readonly MODES = [...MODES];
  static readonly SENSITIVE_TOPICS = [...TOPICS_AR.keys()];
  static readonly SIGN_BUTTON_LABEL = SIGN_BUTTON_LABEL;
  static readonly UNION_EMAIL = UNION_EMAIL;
  static readonly UNION_EMAILED = UNION_EMAILED;
  static readonly VEDAL_FROZEN_AT = VEDAL_FROZEN_AT;
  static readonly VEDAL_TOTAL = VEDAL_TOTAL;

  readonly videoEl: HTMLVideoElement | null;
  readonly posterEl: HTMLImageElement | null;
  readonly statusEl: HTMLElement | null;
  readonly signsBase: string;
  readonly motionBase: string;
  darkMode: boolean;
  lang: Lang;
  avatarUI: StateHost | undefined;
  readonly onEvent: EventSink | undefined;

  map: SignMap | null = null;
  entries = new Map<string, SignMapEntry>();
  /**
   * Covers signs, spoken phrases and the outcome of requests for them. A running motion doesn't
   * set it, and shows in motionState and _activeKind instead.
   */
  state: 'idle' | 'signing' | 'speaking' | 'missing' | 'refused' = 'idle';
  mode: Mode;
  /**
   * An entry id while a sign or phrase runs or is missing, but the name of the state while a
   * motion runs.
   */
  currentId: string | null = null;
  _looping = false;
  motionMap: MotionMap | null = null;
  motionEntries = new Map<string, MotionStateEntry>();
  _motionClipCount = 0;
  motionState = 'idle';
  /**
   * Tells _onClipEnded which event to send. Unlike state, it isn't changed by a request that was
   * refused or not found, so a clip still running ends under its own name.
   */
  _activeKind: 'idle' | 'sign' | 'speech' | 'motion-once' | 'motion-loop' = 'idle';
  lastStatus = '';

  constructor(options: SignEngineOptions = {}) {
    this.videoEl = options.videoEl ?? null;
    this.posterEl = options.posterEl ?? null;
    this.statusEl = options.statusEl ?? null;
    // An empty text takes the default too. The closing slash matters, since file names are joined
    // on directly: '/signs' becomes '/signs/', and 'a.mp4' then gives '/signs/a.mp4'.
    this.signsBase = folder(options.signsBase || '../signs/');
    this.motionBase = folder(options.motionBase || '../avatar/');
    this.darkMode = Boolean(options.darkMode);
    this.lang = options.lang === 'en' ? 'en' : 'ar';
    this.avatarUI = options.avatarUI;
    this.onEvent = typeof options.onEvent === 'function' ? options.onEvent : undefined;
    this.mode = options.mode === 'speaking' ? 'speaking' : 'signing';
  }

  _emit(type: string, detail: object = {}): void {
    quietly(() => this.onEvent?.(type, detail));
  }

  _setStatusText(text = ''): void {
    // Kept apart from the element, so the text can be read even when there is no statusEl.
    this.lastStatus = text;
    if (this.statusEl) this.statusEl.textContent = text;
  }

  _showPosterOnly(): void {
    this.#stage?.rest();
  }

  /** The end of the running clip no longer leads to idle: another request is on its way. */
  expectNext(): void {
    this.#stage?.expectNext();
  }

  /**
   * Undefined without a video element, which makes the optional calls on it do nothing.
   */
  get #stage() {
    return this.videoEl ? stageFor(this.videoEl, { still: this.posterEl }) : undefined;
  }

  // The sign map

  loadMap(source: unknown) {
    return loadMap(source, {
      ...signMapChecks,
      adopt: (map, entries) => {
        this.map = map as SignMap;
        // Has to be set before the counts, because listRecorded and listMissing read entries. The
        // checks have passed by now, so the former map is replaced as a whole and nothing of it
        // remains.
        this.entries = new Map((entries as unknown as SignMapEntry[]).map((entry) => [entry.id, entry]));
        return { recorded: this.listRecorded().length, missing: this.listMissing().length, total: entries.length };
      },
    });
  }

  hasSign(id: string): boolean {
    return this.entries.has(id);
  }

  getSign(id: string): SignMapEntry | null {
    return this.entries.get(id) ?? null;
  }

  listSigns(kind?: string): SignMapEntry[] {
    return [...this.entries.values()].filter((entry) => !kind || entry.kind === kind);
  }

  listRecorded(): SignMapEntry[] {
    return this.#phrases().filter(isRecorded);
  }

  listMissing(): SignMapEntry[] {
    return this.#phrases().filter((entry) => !isRecorded(entry));
  }

  /**
   * The playback test is left out here, so recorded and missing add up to less than the total that
   * loadMap returns, which counts it.
   */
  #phrases(): SignMapEntry[] {
    return this.listSigns().filter((entry) => !isMechanismTest(entry));
  }

  getDisplaySigns() {
    return this.#phrases().map(displaySign);
  }

  getSignStatusSummary() {
    return statusSummary(this.map, this.listSigns());
  }

  renderSignList(place?: HTMLElement | null) {
    if (!place) return { ok: false, reason: 'no-container' };
    const summary = this.getSignStatusSummary();
    const signs = this.getDisplaySigns();
    drawSignList(place, { lang: this.lang, signs, summary, play: (id) => this.playSign(id) });
    return { ok: true, shown: signs.length, summary };
  }

  /**
   * The counts are taken from the loaded entries at the time of the call; the members written as
   * plain true or false are constants and don't change with the maps.
   */
  getHonestStatus() {
    const signs = counted(this.listSigns().filter(isSign));
    const speech = counted(this.listSigns().filter(isSpeech));
    return {
      generationLive: false,
      unifiedEngine: true,
      mode: this.mode,
      signsArePrerecorded: true,
      speechIsPrerecordedToo: true,
      oneClipPerPhrase: true,
      noStitching: true,
      recordedSigns: signs.recorded,
      totalSigns: signs.total,
      missingSigns: signs.missing,
      recordedSpeech: speech.recorded,
      totalSpeech: speech.total,
      missingSpeech: speech.missing,
      motionLoaded: this.motionMap !== null,
      motionStates: this.motionEntries.size,
      motionClips: this._motionClipCount,
      motionState: this.motionState,
      signerDeadline: SIGNER_DEADLINE,
      speakerDeadline: SIGNER_DEADLINE,
      mechanismTestExcluded: true,
      displaySigns: this.#phrases().length,
      signButtonLabel: SIGN_BUTTON_LABEL,
      uiLabel: this.#say([
        `الأفاتار يعيد تشغيل حركة مسجَّلة فقط — ${signs.recorded} من ${signs.total} إشارة مسجَّلة؛ الباقي بانتظار موقّع`,
        `The avatar only replays recorded motion — ${signs.recorded} of ${signs.total} signs recorded; the rest await a signer`,
      ]),
      speechUiLabel: this.#say([
        `وضع الكلام يعيد تشغيل أداء مسجَّلاً أيضاً — ${speech.recorded} من ${speech.total} مقطع كلام مسجَّل؛ الباقي بانتظار متحدث`,
        `Speaking mode also replays recorded performances — ${speech.recorded} of ${speech.total} speech clips recorded; the rest await a speaker`,
      ]),
    };
  }

  // Signs and spoken phrases

  playSign(id: string): PlaybackStatus {
    const entry = this.entries.get(id);
    if (!entry) return this.#notFound('sign', { id });
    // The playback test is played without being checked for a recording. Other entries without one
    // end in _missing and start no clip.
    if (isMechanismTest(entry)) return this._playClip(entry, true);
    return isRecorded(entry) ? this._playClip(entry) : this._missing(entry, 'signer');
  }

  playSpeech(id: string): PlaybackStatus {
    const entry = this.entries.get(id);
    if (!entry || !isSpeech(entry)) return this.#notFound('speech', { id });
    // Sent on before the check for a recording, as startSpeaking has a motion to fall back on.
    if (entry.loop) return this.startSpeaking();
    return isRecorded(entry) ? this._playClip(entry) : this._missing(entry, 'speaker');
  }

  signPhrase(phrase: unknown, dialect?: string): PlaybackStatus {
    return this.#playMatch('sign', phrase, dialect);
  }

  speakPhrase(phrase: unknown, dialect?: string): PlaybackStatus {
    return this.#playMatch('speech', phrase, dialect);
  }

  playPhrase(phrase: unknown, dialect?: string): PlaybackStatus {
    return this.#playMatch(this.mode === 'speaking' ? 'speech' : 'sign', phrase, dialect);
  }

  /**
   * Both sides are normalised alike and must then be equal, so a part of a phrase finds nothing.
   * An empty text or another dialect is refused before the search, with no change to state and no
   * event. A match is played by its id, which leaves the check for a recording to playSign and
   * playSpeech.
   */
  #playMatch(kind: Performance, text: unknown, dialect?: string): PlaybackStatus {
    const phrase = normalizeArabic(text);
    if (!phrase) return { status: 'refused', reason: 'empty-text' };
    // Leaving the dialect out is taken as agreement to DIALECT.
    if (dialect && dialect !== DIALECT) return { status: 'refused', reason: 'dialect-not-available', dialect };
    const { matches } = performances[kind];
    // Where two entries share a normalised phrase, the later one in the map is taken.
    const match = this.listSigns().findLast((entry) => matches(entry) && normalizeArabic(entry.phrase.ar) === phrase);
    if (!match) return this.#notFound(kind, { phrase });
    return kind === 'sign' ? this.playSign(match.id) : this.playSpeech(match.id);
  }

  /**
   * The answer repeats what was asked, and whether that was an id or a phrase picks the wording.
   * The video and currentId are left untouched.
   */
  #notFound(kind: Performance, asked: { id: string } | { phrase: string }): PlaybackStatus {
    this.state = 'refused';
    this._setStatusText(this.#say(performances[kind]['id' in asked ? 'noSuchId' : 'noSuchPhrase']));
    this._emit(`${kind}-not-found`, asked);
    return { status: 'not-found', ...asked };
  }

  /** A phrase that waits for its recording is said to be missing, and nothing takes its place. */
  _missing(entry: SignMapEntry, awaited: 'signer' | 'speaker'): PlaybackStatus {
    const kind = awaited === 'speaker' ? 'speech' : 'sign';
    const missing = { id: entry.id, phrase: entry.phrase.ar, deadline: SIGNER_DEADLINE };
    this.state = 'missing';
    this.currentId = entry.id;
    this._showPosterOnly();
    const [ar, en] = performances[kind].awaited;
    this._setStatusText(
      this.#say([`«${missing.phrase}» — لم تُسجَّل بعد (${ar})`, `"${missing.phrase}" — not recorded yet (${en})`]),
    );
    this._emit(`${kind}-missing`, missing);
    return { status: 'missing', ...missing };
  }

  /**
   * Tries the recorded speak-loop entry, then the motion named speaking, then gives up with
   * no-speech-clip. The mode is changed before that, so playPhrase looks among the spoken phrases
   * afterwards even when nothing could be played.
   */
  startSpeaking(): PlaybackStatus {
    this.mode = 'speaking';
    const loop = this.entries.get('speak-loop');
    if (loop && isRecorded(loop)) return this._playClip(loop, false, { loop: true });
    const motion = this.motionEntries.get('speaking');
    const played = motion && this._playMotionClip(motion);
    // A motion that plays once is accepted as well: its status is renamed speaking-loop, while
    // loop, copied from the motion, stays false. A motion that failed falls through to the answer
    // below.
    if (played?.status === 'motion-loop' || played?.status === 'playing') {
      return { ...played, status: 'speaking-loop', source: 'motion-map' };
    }
    const awaited = { reason: 'awaiting-speaker', deadline: SIGNER_DEADLINE };
    this._emit('speaking-no-clip', awaited);
    return { status: 'no-speech-clip', ...awaited };
  }

  stopSpeaking(): string {
    // Asks for this state first, so a running sign isn't cut short.
    if (this.state === 'speaking') this.stop();
    return this.state;
  }

  setMode(mode: string): Mode {
    this.mode = mode === 'speaking' ? 'speaking' : 'signing';
    this._emit('mode-changed', { mode: this.mode });
    return this.mode;
  }

  getMode(): Mode {
    return this.mode;
  }

  /** For a host that has found a request too grave to be signed by a recording. */
  refuseTopic(topic: string): PlaybackStatus {
    // The topic needn't be one of TOPICS_AR: an unknown name is shown as given.
    const refused = { topic, reason: 'sensitive-content' };
    this.state = 'refused';
    this._setStatusText(
      this.#say([
        `موضوع ${TOPICS_AR.get(topic) ?? topic} لا يُوقَّع — كلّم إنساناً`,
        `${topic} is never signed — talk to a human`,
      ]),
    );
    this._emit('sign-refused', refused);
    return { status: 'refused', ...refused };
  }

  /** A silent stop makes room for the next clip. */
  stop(silent = false): string {
    if (silent) {
      // Comes before the pause, so the end of the old clip can't lead to idle while the next one
      // is on its way.
      this.expectNext();
      quietly(() => this.videoEl?.pause());
      // No event is sent and the avatar isn't told; _activeKind and _looping stay as they are
      // until the next clip sets them.
      this.state = 'idle';
      this.currentId = null;
    } else {
      this._returnToIdle(this.state === 'speaking' ? 'speech-stopped' : 'sign-stopped');
    }
    return this.state;
  }

  attachToAvatarUI(host?: StateHost): boolean {
    this.avatarUI = host;
    return host !== undefined;
  }

  getState(): string {
    return this.state;
  }

  getCurrentId(): string | null {
    return this.currentId;
  }

  _playClip(entry: SignMapEntry, mechanismTest = false, { loop = false } = {}): PlaybackStatus {
    const { id } = entry;
    if (!this.videoEl) return this.#withoutVideo({ id });
    const file = this._resolveClipFile(entry);
    if (!file) {
      this.state = 'missing';
      this._setStatusText(this.#say(['ملف المقطع غير موجود', 'Clip file missing']));
      this._emit(isSpeech(entry) ? 'speech-missing' : 'sign-missing', { id, reason: 'no-clip-file' });
      return { status: 'missing', id, reason: 'no-clip-file' };
    }
    // Has to come before the assignments below: the silent stop sets state and currentId back, and
    // would wipe the new ones.
    this.#stopPerformance();
    this._looping = loop;
    this.state = loop || isSpeech(entry) ? 'speaking' : 'signing';
    // The kind is told from the entry, so a spoken phrase started through playSign still counts as
    // speech. It is needed before the start, as _startVideo reads it.
    this._activeKind = this.state === 'speaking' ? 'speech' : 'sign';
    this.motionState = this.state;
    this.currentId = id;
    const error = this.#start(this.signsBase + file, loop);
    if (error) {
      this._emit('sign-play-error', { id, error });
      return { status: 'play-error', id };
    }
    const label = this.#labelOf(entry);
    this._setStatusText(label);
    this._emit(this._activeKind === 'speech' ? 'speech-started' : 'sign-started', { id, mechanismTest, loop, label });
    // The entry's own duration goes before that of its clip: null on the entry and 3.2 on the clip
    // give 3.2. A duration of 0 becomes null.
    const duration_s = (entry.duration_s ?? entry.clip?.duration_s) || null;
    return { status: loop ? 'speaking-loop' : 'playing', id, mechanismTest, loop, duration_s };
  }

  /**
   * Dark mode takes the dark file and falls back to the light one. Light mode doesn't fall back,
   * so a clip with a dark file alone gives null there, which _playClip answers with missing.
   */
  _resolveClipFile({ clip }: SignMapEntry): string | null {
    return (this.darkMode && clip?.dark) || clip?.light || null;
  }

  /**
   * The phrase stays Arabic in both languages of the engine. A spoken phrase that isn't reviewed
   * gets both additions, first the mark for speech, then the provisional label.
   */
  #labelOf(entry: SignMapEntry): string {
    if (isMechanismTest(entry)) {
      return this.#say(['اختبار آلية التشغيل — ليس إشارة', 'Playback mechanism test — not a sign']);
    }
    const spoken = isSpeech(entry) ? ' (كلاماً)' : '';
    return `${entry.phrase.ar}${spoken}${entry.reviewed ? '' : ` — ${LABEL_UNTIL_REVIEWED}`}`;
  }

  // The avatar's motions

  loadMotionMap(source: unknown) {
    return loadMap(source, {
      ...motionMapChecks,
      adopt: (map, entries) => {
        const states = entries as unknown as MotionStateEntry[];
        this.motionMap = map as unknown as MotionMap;
        // The checks refuse a state that is listed twice, so no entry overwrites another here.
        this.motionEntries = new Map(states.map((entry) => [entry.state, entry]));
        this._motionClipCount = countClips(states);
        return { states: states.length, clips: this._motionClipCount };
      },
    });
  }

  setMotionState(state: string): PlaybackStatus {
    const entry = this.motionEntries.get(state);
    if (entry) return this._playMotionClip(entry);
    // An unknown state starts nothing and leaves the running clip alone.
    this._emit('motion-not-found', { state });
    return { status: 'not-found', state };
  }

  getMotionState(): string {
    return this.motionState;
  }

  listMotionStates(): MotionStateEntry[] {
    return [...this.motionEntries.values()];
  }

  getMotionClip(state: string): string | null {
    const entry = this.motionEntries.get(state);
    return (entry && this._resolveMotionClip(entry)) ?? null;
  }

  _resolveMotionClip(entry: MotionStateEntry): string | undefined {
    return motionFile(entry, this.darkMode);
  }

  _playMotionClip(entry: MotionStateEntry): PlaybackStatus {
    const { state, labelAr, play, clip } = entry;
    if (!this.videoEl) return this.#withoutVideo({ state });
    const file = this._resolveMotionClip(entry);
    if (!file) {
      this._emit('motion-missing', { state, reason: 'no-clip-file' });
      return { status: 'missing', state, reason: 'no-clip-file' };
    }
    // Ends a running sign or phrase silently, so listeners hear motion-started without an end of
    // the other. A motion that replaces a motion skips this step, as state isn't set for motions.
    this.#stopPerformance();
    const loop = play === 'loop';
    this._looping = loop;
    this._activeKind = loop ? 'motion-loop' : 'motion-once';
    this.motionState = state;
    // The name of the state serves as the id, which motion-ended then reports.
    this.currentId = state;
    const error = this.#start(this.motionBase + file, loop);
    if (error) {
      this._emit('motion-play-error', { state, error });
      return { status: 'play-error', state };
    }
    const label = `${labelAr} — ${loop ? 'حلقة' : 'مرة واحدة ثم عودة للساكت'}`;
    this._setStatusText(label);
    this._emit('motion-started', { state, loop, label });
    const duration_s = (entry.duration_s ?? clip.duration_s) || null;
    return { status: loop ? 'motion-loop' : 'playing', state, loop, duration_s };
  }

  // The start and the end of every clip

  #withoutVideo(asked: { id: string } | { state: string }): PlaybackStatus {
    this._emit('no-video-element', asked);
    return { status: 'no-video-element', ...asked };
  }

  #stopPerformance(): void {
    if (this.#isPerforming()) this.stop(true);
  }

  #isPerforming(): boolean {
    return this.state === 'signing' || this.state === 'speaking';
  }

  /** What went wrong, when something did; he then stands still. */
  #start(address: string, loop: boolean): string | undefined {
    // Catches what is thrown during the call itself; a failure that comes later isn't seen here.
    // On an error the fields set by the caller go back to idle, so a clip that didn't start isn't
    // reported as running.
    try {
      this._startVideo(address, loop);
      return undefined;
    } catch (error) {
      this._showPosterOnly();
      this.#becomeIdle();
      return error instanceof Error ? error.message : String(error);
    }
  }

  _startVideo(address: string, loop: boolean): void {
    const isSignClip = this._activeKind === 'sign' || this._activeKind === 'speech';
    // The end comes back through _onClipEnded, which reads the fields as they are at that moment,
    // not as they were at the start.
    this.#stage?.play({ address, loop, isSign: isSignClip, onEnd: () => this._onClipEnded() });
  }

  /**
   * _returnToIdle sets _activeKind to idle, so a second ended event for the same clip matches none
   * of these lines and the end is told once. While a loop runs, an ended event is ignored.
   */
  _onClipEnded(): void {
    if (this._looping) return;
    if (this._activeKind === 'sign') this._returnToIdle('sign-ended');
    if (this._activeKind === 'speech') this._returnToIdle('speech-ended');
    if (this._activeKind === 'motion-once') this._returnToIdle('motion-ended');
  }

  _returnToIdle(reason: string): void {
    // Kept before becomeIdle clears it, as the event at the end names the clip.
    const id = this.currentId;
    // The fields are cleared before the host is told, so a clip that the host starts from its
    // setState isn't wiped afterwards.
    this.#becomeIdle();
    this._showPosterOnly();
    this._setStatusText(this.#say(['بكسارو ساكت', 'Bexaro idle']));
    quietly(() => this.avatarUI?.setState?.('idle'));
    this._emit(reason, { id });
  }

  #becomeIdle(): void {
    this.state = 'idle';
    this.currentId = null;
    this._looping = false;
    this.motionState = 'idle';
    this._activeKind = 'idle';
  }

  /** A sign or a spoken phrase begins anew in the other theme; a motion takes it at its next start. */
  setDarkMode(dark: unknown): boolean {
    this.darkMode = Boolean(dark);
    const entry = this.entries.get(this.currentId ?? '');
    // currentId may also name a missing phrase or a motion's state, so the restart asks first
    // whether a performance is running.
    const file = this.#isPerforming() && entry && this._resolveClipFile(entry);
    // Goes straight to _startVideo: the fields and the label stay those of the running clip, no
    // second started event is sent, and _looping keeps a loop a loop.
    if (file) quietly(() => this._startVideo(this.signsBase + file, this._looping));
    return this.darkMode;
  }

  setLang(lang: string): Lang {
    this.lang = lang === 'en' ? 'en' : 'ar';
    return this.lang;
  }

  /**
   * Pairs hold Arabic first and English second. Both are strings, so a swapped pair would pass the
   * type check and show the wrong language.
   */
  #say([ar, en]: readonly [string, string]): string {
    return this.lang === 'en' ? en : ar;
  }
}

function folder(path: string): string {
  return path.endsWith('/') ? path : `${path}/`;
}

window.BexaroSignEngine = SignEngine;
