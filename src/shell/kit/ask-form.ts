import { html, nothing, type TemplateResult } from 'lit-html';
import type { TextKey } from '../strings';
import { remoteSource } from './account/remote-source';
import { type Field, field, meantIn, refuseAloud } from './field';
import { t } from './language';
import { failureNote, loadingSign } from './remote-view';

interface AskForm {
  ids: { field: string; button: string };
  /** Of the field. */
  label: TextKey;
  type?: Field['type'];
  button: TextKey;
  /** What is said where nothing is typed; without it, that is a question as well. */
  wrong?: TextKey;
  redraw?: () => void;
  /** Further buttons. */
  more?: () => unknown;
}

/** One field, and the button that asks something with the text in it. The text stays. */
export function askForm(
  { ids, label, type = 'text', button, wrong, more, redraw = () => {} }: AskForm,
  ask: (typed: string) => unknown,
): TemplateResult {
  const submit = (event: SubmitEvent) => {
    event.preventDefault();
    const typed = meantIn(type, (document.getElementById(ids.field) as HTMLInputElement).value);
    if (wrong && !typed) refuseAloud(ids.field, wrong, redraw);
    else ask(typed);
  };
  return html`<form class="form entry-form" novalidate @submit=${submit}>
    ${field({ id: ids.field, name: ids.field, label: t(label), type })}
    <button id=${ids.button} class="btn main primary">${t(button)}</button>${more?.()}
  </form>`;
}

interface SearchForm<Reply> extends Omit<AskForm, 'ids'> {
  ids: AskForm['ids'] & { result: string };
  read: (typed: string) => Promise<Reply | null>;
  /** With the text that was looked for. */
  result: (reply: Reply, typed: string) => unknown;
  failed: TextKey;
  redraw: () => void;
}

/** Looks up what is typed and shows below what was found. Only the answer to the last question counts. */
export function searchForm<Reply>({ read, result, failed, ...form }: SearchForm<Reply>) {
  const { redraw } = form;
  let asked = '';
  const source = remoteSource(() => read(asked), redraw);

  function find(typed: string): void {
    asked = typed;
    source.forget();
    void source.load();
    redraw();
  }

  function answer(): unknown {
    if (source.isLoading) return loadingSign();
    if (source.told) return failureNote(t(failed), source);
    return source.reply === undefined ? nothing : result(source.reply, asked);
  }

  return {
    view: (): TemplateResult => html`${askForm(form, find)}
      <div id=${form.ids.result} class="findings" aria-live="polite">${answer()}</div>`,
  };
}
