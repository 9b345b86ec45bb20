import { html } from 'lit-html';
import { STEP_MAX_CHARS } from '../../platform/chat-turn';
import { field, tooLong } from '../../shell/kit/field';
import { t, worded } from '../../shell/kit/language';
import { EXPERTS } from './roster';
import type { ExpertStep } from './run';

/** Who takes a step and what is asked of them, as long as it hasn't begun. */
export function stepRowEditor(step: ExpertStep, changed: () => void) {
  const change = ({ target }: Event) => {
    const { name, value } = target as HTMLSelectElement | HTMLTextAreaElement;
    Object.assign(step, { [name]: value });
    changed();
  };
  const { id, expertId, instruction, sensitive } = step;
  const wrong = tooLong(instruction, STEP_MAX_CHARS);
  return html`<details class="step-editor" @input=${change}>
    <summary class="quiet">${t('edit')}</summary>
    ${field({
      id: `${id}Expert`,
      name: 'expertId',
      label: t('expCardExpert'),
      options: EXPERTS.map(({ id: value, name }) => ({ value, label: name })),
      start: expertId,
    })}
    ${field({
      id: `${id}Text`,
      name: 'instruction',
      label: t('expCardTask'),
      type: 'long',
      start: instruction,
      error: wrong && worded(wrong),
      hint: t(sensitive ? 'expSensitive' : 'expNotSensitive'),
    })}
  </details>`;
}
