import type { MeResponse } from '../../../src/platform/session';
import { TEXT_DIALECT_IDS, type TextDialectId } from '../../../src/store/app-state';
import { recordsOf } from '../../../src/util/record';
import { type Asked, type Feature, get, patch } from '../feature';
import { day, needed, oneOf, orNull, type Reader, readChanges, readFields, texts, trimmed } from '../fields';
import { single } from '../records';
import { Refusal } from '../refusal';

const PROFESSIONS = 10;
const WORKSPACES = 50;
export const USUAL_DIALECT = 'jordanian';

interface Profile {
  professions: string[];
  birthDate: string | null;
  isStudent: boolean | null;
  workHours: string | null;
  dialect?: TextDialectId;
  workspaces: { id: string; name: string; createdAt: string }[];
  wipeProtection: boolean;
}

const profile = single<Profile>('profile', () => ({
  professions: [],
  birthDate: null,
  isStudent: null,
  workHours: null,
  workspaces: [],
  wipeProtection: true,
}));

/** Who the account belongs to. `ai` is how the platform's language model is set up. */
export function profileFeatures(ai: MeResponse['ai']): Feature[] {
  return [
    get<MeResponse>('/api/auth/me', (asked) => ({ user: userOf(asked), ai })),
    patch<NonNullable<MeResponse['user']>>('/api/auth/profile', (asked) => {
      const { name, profession, ...changes } = readChanges(asked.body, {
        name: needed(trimmed(100)),
        profession: trimmed(80),
        professions: texts(PROFESSIONS, 80),
        birthDate: orNull(needed(day)),
        isStudent: orNull(yesOrNo),
        workHours: orNull(trimmed(80)),
        workspaces,
        wipeProtection: yesOrNo,
      });
      if (name) asked.account.name = name;
      if (profession !== undefined) changes.professions = profession ? [profession] : [];
      Object.assign(asked.my(profile), changes);
      return userOf(asked);
    }),
    patch<{ dialect: TextDialectId }>('/api/vorla/me/dialect', ({ my, body }) =>
      Object.assign(my(profile), readFields(body, { dialect: needed(oneOf(TEXT_DIALECT_IDS, undefined)) })),
    ),
  ];
}

/** The first of the account's professions, or an empty text. */
export function professionOf({ my }: Pick<Asked, 'my'>): string {
  return my(profile).professions[0] ?? '';
}

export function workHoursOf({ my }: Pick<Asked, 'my'>): string {
  return my(profile).workHours ?? '';
}

/** In which the account wants to be answered in Arabic. */
export function dialectOf({ my }: Pick<Asked, 'my'>): TextDialectId {
  return my(profile).dialect ?? USUAL_DIALECT;
}

function userOf(asked: Asked) {
  const { id, name, email, role } = asked.account;
  return { id, name, email, role, ...asked.my(profile), profession: professionOf(asked) };
}

const yesOrNo: Reader<boolean> = (value, name) => {
  if (typeof value !== 'boolean') throw new Refusal(400, `«${name}» نعم أو لا`, `“${name}” is yes or no`);
  return value;
};

const workspaces: Reader<Profile['workspaces']> = (value) =>
  recordsOf(value)
    .slice(0, WORKSPACES)
    .map((workspace) =>
      readFields(workspace, { id: needed(trimmed(128)), name: needed(trimmed(40)), createdAt: trimmed(40) }),
    );
