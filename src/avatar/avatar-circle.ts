import manifestCopy from '../../public/avatar/avatar-manifest.json';
import { cover } from '../shell/kit/cover';
import { currentLang, t } from '../shell/kit/language';
import { byId, canFetchFiles } from '../shell/kit/page';
import { state } from '../store/live-state';
import { afterFrame } from '../util/async';
import { quietly } from '../util/quietly';
import { avatarSettings } from './avatar-settings';
import { avatarSize, cycleSize, place, setSize } from './circle-place';
import { bindTouch } from './circle-touch';
import { type AvatarManifest, buildClips, isManifest } from './clip-pairs';
import { setCutoutState } from './cutout';
import { mouthMeter } from './mouth-meter';
import { closeAvatarSettings, openAvatarSettings } from './settings-dialog';
import { type Stage, type StillShows, stageFor } from './stage';
import { ONE_SHOT_STATES } from './states';

const FOLDER = '../avatar/';
const MANIFEST_ADDRESS = `${FOLDER}avatar-manifest.json`;

window.BexaroAvatarManifest = manifestCopy;

let display = 'waiting';
let manifest: AvatarManifest | undefined;
let clips = buildClips({ files: [] }, false);
let stage: Stage | undefined;
/** Holds while the stage shows what the circle itself chose, and not the engine. */
let isOwnClip: StillShows = () => true;
let outsidePlayer: Window['BexaroAvatar'];

/** The assistant's figure, and the one entry through which the app asks for what he does. */
export const avatarCircle = {
  init,
  setState,
  setSize,
  cycleSize,
  /** A paper that needs the user's word must not lie behind a large figure. */
  shrinkForApproval(): void {
    if (avatarSize() !== 'small') setSize('small');
  },
  loadManifest,
  getClip,
  openAvatarSettings,
  closeAvatarSettings,
  refreshTexts,
  setViseme: mouthMeter.setViseme,
  getAvatarSettings: avatarSettings.load,
  setAvatarSettings: avatarSettings.save,
  get visemeSource() {
    return mouthMeter.source;
  },
  get state() {
    return display;
  },
  get size() {
    return avatarSize();
  },
  get hasManifest() {
    return manifest !== undefined;
  },
};
window.BexaroAvatarUI = avatarCircle;

/** Builds the circle once, when the page has its markup. */
function init(): boolean {
  const wrap = document.getElementById('avatarWrap');
  const box = document.getElementById('avatarStage');
  const video = document.getElementById('avatarVideo') as HTMLVideoElement | null;
  if (!wrap || !box || !video) return false;
  stage = stageFor(video, {
    still: document.getElementById('avatarPoster') as HTMLImageElement | null,
    cutout: document.getElementById('cutoutVideo') as HTMLVideoElement | null,
    fallback: document.getElementById('avatarFallback'),
  });
  place();
  new ResizeObserver(() => {
    stage?.refit();
    const isFull = avatarSize() === 'full' && box.clientWidth > 0;
    cover('avatar', isFull ? [...byId('page').children].filter((part) => part !== wrap) : []);
  }).observe(box);
  // A long title makes it higher.
  new ResizeObserver(place).observe(byId('topRow'));
  mouthMeter.build(wrap);
  bindTouch(wrap, box);
  quietly(startEngine);
  quietly(() => {
    if (!window.BexaroAvatar?.attach) return;
    window.BexaroAvatar.attach(video, { onStateChange: updateStatus });
    outsidePlayer = window.BexaroAvatar;
  });
  if (!outsidePlayer) void loadManifest();
  refreshTexts();
  return true;
}

function startEngine(): void {
  const Engine = window.BexaroAvatarEngine;
  if (!Engine) return;
  window.BexaroAvatarEngineInstance ??= new Engine({
    avatarUI: avatarCircle,
    assetsBase: '../avatar',
    darkMode: isDark(),
    lang: currentLang(),
  });
}

function setState(requested?: string): void {
  const asked = requested || 'waiting';
  display = asked === 'stop-speaking' ? 'waiting' : asked;
  // Nobody reads it back, so it goes along with the next change that is saved.
  state.avatarState = display;
  afterFrame(() => setCutoutState(display));
  const engine = window.BexaroAvatarEngineInstance;
  if (engine && !engine._delegatingToUI) {
    engine.requestState(asked);
  } else if (outsidePlayer) {
    outsidePlayer.setState?.(asked);
  } else {
    playOwnClip();
  }
  updateStatus();
}

/** Plays the state from the manifest, for a page without an engine and for what the engine hands back. */
function playOwnClip(): void {
  const { video, poster } = clips.get(display) ?? {};
  const still = poster && FOLDER + poster.file;
  if (!stage) return;
  if (video) {
    const loop = !ONE_SHOT_STATES.includes(display);
    isOwnClip = stage.play({ address: FOLDER + video.file, loop, still, onEnd: () => setState('idle') });
  } else {
    isOwnClip = still ? stage.rest(still) : stage.giveUp();
  }
}

function getClip(name: string) {
  const pair = clips.get(name);
  return pair && { video: pair.video?.file ?? null, poster: pair.poster?.file ?? null, base: FOLDER };
}

/** Takes the manifest that the app was built with at once, and the one that lies beside it when it has come. */
async function loadManifest(): Promise<boolean> {
  const copy = window.BexaroAvatarManifest;
  if (isManifest(copy)) {
    adopt(copy);
    if (canFetchFiles()) {
      fetchManifest()
        .then((fetched) => isManifest(fetched) && adopt(fetched))
        .catch(() => {});
    }
    return true;
  }
  try {
    const fetched = await fetchManifest();
    if (!isManifest(fetched)) return false;
    adopt(fetched);
    return true;
  } catch {
    manifest = undefined;
    if (isOwnClip()) stage?.giveUp();
    return false;
  }
}

async function fetchManifest(): Promise<unknown> {
  const reply = await fetch(MANIFEST_ADDRESS);
  if (!reply.ok) throw new Error(`manifest-http-${reply.status}`);
  return reply.json();
}

/** What the engine shows meanwhile stays, and so does a clip that has not changed. */
function adopt(next: AvatarManifest): void {
  const before = getClip(display)?.video;
  manifest = next;
  clips = buildClips(next, isDark());
  if (isOwnClip() && (getClip(display)?.video !== before || !before)) playOwnClip();
}

function refreshTexts(): void {
  const wrap = document.getElementById('avatarWrap');
  if (wrap) wrap.title = t('avatarDragHint');
  updateStatus();
}

function updateStatus(): void {
  const wrap = document.getElementById('avatarWrap');
  if (wrap) wrap.dataset.state = display;
  mouthMeter.showIn(display);
}

function isDark(): boolean {
  return (state.theme || 'dark') === 'dark';
}
