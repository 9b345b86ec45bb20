import { repeat } from 'lit-html/directives/repeat.js';
import { sizeOrNull } from '../../store/records/fields';
import { isEitherAmount, typedAmount } from '../../util/number';
import { withoutUnseen } from '../../util/text';
import { exactClockTime, parseDay, typedClockTime } from '../../util/time';
import type { TextKey } from '../strings';
import { wantedByAmman } from './by-amman';
import { checkBoxes, SEVERAL, tickBox } from './check-boxes';
import { type Field, field, meantIn, tooLong } from './field';
import { t, type Wording, worded } from './language';
import { toastIfUnsaved, toastNote, type Withdraw } from './toast';

/** What a field gives for a text that it does not take. */
export const REFUSED = Symbol('refused');

/** What is typed into a record's form waits on the device until it is saved, which no password and no PIN may. */
type KeptType = Exclude<Field['type'], 'password' | 'pin'>;

/** A field of a record's form: how it looks, and what is meant by the text in it. */
export interface FormField<Value> {
  label: Wording;
  type: KeptType;
  options?: () => Choice[];
  /** Any number of the options may be chosen. */
  several?: true;
  /** A box to be ticked, in place of a text. */
  tick?: true;
  hint?: TextKey;
  placeholder?: TextKey;
  /** What is wrong with a text of which the record would keep only a part. */
  excess?: ((text: string) => Wording | undefined) | undefined;
  wide?: boolean;
  asTyped?: true;
  /** What the user reads when the text is not taken; with null, nothing. */
  wrong: TextKey | null;
  /** What the field says of itself then. */
  wants?: Wording;
  read: (typed: string) => Value | typeof REFUSED;
  held?: Held<Value>;
}

interface Choice {
  value: string;
  label: string;
}

/** What a field holds beside a text. It waits until it is saved, also while the room is closed. */
export interface Held<Value> {
  view: (id: string, redraw: () => void) => unknown;
  /** Holds a save back until the field is whole, and stops it when it can't be. */
  whole?: () => Promise<unknown> | undefined;
  /** Leaves the field, which may hold something newer by now. */
  drop: (saved: Value) => void;
  /** Takes each save, as the function that `keepTyped` gives. */
  leavesWith: (save: Promise<unknown>) => void;
}

interface Looks {
  hint?: TextKey;
  placeholder?: TextKey;
  wrong?: TextKey | null;
  /** Where `wrong` only says that nothing came of it. */
  wants?: Wording;
}

interface TextLooks extends Looks {
  required?: boolean;
  /**
   * How much of the text its record keeps, by the record's `limits`. More is refused: an input's own `maxlength` would cut
   * what is pasted before anybody looks.
   */
  maxLength?: number;
  /** What the text is, where it is not just words. */
  type?: 'barcode' | 'figures' | 'link';
  wide?: boolean;
  /** With the white space around it. */
  asTyped?: true;
}

/** Looks of a text that must be there, where `wrong` only says that nothing came of it. */
export function needed(wrong: TextKey) {
  return { required: true, wrong, wants: 'required' } as const;
}

/** A text, trimmed unless it goes out as typed. */
export function textField(label: TextKey, { type, ...looks }: TextLooks = {}) {
  return anyText(label, type ?? 'text', looks);
}

export function longField(label: TextKey, looks: TextLooks = {}) {
  return anyText(label, 'long', looks);
}

function anyText(
  label: TextKey,
  type: KeptType,
  { required = false, maxLength, wide = false, asTyped, ...looks }: TextLooks,
) {
  const field = formField(label, type, looks, (typed) => (required && !withoutUnseen(typed) ? REFUSED : typed));
  const excess = maxLength === undefined ? undefined : (text: string) => tooLong(text, maxLength);
  return { ...field, wide, excess, ...(asTyped && { asTyped }) };
}

/** A real day as YYYY-MM-DD, or an empty text. */
export function dateField(label: TextKey, { required = false, ...looks }: Looks & { required?: boolean } = {}) {
  const isTaken = (typed: string) => (typed ? parseDay(typed) !== undefined : !required);
  return formField(label, 'date', looks, (typed) => (isTaken(typed) ? typed : REFUSED), 'attRecBadDate');
}

/** A time of the day as HH:MM, or an empty text. */
export function timeField(label: Wording, looks: Looks = {}) {
  return formField(label, 'time', looks, (typed) => typed);
}

/** A time of the day as HH:MM, which people type without a picker, or an empty text. */
export function typedTime(label: Wording, looks: Looks = {}) {
  const read = (typed: string) => (typed ? exactClockTime(typed) : '') ?? REFUSED;
  return formField(label, 'figures', { wants: 'wantsTime', ...looks }, read);
}

