/*
 * Builds a hairdresser's tools: catalogue entries as chips for the chat, and two lists of records,
 * colours and dye mixes, that are read from and saved to the platform. Both lists are record cards
 * of the same shape, and each sits in an opening panel that is handed the card's `load` and
 * `view`. A row can also put its record's name to the chat as a question.
 */
import { html, nothing } from 'lit-html';
import { styleMap } from 'lit-html/directives/style-map.js';
import { ask, askChips, isAsked } from '../../chat/ask';
import type { DyeMix, HairColor } from '../../platform/endpoints/profession';
import type { BilingualText } from '../../platform/endpoints/records';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { bilingual } from '../../shell/kit/bilingual';
import { textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordCard } from '../../shell/kit/record-card';
import { rowButton } from '../../shell/kit/rows';
import { redrawScreen } from '../../shell/screens';
import { openingPanel } from './opening-panel';

/**
 * The platform object is looked up inside each callback, at the moment of the call, so it need not
 * exist yet when this module loads.
 */
const hairColors = recordCard({
  title: 'hairColorsTitle',
  id: 'hairColors',
  source: remoteSource(() => window.BexaroPlatform?.fetchHairColors(), redrawScreen),
  list: ({ colors }) => colors,
  growsDaily: true,
  // A colour without a hex value gets an empty second title part and a white swatch.
  row: ({ name, hex, note }: HairColor) => ({
    title: [name, hex ?? ''],
    details: note,
    start: swatch(hex || '#ffffff'),
    controls: askRowButton(t('hairAskColor', { name })),
  }),
  // Goes by id, so two colours of the same name stay distinct.
  remove: ({ id }) => window.BexaroPlatform?.deleteHairColor(id),
  form: {
    fields: {
      name: textField('hairColorNamePh', { required: true }),
      hex: textField('hairColorHexPh', { required: true, type: 'figures' }),
      note: textField('hairColorNotePh'),
    },
    button: 'hairColorAdd',
    opener: 'hairColorOpen',
    save: (color) => window.BexaroPlatform?.saveHairColor(color),
  },
  texts: { empty: 'hairColorsEmpty', saved: 'hairToolsSaved', failed: 'hairToolsFailed' },
});

const dyeMixes = recordCard({
  title: 'hairMixesTitle',
  id: 'hairMixes',
  source: remoteSource(() => window.BexaroPlatform?.fetchDyeMixes(), redrawScreen),
  list: ({ mixes }) => mixes,
  growsDaily: true,
  // Formula and note are separate details, and a missing one becomes an empty text instead of
  // undefined.
  row: ({ name, formula, note }: DyeMix) => ({
    title: name,
    details: [formula ?? '', note ?? ''],
    controls: askRowButton(t('hairAskMix', { name })),
  }),
  remove: ({ id }) => window.BexaroPlatform?.deleteDyeMix(id),
  form: {
    fields: {
      name: textField('hairMixNamePh', { required: true }),
      formula: textField('hairMixFormulaPh', { required: true }),
      note: textField('hairMixNotePh'),
    },
    button: 'hairMixAdd',
    opener: 'hairMixOpen',
    save: (mix) => window.BexaroPlatform?.saveDyeMix(mix),
  },
  texts: { empty: 'hairMixesEmpty', saved: 'hairToolsSaved', failed: 'hairToolsFailed' },
});

/**
 * The wording is also what `isAsked` goes by, so two rows with the same question show as running
 * together.
 */
function askRowButton(question: string) {
  return rowButton(question, () => ask(question), { running: isAsked(question) });
}

/**
 * Takes no loader, because the catalogue's entries are passed in with each drawing.
 */
const catalogue = openingPanel('hairCatalogBtn');
const colors = openingPanel('hairColorsBtn', hairColors.load);
const mixes = openingPanel('hairMixesBtn', dyeMixes.load);

/** Reads anew what stands open. */
export function reloadHairdresserTools(): void {
  // Goes through the panels and not the cards' own `load`, as the cards do not know whether they
  // are open. The catalogue has nothing to read.
  colors.load();
  mixes.load();
}

/** A hairdresser's requests from the catalogue, and their own colours and mixes. */
export function hairdresserTools(items: BilingualText[]) {
  // The panels get functions rather than finished templates, which leaves it to each panel whether
  // its content is built.
  return html`
    ${catalogue.button()}${catalogue.panel(() => html`<h3>${t('hairCatalogTitle')}</h3>${askChips(items.map(bilingual))}`)}
    <div class="pair">${colors.button()}${mixes.button()}</div>
    ${colors.panel(hairColors.view)}${mixes.panel(dyeMixes.view)}`;
}

/** A shade is any text. Only a colour may get into a style, where other words would do more than colour. */
function swatch(shade: string) {
  // "#a0522d" passes and becomes the background. "dark chestnut" is no CSS colour, so the swatch
  // is drawn without a style attribute.
  const color = CSS.supports('color', shade) ? shade : null;
  return html`<span class="swatch" aria-hidden="true" style=${color ? styleMap({ backgroundColor: color }) : nothing}></span>`;
}
