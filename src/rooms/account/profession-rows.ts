import { html } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { refusalOf, tooLong } from '../../shell/kit/field';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { openRoom } from '../../shell/rooms';
import { PROFESSIONS_KEPT } from '../../store/professions';

const NAME_LENGTH = 80;
const idOf = (place: number) => `acc-profession${place}`;

/** Leads to where a profession is written. */
export function writeProfession(): void {
  openRoom('account');
  document.querySelector<HTMLInputElement>('#accProfessions input')?.focus();
}

/** The first line that is too long to be kept, with what is wrong there. What was kept already may stay. */
export function wrongProfession({ before, lines }: { before: string[]; lines: string[] }) {
  const wrongs = lines.map((line) => (before.includes(line) ? undefined : tooLong(line.trim(), NAME_LENGTH)));
  const place = wrongs.findIndex(Boolean);
  const wrong = wrongs[place];
  return wrong && { id: idOf(place), wrong };
}

/** One line for each profession, and always at least one. `change` gets the lines as they are after each change. */
export function professionRows(professions: string[], change: (lines: string[]) => void) {
  const lines = professions.length > 0 ? professions : [''];
  const put = (place: number, ...names: string[]) => change(lines.toSpliced(place, 1, ...names));
  const add = () => {
    if (lines.length >= PROFESSIONS_KEPT) return;
    change([...lines, '']);
    document.querySelector<HTMLInputElement>('#accProfessions .box:last-of-type input')?.focus();
  };
  const remove = (place: number) => {
    put(place);
    document
      .querySelectorAll<HTMLInputElement>('#accProfessions input')
      .item(Math.max(0, place - 1))
      .focus();
  };
  const errors = lines.map((_, place) => refusalOf(idOf(place)));
  const error = errors.find(Boolean);
  return html`<div class="field" role="group" aria-labelledby="accProfessionsLabel">
    <span id="accProfessionsLabel" class="label">${t('profession')}</span>
    <div id="accProfessions" class="stack">${lines.map(
      (line, place) => html`<span class="box ${errors[place] ? 'bad' : ''}">
        <input
          id=${idOf(place)}
          class="accProfessionInput"
          dir="auto"
          autocomplete="off"
          placeholder=${t('professionPh')}
          aria-label=${lines.length > 1 ? `${t('profession')} ${place + 1}` : t('profession')}
          aria-invalid=${String(Boolean(errors[place]))}
          aria-describedby="accProfessionsNote"
          .value=${live(line)}
          @input=${({ target }: Event) => put(place, (target as HTMLInputElement).value)}
        >
        <button
          type="button"
          class="tap"
          title=${t('professionRemove')}
          aria-label=${line ? `${t('professionRemove')}: ${line}` : t('professionRemove')}
          @click=${() => remove(place)}
        >${icon('close')}</button>
      </span>`,
    )}</div>
    <button
      type="button"
      class="btn ${lines.length >= PROFESSIONS_KEPT ? 'is-disabled' : ''}"
      aria-disabled=${String(lines.length >= PROFESSIONS_KEPT)}
      title=${t('professionAddOne')}
      @click=${add}
    >${icon('add')}${t('professionAddOne')}</button>
    <p id="accProfessionsNote" class="meta ${error ? 'bad' : ''}">${error ?? t('professionHint')}</p>
  </div>`;
}
