import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { isRecord, recordsOf } from '../../util/record';
import { cut } from '../../util/text';
import type { TextKey } from '../strings';
import { act, type OnAccount } from './account/act';
import type { RemoteSource } from './account/remote-source';
import { noteFailure } from './account/told-failure';
import { unlessGone } from './account/unless-gone';
import { arrangedRows, isOlder } from './arranged-rows';
import type { Left } from './arrangement';
import { busy } from './busy';
import { t } from './language';
import { ownSentence } from './mixed-text';
import { failureNote, loadingSign } from './remote-view';
import { wordsOf } from './row-texts';
import { deleteButton, type ListRow, listRow, rowButton, type Title, titleText } from './rows';
import { toast } from './toast';

/** A button that changes its record on the account. */
export interface RowButton {
  label: TextKey;
  /** Its name after the tap: it is always as wide as the longer one, and no row grows under the next tap. */
  otherLabel?: TextKey;
  look?: 'main' | 'danger';
  /** What makes another record goes out through `makingOnce`. */
  send: () => Promise<unknown> | undefined;
  /** What the record holds once the account has said yes, whenever that can be read again. */
  sets?: object;
  /** Where the reply holds the changed record, or null when the list stays as it is. Else that is read anew. */
  returns?: string | null;
  done?: TextKey;
  failed?: TextKey;
}

/** One value of a record out of several, which a tap changes on the account at once. */
export interface RowChoice {
  label: TextKey;
  options: Record<string, TextKey>;
  value: string;
  /** The field that holds it. */
  sets: string;
  send: (value: string) => Promise<unknown> | undefined;
}

export interface RecordList<Reply, Entry> {
  /** Of the list in the page. */
  id: string;
  /** Its own, or one that several lists share. */
  source: RemoteSource<Reply>;
  list: (reply: Reply) => Entry[];
  /** Every day adds to it, the newest first: the others show when they are asked for. */
  growsDaily?: true;
  /** How many rows show at most. */
  most?: number;
  /** Whether nothing is left to do about an entry: then it stands below the others, and shows when it is asked for. */
  isDone?: (entry: Entry) => boolean;
  /** What the reply says beside the list, above it. */
  head?: (reply: Reply) => unknown;
  row: (entry: Entry) => ListRow & { title: Title; choice?: RowChoice; buttons?: RowButton[] };
  remove?: (entry: Entry) => Promise<unknown> | undefined;
  /** Runs once an entry has gone. */
  removed?: (entry: Entry) => unknown;
  /** Reads anew what a change concerns, where that is not this list alone. */
  reload?: () => Promise<unknown>;
  texts: {
    empty?: TextKey;
    failed: TextKey;
    removed?: TextKey;
    /**
     * Stands above the list when it could not be read. Without it, `failed` does, and is said as a toast too; with null
     * something else says it.
     */
    loadFailed?: TextKey | null;
  };
}

/** Of what is said of a record that another device has changed. */
const TOLD_LENGTH = 120;