/** The time of a daily reminder, for which 8:00 is in the morning. */
export function reminderTime(label: TextKey, looks: Looks) {
  const read = (typed: string) => typedClockTime(typed) ?? REFUSED;
  return formField(wantedByAmman(label), 'figures', { wants: 'wantsTime', ...looks }, read);
}

/** A text of one form, such as a link. */
export function patternField(
  label: TextKey,
  pattern: RegExp,
  { type = 'text', ...looks }: Looks & { type?: KeptType } = {},
) {
  return formField(label, type, looks, (typed) => (pattern.test(typed) ? typed : REFUSED));
}

/** A text from which something is made; `read` gives undefined for one that it does not take. */
export function meantField<Value>(
  label: TextKey,
  type: KeptType,
  read: (typed: string) => Value | undefined,
  looks: Looks = {},
) {
  return formField(label, type, looks, (typed): Value | typeof REFUSED => {
    const value = read(typed);
    return value === undefined ? REFUSED : value;
  });
}

interface Limits extends Looks {
  most?: number;
  above?: number;
}

/** A number that must be there. */
export function amountField(label: TextKey, limits: Limits = {}) {
  return formField(label, 'amount', limits, (typed) => typedWithin(typed, limits) ?? REFUSED, wantsWithin(limits));
}

/** A number, or null when nothing is typed. */
export function optionalAmount(label: TextKey, limits: Limits = {}) {
  return formField(label, 'amount', limits, (typed) => typedWithin(typed, limits), wantsWithin(limits));
}

/** A number that may be left out; a negative one counts as none. The record keeps it within its limits. */
export function looseAmount(label: TextKey, looks: Looks = {}) {
  const read = (typed: string) => {
    const amount = typedAmount(typed);
    return amount === undefined ? REFUSED : sizeOrNull(amount);
  };
  return formField(label, 'amount', { wrong: 'wantsNumber', ...looks }, read);
}

/** One of several values, each with the text that names it; the first is chosen at the start. */
export function choiceField<Value extends string>(
  label: FormField<Value>['label'],
  names: Record<Value, TextKey>,
  looks: Looks = {},
) {
  const chosen = (typed: string) => (Object.hasOwn(names, typed) ? (typed as Value) : REFUSED);
  return { ...formField(label, 'text', looks, chosen), options: () => choicesOf(names) };
}

/** A check box for each of several values, of which one at least must be ticked. Gives which are. */
export function checksField<Value extends string>(label: TextKey, names: Record<Value, TextKey>, looks: Looks = {}) {
  const ticked = (typed: string) => {
    const values = typed.split(SEVERAL);
    const entries = Object.keys(names).map((value) => [value, values.includes(value)]);
    return typed ? (Object.fromEntries(entries) as Record<Value, boolean>) : REFUSED;
  };
  const field = formField(label, 'text', looks, ticked, 'wantsChoice');
  return { ...field, options: () => choicesOf(names), several: true as const };
}

/** Yes or no. */
export function tickField(label: TextKey, { required = false, ...looks }: Looks & { required?: boolean } = {}) {
  const ticked = (typed: string) => (required && !typed ? REFUSED : typed !== '');
  return { ...formField(label, 'text', looks, ticked), tick: true as const };
}

function choicesOf(names: Record<string, TextKey>): Choice[] {
  return Object.entries(names).map(([value, name]) => ({ value, label: t(name) }));
}

/** One of several records that have names of their own, by its number. It can't be left open where there are none. */
export function pickField(label: TextKey, choices: Choice[]) {
  return { ...formField(label, 'text', {}, (typed) => (typed ? Number(typed) : REFUSED)), options: () => choices };
}

function formField<Value>(
  label: FormField<Value>['label'],
  type: KeptType,
  { wrong, wants, ...looks }: Looks,
  read: (typed: string) => Value | typeof REFUSED,
  wantsUsually: Wording = 'required',
): FormField<Value> {
  return {
    label,
    type,
    wrong: wrong === undefined ? 'required' : wrong,
    wants: wants ?? wrong ?? wantsUsually,
    read,
    ...looks,
  };
}

function wantsWithin({ above, most }: Limits): Wording {
  if (above === 0) return 'wantsAboveZero';
  return most === undefined ? 'wantsNumber' : upTo(most);
}

/** What a field says that takes no more than so much. */
export function upTo(most: number): Wording {
  return () => t('wantsUpTo', { m: most });
}

function typedWithin(typed: string, { most = Number.MAX_VALUE, above }: Limits): number | null | typeof REFUSED {
  const amount = typedAmount(typed);
  if (amount === null) return null;
  const fits = amount !== undefined && amount >= 0 && amount <= most && (above === undefined || amount > above);
  return fits ? amount : REFUSED;
}

