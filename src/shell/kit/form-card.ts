import { html, nothing, type TemplateResult } from 'lit-html';
import { accountMark, onAccountChange } from '../../store/account';
import type { TextKey } from '../strings';
import { busy, busyButton } from './busy';
import { type Field, field } from './field';
import { t } from './language';
import { ownSentence } from './mixed-text';

/** What a form has to say: below the field that it is about, or as the outcome of the whole. */
export interface FormAnswer {
  ok: boolean;
  /** Looked up at each drawing, in the language of that moment. */
  text: () => string;
  /** The name of the field. */
  field?: string;
}

interface FormCard {
  ids: Record<'form' | 'send' | 'status', string>;
  /** The button's label, and what it says while the answer is on its way. */
  texts: Record<'send' | 'sending', TextKey>;
  fields: () => Field[];
  send: (typed: FormData) => Promise<FormAnswer>;
  /** Draws the place of the form again. */
  redraw: () => void;
}

/** A form with its fields, the button that sends it, and a line that says what became of it. */
export function formCard({ ids, texts, fields, send, redraw }: FormCard) {
  const task = busy(redraw);
  let answer: FormAnswer | undefined;

  // What was typed here, a password perhaps, belongs to whoever used the app until now.
  onAccountChange(() => {
    answer = undefined;
    (document.getElementById(ids.form) as HTMLFormElement | null)?.reset();
  });

  function submit(event: SubmitEvent): void {
    event.preventDefault();
    // Away from the text field, so that the keyboard closes and the outcome can be seen.
    event.submitter?.focus();
    const form = event.currentTarget as HTMLFormElement;
    const sameAccount = accountMark();
    void task.run(async () => {
      const next = await send(new FormData(form));
      if (!sameAccount()) return;
      answer = next;
      if (next.field) form.querySelector<HTMLElement>(`[name=${next.field}]`)?.focus();
    });
  }

  function view(): TemplateResult {
    const shown = task.isRunning() ? undefined : answer;
    const status = task.isRunning() ? t(texts.sending) : shown ? ownSentence(shown.text()) : nothing;
    // What stands below its field is said here to screen readers alone.
    const look = shown?.field ? 'spoken' : shown?.ok ? 'ok' : '';
    return html`<form id=${ids.form} class="form" novalidate @submit=${submit}>
      ${fields().map((each) => field({ ...each, error: shown?.field === each.name ? shown.text() : undefined }))}
      ${busyButton(task, { id: ids.send, label: t(texts.send), busyLabel: t(texts.sending) })}
      <p id=${ids.status} class=${look} role="status">${status}</p>
    </form>`;
  }

  return {
    view,
    /** Drops the outcome of what was sent last, and nothing that was typed. */
    forget(): void {
      answer = undefined;
    },
  };
}
