/*
 * Lets somebody put a category or a workspace on a conversation, or make a new label on the spot.
 * Both kinds share one dialog and one form, and a `LabelKind` holds what differs between them.
 * Choosing a label and making one end in the same callback, which stores the label's id on the
 * conversation and finishes with a message and a sync. The form for a workspace alone uses the
 * same fields but touches no conversation.
 */
import { html } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { saveWorkspacesToPlatform } from '../../shell/account-fields/workspaces';
import { type Dialog, openDialog } from '../../shell/kit/dialog';
import { field, refuseAloud, tooLong } from '../../shell/kit/field';
import { t } from '../../shell/kit/language';
import { leftTyped } from '../../shell/kit/left-typed';
import { menuRows } from '../../shell/kit/menu';
import { toastSaved } from '../../shell/kit/toast';
import { renderAll } from '../../shell/redraw';
import type { TextKey } from '../../shell/strings';
import type { Conversation, Label } from '../../store/app-state';
import { categories, workspaces } from '../../store/labels';
import { finish } from './finish';

interface LabelKind {
  labels: typeof categories;
  title: TextKey;
  /** The choice of no label. */
  none: TextKey;
  /** The field for the name of a new one. */
  fresh: TextKey;
  /**
   * Said after the choice, also when the choice was no label.
   */
  put: TextKey;
  /** The name that somebody writes for a new one. */
  written: ReturnType<typeof leftTyped>;
  /**
   * Runs after a new label was added, not when an existing one is chosen.
   */
  onAdded?: () => unknown;
}

const category: LabelKind = {
  labels: categories,
  title: 'setCategory',
  none: 'noCategory',
  fresh: 'newCategory',
  put: 'categorySet',
  written: leftTyped('newCategory'),
};

const workspace: LabelKind = {
  labels: workspaces,
  title: 'setWorkspace',
  none: 'noWorkspace',
  fresh: 'workspaceName',
  put: 'workspaceSet',
  written: leftTyped('newWorkspace'),
  onAdded: saveWorkspacesToPlatform,
};

export const categoryMenu = (conversation: Conversation) => pickOrCreate(category, conversation);
export const workspaceMenu = (conversation: Conversation) => pickOrCreate(workspace, conversation);

/** Makes a workspace without putting anything into it. */
export function workspaceForm(): void {
  const opened = openDialog({
    title: t('newWorkspace'),
    // `opened` is read when somebody goes back, by which time `openDialog` has returned it.
    onBack: () => opened.close(),
    content: (dialog) =>
      newLabelForm(workspace, dialog, () => {
        // No conversation was changed, so this gives its own message and redraw instead of going
        // through `finish`.
        toastSaved('workspaceCreated');
        renderAll();
      }),
  });
}

/** Puts a label on a conversation: one that is there, none, or a new one. */
function pickOrCreate(kind: LabelKind, { id }: Conversation): void {
  const { labels, title, none, put } = kind;
  const choose = (label?: Label) => {
    // An empty id takes the label off, which is how the row for none works: it calls `choose`
    // without a label.
    labels.put(id, label?.id ?? '');
    finish(put);
  };
  openDialog({
    title: t(title),
    content: (dialog) => html`
      ${menuRows(
        [
          ...labels.list().map((label) => ({ label: label.name, run: () => choose(label) })),
          { label: t(none), run: () => choose() },
        ],
        dialog,
      )}
      ${newLabelForm(kind, dialog, choose)}`,
  });
}

/** Without a name, and without room for one more, the dialog stays open. */
function newLabelForm(kind: LabelKind, { close, redraw }: Dialog, use: (label: Label) => void) {
  const { labels, fresh, written, onAdded } = kind;
  const submit = (event: SubmitEvent) => {
    event.preventDefault();
    // Blanks around the name do not count, so a name of blanks alone is refused as missing.
    const name = String(new FormData(event.currentTarget as HTMLFormElement).get('name')).trim();
    const wrong = name ? tooLong(name, labels.nameLength) : 'required';
    // Adding is tried just for a name that passed, so a refused name leaves the labels untouched.
    // No label in return means there was no room.
    const label = wrong ? null : labels.add(name);
    if (!label) {
      refuseAloud('newLabel', wrong ?? 'workspacesFull', redraw);
      return;
    }
    // Reached after success alone; a refusal has returned above, so the typed name is still kept
    // for another try.
    written.drop();
    close();
    // Not waited for: the label is already in the list, and the conversation gets it without
    // delay.
    void onAdded?.();
    use(label);
  };
  // Typing is noted at every input, and `hold` is given the form element when it is drawn.
  return html`<form class="form" @submit=${submit} @input=${written.note} ${ref(written.hold)}>
    ${field({ id: 'newLabel', name: 'name', label: t(fresh) })}
    <div class="buttons">
      <button type="button" class="btn bare" @click=${close}>${t('close')}</button>
      <button class="btn main">${t('save')}</button>
    </div>
  </form>`;
}
