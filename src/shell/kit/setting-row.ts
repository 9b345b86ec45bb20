import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import type { AppSettings } from '../../store/app-state';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import type { TextKey } from '../strings';
import { t } from './language';

/** One setting: its name, a line about it, and at the end the control that changes it. */
export function settingRow(label: TextKey, details: TextKey | null, control: unknown): TemplateResult {
  return html`<label class="toggle-row">
    <span class="grow tr-t"><b>${t(label)}</b>${details ? html`<span class="meta">${t(details)}</span>` : nothing}</span>
    ${control}
  </label>`;
}

/**
 * A switch over one setting; a tap changes it and saves the state. A change may take its time, and comes to nothing
 * when it gives false.
 */
export function toggleRow(
  label: TextKey,
  details: TextKey | null,
  get: () => boolean,
  set: (on: boolean) => unknown,
): TemplateResult {
  const flip = (event: Event) => {
    const button = event.currentTarget as HTMLElement;
    if (button.ariaDisabled === 'true') return;
    const on = !get();
    const settle = (outcome: unknown) => {
      button.ariaDisabled = null;
      if (outcome === false) return;
      button.ariaChecked = String(on);
      save();
    };
    const outcome = set(on);
    if (!(outcome instanceof Promise)) {
      settle(outcome);
      return;
    }
    button.ariaDisabled = 'true';
    outcome.then(settle, (error) => {
      settle(false);
      console.error(error);
    });
  };
  return settingRow(
    label,
    details,
    html`<button class="switch" role="switch" aria-checked=${live(String(get()))} aria-label=${t(label)} @click=${flip}></button>`,
  );
}

/** The settings that are on or off, as far as there is a text of their name. */
type Switched = TextKey &
  { [Name in keyof AppSettings]-?: AppSettings[Name] extends boolean ? Name : never }[keyof AppSettings];

/** A switch over one of the app's settings, which bears the name of its text. `follow` puts the change into force. */
export function settingToggle(name: Switched, details: TextKey | null, follow?: () => void): TemplateResult {
  return toggleRow(
    name,
    details,
    () => state.settings[name],
    (on) => {
      state.settings[name] = on;
      follow?.();
    },
  );
}

interface Choice<Value extends string> {
  id: string;
  /** The chosen value. */
  value: Value;
  options: readonly { value: Value; label: string }[];
  disabled?: boolean;
  choose: (value: Value) => void;
}

/** A setting with one value out of a list. */
export function choiceRow<Value extends string>(
  label: TextKey,
  details: TextKey | null,
  { id, value, options, disabled = false, choose }: Choice<Value>,
): TemplateResult {
  return settingRow(
    label,
    details,
    html`<select id=${id} aria-label=${t(label)} ?disabled=${disabled} @change=${(event: Event) => choose((event.target as HTMLSelectElement).value as Value)}>
      ${options.map((option) => html`<option value=${option.value} .selected=${live(option.value === value)}>${option.label}</option>`)}
    </select>`,
  );
}

interface Range {
  id: string;
  /** The id of the shown value. */
  valueId?: string;
  value: number;
  min: number;
  max: number;
  step: number;
  /** The value as it is shown beside the name, also while it is being chosen. */
  shown: (value: number) => string;
  /** Runs once, when the finger has let go. */
  change: (value: number) => void;
}

/** A setting on a scale. */
export function rangeRow(
  label: TextKey,
  details: TextKey | null,
  { id, valueId, value, min, max, step, shown, change }: Range,
): TemplateResult {
  const move = ({ target }: Event) => {
    const slider = target as HTMLInputElement;
    const output = slider.parentElement?.querySelector('output');
    if (output) output.textContent = shown(slider.valueAsNumber);
  };
  return html`<label class="toggle-row">
    <span class="grow tr-t">
      <b>${t(label)} — <output id=${valueId ?? nothing} .textContent=${live(shown(value))}></output></b>
      ${details ? html`<span class="meta">${t(details)}</span>` : nothing}
    </span>
    <input type="range" id=${id} aria-label=${t(label)} min=${min} max=${max} step=${step} .value=${live(String(value))}
      @input=${move} @change=${({ target }: Event) => change((target as HTMLInputElement).valueAsNumber)}>
  </label>`;
}
