/*
 * Puts a video, a still, a status line and a level bar into a given element and switches them by a
 * named state. The name leads through a table to a clip and a still for the theme and a label for
 * the language, and the still shows until a newly loaded clip has data. A system state lies over
 * the ordinary one, which stays stored underneath. Size runs separately: it depends on the consent
 * flag and on whether the page's send button is covered. Loading the module also puts the class on
 * window.
 */
import type { Lang } from '../store/app-state';
import { clamp, isNumber } from '../util/number';
import { oneOf } from '../util/text';
import { type AvatarTheme, SYSTEM_STATES, type WorkingVariant } from './states';

/** Plays the avatar's clips by state inside any page: it needs one element, and brings the rest along. */

interface PlayerOptions {
  assetsBase?: string;
  darkMode?: boolean;
  /** The button that the player must never cover. */
  sendButtonSelector?: string;
  lang?: string;
}

type PlayerSize = 'small' | 'half' | 'fullscreen';
type ByTheme = Record<AvatarTheme, string>;

interface PlayerState {
  loop: boolean;
  clip: ByTheme;
  still: ByTheme;
  label: Record<Lang, string>;
}

/**
 * The order is the one that cycleSize steps through.
 */
const SIZES: readonly PlayerSize[] = ['small', 'half', 'fullscreen'];
/**
 * The mouth meter shows in these states only; in others it is hidden and set back to 0.
 */
const VOICED = ['speaking', 'responding', 'calling'];
const MAKING = 'bexaro-making.webm';
/**
 * Spread over a row, this replaces its clip and still, while label and loop stay as the row set
 * them.
 */
const CALL = {
  clip: { light: 'full/bexaro-full-call-light-idle.mp4', dark: 'full/bexaro-full-call-dark-idle.mp4' },
  still: { light: 'full/bexaro-full-call-light.png', dark: 'full/bexaro-full-call-dark.png' },
};

/**
 * The keys are the names that setState accepts. The table is built while the module loads, so CALL
 * has to stand above it; row may stand below, as function declarations are hoisted.
 */
const states = new Map<string, PlayerState>([
  ['idle', row('idle', 'بكسارو ساكت', 'Bexaro idle')],
  ['waiting', row('idle', 'بكسارو بستنى', 'Bexaro waiting')],
  ['listening', row('idle', 'بكسارو يسمع', 'Bexaro listening')],
  ['working', row('working', 'بكسارو يشتغل', 'Bexaro working')],
  ['thinking', row('working', 'بكسارو يفكر', 'Bexaro thinking')],
  ['hurried', row('working', 'بكسارو مستعجل', 'Bexaro in a hurry')],
  ['speaking', row('making', 'بكسارو يحكي', 'Bexaro speaking')],
  ['waking', { ...row('waking', 'بكسارو يصحى', 'Bexaro waking up'), loop: false }],
  ['milestone', { ...row('milestone', 'إنجاز', 'Milestone'), loop: false }],
  ['call-light', { ...row('idle', 'مكالمة', 'Call'), ...CALL }],
  ['call-dark', { ...row('idle', 'مكالمة', 'Call'), ...CALL }],
  ['responding', row('making', 'بكسارو يردّ', 'Bexaro responding')],
  ['calling', row('making', 'مكالمة', 'Call')],
  ['reconnect', row('waking', 'إعادة الاتصال…', 'Reconnecting…')],
]);

/**
 * Derives both file names from the motion: 'idle' gives bexaro-idle.webm for light and
 * full/bexaro-full-darkmode-idle.mp4 for dark. A new motion therefore needs both files under the
 * assets base.
 */
function row(motion: string, ar: string, en: string): PlayerState {
  return {
    loop: true,
    clip: { light: `bexaro-${motion}.webm`, dark: `full/bexaro-full-darkmode-${motion}.mp4` },
    still: { light: 'bexaro-cutout.webp', dark: 'bexaro-cutout.webp' },
    label: { ar, en },
  };
}

/** The classes by which the page around the player can style a state. */
const STATE_CLASSES = {
  listening: 'is-listening',
  speaking: 'is-speaking',
  responding: 'is-responding',
  calling: 'is-calling',
  reconnect: 'is-reconnecting',
};

export class AvatarPlayer {
  static readonly LIP_SYNC_LIVE = false;
  static readonly HAND_GESTURES_WITH_SPEECH = false;
  static readonly STATES = [...states.keys()];
  /**
   * A copy, so that a caller who changes the public list does not change the one that the sizes
   * are checked against.
   */
  static readonly SIZES = [...SIZES];
  static readonly SYSTEM_STATES = [...SYSTEM_STATES];

