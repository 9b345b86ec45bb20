import { html } from 'lit-html';
import type { Left } from '../../shell/kit/arrangement';
import { longField, optionalAmount, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordForm } from '../../shell/kit/record-form';
import { emptyList } from '../../shell/kit/remote-view';
import { dashed, facts, listed } from '../../shell/kit/row-texts';
import { deleteButton, listRow } from '../../shell/kit/rows';
import { state } from '../../store/live-state';
import { type ShopOutfit, shopOutfit, shopProfile } from '../../store/records/shop';
import { addButton, recordRows } from '../record-rows';
import { listField } from './fields';
import { outfits } from './lists';
import { profileOnAccount, saveProfile } from './profile';

const outfitRows = recordRows(outfits, 'shpOutfitsEmpty', outfitRow);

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
  if (!state.shopProfile) return emptyList(profileOnAccount, t('shpProfileEmpty'), 'shpProfileUnread');
  const { sizes, colors, styles, budget } = state.shopProfile;
  return facts(listed(sizes), listed(colors), listed(styles), budget !== null && String(budget));
}

function outfitRow(outfit: ShopOutfit, left?: Left) {
  const { title, items, occasion, season, note } = outfit;
  return listRow({
    title: dashed(title, listed(items)) ?? '',
    details: facts(occasion, season, note),
    controls: deleteButton(title, () => {
      outfitRows.mayLeave(outfit, 'deleted');
      outfits.remove(outfit);
    }),
    left,
  });
}

function shpProfileForm(): void {
  const { limits } = shopProfile;
  const fields = {
    shSizes: listField('shpSizesPh', limits.sizes),
    shColors: listField('shpColorsPh', limits.colors),
    shStyles: listField('shpStylesPh', limits.styles),
    shBudget: optionalAmount('shpBudgetPh'),
    shNotes: longField('shpNotesPh', { maxLength: limits.notes }),
  };
  const { sizes, colors, styles, budget, notes } = shopProfile({ ...state.shopProfile });
  const shown = { sizes, colors, styles, budget, notes };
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
    ({ shSizes, shColors, shStyles, shBudget, shNotes }) =>
      saveProfile({ sizes: shSizes, colors: shColors, styles: shStyles, budget: shBudget, notes: shNotes }, shown),
    { start },
  );
}

function shpOutfitForm(): void {
  const { limits } = shopOutfit;
  const fields = {
    shTitle: textField('shpOutfitTitlePh', { required: true, maxLength: limits.title }),
    shItems: listField('shpOutfitItemsPh', limits.items),
    shOccasion: textField('shpOccasionPh', { maxLength: limits.occasion }),
    shSeason: textField('shpSeasonPh', { maxLength: limits.season }),
  };
  recordForm('shpAddOutfit', fields, ({ shTitle, shItems, shOccasion, shSeason }) => {
    outfits.add({ title: shTitle, items: shItems, occasion: shOccasion, season: shSeason });
  });
}
