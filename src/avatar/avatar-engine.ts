/*
 * Turns requests for an avatar state into playback and keeps the record of what he is doing. A
 * request is sorted into stop, sign or speech, system state or avatar state; an avatar state is
 * recorded at once, its clip is warmed after a frame, and then the sign engine, a player or the
 * circle shows it. A newer request makes the pending work of an older one stale. Model snapshots
 * and network changes enter through the same request method. Until the motion map is loaded,
 * avatar states go to the player or the circle. Voice choice and status reports draw on the same
 * fields.
 */
import { webViewSpeech } from '../platform/speech/web-view';
import { reducedMotionEffective } from '../shell/accessibility';
import type { Lang } from '../store/app-state';
import { afterFrame, latest } from '../util/async';
import { clamp, isNumber } from '../util/number';
import { quietly } from '../util/quietly';
import { type AnyRecord, isRecord, parseJson, recordsOf } from '../util/record';
import { textOf } from '../util/text';
import { DIALECTS } from '../voice/dialects';
import { stopSpeaking } from '../voice/speaking';
import { isEnglish } from '../voice/voice-choice';
import {
  AVATAR_DIALECTS,
  AVATAR_SETTINGS_KEY,
  type AvatarSettings,
  avatarSettings,
  DEFAULT_AVATAR_SETTINGS,
  mirrorSettings,
} from './avatar-settings';
import { CAPABILITIES } from './capabilities';
import { LipSync, type VisemeReceiver } from './lip-sync';
import { fetchJson } from './load-map';
import { mapCopies } from './map-copies';
import type { EventSink, PlaybackStatus, StateHost } from './sign-engine';
import { fittingClip } from './stage';
import {
  type AvatarTheme,
  HAND_STATES,
  MOTION_FILE_ALIASES,
  MOTION_STATES,
  ONE_SHOT_STATES,
  SIGN_STATES,
  STATE_CLIPS,
  STATES,
  SYSTEM_STATES,
  VARIANT_NAMES,
  type WorkingVariant,
} from './states';
import { visemeForChar } from './visemes';

/** The longest that a change of state waits for its clip. */
const PRELOAD_TIMEOUT_MS = 800;
/**
 * Written without a closing slash because addresses add their own; the signs folder has one, as
 * the sign engine takes it as it is, and it is trimmed before map names are added.
 */
const AVATAR_FOLDER = '../avatar';
const SIGNS_FOLDER = '../signs/';

/** A player of the host page's own, in place of the circle. */
interface Player extends VisemeReceiver, StateHost {
  /**
   * False stands for plain typing; the engine passes a name for the other variants alone.
   */
  setWorkingVariant?(variant: false | WorkingVariant): unknown;
  setSystemState?(state: string): unknown;
  clearSystemState?(): unknown;
  setDarkMode?(dark: boolean): unknown;
  setLang?(lang: string): unknown;
}

type SignEngine = InstanceType<NonNullable<Window['BexaroSignEngine']>>;

/**
 * Everything may be left out: circle and sign engine are then looked up on the window, the folders
 * have defaults, and a language other than "en" counts as Arabic.
 */
export interface AvatarEngineOptions {
  player?: Player;
  avatarUI?: StateHost & VisemeReceiver;
  assetsBase?: string;
  darkMode?: boolean;
  lang?: string;
  onEvent?: EventSink;
  signEngine?: SignEngine;
  signsBase?: string;
}

/**
 * The variant goes with working. The rest serves sign and speech requests; for a sign, a topic is
 * looked at first, then phraseId, then phrase.
 */
export interface StateOptions {
  variant?: WorkingVariant | undefined;
  topic?: string;
  phraseId?: string;
  phrase?: string;
  dialect?: string;
}

type PlaybackRoute = 'engine' | 'player' | 'avatar-ui' | 'none';

/** What goes on in these, neither the model component nor the network interrupts. */
const BUSY_STATES = ['speaking', 'working', 'listening', 'calling', 'responding'];

/**
 * The one way of every request for a state of the avatar: it warms the clip, has the sign engine play it, and follows
 * the model component and the network by itself.
 */
