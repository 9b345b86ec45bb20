import { html } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import type { Left } from '../shell/kit/arrangement';
import { confirmDelete } from '../shell/kit/dialogs';
import { deleteButton } from '../shell/kit/rows';
import { owned } from '../store/owner';
import { save } from '../store/persistence';
import { uid } from '../util/id';
import { pushFront, takeOut } from '../util/list';
import { todayNum } from '../util/time';
import { renderDockPanel } from './dock';

/* Ideas and briefing items: notes in a panel that never leave the device. */

interface Note {
  id: string;
  title: string;
  createdAt: string;
}

export function addNote<Entry extends Note>(
  list: Entry[],
  fields: Omit<Entry, 'id' | 'createdAt' | 'ownerEmail'>,
): void {
  pushFront(list, owned({ id: uid(), ...fields, createdAt: todayNum() }) as unknown as Entry);
  saveAndDraw();
}

/** Each note is a card of its own. */
export function cardList<Entry extends Note>(notes: readonly Entry[], card: (note: Entry, place: number) => unknown) {
  return html`${repeat(notes, ({ id }) => id, card)}`;
}

export function dropButton<Entry extends Note>(list: Entry[], note: Entry, mayLeave: (note: Entry, as: Left) => void) {
  return deleteButton(note.title, async () => {
    if (!(await confirmDelete())) return;
    mayLeave(note, 'deleted');
    takeOut(list, note);
    saveAndDraw();
  });
}

export function saveAndDraw(): void {
  save();
  renderDockPanel();
}
