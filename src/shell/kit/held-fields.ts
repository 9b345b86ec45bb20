import { html, nothing } from 'lit-html';
import { keepTyped } from '../../store/kept-typed';
import { latest } from '../../util/async';
import type { TextKey } from '../strings';
import { KnownFailure } from './account/act';
import { draftIn, draftRows, takeDraft, textAdder } from './draft-texts';
import { failureAndReason } from './failure-text';
import type { FormField } from './form-fields';
import { t } from './language';
import { mixedText } from './mixed-text';
import { toast } from './toast';

/** Several short texts, added one by one. */
export function textsField(label: TextKey, addLabel: TextKey): FormField<string[]> {
  let texts: string[] = [];
  let fieldId = '';
  const leavesWith = keepTyped(
    label,
    () => (texts.length ? texts : undefined),
    (left = []) => {
      texts = left;
    },
  );
  return {
    label,
    type: 'text',
    wrong: 'required',
    read: () => [...texts, ...draftIn(fieldId)],
    held: {
      view(id, redraw) {
        fieldId = id;
        const add = (text: string) => {
          texts.push(text);
          redraw();
        };
        const remove = (place: number) => {
          texts.splice(place, 1);
          redraw();
        };
        return html`<div class="draft-texts">
          ${textAdder({ id, label, addLabel, add })}
          ${draftRows(texts, remove)}
        </div>`;
      },
      async whole() {
        texts.push(...takeDraft(fieldId));
      },
      drop: (saved) => {
        texts = texts.filter((text) => !saved.includes(text));
      },
      leavesWith,
    },
  };
}

interface FileRules {
  label: TextKey;
  accept?: string;
  /** What the note says of a file that waits, in place of its name. */
  waits?: TextKey;
  /** Said where no upload can begin. */
  failed: TextKey;
  /** Said when an upload fails. */
  lost?: TextKey;
  /** Said when one has arrived, where the field may be out of sight. */
  arrived?: TextKey;
  /** Whether the camera takes it. */
  camera?: true;
  /** Where others know its parts by ids of their own. */
  ids?: Record<'input' | 'button' | 'note', string>;
}

interface FileField extends FormField<string | undefined> {
  /** The file that waits. */
  fileId: () => string | undefined;
  fileName: () => string | undefined;
  /** For one that came to the account another way; an empty id lets go of it. */
  hold: (id: string) => void;
}

/** A file that is uploaded as soon as it is picked, and waits for the record that it belongs to. */
export function fileField({
  label,
  accept,
  waits,
  failed,
  lost = 'attachFailed',
  arrived,
  camera,
  ids,
}: FileRules): FileField {
  let file: { id: string; name: string } | undefined;
  let uploading: Promise<void> | undefined;
  const pick = latest();
  const leavesWith = keepTyped(
    label,
    () => file,
    (left) => {
      pick();
      file = left;
      uploading = undefined;
    },
  );

  function upload(picked: File, redraw: () => void): void {
    const request = window.BexaroPlatform?.uploadFile(picked, picked.name || 'file', picked.type);
    if (!request) {
      toast(t(failed));
      return;
    }
    const isNewest = pick();
    const arrival = request.then(
      ({ id }) => {
        if (!isNewest()) return;
        file = { id, name: picked.name };
        if (arrived) toast(t(arrived));
      },
      (error) => {
        if (!isNewest()) return;
        const told = () => failureAndReason(lost, error);
        toast(told());
        throw new KnownFailure(told);
      },
    );
    uploading = arrival.finally(() => {
      if (!isNewest()) return;
      uploading = undefined;
      redraw();
    });
    uploading.catch(() => {});
    redraw();
  }

  function view(ownId: string, redraw: () => void) {
    const id = ids?.input ?? ownId;
    const choose = ({ target }: Event) => {
      const input = target as HTMLInputElement;
      const [picked] = input.files ?? [];
      // So that the same file can be picked again.
      input.value = '';
      if (picked) upload(picked, redraw);
    };
    const open = () => document.getElementById(id)?.click();
    const note = uploading ? t('attachUploading') : file && (waits ? t(waits) : mixedText(file.name));
    return html`<div class="file-field">
      <input
        id=${id}
        type="file"
        accept=${accept ?? nothing}
        capture=${camera ? 'environment' : nothing}
        aria-label=${t(label)}
        hidden
        @change=${choose}
      >
      <button type="button" id=${ids?.button ?? label} class="btn" @click=${open}>${t(label)}</button>
      <p id=${ids?.note ?? nothing} class="meta" role="status">${note}</p>
    </div>`;
  }

  return {
    label,
    type: 'text',
    wrong: 'required',
    // A check may look at the form before the file is whole.
    read: () => (uploading ? '…' : file?.id),
    fileId: () => file?.id,
    fileName: () => file?.name,
    hold(id) {
      pick();
      uploading = undefined;
      file = id ? { id, name: id } : undefined;
    },
    held: {
      view,
      async whole() {
        while (uploading) await uploading;
      },
      drop(saved) {
        if (file?.id === saved) file = undefined;
      },
      leavesWith,
    },
  };
}
