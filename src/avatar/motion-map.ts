import { type AnyRecord, isRecord } from '../util/record';
import type { AvatarTheme } from './states';

/** The motion map names the clip that shows each state of the avatar. */
export interface MotionMap {
  schemaVersion: 1;
  states: MotionStateEntry[];
}

export interface MotionStateEntry {
  state: string;
  labelAr: string;
  play: 'loop' | 'once';
  clip: Partial<Record<AvatarTheme, MotionFile | null>> & { duration_s?: number };
  duration_s?: number | null;
}

interface MotionFile {
  file: string;
  sha256: string;
}

const isWhole = (variant: unknown) => isRecord(variant) && Boolean(variant.file && variant.sha256);

export const motionMapChecks = {
  list: 'states',
  entry: 'state',
  key: 'state',
  unnamed: 'no-name',
  repeated: 'duplicate-state',
  rules: [
    ['bad-play', ({ play }: AnyRecord) => play === 'loop' || play === 'once'],
    ['no-clip', ({ clip }: AnyRecord) => isRecord(clip)],
    ['clip-incomplete', ({ clip }: AnyRecord) => !isRecord(clip) || isWhole(clip.light) || isWhole(clip.dark)],
  ],
  none: { states: 0, clips: 0 },
} as const;

/** How many files a map names; one that serves both themes counts once. */
export function countClips(states: MotionStateEntry[]): number {
  return states.reduce((sum, { clip }) => sum + new Set([clip.light?.file, clip.dark?.file].filter(Boolean)).size, 0);
}

/** The file of a state: the one of the theme, else the one that there is. */
export function motionFile({ clip }: MotionStateEntry, isDark: boolean): string | undefined {
  return (isDark && clip.dark?.file) || clip.light?.file || clip.dark?.file;
}
