import { type AnyRecord, isRecord, recordsOf } from '../../util/record';
import { cut, isFilled, isText, textOf, textsOf } from '../../util/text';
import { nowIso } from '../../util/time';
import type { CustomButton, DecisionCard, Label, MemoryItem, Notebook, Task } from '../app-state';
import { stampSyncFields } from '../sync/sync-identity';

const NAME_LENGTH = 40;
export const BUTTON_TEXT_LENGTH = 500;

export function loadTasks(value: unknown, stored: AnyRecord): Task[] {
  return syncedRecords(value, stored, (task) => {
    task.date = textOf(task.date);
    task.title = textOf(task.title);
    task.note = textOf(task.note);
    task.done = task.done === true;
  }) as unknown as Task[];
}

export function loadMemory(value: unknown, stored: AnyRecord): MemoryItem[] {
  return syncedRecords(value, stored, (item) => {
    item.text = textOf(item.text);
    item.category = textOf(item.category);
  }) as unknown as MemoryItem[];
}

export function loadWorkspaces(value: unknown): Label[] {
  return uniqueById(value, (entry) => {
    const name = filledText(entry.name, NAME_LENGTH);
    return name && Object.assign(entry, { name });
  }) as unknown as Label[];
}

export function loadDecisionCards(value: unknown): DecisionCard[] {
  const repaired = recordsOf(value).map(withTexts('question', 'status', 'choice', 'note'));
  for (const card of repaired) card.options = textsOf(card.options);
  return repaired as unknown as DecisionCard[];
}

export function loadNotebooks(value: unknown): Notebook[] {
  const notebooks = recordsOf(value);
  for (const notebook of notebooks) {
    notebook.chatIds = Array.isArray(notebook.chatIds) ? notebook.chatIds : [];
    notebook.serverId ??= null;
  }
  return notebooks as unknown as Notebook[];
}

export function loadCustomButtons(value: unknown): CustomButton[] {
  return uniqueById(value, (entry) => {
    const name = filledText(entry.name, NAME_LENGTH);
    const action = name && buttonAction(entry.action);
    return action && Object.assign(entry, { name, action });
  }) as unknown as CustomButton[];
}

/**
 * The entries that `repair` gives back. The first entry with an id claims it, also when the repair then drops that
 * entry.
 */
export function uniqueById(
  value: unknown,
  repair: (entry: AnyRecord) => AnyRecord | '' | undefined,
  claims = (entry: AnyRecord) => isText(entry.name) && entry.name.trim() !== '',
): AnyRecord[] {
  const claimed = new Set<string>();
  return recordsOf(value).flatMap((entry): AnyRecord[] => {
    if (!isFilled(entry.id) || !claims(entry) || claimed.has(entry.id)) return [];
    claimed.add(entry.id);
    const repaired = repair(entry);
    return repaired ? [repaired] : [];
  });
}

/** Puts the named fields of a stored record in order: where no text stands, there is the empty one. */
export function withTexts(...names: string[]): (entry: AnyRecord) => AnyRecord {
  return (entry) => {
    for (const name of names) entry[name] = textOf(entry[name]);
    return entry;
  };
}

/** The text trimmed and cut; empty when nothing is left. */
export function filledText(value: unknown, length: number): string {
  return cut(textOf(value).trim(), length);
}

function syncedRecords(value: unknown, stored: AnyRecord, repair: (entry: AnyRecord) => void): AnyRecord[] {
  const owner = isFilled(stored.userEmail) ? stored.userEmail : textOf(stored.lastSignedInEmail);
  const entries = recordsOf(value);
  for (const entry of entries) {
    if (!isFilled(entry.createdAt)) entry.createdAt = nowIso();
    repair(entry);
    stampSyncFields(entry, owner);
  }
  return entries;
}

function buttonAction(value: unknown): CustomButton['action'] | undefined {
  if (!isRecord(value)) return undefined;
  if (value.kind === 'guide') return { kind: 'guide' };
  if (value.kind === 'room' && isFilled(value.roomId)) return { kind: 'room', roomId: value.roomId };
  const text = value.kind === 'send' && filledText(value.text, BUTTON_TEXT_LENGTH);
  return text ? { kind: 'send', text } : undefined;
}
