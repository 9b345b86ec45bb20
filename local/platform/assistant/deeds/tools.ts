import { isNumber } from '../../../../src/util/number';
import { isRecord } from '../../../../src/util/record';
import { isText } from '../../../../src/util/text';
import { ammanDay, isClockTime, parseDay } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import type { Texts } from '../told';
import type { Taken, Wish } from './deed';
import { families } from './table';

/*
 * The deeds as a language model calls them. What it gives is checked like anything from outside.
 */

type Takes = Record<string, Taken>;

const MOST_LETTERS = 200;
const MOST_ENTRIES = 30;

const forModel = families
  .filter(({ isForModel }) => !isForModel)
  .flatMap(({ deeds }) => deeds.filter(({ removes }) => !removes));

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

function typeOf(taken: Taken): object {
  const { description, type } = taken;
  if (taken.type === 'array') return { description, type, items: schemaOf(taken.entry) };
  return { description, type, ...('enum' in taken && { enum: taken.enum }) };
}

function mayLack(taken: Taken): boolean {
  return taken.optional === true || 'default' in taken;
}

/** What people write for each of them, to a model that can call nothing. */
export function sentencesOfDeeds(): { about: string; sentence: Texts }[] {
  return forModel.map(({ about, takes, sentence }) => ({ about, sentence: sentence(exampleOf(takes) as never) }));
}

function exampleOf(takes: Takes): object {
  const needed = Object.entries(takes).filter(([, { optional }]) => !optional);
  return Object.fromEntries(needed.map(([name, taken]) => [name, exampleValue(taken)]));
}

function exampleValue(taken: Taken): unknown {
  if (taken.type === 'array') return [exampleOf(taken.entry)];
  if (taken.type !== 'string') return taken.type === 'number' ? 3 : true;
  if ('enum' in taken) return taken.enum[0];
  return { date: dayAfter(ammanDay(), 1), time: '09:00', text: '…' }[taken.format ?? 'text'];
}

/** What the model asks for, or what is wrong with it, in words for the model. */
export function wishOf(name: string, given: unknown): Wish | string {
  const deed = forModel.find((deed) => deed.name === name);
  if (!deed) return `There is no tool ${name}.`;
  try {
    return { deed, given: checked(deed.takes, given, 'the arguments') };
  } catch (error) {
    if (error instanceof Misfit) return error.message;
    throw error;
  }
}

class Misfit extends Error {}

function checked(takes: Takes, given: unknown, name: string): object {
  if (!isRecord(given)) throw new Misfit(`Give ${name} as an object.`);
  const fields = Object.entries(takes).map(([field, taken]) => [field, checkedValue(taken, given[field], field)]);
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined));
}

function checkedValue(taken: Taken, value: unknown, name: string): unknown {
  // Many models fill in what they could leave out.
  if (value === undefined || value === null || value === '') {
    if (!mayLack(taken)) throw new Misfit(`${name} is missing. Ask the user for it.`);
    return 'default' in taken ? taken.default : undefined;
  }
  if (taken.type === 'array') {
    if (!Array.isArray(value) || !value.length || value.length > MOST_ENTRIES)
      throw new Misfit(`${name} has to be a list of 1 to ${MOST_ENTRIES}.`);
    return value.map((entry) => checked(taken.entry, entry, `each of ${name}`));
  }
  if (!fits(taken, value)) throw new Misfit(`${name} doesn't fit: ${JSON.stringify(typeOf(taken))}`);
  return value;
}

function fits(taken: Exclude<Taken, { type: 'array' }>, value: unknown): boolean {
  if (taken.type === 'boolean') return typeof value === 'boolean';
  if (taken.type === 'number') return isNumber(value) && value > 0;
  if (!isText(value) || value.length > MOST_LETTERS) return false;
  if ('enum' in taken) return taken.enum.includes(value);
  if (taken.format === 'date') return parseDay(value) !== undefined;
  return taken.format === 'time' ? isClockTime(value) : true;
}
