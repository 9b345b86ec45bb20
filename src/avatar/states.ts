import type { Lang } from '../store/app-state';

/** What the avatar can be asked to show, and the files that show it. All files lie in the avatar folder. */

export type AvatarState = keyof typeof rows;
export type WorkingVariant = 'typing' | 'making' | 'control-room';
export type AvatarTheme = 'light' | 'dark';
type ByTheme = Record<AvatarTheme, string>;

interface StateClip {
  loop: boolean;
  /** None for a state that borrows the clip of another. */
  clip?: ByTheme;
  borrows?: 'idle';
  variants?: Partial<Record<WorkingVariant, ByTheme>>;
  still: ByTheme;
  label: Record<Lang, string>;
}

const BASE = 'bexaro';
const TALKING = { light: 'bexaro-making.webm', dark: 'full/bexaro-full-darkmode-making.mp4' };
const CUTOUT = both('bexaro-cutout.webp');
const WORKING = 'full/bexaro-full-working.mp4';
const MAKING = 'full/bexaro-full-making.mp4';
const DARK_MAKING = 'full/bexaro-full-darkmode-making.mp4';

const rows = {
  waiting: { loop: true, clip: TALKING, still: CUTOUT, label: { ar: 'بكسارو بستنى', en: 'Bexaro waiting' } },
  idle: { loop: true, clip: full('idle'), still: CUTOUT, label: { ar: 'بكسارو ساكت', en: 'Bexaro idle' } },
  listening: {
    loop: true,
    borrows: 'idle',
    still: still('idle'),
    label: { ar: 'بكسارو يسمع', en: 'Bexaro listening' },
  },
  working: {
    loop: true,
    clip: full('working'),
    variants: { making: { light: MAKING, dark: DARK_MAKING }, 'control-room': both(MAKING) },
    still: still('working'),
    label: { ar: 'بكسارو يشتغل', en: 'Bexaro working' },
  },
  thinking: {
    loop: true,
    clip: both(WORKING),
    still: still('idle'),
    label: { ar: 'بكسارو يفكر', en: 'Bexaro thinking' },
  },
  hurried: {
    loop: true,
    clip: both(WORKING),
    still: still('idle'),
    label: { ar: 'بكسارو مستعجل', en: 'Bexaro in a hurry' },
  },
  speaking: { loop: true, clip: TALKING, still: CUTOUT, label: { ar: 'بكسارو يحكي', en: 'Bexaro speaking' } },
  waking: {
    loop: false,
    clip: full('waking'),
    still: still('waking'),
    label: { ar: 'بكسارو يصحى', en: 'Bexaro waking up' },
  },
  milestone: {
    loop: false,
    clip: full('milestone'),
    still: still('milestone_level_up'),
    label: { ar: 'إنجاز', en: 'Milestone' },
  },
  'call-light': { loop: true, clip: TALKING, still: CUTOUT, label: { ar: 'مكالمة', en: 'Call' } },
  'call-dark': { loop: true, clip: TALKING, still: CUTOUT, label: { ar: 'مكالمة', en: 'Call' } },
  responding: {
    loop: true,
    clip: both(WORKING),
    still: still('idle'),
    label: { ar: 'بكسارو يردّ', en: 'Bexaro responding' },
  },
  calling: { loop: true, clip: TALKING, still: CUTOUT, label: { ar: 'مكالمة', en: 'Call' } },
  reconnect: { loop: true, clip: TALKING, still: CUTOUT, label: { ar: 'إعادة الاتصال…', en: 'Reconnecting…' } },
} satisfies Record<string, StateClip>;

export const STATE_CLIPS = new Map<string, StateClip>(Object.entries(rows));
export const STATES = Object.keys(rows) as AvatarState[];
/** They play once and end in idle. */
export const ONE_SHOT_STATES: readonly string[] = ['waking', 'milestone'];
/** The app's own condition, for which there is no clip. */
export const SYSTEM_STATES: readonly string[] = ['SLEEPING', 'LISTENING', 'INTERRUPTED', 'ERROR', 'DISCONNECTED'];
/** Requests that the sign engine answers. */
export const SIGN_STATES: readonly string[] = ['sign', 'speak-phrase', 'speak-start', 'speak-stop'];

/** Names of the motion map that stand for working with a variant. */
export const VARIANT_NAMES = new Map<string, WorkingVariant>([
  ['making_something', 'making'],
  ['working-desk', 'control-room'],
]);

/** Which state of the motion map shows a state of the avatar. */
export const MOTION_STATES: Record<string, string> = {
  idle: 'idle',
  waiting: 'waiting',
  working: 'working',
  thinking: 'thinking',
  hurried: 'hurried',
  speaking: 'speaking',
  waking: 'waking',
  milestone: 'milestone',
  'call-light': 'call-light',
  'call-dark': 'call-dark',
  making_something: 'making_something',
  'working-desk': 'working-desk',
  responding: 'thinking',
  reconnect: 'waiting',
};

/** Files that the motion map names and the app plays under another name. */
export const MOTION_FILE_ALIASES: Record<string, string> = {
  'speaking-reference.mp4': 'bexaro-making.webm',
  'waiting-control-room.mp4': 'bexaro-making.webm',
  'thinking-control-room.mp4': WORKING,
  'working-desk-control-room.mp4': MAKING,
  'hurried.mp4': WORKING,
  'old-avatar-retired': 'bexaro-making.webm',
};

/** The motions of the hands, for whoever plans new recordings. */
export const HAND_STATES = {
  typing: hands('typing', full('working'), 'يدان تكتبان على لوحة المفاتيح والشفاه ساكنة'),
  making: hands('making', { light: MAKING, dark: DARK_MAKING }, 'المقطع الوحيد الذي تتحرك فيه اليدان لصنع شيء'),
  'control-room': hands('control-room', both(MAKING), 'يكتب على مكتب غرفة التحكم'),
  mouse: {
    state: null,
    variant: null,
    light: null,
    dark: null,
    status: 'missing',
    note: 'لا مقطع للفأرة؛ يلزمه تسجيل أو توليد موافَق عليه',
  },
};

function hands(variant: WorkingVariant, clip: ByTheme, note: string) {
  return { state: 'working', variant, ...clip, status: 'wired', note };
}

function both(file: string): ByTheme {
  return { light: file, dark: file };
}

function full(motion: string): ByTheme {
  return { light: `full/bexaro-full-${motion}.mp4`, dark: `full/bexaro-full-darkmode-${motion}.mp4` };
}

function still(motion: string): ByTheme {
  return { light: `${BASE}.webp`, dark: `${BASE}-darkmode-${motion}.webp` };
}