/** The fields of a form by their ids in the page. */
// biome-ignore lint/suspicious/noExplicitAny: each field has a value of its own kind.
export type FormFields = Record<string, FormField<any>>;
export type Values<Fields extends FormFields> = {
  [Id in keyof Fields]: Exclude<ReturnType<Fields[Id]['read']>, typeof REFUSED>;
};

/** What stands in the fields, by their ids. */
export type Typed = Record<string, string>;

interface Drawing {
  start?: Typed;
  /** The title of the form. */
  title?: string;
  /** The id of a field in the page, where its name alone would not do. */
  idOf?: (name: string) => string;
  /** For fields that hold more than a text. */
  redraw?: () => void;
}

export function drawFields(
  fields: FormFields,
  { start = {}, title, idOf = (name) => name, redraw = () => {} }: Drawing = {},
): unknown {
  const draw = ([name, rules]: [string, FormFields[string]]) => {
    const { label, type, options, several, tick, hint, placeholder, wide, held } = rules;
    const id = idOf(name);
    if (held) return held.view(id, redraw);
    const control = several ? checkBoxes : tick ? tickBox : field;
    const called = worded(label);
    return control({
      id,
      name,
      label: called,
      quiet: called === title,
      ...(type && { type }),
      ...(options && { options: options() }),
      ...(hint && { hint: t(hint) }),
      ...(placeholder && { placeholder: t(placeholder) }),
      wide,
      start: start[name] ?? '',
    });
  };
  // What is typed belongs to its field, also when another one comes or goes before it.
  return repeat(Object.entries(fields), ([name]) => name, draw);
}

export function typedIn(form: HTMLFormElement): Typed {
  const typed = new FormData(form);
  return Object.fromEntries([...typed.keys()].map((id) => [id, typed.getAll(id).join(SEVERAL)]));
}

/** Puts texts into the fields again. */
export function typeInto(form: HTMLFormElement, texts: Typed): void {
  for (const [name, text] of Object.entries(texts)) {
    const input = form.elements.namedItem(name);
    if (isTickBox(input)) input.checked = text !== '';
    // What was written into a field no longer follows its start value, such as the day of today.
    else if (input && 'value' in input && input.value !== text) input.value = text;
    // What was chosen may have left the list since.
    if (input instanceof HTMLSelectElement && input.selectedIndex < 0) input.selectedIndex = 0;
  }
}

/** One that stands alone; boxes that share a name are a list to their form. */
export function isTickBox(input: unknown): input is HTMLInputElement {
  return input instanceof HTMLInputElement && input.type === 'checkbox';
}

/** A field whose text is not taken. */
export interface Refused<Name = string> {
  refused: Name;
  /** In place of what the field itself says of such a text. */
  wrong?: Wording;
  wants?: Wording;
}

/**
 * The values of a filled-in form, or the first field whose text is not taken. What a record holds already, and nobody
 * has changed, is taken at any length: `stored` has those texts.
 */
export function readFields<Fields extends FormFields>(
  fields: Fields,
  form: HTMLFormElement,
  stored: Typed = {},
): { values: Values<Fields> } | Refused<keyof Fields & string> {
  const typed = typedIn(form);
  const values: Record<string, unknown> = {};
  for (const [id, { read, type, excess, asTyped, wrong, wants }] of Object.entries(fields)) {
    const input = form.elements.namedItem(id);
    // A half-typed date reads as an empty one.
    const isBroken = input instanceof HTMLInputElement && input.validity.badInput;
    const whole = typed[id] ?? '';
    const text = asTyped ? whole : meantIn(type, whole);
    const tooMuch = whole === stored[id] ? undefined : excess?.(text);
    if (tooMuch) return { refused: id, wrong: tooMuch };
    const value = isBroken ? REFUSED : read(text);
    if (value === REFUSED) {
      // That a field is required is only true of an empty one.
      const isEmpty = text === '' && !isBroken;
      return { refused: id, ...(wrong === 'required' && !isEmpty && wants && { wrong: wants }) };
    }
    values[id] = value;
  }
  return { values: values as Values<Fields> };
}

let amountsNoted: Withdraw | undefined;

/** After a save: some write 2,250 for two and a quarter, so the toast says as what it was taken. */
export async function noteAmounts(fields: FormFields, typed: Typed): Promise<void> {
  // What it said of the entry before would be read of this one.
  amountsNoted?.();
  const unsure = Object.keys(fields).filter(
    (name) => fields[name]?.type === 'amount' && isEitherAmount(typed[name] ?? ''),
  );
  const amounts = unsure.map((name) => typedAmount(typed[name] ?? ''));
  if (!amounts.length || !(await toastIfUnsaved())) return;
  amountsNoted = toastNote(t('amountTaken', { amount: amounts.join(' · ') }));
}
