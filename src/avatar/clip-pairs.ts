/*
 * Sorts the manifest's records into a map from state to one clip and one still, chosen for a light
 * or dark theme. Data of unknown shape passes the guard first; then the map is built, and states
 * left without files borrow a pair from a related one.
 */
import { isRecord } from '../util/record';

/** The avatar manifest lists the files of the avatar; some of them say which state they show. */
export interface AvatarManifest {
  files: ManifestFile[];
}

interface ManifestFile {
  file: string;
  state?: string;
  type?: string;
}

interface ClipPair {
  video?: ManifestFile | undefined;
  poster?: ManifestFile | undefined;
}

const STATES = [
  'idle',
  'waiting',
  'working',
  'thinking',
  'hurried',
  'speaking',
  'waking',
  'milestone',
  'call-light',
  'call-dark',
];

/**
 * Checks only that `files` is an array; the records inside it are taken on faith.
 */
export function isManifest(value: unknown): value is AvatarManifest {
  return isRecord(value) && Array.isArray(value.files);
}

/** Each state with its clip and its still in the given theme. */
export function buildClips({ files }: AvatarManifest, isDark: boolean): Map<string, ClipPair> {
  const pairs = new Map<string, ClipPair>();
  for (const state of STATES) {
    const ofState = files.filter((record) => record.state === state);
    // No entry at all, so that `borrow` can still fill the gap.
    if (ofState.length === 0) continue;
    const isClip = ({ type }: ManifestFile) => type === 'video/mp4';
    pairs.set(state, {
      video: pickVariant(ofState.filter(isClip), isDark),
      poster: pickVariant(
        ofState.filter((record) => !isClip(record)),
        isDark,
      ),
    });
  }
  // Own files win: `speaking` gets the idle pair only if no record names it.
  borrow('listening', 'idle');
  borrow('speaking', 'idle');
  borrow('responding', 'thinking');
  borrow('reconnect', 'waiting');
  borrow('calling', isDark && pairs.has('call-dark') ? 'call-dark' : 'call-light');
  return pairs;

  function borrow(state: string, from: string): void {
    const pair = pairs.get(from);
    if (pair && !pairs.has(state)) pairs.set(state, pair);
  }
}

/**
 * The file name alone tells dark from light. A dark theme falls back to a light file, but a light
 * theme with only dark files gets undefined.
 */
function pickVariant(records: ManifestFile[], isDark: boolean): ManifestFile | undefined {
  const forDark = ({ file }: ManifestFile) => file.toLowerCase().includes('dark');
  const light = records.find((record) => !forDark(record));
  return isDark ? (records.find(forDark) ?? light) : light;
}