/** Records of one kind that the account keeps, with what can be done to each. A row that a tap takes out stays in its place. */
export function recordList<Reply, Entry extends { id?: unknown }>(rules: RecordList<Reply, Entry>) {
  const { source, texts, remove, reload = source.load } = rules;
  const task = busy(() => source.redraw());
  const removing = busy(() => source.redraw());
  const chosen = new Map<unknown, string>();
  const staysOnFailure = texts.loadFailed === undefined;
  /** What stands in no table of the account is known by itself. */
  const keyOf = (entry: Entry) => entry.id ?? entry;
  const rows = arrangedRows<Entry>(source.redraw, {
    isOver: rules.isDone ?? (rules.growsDaily && isOlder),
    isRead: () => source.reply !== undefined && !source.isLoading,
    keyOf,
    most: rules.most,
  });

  /** At each opening of the room. */
  async function load(): Promise<void> {
    await source.load();
    if (source.failure && staysOnFailure) noteFailure(toast(t(texts.failed)), source);
  }

  function view(): TemplateResult {
    const drawn = rows.view(entriesNow(), rowView);
    return html`<div id=${rules.id} class=${drawn === nothing ? 'none' : ''}>${content(drawn)}</div>`;
  }

  function content(drawn: unknown): unknown {
    const { reply, isLoading } = source;
    const note = source.told ? loadFailure() : nothing;
    if (reply === undefined) return isLoading ? awaited() : note;
    const none = texts.empty ? line(texts.empty) : nothing;
    return [note, rules.head?.(reply), drawn === nothing ? none : drawn];
  }

  /** As large as what most often comes in its place: little moves when the answers do. */
  function awaited(): TemplateResult {
    return texts.empty ? html`<div class="awaited">${line(texts.empty)}${loadingSign()}</div>` : loadingSign();
  }

  function loadFailure(): unknown {
    const text = texts.loadFailed === undefined ? texts.failed : texts.loadFailed;
    return text ? failureNote(t(text), source) : nothing;
  }

  function entriesNow(): Entry[] {
    return source.reply === undefined ? [] : (recordsOf(rules.list(source.reply)) as Entry[]);
  }

  function rowView(entry: Entry, left?: Left): TemplateResult {
    const { choice, buttons = [], controls, details = [], ...row } = rules.row(entry);
    const key = keyOf(entry);
    const running = task.isRunning(key);
    const removal = { send: () => unlessGone(remove?.(entry)), ...(texts.removed && { done: texts.removed }) };
    const drop = () =>
      removing.run(async () => {
        if (!(await change(entry, removal, (now) => !now, 'deleted'))) return;
        rows.hasLeft(entry);
        rules.removed?.(entry);
      }, key);
    return listRow({
      ...row,
      isLeaving: removing.isRunning(key),
      left,
      // The app's own words with what people wrote between them.
      details: [details].flat().map((line) => (line && typeof line === 'string' ? ownSentence(line) : line)),
      controls: [
        choice ? chooser(entry, choice) : nothing,
        controls ?? nothing,
        buttons.map(({ label, otherLabel, look, ...button }) =>
          rowButton(t(label), () => change(entry, button), {
            look,
            running,
            of: row.title,
            other: otherLabel && t(otherLabel),
          }),
        ),
        remove ? deleteButton(titleText(row.title), drop, running) : nothing,
      ],
    });
  }

  /** `isMade` looks at what became of the entry when the answer got lost. */
  function change(
    entry: Entry,
    { send, sets, returns, done, failed = texts.failed }: Omit<RowButton, 'label'>,
    isMade: (now: Entry | undefined) => boolean = isOther(entry),
    as: Left = 'moved',
  ): Promise<boolean> {
    const key = keyOf(entry);
    // One without an identity is not known again in the next reading, and would stand there twice.
    if (entry.id !== undefined) rows.mayLeave(entry, as);
    return act(task, {
      key,
      send,
      done,
      failed,
      after: (reply) => {
        if (sets) lay(sets, entry);
        if (returns === undefined) return reload();
        const changed = returns && isRecord(reply) ? reply[returns] : undefined;
        return isRecord(changed) && Object.assign(entry, changed);
      },
      ...(returns !== null && { onAccount: onAccount(entry, isMade) }),
    });
  }

  /** The reading that follows may take long, or get lost. */
  function lay(fields: object, { id }: Entry): void {
    const now = entriesNow().find((entry) => entry.id === id);
    if (now) Object.assign(now, fields);
    source.redraw();
  }

  function onAccount(entry: Entry, isMade: (now: Entry | undefined) => boolean): OnAccount {
    const { id } = entry;
    if (id === undefined) return { read: reload };
    const entryNow = () => entriesNow().find((other) => other.id === id);
    const name = titleText(rules.row(entry).title);
    const before = detailsOf(entry);
    return {
      read: reload,
      wasMade: () => !source.failure && isMade(entryNow()),
      now() {
        if (source.failure) return undefined;
        const changed = entryNow();
        if (!changed) return t('goneBefore', { name });
        const now = detailsOf(changed);
        return now === before ? undefined : t('changedBefore', { name, now });
      },
    };
  }

  function detailsOf(entry: Entry): string {
    const lines = [rules.row(entry).details].flat().map(wordsOf);
    return cut(lines.join(' · '), TOLD_LENGTH);
  }

  function chooser(entry: Entry, { label, options, value, sets, send }: RowChoice): TemplateResult {
    const key = keyOf(entry);
    const running = task.isRunning(key);
    const shown = running ? chosen.get(key) : value;
    const choose = ({ target }: Event) => {
      const chooser = target as HTMLSelectElement;
      const next = chooser.value;
      chosen.set(key, next);
      const isChosen = (now: Entry | undefined) => now !== undefined && rules.row(now).choice?.value === next;
      const after = () => {
        lay({ [sets]: next }, entry);
        return reload();
      };
      const change = { send: () => send(next), failed: texts.failed, after };
      void act(task, { key, ...change, onAccount: onAccount(entry, isChosen) }).then(() => {
        // While it rested it could not keep the focus.
        if (document.activeElement === document.body) chooser.focus({ preventScroll: true });
      });
    };
    return html`<select aria-label=${t(label)} ?disabled=${running} @change=${choose}>
      ${Object.entries(options).map(
        ([each, name]) => html`<option value=${each} .selected=${live(each === shown)}>${t(name)}</option>`,
      )}
    </select>`;
  }

  return { load, view };
}

function isOther(entry: object): (now: object | undefined) => boolean {
  const before = JSON.stringify(entry);
  return (now) => JSON.stringify(now) !== before;
}

function line(text: TextKey): TemplateResult {
  return html`<p class="meta sub">${t(text)}</p>`;
}
