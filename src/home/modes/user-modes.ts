import { drawHomeStrip } from '../../chat/home-strips';
import type { ModesChange, ModesRecord } from '../../platform/endpoints/modes';
import { KnownFailure, wasRefused } from '../../shell/kit/account/act';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { noteFailure, takeBackFailure } from '../../shell/kit/account/told-failure';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { accountMark, onAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import { latest } from '../../util/async';
import { isRecord } from '../../util/record';

/** The modes in the order of the bar, with their labels. */
export const MODES_KEY = {
  general: 'modesGeneral',
  work: 'modesWork',
  home: 'modesHome',
  university: 'modesUniversity',
  mosque: 'modesMosque',
  church: 'modesChurch',
  market: 'modesMarket',
} as const;
export type Mode = keyof typeof MODES_KEY;
export const MODES_LIST = Object.keys(MODES_KEY) as Mode[];

/** For this long after a failure, a module from outside reads nothing anew. */
const RETRY_MS = 60_000;

export const modesSource = remoteSource(async () => {
  const reply = await window.BexaroPlatform?.fetchModes();
  return isRecord(reply) ? taken(reply) : null;
}, drawModesBar);

let modesRetryAt = 0;
/** What the profession was when the modes were last read: their requests belong to it. */
let profession = '';
/** The mode of the last tap, until the answer has come. */
let wanted: Mode | undefined;
const tap = latest();
const changes = { sent: 0, answered: 0 };

onAccountChange(() => {
  tap();
  wanted = undefined;
  modesRetryAt = 0;
});

export const userModes = {
  state: () => ({
    currentMode: currentModes().currentMode,
    confirmed: currentModes().currentMode,
    places: [...currentModes().places],
    actions: [...currentModes().actions],
  }),
  reload: loadUserModes,
  setMode: setUserMode,
};
window.BexaroModes = userModes;

/** The mode, the places and the requests of who uses the app, as the account last told them. */
export function currentModes(): ModesRecord {
  return modesSource.reply ?? { currentMode: 'general', places: [], actions: [] };
}

export function isWanted(mode: Mode): boolean {
  return mode === wanted;
}

export function drawModesBar(): void {
  drawHomeStrip('modesBar');
}

/** For each account once, and when its profession is another one. */
export function loadNewModes(): void {
  if (modesSource.isNew || profession !== state.profession) void load();
}

function loadUserModes(): void {
  if (!modesSource.isLoading && Date.now() >= modesRetryAt) void load();
}

async function load(): Promise<void> {
  profession = state.profession;
  await modesSource.load();
  if (modesSource.failure) modesRetryAt = Date.now() + RETRY_MS;
}

/** The last tap counts, however late the answers to the ones before it come. */
export async function setUserMode(mode: Mode): Promise<void> {
  if (!MODES_LIST.includes(mode) || mode === (wanted ?? currentModes().currentMode)) return;
  const isNewest = tap();
  wanted = mode;
  takeBackFailure(setUserMode);
  drawModesBar();
  try {
    const request = postModes({ currentMode: mode });
    if (!request) throw new KnownFailure('modesSaveError');
    await request;
  } catch (error) {
    // Only the account knows then which mode it has.
    if (isNewest() && !wasRefused(error)) await modesSource.load();
    if (isNewest() && currentModes().currentMode !== mode) noteFailure(toast(t('modesSaveError')), setUserMode);
  }
  if (!isNewest()) return;
  wanted = undefined;
  drawModesBar();
}

/** Each answer holds everything, so that of an earlier change must not replace a later one's. */
export function postModes(change: ModesChange, onOk?: () => void): Promise<void> | undefined {
  const turn = ++changes.sent;
  const sameAccount = accountMark();
  return window.BexaroPlatform?.saveModes(change).then((reply) => {
    if (!sameAccount()) return;
    if (turn > changes.answered) {
      changes.answered = turn;
      if (isRecord(reply)) modesSource.take(taken(reply));
    } else if ('action' in change) {
      // The later answer may not know of this place yet.
      void modesSource.load();
    }
    onOk?.();
  });
}

function taken(reply: Partial<ModesRecord>): ModesRecord {
  const held = currentModes();
  const { currentMode, places, actions } = reply;
  return {
    currentMode: currentMode && MODES_LIST.includes(currentMode) ? currentMode : held.currentMode,
    places: Array.isArray(places) ? places : held.places,
    actions: Array.isArray(actions) ? actions : held.actions,
  };
}
