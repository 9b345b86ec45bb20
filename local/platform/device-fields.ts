import type { OnPlatform } from '../../src/platform/endpoints/records';
import type { Fields } from './collection';

/** What the platform gives a record itself. */
const OWN = ['id', 'serverId', 'createdAt'];

/**
 * The fields of a kind of record that the device keeps too, each taken by the device's own rule for it. `without` names
 * those that the platform has no use for.
 */
export function deviceFields<Kept extends object, Left extends keyof Kept = never>(
  normalize: (value: unknown) => Kept,
  ...without: Left[]
): Fields<Omit<OnPlatform<Kept>, Left>> {
  const names = Object.keys(normalize({})).filter((name) => !OWN.includes(name) && !without.includes(name as Left));
  const readers = names.map((name) => [name, (value: unknown) => Reflect.get(normalize({ [name]: value }), name)]);
  return Object.fromEntries(readers);
}
