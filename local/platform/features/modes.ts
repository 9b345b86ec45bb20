/*
 * Keeps an account's current mode, its places and its recipes. One POST route both edits places
 * and switches the mode, and each branch ends in modesOf, so the caller gets the whole state back
 * after a change. A place carries a mode of its own, which checking in copies to the current mode.
 */
import type { ModePlace, ModesRecord, Recipe } from '../../../src/platform/endpoints/modes';
import { addingOrDeleting } from '../collection';
import { type Asked, type Feature, get, post } from '../feature';
import { flag, needed, oneOf, readFields, trimmed, written } from '../fields';
import { single, table } from '../records';
import { Refusal } from '../refusal';
import { knownProfession } from './profession-catalogue';
import { professionOf } from './profile';

/**
 * 'general' is left out on purpose: it can be the current mode, but no place can be saved with it.
 */
const PLACE_MODES = ['home', 'work', 'university', 'mosque', 'church', 'market'] as const;

const current = single('mode', () => ({ mode: 'general' as ModesRecord['currentMode'] }));
const places = table<ModePlace>('places');
const recipes = table<Recipe>('recipes');

/** The mode that suits where the user is, their places, and their own recipes. */
export const modeFeatures: Feature[] = [
  get<ModesRecord>('/api/vorla/modes', modesOf),
  post<ModesRecord>('/api/vorla/modes', (asked) => {
    const { mine, my, body } = asked;
    const { action, currentMode, id } = readFields(body, {
      action: oneOf(['addPlace', 'checkIn', 'deletePlace'], undefined),
      currentMode: oneOf(['general', ...PLACE_MODES], undefined),
      id: (value) => value,
    });
    if (action === 'addPlace') {
      const place = readFields(body, { label: needed(written), mode: needed(oneOf(PLACE_MODES, undefined)) });
      // Consent is read before the add, so a refusal leaves the table untouched.
      if (!readFields(body, { consent: flag }).consent)
        throw new Refusal(400, 'يُحفظ المكان بموافقتك فقط', 'A place is kept only if you agree');
      mine(places).add(place);
    } else if (action === 'deletePlace') {
      mine(places).remove(id);
    } else {
      // Checking in takes the mode from the stored place and ignores any currentMode in the body;
      // without an action the body's currentMode counts. Either value passes through needed, just
      // as a required field would.
      my(current).mode = needed(() => (action === 'checkIn' ? mine(places).get(id).mode : currentMode))(
        body,
        'currentMode',
      );
    }
    return modesOf(asked);
  }),

  get<{ recipes: Recipe[] }>('/api/vorla/recipes', ({ mine, query }) => ({
    recipes: mine(recipes)
      .all()
      .filter(({ quick }) => quick || query.get('quick') !== '1'),
  })),
  addingOrDeleting({
    table: recipes,
    path: '/api/vorla/recipes',
    item: 'recipe',
    fields: { name: needed(trimmed(120)), ingredients: trimmed(2000), steps: trimmed(4000), quick: flag },
  }),
];

/**
 * A profession that the catalogue doesn't know gives an empty list of actions, not an error.
 */
function modesOf(asked: Asked): ModesRecord {
  return {
    currentMode: asked.my(current).mode,
    places: asked.mine(places).all(),
    actions: knownProfession(professionOf(asked))?.prompts ?? [],
  };
}