export class AvatarEngine extends LipSync {
  static readonly STATES = STATES;
  static readonly SYSTEM_STATES = [...SYSTEM_STATES];
  static readonly SIGN_STATES = [...SIGN_STATES];
  static readonly MOTION_STATES = MOTION_STATES;
  static readonly MOTION_FILE_ALIASES = MOTION_FILE_ALIASES;
  static readonly HAND_STATES = HAND_STATES;
  static readonly PRELOAD_TIMEOUT_MS = PRELOAD_TIMEOUT_MS;
  static readonly LIP_SYNC_LIVE = false;
  static readonly SIGN_GENERATION_LIVE = false;
  static readonly visemeForChar = visemeForChar;
  static readonly DIALECTS = AVATAR_DIALECTS;
  static readonly AVATAR_SETTINGS_KEY = AVATAR_SETTINGS_KEY;
  static readonly DEFAULT_AVATAR_SETTINGS = DEFAULT_AVATAR_SETTINGS;
  static readonly aliasMotionMap = aliasMotionMap;

  readonly player: Player | undefined;
  readonly avatarUI: (StateHost & VisemeReceiver) | undefined;
  readonly assetsBase: string;
  darkMode: boolean;
  lang: Lang;
  readonly onEvent: EventSink | undefined;
  readonly signEngine: SignEngine | undefined;

  state = 'waiting';
  /**
   * Lies over the avatar state without replacing it, so that clearing it can bring the state
   * beneath back.
   */
  systemState: string | null = null;
  workingVariant: WorkingVariant = 'typing';
  _preloader: HTMLVideoElement | null = null;
  /**
   * The last address that became playable. Asking for it again resolves at once, and a change of
   * theme empties it.
   */
  _preloadedUrl: string | null = null;
  /** While it hands a request to the circle, which must not send it back. */
  _delegatingToUI = false;
  _signMapLoaded = false;
  _motionReady = false;
  _motionStates = 0;
  _motionClips = 0;
  _engineStateBound = false;
  /**
   * Only an explicit false counts as offline, so a platform that does not report it is taken to be
   * online.
   */
  _platformOnline = navigator.onLine !== false;

  /**
   * Calling it makes earlier requests stale and returns a test of whether this one is still the
   * newest.
   */
  readonly #newRequest = latest();

  constructor(options: AvatarEngineOptions = {}) {
    super();
    this.player = options.player;
    this.avatarUI = options.avatarUI ?? window.BexaroAvatarUI;
    this.assetsBase = (options.assetsBase || AVATAR_FOLDER).replace(/\/$/, '');
    this.darkMode = Boolean(options.darkMode);
    this.lang = options.lang === 'en' ? 'en' : 'ar';
    this.onEvent = typeof options.onEvent === 'function' ? options.onEvent : undefined;
    const signs = options.signsBase || SIGNS_FOLDER;
    this.signEngine = options.signEngine ?? this.#buildSignEngine(signs);
    // Not awaited: requests made before the maps are in still work, by way of the player or the
    // circle.
    if (this.signEngine) this.#loadMaps(signs.replace(/\/$/, ''));
    // Has to follow the sign engine and the other fields, because a model snapshot that is already
    // there can request a state during this call.
    quietly(() => this.bindToEngineState());
    quietly(() => this.installTtsObserver());
  }

