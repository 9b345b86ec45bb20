/*
 * Draws the form in which a user describes a skill they miss, and reads it back as a request. The
 * names given to the inputs become the keys of the object that typedRequest reads from the form,
 * so they have to match the fields that buildSpec takes. What is typed is noted by writtenRequest
 * at each input event.
 */
import { html, type TemplateResult } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { type Field, field } from '../../shell/kit/field';
import { leftTyped } from '../../shell/kit/left-typed';
import { byId } from '../../shell/kit/page';
import type { TextKey } from '../../shell/strings';
import { kindsSummary } from './catalog';
import { isForbidden } from './forbidden-kinds';
import type { SkillRequest } from './request-document';

type Text = (key: TextKey) => string;

/** It stands in the form until it was sent. */
export const writtenRequest = leftTyped('skillRequest');

/** What somebody tells of the skill that they miss. */
export function requestForm(text: Text): TemplateResult {
  const { note, hold } = writtenRequest;
  return html`<form id="fndForm" class="form" @input=${note} ${ref(hold)}>${fields(text).map(field)}</form>`;
}

export function typedRequest(): SkillRequest {
  // FormData hands over an empty text field as '' and doesn't leave it out. buildSpec turns an
  // empty kind into null.
  return Object.fromEntries(new FormData(byId('fndForm') as HTMLFormElement));
}

function fields(text: Text): Field[] {
  const line = (id: string, name: keyof SkillRequest, label: TextKey, placeholder: TextKey): Field => ({
    id,
    name,
    label: text(label),
    placeholder: text(placeholder),
  });
  return [
    { ...line('fndDesc', 'description', 'foundryDescLabel', 'foundryDescPh'), type: 'long' },
    { id: 'fndKind', name: 'kindHint', label: text('foundryKindLabel'), options: kindOptions(text('foundryKindAny')) },
    line('fndInputs', 'inputs', 'foundryInputs', 'foundryInputsPh'),
    line('fndOutputs', 'outputs', 'foundryOutputs', 'foundryOutputsPh'),
    line('fndTools', 'tools', 'foundryTools', 'foundryToolsPh'),
    line('fndPerms', 'permissions', 'foundryPerms', 'foundryPermsPh'),
  ];
}

function kindOptions(any: string) {
  const options = [{ value: '', label: any }];
  try {
    // checkedDescription refuses a forbidden kind anyway; leaving it out here keeps it from being
    // chosen at all. A kind 'ads' with a count of 2 reads 'ads (2)'.
    const allowed = kindsSummary().filter((summary) => !isForbidden(summary));
    return [...options, ...allowed.map(({ kind, count }) => ({ value: kind, label: `${kind} (${count})` }))];
  } catch {
    // The catalogue may still be on its way.
    return options;
  }
}