  readonly container: HTMLElement;
  readonly assetsBase: string;
  darkMode: boolean;
  readonly sendButtonSelector: string | null;
  lang: Lang;
  state = 'waiting';
  systemState: string | null = null;
  size: PlayerSize = 'small';
  /**
   * Both false and 'typing' lead to the ordinary clip of the working row.
   */
  useWorkingVariant: WorkingVariant | false = false;

  #isConsentShown = false;
  #visemeSource = 'none';
  readonly #video = document.createElement('video');
  readonly #poster = part('img', 'poster');
  readonly #status = part('div', 'status');
  readonly #meter = part('div', 'mouth-meter');
  readonly #fill = part('div', 'mouth-meter-fill');

  constructor(container: HTMLElement, options: PlayerOptions = {}) {
    // The type binds only TypeScript callers, and page scripts can reach the class through window,
    // so the element is checked at run time too.
    if (!container) throw new Error('AvatarPlayer: container element is required');
    this.container = container;
    // One trailing slash goes, because _resolveClip adds its own: '/avatar/' becomes '/avatar',
    // and then '/avatar/bexaro-idle.webm'.
    this.assetsBase = (options.assetsBase ?? 'avatar').replace(/\/$/, '');
    this.darkMode = Boolean(options.darkMode);
    this.sendButtonSelector = options.sendButtonSelector ?? null;
    this.lang = options.lang === 'en' ? 'en' : 'ar';
    container.classList.add('bexaro-avatar');
    this.#build();
    // The listeners are attached before the first setState below, which already starts a load.
    this.#video.addEventListener('ended', () => this._onClipEnded());
    this.#video.addEventListener('error', () => this._showPosterOnly());
    this.#video.addEventListener('loadeddata', () => {
      // Data can arrive after a system state was set; without this check the video would appear
      // over the still.
      if (!this.systemState) this._showVideo();
    });
    this._applySize('small');
    this.setState('waiting');
  }

  #build(): void {
    const ring = part('div', 'ring');
    // Browsers commonly refuse to start a video with sound unless the user has acted, hence muted;
    // playsInline keeps phones from opening it in full screen.
    Object.assign(this.#video, { muted: true, playsInline: true, preload: 'none', loop: true });
    this.#video.disablePictureInPicture = true;
    this.#poster.alt = '';
    this.#status.ariaLive = 'polite';
    ring.ariaHidden = 'true';
    this.#meter.ariaHidden = 'true';
    this.#meter.hidden = true;
    // Styled here, so that it needs no style sheet of the page.
    this.#meter.style.cssText =
      'width:70%;height:4px;margin:4px auto;background:rgb(128 128 128 / 0.3);overflow:hidden';
    this.#fill.style.cssText = 'width:0%;height:100%;background:currentColor;transition:width 60ms linear';
    this.#meter.append(this.#fill);
    this.container.append(this.#video, this.#poster, ring, this.#status, this.#meter);
  }

  /**
   * Returns the state actually taken, which is 'waiting' for an unknown name. It also ends any
   * system state.
   */
  setState(requested: string): string {
    const isKnown = states.has(requested);
    if (!isKnown) console.warn(`AvatarPlayer: unknown state "${requested}" — falling back to waiting.`);
    this.state = isKnown ? requested : 'waiting';
    // Must come before _renderStatus, which prefers a system state to the label.
    this.systemState = null;
    this._renderStatus();
    this._applyClip(this.state);
    return this.state;
  }

  /** The app's own condition has no clip: the still stands under its name. */
  setSystemState(requested: string): string | null {
    // An unknown name changes nothing, and the caller gets the condition that still holds, or
    // null.
    if (!SYSTEM_STATES.includes(requested)) {
      console.warn(`AvatarPlayer: unknown system state "${requested}" — ignored.`);
      return this.systemState;
    }
    this.systemState = requested;
    this._showPosterOnly();
    this._renderStatus();
    return requested;
  }

  clearSystemState(): void {
    this.systemState = null;
    this._renderStatus();
    this._applyClip(this.state);
  }

  setWorkingVariant(variant: boolean | WorkingVariant): void {
    // True stands for 'making' and false for 'typing'; a string is kept as it is.
    this.useWorkingVariant = variant === true ? 'making' : variant || 'typing';
    const clip = this._resolveClip('working');
    // Outside 'working' only the choice is stored; _resolveClip picks it up when that state is
    // next set.
    if (this.state !== 'working' || !clip || this.#video.getAttribute('data-clip') === clip) return;
    this.#load(clip);
    this.#video.loop = true;
    this.#play();
  }

  setDarkMode(dark: boolean): void {
    this.darkMode = Boolean(dark);
    this.container.dataset.theme = this._theme();
    if (this.systemState) this._showPosterOnly();
    else this._applyClip(this.state);
  }

  setLang(lang: string): void {
    this.lang = lang === 'en' ? 'en' : 'ar';
    this._renderStatus();
  }

  setSize(size: string): PlayerSize {
    this._applySize(this.#isConsentShown ? 'small' : oneOf(size, SIZES, 'small'));
    this._guardSendButton();
    // Read after the guard, which may have shrunk the player: asking for 'half' over the send
    // button returns 'small'.
    return this.size;
  }

  cycleSize(): PlayerSize {
    // From 'fullscreen', (2 + 1) % 3 is 0, so the cycle returns to 'small'. Where 'half' would
    // cover the send button, the guard puts the size back to 'small', and the next call tries
    // 'half' again.
    return this.setSize(SIZES[(SIZES.indexOf(this.size) + 1) % SIZES.length] ?? 'small');
  }

  getSize(): PlayerSize {
    return this.size;
  }

  getState(): string {
    return this.systemState ?? this.state;
  }

  /**
   * Returns the clamped value unrounded, while the bar shows whole percent: 0.456 gives a width of
   * 46%. What is not a number closes the mouth. Without a viseme name, the last one stays in the
   * data attribute.
   */
  setViseme(openness: unknown, viseme?: string): number {
    const open = isNumber(openness) ? clamp(openness, 0, 1) : 0;
    this.#fill.style.width = `${Math.round(open * 100)}%`;
    if (viseme) this.container.dataset.viseme = viseme;
    return open;
  }

  setVisemeSource(source?: string): string {
    this.#visemeSource = source || 'none';
    this.container.dataset.visemeSource = this.#visemeSource;
    return this.#visemeSource;
  }

  getVisemeSource(): string {
    return this.#visemeSource;
  }

  onConsentSheetShown(): void {
    this.#isConsentShown = true;
    this.setSize('small');
  }

  /**
   * The size from before the sheet is not remembered; the player stays small until someone asks
   * for another.
   */
  onConsentSheetHidden(): void {
    this.#isConsentShown = false;
    this.setSize('small');
  }

  isConsentSheetVisible(): boolean {
    return this.#isConsentShown;
  }

  /**
   * Not a mere query: it may shrink the player. False means that the button was covered when
   * measured, so a second call can return true.
   */
  ensureSendButtonVisible(): boolean {
    return this._guardSendButton();
  }

  _theme(): AvatarTheme {
    return this.darkMode ? 'dark' : 'light';
  }

  /**
   * Both 'making' and 'control-room' select the one MAKING file, in either theme. An unknown state
   * gives undefined, which callers take as nothing to load.
   */
  _resolveClip(state: string): string | undefined {
    const makes = this.useWorkingVariant === 'making' || this.useWorkingVariant === 'control-room';
    const file = state === 'working' && makes ? MAKING : states.get(state)?.clip[this._theme()];
    return file && `${this.assetsBase}/${file}`;
  }

  _applyClip(state: string): void {
    const found = states.get(state);
    const clip = this._resolveClip(state);
    if (!found || !clip) return;
    this.#poster.src = `${this.assetsBase}/${found.still[this._theme()]}`;
    this.#poster.hidden = false;
    if (this.#video.getAttribute('data-clip') !== clip) this.#load(clip);
    this.#video.loop = found.loop;
    this.#play();
  }

  #load(clip: string): void {
    // Keeps the path as it was asked for, because video.src reads back as an absolute URL. The
    // callers compare against this mark, so a clip loaded by another way would leave it stale.
    this.#video.setAttribute('data-clip', clip);
    this.#video.src = clip;
    this.#video.load();
  }

  #play(): void {
    // The promise rejects when the browser blocks playback or a new load interrupts it. Catching
    // that avoids an unhandled rejection.
    this.#video.play().catch(() => {});
  }

  _showVideo(): void {
    this.#poster.hidden = true;
    this.#video.hidden = false;
  }

  _showPosterOnly(): void {
    this.#video.hidden = true;
    this.#poster.hidden = false;
    // A clip that ran on while hidden could reach its end, and the 'ended' handler would then
    // clear the system state through setState.
    this.#video.pause();
  }

  _onClipEnded(): void {
    // A looping video fires no 'ended', so this serves the rows with loop set to false: 'waking'
    // and 'milestone'.
    this.setState('idle');
  }

  _renderStatus(): void {
    const { classList, dataset } = this.container;
    this.#status.textContent = this.systemState ?? states.get(this.state)?.label[this.lang] ?? '';
    dataset.avatarState = this.getState();
    // Toggling every class removes the one of the previous state too. The comparison uses the
    // ordinary state, so its class stays on during a system state.
    for (const [state, name] of Object.entries(STATE_CLASSES)) classList.toggle(name, state === this.state);
    dataset.lipSync = 'false';
    dataset.visemeSource = this.#visemeSource;
    this.#meter.hidden = this.systemState !== null || !VOICED.includes(this.state);
    if (this.#meter.hidden) this.setViseme(0);
  }

  /**
   * Sets the size without asking about consent or the send button. The guard relies on that: going
   * through setSize would call the guard again.
   */
  _applySize(size: PlayerSize): void {
    this.size = size;
    for (const each of SIZES) this.container.classList.toggle(`avatar-size-${each}`, each === size);
    this.container.dataset.avatarSize = size;
  }

  /** True when the page's send button lies free; a large player that covers it becomes small. */
  _guardSendButton(): boolean {
    const button = this.sendButtonSelector && document.querySelector(this.sendButtonSelector);
    // With no selector, or no such button in the page, nothing can be covered.
    if (!button) return true;
    const own = this.container.getBoundingClientRect();
    const other = button.getBoundingClientRect();
    const isBeside = own.right <= other.left || own.left >= other.right;
    // Being apart along one axis is enough, and touching edges count as apart: a right edge at 200
    // beside a left edge at 200 is free.
    const isFree = isBeside || own.bottom <= other.top || own.top >= other.bottom;
    if (!isFree && this.size !== 'small') this._applySize('small');
    return isFree;
  }

  /**
   * The flags are literals and do not follow the table of states; only visemeSource and uiLabel
   * are read from the instance.
   */
  getHonestStatus() {
    return {
      lipSyncLive: false,
      visemeMeterAvailable: true,
      visemeSource: this.#visemeSource,
      handGesturesWithSpeech: false,
      clipsArePrerecorded: true,
      speakingClipIsGenericRecordedLoopNotSyncedToTTS: true,
      speakingHasDedicatedClip: true,
      listeningHasDedicatedClip: false,
      respondingHasDedicatedClip: false,
      respondingSharesThinkingClip: true,
      callingHasDedicatedClip: true,
      reconnectHasDedicatedClip: false,
      reconnectSharesWaitingClip: true,
      systemStatesHaveMedia: false,
      callCircularCropVisuallyVerified: false,
      waitingCircularCropVisuallyVerified: true,
      waitingHasDarkVariant: false,
      waitingHasAudioStreamMutedPlayback: false,
      thinkingHasDedicatedClip: true,
      thinkingCircularCropVisuallyVerified: false,
      thinkingHasAudioStreamMutedPlayback: true,
      hurriedHasDedicatedClip: true,
      hurriedCircularCropVisuallyVerified: false,
      workingHasControlRoomVariant: true,
      workingControlRoomHasAudioStreamMutedPlayback: true,
      workingTypingHasDedicatedClip: true,
      workingMakingHasDedicatedClip: true,
      workingMakingIsOnlyClipWithMovingHands: true,
      mouseClipExists: false,
      mouseClipStatus: 'missing',
      handStatesWired: ['typing', 'making', 'control-room'],
      handStatesMissing: ['mouse'],
      uiLabel:
        this.lang === 'en'
          ? 'Pre-recorded avatar clips by state — speech is a generic recorded loop, not synced to the text'
          : 'مقاطع أفاتار جاهزة حسب الحالة — الكلام حلقة مسجَّلة عامة لا تطابق النص حرفياً',
    };
  }
}

/**
 * The generic keeps the exact element type, so the poster has alt and src without a cast.
 */
function part<Name extends 'div' | 'img'>(name: Name, role: string): HTMLElementTagNameMap[Name] {
  const element = document.createElement(name);
  element.className = `bexaro-avatar-${role}`;
  return element;
}

window.AvatarPlayer = AvatarPlayer;
window.BexaroAvatarPlayer = AvatarPlayer;
