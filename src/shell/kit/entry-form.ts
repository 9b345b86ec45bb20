import { html, nothing, type TemplateResult } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { accountMark } from '../../store/account';
import { keepTyped } from '../../store/kept-typed';
import { isInCharge } from '../../store/page-in-charge';
import { isOutdated } from '../../util/refusal';
import type { TextKey } from '../strings';
import { act, KnownFailure } from './account/act';
import { type Doubt, type MadeIn, makingOnce } from './account/lost-answer';
import { onReadAgain, openingMark } from './account/opening-reads';
import { noteFailure, takeBackFailure } from './account/told-failure';
import { busy } from './busy';
import { refuse, refuseNothing } from './field';
import { folding } from './folding';
import {
  drawFields,
  type FormFields,
  isTickBox,
  noteAmounts,
  type Refused,
  readFields,
  type Typed,
  typedIn,
  typeInto,
  type Values,
} from './form-fields';
import type { IconName } from './icon';
import { t, type Wording, worded } from './language';
import { toast } from './toast';

/*
 * What a form remembers:
 *
 * | value     | holds                                              | until                                             |
 * |-----------|----------------------------------------------------|---------------------------------------------------|
 * | `kept`    | what was typed, also while the room is closed      | it is saved; what `keeps` names stays             |
 * | `isSaved` | that all of it was saved, and only helps with the  | somebody writes there; its day, until the room is |
 * |           | next entry                                         | opened anew, a day begins or an hour has passed   |
 * | `touched` | the fields written into since the form was sent    | it is sent again                                  |
 * | `filled`  | the texts of the record that is changed here       | another one is put in                             |
 * | `once`    | what may have been saved, though no answer said so | the account shows it, or another record is put in |
 * | `unclear` | the save that is under way, or failed: the account | it was made, or the next try                      |
 * |           | may show it after all                              |                                                   |
 *
 * "Cancel" ends them all, and so does a change of account; what was typed then waits for who wrote it, also when the phone
 * ends the app.
 */

export interface EntryForm<Fields extends FormFields> {
  /** Its label, and its id in the page. */
  button: TextKey;
  /** What opens the form where several stand in one place, such as "Add a meal". Without it, that is `button` too. */
  opener?: TextKey;
  /** The icon there, where the form adds nothing. */
  icon?: IconName;
  /** Where others know its parts by ids of their own; those of the fields are then their names. */
  ids?: { form: string; button: string };
  /** The record that the form belongs to, where each has one of its own. */
  of?: unknown;
  /** Whether the button steps back behind others that matter more. */
  plain?: boolean;
  /** A function where the fields depend on what was read, such as the names to choose from. */
  fields: Fields | (() => Fields);
  /** What the fields hold at first. */
  start?: () => { [Name in keyof Fields]?: string };
  /** What is to be known of all fields together. */
  hint?: TextKey;
  /** Looks at the fields together, and gives what is wrong: a text, or the field that is not taken. */
  check?: (values: Values<Fields>) => TextKey | Refused<keyof Fields & string> | undefined;
  save: Save<Fields>;
  /** Further buttons, with what each of them does with the same fields. */
  more?: { button: TextKey; save: Save<Fields> }[];
  /** The fields that keep their text after a save. */
  keeps?: (keyof Fields)[];
  /** Whether it holds a record of the account. Its text doesn't wait: it would come back as a new one. */
  isOfRecord?: () => boolean;
  /** What else ends with a save that was made, also where its answer got lost. */
  onSaved?: () => void;
  /** Where it is about a record of the account: what is said once another device has deleted that. */
  goneBefore?: () => string | undefined;
}

type Save<Fields extends FormFields> = (values: Values<Fields>) => Promise<unknown> | undefined;

/** What a save took from the fields. */
interface Sent<Fields extends FormFields> {
  typed: Typed;
  /** Also by which button. */
  made: [values: Values<Fields>, button: string | undefined];
  /** Where no answer came. */
  doubt?: Doubt | undefined;
}

interface Surroundings {
  texts: { saved?: TextKey | ((reply: unknown) => Wording); failed: TextKey };
  /** What the account shows of the form's records. It is read anew after each save. */
  source?: MadeIn;
  /** Reads anew what else the form has changed. */
  reload?: () => unknown;
  redraw: () => void;
}

