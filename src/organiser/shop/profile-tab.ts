import { html } from 'lit-html';
import { longField, optionalAmount, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordForm } from '../../shell/kit/record-form';
import { dashed, facts, listed } from '../../shell/kit/row-texts';
import { deleteButton, listRow } from '../../shell/kit/rows';
import { state } from '../../store/live-state';
import type { ShopOutfit } from '../../store/records/shop';
import { addButton, recordRows } from '../record-rows';
import { shpSplitList } from './figures';
import { outfits } from './lists';
import { saveProfile } from './profile';

const outfitRows = recordRows('shpOutfitsEmpty', outfitRow);

/** What the user likes to wear, and the looks made of it. */
export function renderShpProfile() {
  return [
    listRow({ title: t('shpProfileTitle'), details: profileLine() }),
    addButton('shpSaveProfile', shpProfileForm),
    html`<h3 class="part-title">${t('shpOutfitsTitle')}</h3>`,
    outfitRows(outfits.records()),
    addButton('shpAddOutfit', shpOutfitForm),
  ];
}

function profileLine() {
  if (!state.shopProfile) return t('shpProfileEmpty');
  const { sizes, colors, styles, budget } = state.shopProfile;
  return facts(listed(sizes), listed(colors), listed(styles), budget !== null && String(budget));
}

function outfitRow(outfit: ShopOutfit) {
  const { title, items, occasion, season, note } = outfit;
  return listRow({
    title: dashed(title, listed(items)) ?? '',
    details: facts(occasion, season, note),
    controls: deleteButton(title, () => outfits.remove(outfit)),
  });
}

function shpProfileForm(): void {
  const fields = {
    shSizes: textField('shpSizesPh'),
    shColors: textField('shpColorsPh'),
    shStyles: textField('shpStylesPh'),
    shBudget: optionalAmount('shpBudgetPh'),
    shNotes: longField('shpNotesPh'),
  };
  const { sizes = [], colors = [], styles = [], budget, notes = '' } = state.shopProfile ?? {};
  const start = {
    shSizes: sizes.join('، '),
    shColors: colors.join('، '),
    shStyles: styles.join('، '),
    shBudget: String(budget ?? ''),
    shNotes: notes,
  };
  recordForm(
    'shpSaveProfile',
    fields,
    ({ shSizes, shColors, shStyles, shBudget, shNotes }) => {
      const [sizes, colors, styles] = [shSizes, shColors, shStyles].map(shpSplitList) as [string[], string[], string[]];
      saveProfile({ sizes, colors, styles, budget: shBudget, notes: shNotes });
    },
    { start },
  );
}

function shpOutfitForm(): void {
  const fields = {
    shTitle: textField('shpOutfitTitlePh', { required: true }),
    shItems: textField('shpOutfitItemsPh'),
    shOccasion: textField('shpOccasionPh'),
    shSeason: textField('shpSeasonPh'),
  };
  recordForm('shpAddOutfit', fields, ({ shTitle, shItems, shOccasion, shSeason }) => {
    outfits.add({ title: shTitle, items: shpSplitList(shItems), occasion: shOccasion, season: shSeason });
  });
}
