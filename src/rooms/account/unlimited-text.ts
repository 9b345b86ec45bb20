import { html, nothing, type TemplateResult } from 'lit-html';
import { type Field, field } from '../../shell/kit/field';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { keepTyped } from '../../store/kept-typed';
import { cut } from '../../util/text';

interface UnlimitedText {
  id: string;
  label: TextKey;
  quiet?: true;
  placeholder: TextKey;
  type: Field['type'];
  hint: () => TextKey | undefined;
  /** What the field holds until somebody types. */
  stored?: () => string;
  /** How much of the text goes out. */
  sentLength: number;
  /** Says what doesn't. */
  cutNote: TextKey;
}

const REST_SHOWN = 60;

/** A field without a limit. Only the beginning of a long text goes out, and a line below the field says what stays. */
export function unlimitedText(rules: UnlimitedText) {
  const { id, label, quiet, placeholder, type, stored, sentLength, cutNote } = rules;
  let typed: string | undefined;
  /** Nobody has seen it since. */
  let isPutBack = false;
  const text = () => typed ?? stored?.() ?? '';
  const rest = () => text().trim().slice(cut(text().trim(), sentLength).length);
  // Where something else holds once the place is left, the text waits only for who is still writing.
  const isLeft = () => stored && !isPutBack && !document.querySelector(`.screen.active #${id}`);
  const leavesWith = keepTyped(
    id,
    () => (isLeft() ? undefined : typed),
    (left?: string) => {
      typed = left;
      isPutBack = left !== undefined;
    },
  );
  const forget = () => {
    typed = undefined;
    leavesWith();
  };
  /** For each opening of a place where it would pass for saved. */
  const forgetLeft = () => {
    if (!isPutBack) forget();
    isPutBack = false;
  };

  function take({ target }: Event): void {
    const before = rest();
    typed = (target as HTMLInputElement | HTMLTextAreaElement).value;
    if (before !== rest()) redrawScreen();
  }

  function view(isCut = true): TemplateResult {
    const hint = rules.hint();
    return html`<div @input=${take}>
      ${field({ id, name: id, label: t(label), ...(quiet && { quiet }), placeholder: t(placeholder), type, shown: text(), ...(hint && { hint: t(hint) }) })}
      <p id="${id}Cut" class="meta" role="status">${isCut && rest() ? ownSentence(note()) : nothing}</p>
    </div>`;
  }

  function note(): string {
    const end = rest().trim();
    const begin = cut(end, REST_SHOWN);
    return t(cutNote, { n: sentLength, rest: begin === end ? end : `${begin}…` });
  }

  return { text, forget, forgetLeft, view };
}