/** A form in a card, which sends what is typed as one change on the account. */
export function entryForm<Fields extends FormFields>(
  form: EntryForm<Fields>,
  { texts, source, reload = source?.load, redraw }: Surroundings,
) {
  const {
    button,
    opener = button,
    icon,
    ids,
    of,
    plain = false,
    start,
    hint,
    check,
    save,
    more = [],
    keeps = [],
    isOfRecord,
    onSaved,
  } = form;
  const ownId = (name: string) => (of === undefined ? name : `${name}-${of}`);
  const id = ids?.form ?? ownId(`${button}Form`);
  const idOf = (name: string) => (ids ? name : `${id}-${name}`);
  const element = () => document.getElementById(id) as HTMLFormElement | null;
  const task = busy(redraw);
  const { open: unfold, ...folded } = folding({ id, opener, icon, redraw });
  const once = source && makingOnce(source);
  let kept: Typed = {};
  let isSaved = false;
  let isSameOpening = openingMark();
  let unclear: Sent<Fields> | undefined;
  let filled: Typed = {};
  const touched = new Set<string>();
  const leavesWith = keepTyped(
    id,
    () => (isSaved || isOfRecord?.() || Object.keys(kept).length === 0 ? undefined : { typed: kept, unclear }),
    (left?: { typed: Typed; unclear?: Sent<Fields> | undefined }) => {
      clear();
      kept = left?.typed ?? {};
      unclear = left?.unclear;
      if (unclear?.doubt) once?.doubt(unclear.made, unclear.doubt);
      write(kept);
    },
  );
  const note = ({ target }: Event) => {
    touched.add((target as HTMLInputElement).name);
    isSaved = false;
    keep();
  };
  const keep = () => {
    const inputs = [...(element()?.elements ?? [])].filter((input) => 'value' in input && 'name' in input);
    const changed = inputs.filter((input) =>
      isTickBox(input) ? input.checked : !('defaultValue' in input) || input.value !== input.defaultValue,
    );
    kept = Object.fromEntries(changed.map(({ name, value }) => [name, String(value)]));
  };
  // The fields are drawn after their form, and some only once another one is filled in.
  const restore = (drawn?: Element) => {
    folded.watch(drawn);
    if (drawn) queueMicrotask(putBack);
  };
  // At once, before a slow account has answered.
  onReadAgain(forgetDay);

  function view(): TemplateResult {
    lookAgain();
    if (!isSameOpening()) queueMicrotask(forgetDay);
    const running = task.isRunning();
    const isFolded = folded.isFolded(!isSaved && Object.keys(kept).length > 0);
    return html`${isFolded ? folded.button() : nothing}
      <form ?hidden=${isFolded} id=${id} class="form entry-form" novalidate ${ref(restore)} @input=${note} @submit=${submit}>
      ${drawFields(fieldsNow(), { start: start?.() as Typed, idOf, redraw })}
      ${hint ? html`<p class="meta">${t(hint)}</p>` : nothing}
      <div class="buttons start">${[{ button }, ...more].map(
        ({ button: label }, place) => html`<button
          id=${(!place && ids?.button) || ownId(label)}
          class="btn ${place || plain ? '' : 'main primary'} ${running ? 'is-disabled' : ''}"
          aria-disabled=${String(running)}
        >${t(label)}</button>`,
      )}</div>
      </form>`;
  }

  function putBack(): void {
    write(kept);
    const isMissing = (name: string) => Object.hasOwn(kept, name) && !element()?.elements.namedItem(name);
    if (!Object.keys(fieldsNow()).some(isMissing)) return;
    redraw();
    write(kept);
  }

  function fieldsNow(): Fields {
    return typeof form.fields === 'function' ? form.fields() : form.fields;
  }

  function submit(event: SubmitEvent): void {
    event.preventDefault();
    if (task.isRunning() || !isInCharge()) return;
    const place = event.currentTarget as HTMLFormElement;
    const fields = fieldsNow();
    const read = readFields(fields, place, { ...(start?.() as Typed), ...filled });
    refuseNothing();
    const refusal = 'refused' in read ? read : check?.(read.values);
    if ('refused' in read || refusal) {
      tellOf(refusal as TextKey | Refused<string>, fields);
      return;
    }
    const typed = typedIn(place);
    const { values } = read;
    const chosen = more.find((other) => ownId(other.button) === event.submitter?.id)?.save ?? save;
    touched.clear();
    const doubt = once?.doubtAbout(textsOf(fields, values));
    const sent: Sent<Fields> = { typed, made: [values, event.submitter?.id], doubt };
    unclear = sent;
    const saved = act(task, {
      send: async () => {
        await makeWhole(fields, values);
        const send = () => chosen(values);
        const request = once && doubt ? once.make(send, doubt, sent.made) : send();
        if (!request) throw new KnownFailure();
        return request;
      },
      done: texts.saved,
      failed: texts.failed,
      after: () => end(sent),
      onAccount: {
        // Without an answer the list was read before.
        read: (error) => isOutdated(error) && source?.load(),
        now: () => choiceGone(fields, typed) ?? form.goneBefore?.(),
      },
    });
    leavesWith(saved);
    for (const { held } of Object.values(fields)) held?.leavesWith(saved);
  }

  /** The account may be read again only after the form had to say that it could not save. */
  function lookAgain(): void {
    if (!unclear || task.isRunning() || !once?.wasMade(unclear.made)) return;
    const sent = unclear;
    queueMicrotask(() => {
      takeBackFailure(task);
      toast(worded(typeof texts.saved === 'function' ? texts.saved(undefined) : (texts.saved ?? 'saved')));
      end(sent);
      leavesWith();
    });
  }

  function end({ typed, made: [values] }: Sent<Fields>): void {
    const fields = fieldsNow();
    unclear = undefined;
    empty(fields, values);
    onSaved?.();
    void noteAmounts(fields, typed);
    void reload?.();
  }

  /** What was chosen may have left the account since the choices were read. */
  function choiceGone(fields: Fields, typed: Typed): string | undefined {
    const now = fieldsNow();
    for (const [name, { options }] of Object.entries(fields)) {
      const chosen = options?.().find(({ value }) => value === typed[name]);
      const isThere = now[name]?.options?.().some(({ value }) => value === chosen?.value);
      if (chosen && !isThere) return t('goneBefore', { name: chosen.label });
    }
    return undefined;
  }

  /** Says what is wrong, and leads to the field that it is about. */
  function tellOf(refusal: TextKey | Refused<string>, fields: Fields): void {
    if (typeof refusal === 'string') {
      noteFailure(toast(t(refusal)), task);
      redraw();
      return;
    }
    const { refused, wrong = fields[refused]?.wrong, wants = refusal.wrong ?? fields[refused]?.wants } = refusal;
    if (wrong) noteFailure(toast(worded(wrong)), task);
    refuse(idOf(refused), wants ?? 'required', redraw);
  }

  /** Waits for what a field still takes in, such as a photo. */
  async function makeWhole(fields: Fields, values: Values<Fields>): Promise<void> {
    const sameAccount = accountMark();
    for (const [name, { held, read }] of Object.entries(fields)) {
      await held?.whole?.();
      if (held) Object.assign(values, { [name]: read('') });
    }
    if (!sameAccount()) throw new KnownFailure();
  }

  /**
   * What was saved leaves the fields; what was written since stays. Who has begun the next entry has seen the day and
   * the name that stand there, so those stay then too.
   */
  function empty(fields: Fields, saved: Values<Fields>): void {
    for (const [name, { held }] of Object.entries(fields)) held?.drop(saved[name]);
    const place = element();
    const now = place ? typedIn(place) : kept;
    const isOther = (name: string) => keeps.includes(name) || !Object.hasOwn(fields, name);
    // What differs from what was sent may also have come from the account since.
    const hasBegun = Object.keys(now).some((name) => !isOther(name) && touched.has(name));
    isSaved = !hasBegun;
    const stays = (name: string) => isOther(name) || touched.has(name) || (hasBegun && hasStart(name));
    kept = Object.fromEntries(Object.entries(now).filter(([name]) => stays(name)));
    if (!place) return;
    place.reset();
    write(kept);
    keep();
  }

  /** The next receipt is mostly of the same day, until somebody comes back later. */
  function forgetDay(): void {
    isSameOpening = openingMark();
    if (!isSaved) return;
    const fields = fieldsNow();
    const isDay = (name: string) => ['date', 'moment'].includes(fields[name]?.type ?? '');
    kept = Object.fromEntries(Object.entries(kept).filter(([name]) => !isDay(name)));
    // What was written into a field would no longer follow its start value.
    element()?.reset();
    write(kept);
  }

  function hasStart(name: string): boolean {
    const input = element()?.elements.namedItem(name);
    return input instanceof HTMLSelectElement || (input instanceof HTMLInputElement && input.defaultValue !== '');
  }

  /** Puts the texts of a record into the fields, and leads there. */
  function fill(texts: Typed): void {
    for (const name of Object.keys(texts)) touched.add(name);
    filled = texts;
    once?.forget();
    isSaved = false;
    write(texts);
    keep();
    unfold();
  }

  /** Back to how the form began. */
  function clear(): void {
    refuseNothing();
    once?.forget();
    unclear = undefined;
    isSaved = false;
    kept = {};
    filled = {};
    touched.clear();
    element()?.reset();
  }

  /** What stands in a field, for a neighbour that needs it too. */
  function typed(name: keyof Fields & string): string {
    const place = element();
    return ((place && typedIn(place)[name]) ?? '').trim();
  }

  function write(texts: Typed): void {
    const place = element();
    if (place) typeInto(place, texts);
  }

  return { view, unfold, fill, clear, typed };
}

/** What was typed into the fields, as far as an account shows it again as it is. */
function textsOf<Fields extends FormFields>(fields: Fields, values: Values<Fields>): string[] {
  const typed = Object.entries(fields).filter(([, { options, tick, held }]) => !options && !tick && !held);
  return typed.map(([name]) => String(values[name] ?? '')).filter(Boolean);
}