  #buildSignEngine(signsBase: string): SignEngine | undefined {
    // Taken from the window when the engine is built; without one there, states go to the player
    // or the circle, and sign requests answer "engine-unavailable".
    const Engine = window.BexaroSignEngine;
    if (!Engine) return undefined;
    return new Engine({
      videoEl: document.getElementById('avatarVideo') as HTMLVideoElement | null,
      posterEl: document.getElementById('avatarPoster') as HTMLImageElement | null,
      statusEl: document.getElementById('avatarStatus'),
      signsBase,
      motionBase: `${AVATAR_FOLDER}/`,
      darkMode: this.darkMode,
      lang: this.lang,
      avatarUI: this.avatarUI,
      onEvent: (type, detail) => this.#onSignEvent(type, detail),
    });
  }

  #onSignEvent(type: string, detail: object): void {
    // A state whose clip is still warming up must not run over the sign that was asked for after it.
    if (type === 'sign-started' || type === 'speech-started') this.#newRequest();
    this._emit(type, detail);
  }

  #loadMaps(folder: string): void {
    // With copies at hand neither map is fetched from the signs folder by this method; without
    // them the sign engine gets an address and the motion map is fetched here.
    const copies = mapCopies();
    // The two maps load independently, so a failure of the signs leaves the motions usable, and
    // the other way round.
    this.signEngine?.loadMap(copies?.signs ?? `${folder}/sign-map.json`).then(
      (result) => {
        this._signMapLoaded = result.ok;
        this._emit('sign-map-loaded', result);
      },
      (error) => this._emit('sign-map-error', { error: error.message }),
    );
    const motions = copies ? Promise.resolve(copies.motions) : fetchJson(`${folder}/motion-map.json`);
    motions
      .then((map) => this.loadMotionMapIntoEngine(map))
      .then((result) => {
        if (!result.ok) this._emit('motion-map-error', result);
      })
      .catch((error) => this._emit('motion-map-error', { error: error.message }));
  }

  async loadMotionMapIntoEngine(map: unknown) {
    if (!this.signEngine?.loadMotionMap) return { ok: false, errors: ['engine-unavailable'], states: 0, clips: 0 };
    const result = await this.signEngine.loadMotionMap(aliasMotionMap(map));
    // A refused map leaves the flag and the counts of an earlier good one as they were.
    if (result.ok) {
      this._motionReady = true;
      this._motionStates = result.states;
      this._motionClips = result.clips;
    }
    // Sent for a refused map too, so a listener has to read ok in the result; #loadMaps then adds
    // "motion-map-error".
    this._emit('motion-map-loaded', result);
    return result;
  }

  _theme(): AvatarTheme {
    return this.darkMode ? 'dark' : 'light';
  }

  // Which clip a state has

  resolveClip(state: string, options: StateOptions = {}) {
    // A variant in the name wins over one in the options: "working-desk" is looked up as working
    // with "control-room", even if the options say "making".
    const named = VARIANT_NAMES.get(state);
    const name = named ? 'working' : state;
    const variant = named ?? options.variant;
    const row = STATE_CLIPS.get(name);
    if (!row) return null;
    const theme = this._theme();
    // The clip of the variant comes first, then the state's own, then that of the state it borrows
    // from. With none of them the file is null and the still remains. A borrowed clip is still
    // marked as fallback, since the mark looks at the state's own clip.
    const clip = (variant && row.variants?.[variant]) ?? row.clip ?? STATE_CLIPS.get(row.borrows ?? '')?.clip;
    return {
      file: clip?.[theme] ?? null,
      poster: row.still[theme],
      loop: row.loop,
      oneShot: ONE_SHOT_STATES.includes(name),
      fallback: !row.clip,
      label: row.label[this.lang],
    };
  }

  _motionNameFor(state: string, { variant }: StateOptions = {}): string | null {
    // "typing" has no line here and falls through to the plain working motion.
    if (state === 'working' && variant === 'making') return 'making_something';
    if (state === 'working' && variant === 'control-room') return 'working-desk';
    // Calls have one motion for each theme, so the name itself changes with it: call-light or
    // call-dark.
    if (state === 'calling') return `call-${this._theme()}`;
    // hasOwn keeps a name such as "toString" from finding something on the prototype. Null sends
    // the state past the sign engine.
    return Object.hasOwn(MOTION_STATES, state) ? (MOTION_STATES[state] ?? null) : null;
  }

  /** Loads a clip ahead, so that the change to it shows no gap; false when it isn't there in time. */
  preloadState(state: string, options: StateOptions = {}): Promise<boolean> {
    // What the sign engine is going to play comes first, as warming another file would not shorten
    // the change. Before its map is loaded, or for a state without a motion, the clip table
    // decides.
    const file = this.#playedFile(state, options) ?? this.resolveClip(state, options)?.file;
    // False does not hold playback back: requestState plays the state whatever the warm-up says.
    if (!file || reducedMotionEffective()) return Promise.resolve(false);
    const address = fittingClip(`${this.assetsBase}/${file}`, this.signEngine?.videoEl);
    if (address === this._preloadedUrl) return Promise.resolve(true);
    // One hidden element serves all warm-ups, so starting a new one replaces the load before it.
    this._preloader ??= createPreloader();
    const preloader = this._preloader;
    return new Promise((resolve) => {
      const over = new AbortController();
      // Whichever comes first, canplay, error or the timeout, settles the promise and removes the
      // other two. It can name the timer declared below it because it runs only after that line
      // has been reached.
      const settle = (isReady: boolean) => {
        clearTimeout(timer);
        over.abort();
        if (isReady) this._preloadedUrl = address;
        resolve(isReady);
      };
      const timer = setTimeout(() => settle(false), PRELOAD_TIMEOUT_MS);
      // The element is shared, so this event may belong to a load that another request has started
      // since; then the address differs and the answer is false. src reads back as an absolute
      // address, hence the relative one is resolved before comparing.
      preloader.addEventListener('canplay', () => settle(preloader.src === new URL(address, document.baseURI).href), {
        signal: over.signal,
      });
      preloader.addEventListener('error', () => settle(false), { signal: over.signal });
      preloader.src = address;
      preloader.load();
    });
  }

  preloadNext(state: string, options?: StateOptions): Promise<boolean> {
    return this.preloadState(state, options);
  }

  /** What the sign engine will play for a state, once it has its map. */
  #playedFile(state: string, options: StateOptions): string | null {
    // Null when the state has no motion, the map is not in yet or the sign engine knows no clip;
    // preloadState then turns to the clip table.
    const motion = this._motionNameFor(state, options);
    return (this._motionReady && motion && this.signEngine?.getMotionClip?.(motion)) || null;
  }

  // Requests

  requestState(requested?: string, options: StateOptions = {}): unknown {
    // An empty request means waiting. Stop, sign and system requests then leave with answers of
    // their own, such as a status object for a sign, so what remains below is an avatar state.
    const asked = requested || 'waiting';
    if (asked === 'stop-speaking') return this.stopSpeaking();
    if (SIGN_STATES.includes(asked)) return this._requestSignOrSpeech(asked, options);
    if (SYSTEM_STATES.includes(asked)) return this.setSystemState(asked);
    const named = VARIANT_NAMES.get(asked);
    // "working-desk" becomes working with its variant, while "dancing" is reported as unknown and
    // becomes waiting.
    const state = named ? 'working' : this.#knownState(asked);
    const variant = named ?? options.variant;
    // Remembered so that a change of theme can show the same variant again.
    if (state === 'working' && variant) this.workingVariant = variant;
    this.state = state;
    // A new avatar state ends a system state such as "SLEEPING", which would otherwise go on
    // covering it in getState.
    this.systemState = null;
    // Taken now and not inside the frame, so that the order of the requests decides and not the
    // order in which their clips load.
    const isLatest = this.#newRequest();
    // Tells the sign engine that another state is on its way; the end of the present clip must not
    // lead him elsewhere in the meantime.
    this.signEngine?.expectNext?.();
    // What the user has just done shows first.
    afterFrame(async () => {
      // Asked before and after the warm-up, because a newer request can arrive during the frame or
      // during the wait of up to 800 ms. Requesting working, waking, speaking and thinking in one
      // go thus warms and plays thinking alone.
      if (isLatest()) await this.preloadState(state, { variant });
      if (isLatest()) this._playAvatarState(state, { variant });
    });
    // Goes out before the clip is shown; "motion-played" tells that the sign engine has started
    // it.
    this._emit('engine-state-changed', { state, variant });
    return state;
  }

  #knownState(requested: string): string {
    if (STATE_CLIPS.has(requested)) return requested;
    console.warn(`BexaroAvatarEngine: unknown state "${requested}" — falling back to waiting; no clip invented.`);
    this._emit('unknown-state', { requested, fallback: 'waiting' });
    return 'waiting';
  }

  /** The first that can show the state does: the sign engine, a player, the circle. */
  _playAvatarState(state: string, options: StateOptions = {}): PlaybackRoute {
    const motionState = this._motionNameFor(state, options);
    if (motionState && this._motionReady && this.signEngine?.setMotionState) {
      const result = this.signEngine.setMotionState(motionState);
      // These two statuses count as started. With another one the failure is reported and the
      // state goes on to the player or the circle, so he is not left without a picture.
      const hasStarted = result.status === 'motion-loop' || result.status === 'playing';
      this._emit(hasStarted ? 'motion-played' : 'motion-play-failed', { state, motionState, result });
      if (hasStarted) return 'engine';
    }
    // Its sign would begin anew at the next change of theme, over what the others show.
    if (this.#isSigning()) this.signEngine?.stop(true);
    if (this.player?.setState) {
      if (state === 'working' && options.variant) this.player.setWorkingVariant?.(options.variant);
      this.player.setState(state);
      return 'player';
    }
    return this.#handToCircle(state) ? 'avatar-ui' : 'none';
  }

  #isSigning(): boolean {
    // A missing sign engine gives the empty string, which is neither state.
    return ['signing', 'speaking'].includes(this.signEngine?.getState?.() ?? '');
  }

  #handToCircle(state: string): boolean {
    if (!this.avatarUI?.setState) return false;
    // The circle's setState looks at this flag: while it is set the circle plays by itself, and
    // otherwise it would request the state here again and the two would pass it back and forth.
    // The reset stands in finally, since a throw from the circle would leave the flag set and cut
    // the engine off from later requests.
    this._delegatingToUI = true;
    try {
      this.avatarUI.setState(state);
    } finally {
      this._delegatingToUI = false;
    }
    return true;
  }

  _requestSignOrSpeech(requested: string, options: StateOptions = {}): PlaybackStatus | string {
    const signs = this.signEngine;
    if (!signs) {
      this._emit('sign-engine-unavailable', { requested });
      return { status: 'engine-unavailable', requested };
    }
    let result: PlaybackStatus | string;
    try {
      // An exception or a missing answer becomes a status of "error", so callers and listeners get
      // a result either way.
      result = askSignEngine(signs, requested, options) ?? { status: 'error' };
    } catch (error) {
      result = { status: 'error', error: error instanceof Error ? error.message : String(error) };
    }
    // The state changes only once something plays: a refused sign leaves him as he was. "sign" is
    // recorded as "signing", and a started speech request as "speaking".
    if (typeof result === 'object' && (result.status === 'playing' || result.status === 'speaking-loop')) {
      this.state = requested === 'sign' ? 'signing' : 'speaking';
    }
    this._emit('sign-request', { requested, result });
    return result;
  }

  setWorkingVariant(variant: unknown): WorkingVariant {
    // Whatever is not "making" or "control-room" counts as typing. This tells the player alone;
    // the sign engine learns of a variant when a state is played with it.
    this.workingVariant = variant === 'making' || variant === 'control-room' ? variant : 'typing';
    this.player?.setWorkingVariant?.(this.workingVariant === 'typing' ? false : this.workingVariant);
    this._emit('working-variant-changed', { variant: this.workingVariant });
    return this.workingVariant;
  }

  setSystemState(requested: string): string | null {
    // An unknown name changes nothing and returns the system state that holds now, which may be
    // null.
    if (!SYSTEM_STATES.includes(requested)) {
      console.warn(`BexaroAvatarEngine: unknown system state "${requested}" — ignored.`);
      return this.systemState;
    }
    this.systemState = requested;
    // A clip that is still warming up belongs to the state before.
    this.#newRequest();
    // A player with system states of its own shows them; otherwise the circle is sent to idle,
    // while the avatar state beneath stays recorded.
    if (this.player?.setSystemState) this.player.setSystemState(requested);
    else this.#handToCircle('idle');
    this._emit('engine-system-state', { systemState: requested });
    return this.systemState;
  }

  clearSystemState(): null {
    this.systemState = null;
    // Plays the state beneath directly, with no new request and no warm-up.
    if (this.player?.clearSystemState) this.player.clearSystemState();
    else this._playAvatarState(this.state);
    return null;
  }

  setDarkMode(dark: unknown): boolean {
    // Set before anything is played, since motion names and clips are chosen by it.
    this.darkMode = Boolean(dark);
    this.player?.setDarkMode?.(this.darkMode);
    this.signEngine?.setDarkMode?.(this.darkMode);
    const options = { variant: this.workingVariant };
    // Anything but idle means that the sign engine is busy with a sign or speech, which is not to
    // be replaced by the avatar state; a system state is likewise left in place. Playing again is
    // needed for calls, whose motion changes from call-light to call-dark.
    if (this.signEngine?.getState?.() === 'idle' && this._motionReady && !this.systemState) {
      this._playAvatarState(this.state, options);
    }
    // The warmed clip belongs to the theme before. Clearing the address makes the next warm-up
    // load a clip and not trust the old note.
    this._preloadedUrl = null;
    void this.preloadState(this.state, options);
    this._emit('theme-changed', { dark: this.darkMode });
    return this.darkMode;
  }

  setLang(lang: string): Lang {
    // Its own language is narrowed to two values, while player and sign engine receive what was
    // given.
    this.lang = lang === 'en' ? 'en' : 'ar';
    this.player?.setLang?.(lang);
    this.signEngine?.setLang?.(lang);
    return this.lang;
  }

  getState(): string {
    return this.systemState ?? this.state;
  }

  getWorkingVariant(): WorkingVariant {
    return this.workingVariant;
  }

  isMotionReady(): boolean {
    return this._motionReady;
  }

  stopSpeaking(): unknown {
    // Here the imported function is meant, not this method. It is wrapped, like the call to the
    // sign engine below, so that an error in one does not keep the mouth, the signs and the return
    // to waiting from being dealt with.
    quietly(stopSpeaking);
    this.stopLipSync();
    quietly(() => this.signEngine?.stopSpeaking());
    this._emit('speaking-stopped');
    return this.requestState('waiting');
  }

  // What it follows by itself

  bindToEngineState(): boolean {
    // A second call adds no listeners, which would otherwise handle the same event twice.
    if (this._engineStateBound) return true;
    window.addEventListener('bexaro:model-state', (event) => this.syncFromModelSnapshot((event as CustomEvent).detail));
    window.addEventListener('offline', () => this.setPlatformOnline(false));
    window.addEventListener('online', () => this.setPlatformOnline(true));
    this._engineStateBound = true;
    // The model may have reported before the listener was there, so its present state is read once
    // as well.
    quietly(() => this.syncFromModelSnapshot(window.BexaroModel?.snapshot?.()));
    return true;
  }

  syncFromModelSnapshot(snapshot: unknown): string {
    const modelState = isRecord(snapshot) ? snapshot.state : undefined;
    // A snapshot without a state in text form changes nothing and sends no event.
    if (typeof modelState !== 'string') return this.getState();
    // The model moves him from resting states alone: ready ends reconnect, and a download shows as
    // working from waiting or idle. While he speaks or listens, the snapshot is merely reported.
    if (modelState === 'ready' && this.state === 'reconnect') this.requestState('waiting');
    if (modelState === 'downloading' && ['waiting', 'idle'].includes(this.state)) this.requestState('working');
    this._emit('model-state', { modelState, avatarState: this.getState() });
    return this.getState();
  }

  setPlatformOnline(online: unknown): boolean {
    const was = this._platformOnline;
    this._platformOnline = Boolean(online);
    // Acts on the change, not on the value, so a repeated "offline" does nothing. While he speaks
    // he keeps speaking and the loss is just reported; from idle he goes to reconnect, and coming
    // back online takes him from there to waiting.
    if (was && !online) {
      if (![...BUSY_STATES, 'reconnect'].includes(this.state)) this.requestState('reconnect');
      this._emit('platform-offline', { avatarState: this.getState() });
    }
    if (!was && online) {
      if (this.state === 'reconnect') this.requestState('waiting');
      this._emit('platform-online', { avatarState: this.getState() });
    }
    return this._platformOnline;
  }

  // The voice

  applyAvatarSettings(settings: Partial<AvatarSettings> = this.readAvatarSettings()): Partial<AvatarSettings> {
    mirrorSettings(settings);
    const { dialect, voiceName, rate, volume } = settings;
    this._emit('avatar-settings-applied', { dialect, voiceName, rate, volume });
    return settings;
  }

  getDialectLangTag(dialect: string): string {
    return avatarSettings.langTagFor(dialect);
  }

  getDialectLangTags(dialect: string): string[] {
    // A copy, so that a caller who changes the list leaves the table of dialects as it is. An
    // unknown dialect gets "ar-JO" alone.
    return [...(DIALECTS.find(({ id }) => id === dialect)?.tags ?? ['ar-JO'])];
  }

  /** A voice of the host app or the web view that speaks exactly so. */
  pickVoiceForLangExact(tag: string): { name: string; lang: string } | null {
    // Compared without regard to case, and voices of the host go before those of the web view. An
    // empty tag finds nothing; it would otherwise match a host voice that names no language.
    const wanted = tag.toLowerCase();
    if (!wanted) return null;
    const speaks = ({ locale, lang }: AnyRecord) => String(locale || lang || '');
    const ofHost = hostVoices().find((voice) => speaks(voice).toLowerCase() === wanted);
    if (ofHost) return { name: String(ofHost.name), lang: speaks(ofHost) };
    return webVoices().find(({ lang }) => lang.toLowerCase() === wanted) ?? null;
  }

  pickVoiceForLang(tag = 'ar-JO'): { name: string; lang: string } | null {
    // "ar-JO" is cut to "ar", so that without an exact voice the first web voice whose tag begins
    // with "ar" will do. An empty tag is treated as "ar-JO".
    const [language = ''] = (tag || 'ar-JO').toLowerCase().split('-');
    const near = () => webVoices().find(({ lang }) => lang.toLowerCase().startsWith(language)) ?? null;
    return this.pickVoiceForLangExact(tag) ?? near();
  }

  applySettingsToUtterance(utterance: SpeechSynthesisUtterance): SpeechSynthesisUtterance {
    const { dialect, voiceName, rate, volume } = this.readAvatarSettings();
    // A rate of zero or below is ignored and leaves the utterance's own, while a volume outside
    // the range is brought to its edge: 1.4 becomes 1.
    if (isNumber(rate) && rate > 0) utterance.rate = rate;
    if (isNumber(volume)) utterance.volume = clamp(volume, 0, 1);
    quietly(() => {
      // A voice already set on the utterance wins, then the one saved by name; both bring their
      // own language along. The search by language below runs when neither is there.
      const chosen = utterance.voice ?? webVoices().find(({ name }) => name === voiceName);
      if (chosen) {
        utterance.voice = chosen;
        if (chosen.lang) utterance.lang = chosen.lang;
        return;
      }
      // English text is given to an English voice whatever the dialect. For the rest the tags of
      // the dialect are tried in their order, and if none has an exact voice, a near one for the
      // first tag is taken.
      const tags = isEnglish(textOf(utterance.text)) ? ['en-US'] : this.getDialectLangTags(dialect);
      const exact = tags.map((tag) => this.pickVoiceForLangExact(tag));
      const voice = exact.find(Boolean) ?? this.pickVoiceForLang(tags[0]);
      // Set even when no voice was found, so that the web view can still choose one by language.
      utterance.lang = voice?.lang || tags[0] || '';
      if (voice) utterance.voice = ownVoice(voice);
    });
    return utterance;
  }

  // What it can and can't do

  getSignCounts() {
    // Without a sign engine the counts are zeros and not left out, so readers need no check for
    // missing numbers.
    const status = this.signEngine?.getHonestStatus?.();
    if (!status) {
      return { engineAvailable: false, recordedSigns: 0, totalSigns: 0, recordedSpeech: 0, totalSpeech: 0 };
    }
    return {
      ...status,
      engineAvailable: true,
      signMapLoaded: this._signMapLoaded,
      motionReady: this._motionReady,
      motionStates: this._motionStates,
      motionClips: this._motionClips,
    };
  }

  getHonestStatus() {
    const { visemeActive, visemeSource, visemeProvider, boundaryEventsSeen, ttsObserved } = this.getLipSyncStatus();
    const counts = this.getSignCounts();
    const { recordedSigns, totalSigns, recordedSpeech, totalSpeech } = counts;
    // The order of the parts matters: the capabilities are spread in before the counts, so a count
    // of the same name would replace theirs, while they would replace the mouth fields above.
    return {
      lipSyncLive: false,
      visemeStreamAvailable: true,
      visemeActive,
      visemeSource,
      visemeProvider,
      boundaryEventsSeen,
      ttsObserved,
      ...CAPABILITIES,
      signEngineAvailable: counts.engineAvailable,
      signMapLoaded: this._signMapLoaded,
      motionReady: this._motionReady,
      motionStates: this._motionStates,
      motionClips: this._motionClips,
      recordedSigns,
      totalSigns,
      recordedSpeech,
      totalSpeech,
      signerDeadline: '2026-12-07',
      speakerDeadline: '2026-12-07',
      uiLabel:
        this.lang === 'en'
          ? 'Pre-recorded avatar clips by state — speech is a generic recorded loop, not synced to the text, and signing only replays recorded motion; the mouth-activity meter follows TTS timing, not the video mouth'
          : 'مقاطع أفاتار جاهزة حسب الحالة — الكلام حلقة مسجَّلة عامة لا تطابق النص حرفياً، والتوقيع إعادة تشغيل حركة مسجَّلة فقط؛ ومؤشر نشاط الفم يتبع توقيت النطق لا فم الفيديو',
    };
  }
}

