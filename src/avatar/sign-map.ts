import { type AnyRecord, isRecord } from '../util/record';

/**
 * The sign map lists every phrase that the avatar may sign or speak, each with its recording when there is one. That lies
 * beside the map, in `public/signs/`.
 */
export interface SignMap extends AnyRecord {
  schemaVersion: 1;
  entries: SignMapEntry[];
}

export interface SignMapEntry {
  id: string;
  kind: string;
  phrase: { ar: string; en?: string };
  dialect: string;
  clip: { light: string; dark?: string; sha256: string; duration_s?: number } | null;
  status: 'awaiting-recording' | 'recorded' | 'reviewed';
  reviewStatus?: string;
  reviewed?: boolean;
  reviewedBy?: string | null;
  clipLinked?: boolean;
  source?: string;
  loop?: boolean;
  duration_s?: number | null;
}

/** The only dialect that there are signs of. */
export const DIALECT = 'ar-JO';

const isText = (value: unknown) => typeof value === 'string' && value !== '';
const REVIEWS: unknown[] = ['not-reviewed', 'reviewed-by-specialist', 'reviewed', 'not-applicable'];
const STATUSES: unknown[] = ['awaiting-recording', 'recorded', 'reviewed'];

export const signMapChecks = {
  list: 'entries',
  entry: 'entry',
  key: 'id',
  unnamed: 'no-id',
  repeated: 'duplicate-id',
  rules: [
    ['no-phrase-ar', ({ phrase }: AnyRecord) => isRecord(phrase) && isText(phrase.ar)],
    ['dialect-not-ar-JO', ({ dialect }: AnyRecord) => dialect === DIALECT],
    ['bad-clip', ({ clip }: AnyRecord) => clip === null || isRecord(clip)],
    [
      'clip-incomplete',
      ({ clip }: AnyRecord) => !clip || (isRecord(clip) && isText(clip.light) && isText(clip.sha256)),
    ],
    ['bad-status', ({ status }: AnyRecord) => STATUSES.includes(status)],
    [
      'bad-review-status',
      ({ reviewStatus }: AnyRecord) => reviewStatus === undefined || REVIEWS.includes(reviewStatus),
    ],
    ['bad-clip-linked', ({ clipLinked }: AnyRecord) => clipLinked === undefined || typeof clipLinked === 'boolean'],
    ['bad-source', ({ source }: AnyRecord) => source === undefined || typeof source === 'string'],
  ],
  none: { recorded: 0, missing: 0, total: 0 },
} as const;

export function isRecorded({ clip, status }: SignMapEntry): boolean {
  return clip !== null && status !== 'awaiting-recording';
}

/** It proves that clips play, and is no sign: no list and no count holds it. */
export function isMechanismTest({ kind }: SignMapEntry): boolean {
  return kind === 'mechanism-test';
}

export function isSign({ kind }: { kind: string }): boolean {
  return kind === 'greeting' || kind === 'letter';
}

export function isSpeech({ kind }: { kind: string }): boolean {
  return kind === 'speech';
}

/** A phrase as it is compared: without its runs of space, its stretched letters and its kinds of question marks. */
export function normalizeArabic(text: unknown): string {
  if (typeof text !== 'string') return '';
  return text
    .replace(/[\s\u0640]+/g, ' ')
    .replace(/[?؟]+/g, '؟')
    .trim();
}
