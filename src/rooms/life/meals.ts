import { html } from 'lit-html';
import type { DailyMeal } from '../../platform/endpoints/daily-life';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { optionalAmount, textField } from '../../shell/kit/form-fields';
import { fileField } from '../../shell/kit/held-fields';
import { t } from '../../shell/kit/language';
import { recordCard } from '../../shell/kit/record-card';
import { redrawScreen } from '../../shell/screens';
import { isNumber } from '../../util/number';
import { ammanDay } from '../../util/time';

/** What the user ate today. Only the calories that somebody typed count, and the platform adds them up. */
export const meals = recordCard({
  title: 'mealsTitle',
  sub: 'mealsSub',
  id: 'mealsList',
  source: remoteSource(() => window.BexaroPlatform?.fetchMeals(ammanDay()), redrawScreen),
  list: ({ meals }) => meals,
  head: ({ totalCalories }) =>
    html`<p id="mealsTotal" class="meta sub">${t('mealsTotalLabel')}: ${caloriesOf(totalCalories)}</p>`,
  row: ({ name, calories, photoFileId }: DailyMeal) => ({
    title: name,
    details: [caloriesOf(calories), photoFileId && t('mealsPhotoSaved')].filter(Boolean).join(' — '),
  }),
  remove: ({ id }) => window.BexaroPlatform?.saveMeal({ action: 'delete', id }),
  form: {
    fields: {
      name: textField('mealsNamePh', { required: true, wrong: 'mealsNeedName' }),
      calories: optionalAmount('mealsCaloriesPh', { above: 0, wrong: 'mealsSaveFailed', wants: 'wantsAboveZero' }),
      photo: fileField({
        label: 'mealsPhotoBtn',
        accept: 'image/*',
        waits: 'mealsPhotoSaved',
        failed: 'mealsSaveFailed',
      }),
    },
    hint: 'mealsPhotoNote',
    button: 'mealsSaveBtn',
    opener: 'mealsOpen',
    save: ({ name, calories, photo }) =>
      window.BexaroPlatform?.saveMeal({
        name,
        day: ammanDay(),
        ...(calories && { calories }),
        ...(photo && { photoFileId: photo }),
      }),
  },
  texts: { empty: 'mealsEmpty', saved: 'mealsSaved', failed: 'mealsSaveFailed', loadFailed: 'mealsLoadFailed' },
});

function caloriesOf(calories: unknown): string {
  return isNumber(calories) ? String(calories) : t('mealsNoCalories');
}