/** The motion map with the names of files that the app has. */
function aliasMotionMap(map: unknown): unknown {
  // A map without a list of states passes through unchanged, so that the loader judges it and
  // names the errors. From a usable one the fields named below are carried over, into a new
  // object.
  if (!isRecord(map) || !Array.isArray(map.states)) return map;
  const { schemaVersion, engine, modes, motionBase, notes } = map;
  return { schemaVersion, engine, modes, motionBase, states: map.states.map(aliasState), notes };
}

const CLIP_DETAILS = ['duration_s', 'width', 'height', 'fps', 'codec', 'audio'];

function aliasState(entry: unknown): unknown {
  // The loader says what is wrong with it.
  if (!isRecord(entry) || !isRecord(entry.clip)) return entry;
  const { state, labelAr, play, note, clip } = entry;
  // A detail on the entry goes before the same one on its clip; with neither it is null, so the
  // loader finds the same set of names on each entry.
  const details = Object.fromEntries(CLIP_DETAILS.map((name) => [name, entry[name] ?? clip[name] ?? null]));
  return { state, labelAr, play, note, ...details, clip: { light: aliasFile(clip.light), dark: aliasFile(clip.dark) } };
}

function aliasFile(variant: unknown): unknown {
  if (!isRecord(variant) || typeof variant.file !== 'string') return variant ?? null;
  const { file } = variant;
  // A file without an alias keeps its name. The variant is copied, so the map handed in, which may
  // be the app's shared copy, stays unchanged.
  return { ...variant, file: Object.hasOwn(MOTION_FILE_ALIASES, file) ? MOTION_FILE_ALIASES[file] : file };
}

