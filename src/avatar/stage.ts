import { reducedMotionEffective } from '../shell/accessibility';
import { latest } from '../util/async';

/**
 * The one place where the avatar shows. Whoever wants a clip played asks here, and the newest request alone counts: the
 * end, the error or the refusal of a clip that was replaced does nothing.
 */
export interface Stage {
  play(clip: Clip): StillShows;
  /** The still picture, with the cutout moving over it where there is one. */
  rest(still?: string): StillShows;
  /** Says that there is no clip. */
  giveUp(): StillShows;
  /** Another clip is on its way: the end of the running one no longer matters. */
  expectNext(): void;
  /** He has become larger or smaller: what goes on is shown by the copy that fits. */
  refit(): void;
}

/** Holds until something else is asked for. */
export type StillShows = () => boolean;

interface Clip {
  address: string;
  loop: boolean;
  /** The picture until the clip moves; without one, the stage's own. */
  still?: string | undefined;
  /** A sign: its motion is what it says, so it plays for those too who want less of it. */
  isSign?: boolean;
  /** Runs at the end of a clip that plays once. */
  onEnd?: () => void;
}

interface Parts {
  still?: HTMLImageElement | null | undefined;
  cutout?: HTMLVideoElement | null | undefined;
  fallback?: HTMLElement | null | undefined;
}

/** He waits for hours in a circle of this size, where the full clip would only warm the phone. */
const SMALL_PX = 48;
const CLIPS_WITH_SMALL_COPY = /\/full\/(bexaro-full-(?:darkmode-)?idle(?:-keyed)?\.mp4)$/;

const RETRY_MS = 500;
const MOST_RETRIES = 3;

const stages = new WeakMap<HTMLVideoElement, { stage: Stage; parts: Parts }>();

/** The stage of a video element: the same one for all who play on it. */
export function stageFor(video: HTMLVideoElement, parts: Parts = {}): Stage {
  const known = stages.get(video);
  if (!known) {
    const stage = createStage(video, parts);
    stages.set(video, { stage, parts });
    return stage;
  }
  known.parts.still ??= parts.still;
  return known.stage;
}

/** Where the copy of a clip lies that is large enough for its place. */
export function fittingClip(address: string, video?: HTMLVideoElement | null): string {
  const isSmall = video?.parentElement?.clientWidth === SMALL_PX;
  return isSmall ? address.replace(CLIPS_WITH_SMALL_COPY, '/small/$1') : address;
}

/** Runs when the user, in the app or in the system, wants more or less motion than before. */
function onMotionChange(listener: () => void): void {
  let before = reducedMotionEffective();
  const check = () => {
    if (before === reducedMotionEffective()) return;
    before = !before;
    listener();
  };
  matchMedia('(prefers-reduced-motion: reduce)').addEventListener('change', check);
  // The app marks the page when its own setting changes.
  new MutationObserver(check).observe(document.documentElement, { attributeFilter: ['class'] });
}

function createStage(video: HTMLVideoElement, parts: Parts): Stage {
  const newRequest = latest();
  const ownStill = parts.still?.getAttribute('src') ?? '';
  let isCurrent = newRequest();
  let onEnd: (() => void) | undefined;
  /** What goes on until the next request. */
  let loop: Clip | undefined;

  video.addEventListener?.('ended', () => {
    // The same file was begun anew just then.
    if (video.seeking) return;
    const ended = onEnd;
    onEnd = undefined;
    ended?.();
  });
  video.addEventListener?.('error', () => {
    // Without the mark the next request loads the file again.
    video.removeAttribute('data-clip');
    if (shown === video) rest(parts.still?.getAttribute('src') ?? '');
  });
  parts.cutout?.addEventListener('playing', () => {
    if (shown === parts.still) show(parts.cutout);
  });

  onMotionChange(() => {
    if (loop) play(loop);
    else if (shown && (shown === parts.still || shown === parts.cutout)) rest(parts.still?.getAttribute('src') ?? '');
  });

  /** Nothing until the first request: the page's markup shows the still. */
  let shown: HTMLElement | null | undefined;

  function play(clip: Clip): StillShows {
    isCurrent = newRequest();
    onEnd = clip.loop ? undefined : clip.onEnd;
    loop = clip.loop ? clip : undefined;
    const still = clip.still ?? ownStill;
    setStill(still);
    if (!clip.isSign && reducedMotionEffective()) {
      standStill();
      return isCurrent;
    }
    video.loop = clip.loop;
    video.playbackRate = 1;
    video.currentTime = 0;
    load(clip, still);
    show(video);
    start(isCurrent);
    return isCurrent;
  }

  function load({ address }: Clip, still: string): void {
    const fitting = fittingClip(address, video);
    if (video.getAttribute('data-clip') === fitting) return;
    video.setAttribute('data-clip', fitting);
    video.poster = still;
    video.src = fitting;
    video.load();
  }

  function refit(): void {
    if (!loop || shown !== video) return;
    load(loop, video.poster);
    start(isCurrent);
  }

  /** A clip that plays once has ended at once. */
  function standStill(): void {
    const isStill = isCurrent;
    video.pause();
    show(parts.still);
    setTimeout(() => {
      if (!isStill()) return;
      const ended = onEnd;
      onEnd = undefined;
      ended?.();
    });
  }

  /** A web view may refuse to start a video until the page was touched. */
  function start(isAsked: () => boolean, retries = 0): void {
    video.play()?.catch((error: DOMException) => {
      if (!isAsked() || error.name === 'AbortError') return;
      show(parts.still);
      const again = (tried: number) => {
        if (!isAsked() || !video.paused) return;
        show(video);
        start(isAsked, tried);
      };
      if (retries < MOST_RETRIES) setTimeout(() => again(retries + 1), RETRY_MS);
      else document.addEventListener('pointerdown', () => again(0), { once: true, capture: true });
    });
  }

  function rest(still = ownStill): StillShows {
    setStill(still);
    if (!still) return giveUp();
    loop = undefined;
    expectNext();
    video.pause();
    show(parts.still);
    if (!reducedMotionEffective()) parts.cutout?.play().catch(() => {});
    return isCurrent;
  }

  function giveUp(): StillShows {
    loop = undefined;
    expectNext();
    video.pause();
    show(parts.fallback);
    return isCurrent;
  }

  function setStill(still: string): void {
    if (parts.still && parts.still.getAttribute('src') !== still) parts.still.src = still;
  }

  function expectNext(): void {
    isCurrent = newRequest();
    onEnd = undefined;
  }

  function show(part: HTMLElement | null | undefined): void {
    shown = part;
    for (const each of [video, parts.still, parts.cutout, parts.fallback]) {
      if (!each) continue;
      each.hidden = each !== part;
      each.style.display = each === part ? 'block' : 'none';
    }
    if (part !== parts.cutout) parts.cutout?.pause();
  }

  return { play, rest, giveUp, expectNext, refit };
}
