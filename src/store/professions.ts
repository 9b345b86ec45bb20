import { textOf, textsOf } from '../util/text';
import { state } from './live-state';
import { save } from './persistence';

export const PROFESSIONS_KEPT = 10;

export function cleanProfessionList(list: unknown): string[] {
  const names = textsOf(list).map((name) => name.trim());
  return [...new Set(names.filter(Boolean))].slice(0, PROFESSIONS_KEPT);
}

/** The professions that this device knows of; the first one also stands by itself. */
export function localProfessions(): string[] {
  const professions = cleanProfessionList(state.professions);
  return professions.length ? professions : cleanProfessionList([textOf(state.profession)]);
}

/** Keeps the list, with a note where it comes from: the account is never offered its own. */
export function keepProfessions(professions: string[], from?: 'account'): void {
  const [profession = ''] = professions;
  Object.assign(state, { professions, profession, professionsFrom: profession ? from : undefined });
  save();
}