function askSignEngine(
  signs: SignEngine,
  requested: string,
  { topic, phraseId, phrase, dialect }: StateOptions,
): PlaybackStatus | string {
  // The three speech requests are told apart by name; what is left is a sign. There a topic comes
  // first and leads to a refusal, even if a phrase is given too, then an exact phraseId, then free
  // text. With none of them the request is refused as empty.
  if (requested === 'speak-phrase') return signs.playPhrase(phrase ?? '', dialect);
  if (requested === 'speak-start') return signs.startSpeaking();
  if (requested === 'speak-stop') return signs.stopSpeaking();
  if (topic) return signs.refuseTopic(topic);
  if (phraseId) return signs.playSign(phraseId);
  if (phrase) return signs.signPhrase(phrase, dialect);
  return { status: 'refused', reason: 'empty-request' };
}

function createPreloader(): HTMLVideoElement {
  const preloader = document.createElement('video');
  // This element is never played, it just loads; muted and hidden, it can't be heard or seen
  // beside the real video.
  Object.assign(preloader, { muted: true, playsInline: true, preload: 'auto', hidden: true, ariaHidden: 'true' });
  preloader.style.display = 'none';
  document.body.append(preloader);
  return preloader;
}

function hostVoices(): AnyRecord[] {
  try {
    const voices = window.BexaroNative?.listVoices?.();
    // The host may answer with JSON text or with a list. An error on its side counts as having no
    // voices, so the search goes on with the web view.
    return recordsOf(typeof voices === 'string' ? parseJson(voices) : voices);
  } catch {
    return [];
  }
}

function webVoices(): SpeechSynthesisVoice[] {
  // Asked first because speechSynthesis need not exist in a web view. Browsers may also fill the
  // list late, so an empty one can have voices on a later call.
  return webViewSpeech.available() ? speechSynthesis.getVoices() : [];
}

/** An utterance takes the web view's own voices alone: for one of the host, that of its name or language. */
function ownVoice({ name, lang }: { name: string; lang: string }): SpeechSynthesisVoice | null {
  const voices = webVoices();
  const isSame = (voice: SpeechSynthesisVoice) => voice.lang.toLowerCase() === lang.toLowerCase();
  // Same name first, then the first voice of the same language. Null leaves the utterance without
  // a voice, and its language then guides the choice.
  return voices.find((voice) => voice.name === name) ?? voices.find(isSame) ?? null;
}

// The circle looks for the class here when it starts, so this module has to have run before the
// circle is built for an engine to be used.
window.BexaroAvatarEngine = AvatarEngine;
