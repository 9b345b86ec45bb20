import { isNumber } from '../../../../src/util/number';
import { isRecord } from '../../../../src/util/record';
import { isText } from '../../../../src/util/text';
import { ammanDay, isClockTime, parseDay } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import { Refusal } from '../../refusal';
import type { Taken, Wish } from '../deeds/deed';
import { deeds } from '../deeds/table';
import type { Texts } from '../told';

/*
 * The deeds as a language model calls them. What it gives is checked like anything from outside.
 */

type Takes = Record<string, Taken>;

const MOST_LETTERS = 200;
const MOST_ENTRIES = 30;
/** Servers read the formats of a schema in different ways. */
const FORMATS = { date: ', YYYY-MM-DD', time: ', HH:MM of 24 hours', period: ', YYYY-MM or YYYY-MM-DD' };

const forModel = deeds.filter(({ removes }) => !removes);

export const tools = forModel.map(({ name, about, takes }) => ({
  type: 'function',
  function: { name, description: about, parameters: schemaOf(takes) },
}));

function schemaOf(takes: Takes): object {
  const names = Object.keys(takes);
  return {
    type: 'object',
    properties: Object.fromEntries(names.map((name) => [name, typeOf(takes[name] as Taken)])),
    required: names.filter((name) => !mayLack(takes[name] as Taken)),
  };
}

function typeOf({ description, type, enum: allowed, format, entry }: Taken): object {
  return {
    description: format ? description + FORMATS[format] : description,
    type,
    ...(allowed && { enum: allowed }),
    ...(entry && { items: schemaOf(entry) }),
  };
}

function mayLack(taken: Taken): boolean {
  return taken.optional === true || taken.default !== undefined;
}

/** What holds where nobody says anything of it. */
export function defaultOf(taken: Taken): string | number | undefined {
  return taken.default === 'today' ? ammanDay() : taken.default;
}

/** What people write for each deed that a model can't call. */
export function sentencesOfDeeds(hasTools: boolean): { about: string; sentence: Texts }[] {
  return deeds
    .filter((deed) => deed.removes || (!hasTools && forModel.includes(deed)))
    .map(({ about, takes, sentence }) => ({ about, sentence: sentence(exampleOf(takes) as never) }));
}

function exampleOf(takes: Takes): object {
  const needed = Object.entries(takes).filter(([, { optional }]) => !optional);
  return Object.fromEntries(needed.map(([name, taken]) => [name, exampleValue(taken)]));
}

function exampleValue(taken: Taken): unknown {
  if (taken.entry) return [exampleOf(taken.entry)];
  const today = ammanDay();
  const values = { date: dayAfter(today, 1), time: '21:00', period: today.slice(0, 7) };
  const text = taken.format ? values[taken.format] : '…';
  return defaultOf(taken) ?? taken.enum?.[0] ?? (taken.type === 'number' ? 3 : text);
}

/** What the model asks for, or what is wrong with it, in words for the model. */
export function wishOf(name: string, given: unknown): Wish | string {
  const deed = forModel.find((deed) => deed.name === name);
  if (!deed) return `There is no tool ${name}.`;
  try {
    return { deed, given: checked(deed.takes, given, 'the arguments') };
  } catch (error) {
    if (error instanceof Refusal) return error.message;
    throw error;
  }
}

function checked(takes: Takes, given: unknown, name: string): object {
  if (!isRecord(given)) throw new Refusal(422, `Give ${name} as an object.`);
  const fields = Object.entries(takes).map(([field, taken]) => [field, checkedValue(taken, given[field], field)]);
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined));
}

function checkedValue(taken: Taken, value: unknown, name: string): unknown {
  // Many models fill in what they could leave out.
  if (value === undefined || value === null || value === '') {
    if (!mayLack(taken)) throw new Refusal(422, `${name} is missing. Ask the user for it.`);
    return defaultOf(taken);
  }
  const { entry } = taken;
  if (entry) {
    if (!Array.isArray(value) || !value.length || value.length > MOST_ENTRIES)
      throw new Refusal(422, `${name} has to be a list of 1 to ${MOST_ENTRIES}.`);
    return value.map((one) => checked(entry, one, `each of ${name}`));
  }
  // Small models write numbers as texts.
  const read = taken.type === 'number' && isText(value) ? Number(value) : value;
  if (!fits(taken, read)) throw new Refusal(422, `${name} doesn't fit: ${JSON.stringify(typeOf(taken))}`);
  return read;
}

function fits({ type, enum: allowed, format }: Taken, value: unknown): boolean {
  if (type === 'number') return isNumber(value) && value > 0;
  if (!isText(value) || value.length > MOST_LETTERS) return false;
  if (format === 'time') return isClockTime(value);
  if (format) return parseDay(format === 'period' && value.length === 7 ? `${value}-01` : value) !== undefined;
  return !allowed || allowed.includes(value);
}
