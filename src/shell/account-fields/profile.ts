import type { ProfilePatch } from '../../platform/endpoints/account';
import type { AccountProfile } from '../../platform/session';
import { accountMark } from '../../store/account';
import type { AppState } from '../../store/app-state';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { cleanProfessionList, keepProfessions, localProfessions } from '../../store/professions';
import { isRecord } from '../../util/record';
import { isFilled, isText, textOf } from '../../util/text';
import { KnownFailure } from '../kit/account/act';
import { withSecondTry } from '../kit/account/lost-answer';
import type { AccountField } from './account-field';
import { enteredHere, maybeOfferGuestProfessionsTransfer } from './professions-offer';

let saves = 0;
let pulledHere = () => false;

/** Whether the account has told its profile to who uses the app now. */
export function profileIsKnown(): boolean {
  return pulledHere();
}

export const profile: AccountField = () => {
  const savesBefore = saves;
  return (user) => {
    pulledHere = accountMark();
    // An answer from before a save would turn it back.
    if (savesBefore !== saves) return;
    const entered = enteredHere();
    takeDetails(user);
    const professions = professionsOf(user);
    if (professions && !isSame(professions, state.professions)) keepProfessions(professions, 'account');
    else if (professions) state.professionsFrom = 'account';
    void maybeOfferGuestProfessionsTransfer(professions?.length === 0 ? entered : []);
  };
};

/** The professions as they were when somebody began to change them, and as they are now. */
export interface ProfessionsEdit {
  before: string[];
  after: string[];
}

/** What somebody changed of their profile, and nothing else. */
export interface ProfileEdit extends Omit<ProfilePatch, 'profession' | 'professions'> {
  professions?: ProfessionsEdit;
}

/** Saves the changes on the account first, then here. Without a session the device keeps the professions alone. */
export async function saveProfile(edit: ProfileEdit): Promise<void> {
  const sameAccount = accountMark();
  try {
    await saveOnAccount(edit, sameAccount);
  } catch (error) {
    if (!edit.professions || !sameAccount() || !isRecord(error) || error.status !== 401) throw error;
    const professions = withChanges(localProfessions(), edit.professions);
    state.professionsUntaken = professions;
    keepProfessions(professions);
    throw new KnownFailure('professionsSavedLocal');
  }
}

/** Makes one profession the account's only one. */
export async function replaceProfessions(profession: string): Promise<void> {
  const sameAccount = accountMark();
  const platform = window.BexaroPlatform;
  if (!platform) throw new Error('No platform client');
  await withSecondTry(() => platform.saveProfession(profession));
  if (!sameAccount()) return;
  saves++;
  keepProfessions([profession], 'account');
}

async function saveOnAccount(
  { professions: edit, ...details }: ProfileEdit,
  sameAccount: () => boolean,
): Promise<void> {
  const platform = window.BexaroPlatform;
  if (!platform) throw new Error('No platform client');
  // Another device may have changed the list since.
  const professions = edit && withChanges(professionsOf((await platform.me())?.user ?? {}) ?? localProfessions(), edit);
  if (!sameAccount()) return;
  const changes = { ...details, ...(professions && { professions }) };
  const saved = await withSecondTry(() => platform.saveProfile(changes));
  if (!sameAccount()) return;
  saves++;
  const next = { ...changes, ...saved };
  if (isText(next.name)) state.userName = next.name;
  takeDetails(Object.fromEntries(Object.keys(details).map((name) => [name, next[name as keyof typeof next]])));
  if (professions) keepProfessions(cleanProfessionList(next.professions), 'account');
  save();
}

function takeDetails(known: Partial<AccountProfile>): void {
  const next: Partial<Pick<AppState, 'birthDate' | 'isStudent' | 'workHours'>> = {};
  if (Object.hasOwn(known, 'birthDate')) next.birthDate = textOf(known.birthDate);
  if (Object.hasOwn(known, 'workHours')) next.workHours = textOf(known.workHours);
  if (Object.hasOwn(known, 'isStudent')) next.isStudent = typeof known.isStudent === 'boolean' ? known.isStudent : null;
  const changed = Object.entries(next).some(([name, value]) => state[name as keyof typeof next] !== value);
  if (!changed) return;
  Object.assign(state, next);
  save();
}

/** Nothing where the account says nothing about them. */
function professionsOf({ professions, profession }: Partial<AccountProfile>): string[] | undefined {
  if (Array.isArray(professions)) return cleanProfessionList(professions);
  return isFilled(profession?.trim()) ? cleanProfessionList([profession, ...localProfessions()]) : undefined;
}

/** The newest list with what was added and removed; where nobody else has changed it, the edited one, order and all. */
function withChanges(newest: string[], { before, after }: ProfessionsEdit): string[] {
  if (isSame(newest, before)) return after;
  const kept = newest.filter((name) => after.includes(name) || !before.includes(name));
  return cleanProfessionList([...kept, ...after.filter((name) => !before.includes(name))]);
}

function isSame(one: string[], other: string[]): boolean {
  return one.length === other.length && one.every((name, place) => name === other[place]);
}
