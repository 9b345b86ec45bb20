import { type AnyRecord, isRecord } from '../util/record';

/** What a map must hold to be adopted; the codes tell its author what is wrong. */
interface Checks<Counts> {
  /** The member that lists the entries. */
  list: string;
  /** What one of them is called in the codes. */
  entry: string;
  /** The member that names an entry, each name once, and the code of an entry without one. */
  key: string;
  unnamed: string;
  repeated: string;
  /** The codes of an entry, each with what a sound one passes. */
  rules: readonly (readonly [code: string, isSound: (entry: AnyRecord) => boolean])[];
  adopt: (map: AnyRecord, entries: AnyRecord[]) => Counts;
  /** The counts of a rejected map. */
  none: Counts;
}

type MapResult<Counts> = Counts & { ok: boolean; errors: string[] };

/**
 * Reads a map from an address, or takes it as it is, and adopts it whole or not at all. A map given as a record is
 * adopted during the call.
 */
export function loadMap<Counts>(source: unknown, checks: Checks<Counts>): Promise<MapResult<Counts>> {
  if (typeof source !== 'string') return Promise.resolve(adoptChecked(source, checks));
  if (typeof fetch !== 'function') return Promise.resolve(rejected(['fetch-unavailable'], checks));
  return fetchJson(source).then(
    (map) => adoptChecked(map, checks),
    (error) => rejected([`map-load-failed:${error.message}`], checks),
  );
}

export async function fetchJson(address: string): Promise<unknown> {
  const reply = await fetch(address);
  if (!reply.ok) throw new Error(`map-http-${reply.status}`);
  return reply.json();
}

function adoptChecked<Counts>(map: unknown, checks: Checks<Counts>): MapResult<Counts> {
  if (!isRecord(map)) return rejected(['map-not-object'], checks);
  const errors = map.schemaVersion === 1 ? [] : ['bad-schema-version'];
  const entries = map[checks.list];
  if (!Array.isArray(entries)) return rejected([...errors, `${checks.list}-not-array`], checks);
  errors.push(...faultsOf(entries, checks));
  if (errors.length > 0) return rejected(errors, checks);
  return { ...checks.adopt(map, entries), ok: true, errors };
}

function faultsOf(entries: unknown[], { entry: word, key, unnamed, repeated, rules }: Checks<unknown>): string[] {
  const names = new Set<unknown>();
  return entries.flatMap((entry, place) => {
    if (!isRecord(entry)) return [`${word}-${place}-not-object`];
    const name = entry[key];
    const faults = typeof name === 'string' && name ? [] : [`${word}-${place}-${unnamed}`];
    if (names.has(name) && faults.length === 0) faults.push(`${repeated}:${name}`);
    names.add(name);
    const broken = rules.filter(([, isSound]) => !isSound(entry));
    return [...faults, ...broken.map(([code]) => `${word}-${name || place}-${code}`)];
  });
}

function rejected<Counts>(errors: string[], { none }: Checks<Counts>): MapResult<Counts> {
  return { ...none, ok: false, errors };
}
