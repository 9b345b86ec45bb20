import { isRecord, pick } from '../util/record';
import { isFilled } from '../util/text';
import type { AppState, PersonSettings } from './app-state';
import { state } from './live-state';
import { currentOwnerEmail } from './owner';
import { localProfessions } from './professions';
import { blankState } from './state-fields';

/*
 * Single values belong to somebody as records do. The state's fields always hold those of who uses the app now; the
 * others' are put aside, and come back with them.
 */

/** What a guest has of a kind goes along to an account that has none of it here. */
const kinds = [
  ['professions', 'profession', 'professionsFrom', 'professionsUntaken', 'birthDate', 'isStudent', 'workHours'],
  ['instructions', 'instructionsUpdatedAt'],
  ['shopProfile'],
  ['education'],
] as const satisfies (keyof AppState)[][];

/**
 * All settings of a person. With the volume of the one before, the next would hear nothing, and nobody agrees to the
 * microphone for another.
 */
const personSettings = Object.keys({
  micConsent: true,
  dialect: true,
  voiceName: true,
  voiceRate: true,
  voiceDialect: true,
  voiceVolume: true,
  avatarDialect: true,
  avatarVolume: true,
} satisfies Record<keyof PersonSettings, true>) as (keyof PersonSettings)[];

export type OwnValues = Partial<Pick<AppState, (typeof kinds)[number][number]>> & {
  voice?: PersonSettings;
  /** How they left the phone. */
  look?: Look;
};

type Look = Pick<AppState, 'lang' | 'theme'>;

/** How an account left the phone, which says nothing of what the next person wants. Nothing where none has left it. */
export function lookLeftBy(email: string): Look | undefined {
  return state.othersValues?.[email]?.look;
}

/** Exchanges the values once the account has changed. */
export function handValuesOver(previousEmail: string): void {
  const owner = currentOwnerEmail();
  if (owner === previousEmail) return;
  const everybodys = new Map(Object.entries(state.othersValues ?? {}));
  const own = everybodys.get(owner) ?? {};
  const left: OwnValues = {};
  const entered = previousEmail || state.guestProfessionsTransferAsked ? [] : localProfessions();
  for (const names of kinds) {
    if (!previousEmail && !names.some((name) => isGiven(own[name]))) continue;
    Object.assign(left, pick(state, ...names));
    Object.assign(state, pick({ ...blankState(), ...own }, ...names));
  }
  if (previousEmail || own.voice) {
    left.voice = pick(state.settings, ...personSettings);
    Object.assign(state.settings, pick({ ...blankState().settings, ...own.voice }, ...personSettings));
  }
  if (previousEmail) left.look = pick(state, 'lang', 'theme');
  if (entered.length > 0) {
    // They are offered to who signs in, and stay with nobody else.
    state.professionsUntaken = entered;
    Object.assign(left, { professions: [], profession: '' });
  }
  everybodys.delete(owner);
  everybodys.set(previousEmail, left);
  state.othersValues = Object.fromEntries(everybodys);
}

function isGiven(value: unknown): boolean {
  return isFilled(value) || typeof value === 'boolean' || isRecord(value) || (Array.isArray(value) && value.length > 0);
}
