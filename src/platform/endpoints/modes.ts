/*
 * Reads and changes the current mode, the saved places and the recipes. Changes are told apart by
 * the body, not by the address.
 */
import { given, path } from '../path';
import { post, read, slowPost } from '../request';
import type { BilingualText, Draft } from './records';

/** The mode that suits where the user is, their places, and their own recipes. */
export const modes = {
  fetchModes: () => read<ModesRecord>('/api/vorla/modes'),
  saveModes: (change: ModesChange) => slowPost<ModesRecord>('/api/vorla/modes', change),

  // True is sent as 1; false or a missing argument reaches `given` unchanged.
  fetchRecipes: (quickOnly?: boolean) =>
    read<{ recipes: Recipe[] }>(path`/api/vorla/recipes${given({ quick: quickOnly && 1 })}`),
  // Shares its address with the deletion below, so the body has to carry the `action`.
  saveRecipe: (recipe: Draft<Recipe>) => post<{ recipe: Recipe }>('/api/vorla/recipes', { action: 'add', ...recipe }),
  deleteRecipe: (id: number) => post('/api/vorla/recipes', { action: 'delete', id }),
};

export type PlaceMode = 'home' | 'work' | 'university' | 'mosque' | 'church' | 'market';

export interface ModesRecord {
  currentMode: 'general' | PlaceMode;
  places: ModePlace[];
  /** Requests that suit the user's profession. */
  actions: Partial<BilingualText>[];
}

export interface ModePlace {
  id: number;
  /** The user's name for it. */
  label: string;
  mode: PlaceMode;
}

/**
 * One change per request. The literal `consent: true` means that typed code can't add a place
 * without stating the consent.
 */
export type ModesChange =
  | { currentMode: ModesRecord['currentMode'] }
  | { action: 'addPlace'; label: string; mode: PlaceMode; consent: true }
  | { action: 'checkIn' | 'deletePlace'; id: number };

export interface Recipe {
  id: number;
  name: string;
  ingredients: string;
  steps: string;
  quick: boolean;
}
