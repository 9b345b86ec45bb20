import { html } from 'lit-html';
import { requestSend } from '../../chat/composer';
import type { Recipe } from '../../platform/endpoints/modes';
import { listReply, remoteSource } from '../../shell/kit/account/remote-source';
import { cardSection } from '../../shell/kit/card-section';
import { entryForm } from '../../shell/kit/entry-form';
import { longField, textField, tickField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordList } from '../../shell/kit/record-list';
import { facts } from '../../shell/kit/row-texts';
import { wholeText } from '../../shell/kit/whole-text';
import { onAccountChange } from '../../store/account';
import { oneForEach } from '../../util/one-for-each';
import { recordsOf } from '../../util/record';
import { drawModesBar } from './user-modes';

export const recipes = remoteSource(
  () => listReply(window.BexaroPlatform?.fetchRecipes(false), 'recipes'),
  drawModesBar,
);

let recipesQuickOnly = false;
onAccountChange(() => {
  recipesQuickOnly = false;
});

/** Each choice has a list of its own: what was deleted from one must not stand in the other. */
const listOf = oneForEach((quickOnly: boolean) =>
  recordList({
    id: 'recipesList',
    source: recipes,
    list: ({ recipes }) => recordsOf(recipes).filter(({ quick }) => quick === true || !quickOnly),
    row: ({ id, name, ingredients, steps, quick }: Recipe) => ({
      title: quick ? [name, t('recipesQuick')] : name,
      details: facts(...(ingredients ?? '').split('\n')),
      marks: { recipe: id },
      ...wholeText(name, ingredients, steps),
    }),
    remove: ({ id }) => window.BexaroPlatform?.deleteRecipe(id),
    texts: {
      get empty() {
        return recordsOf(recipes.reply?.recipes).length ? 'recipesFilteredOut' : 'recipesEmpty';
      },
      removed: 'recipesDeleted',
      failed: 'recipesSaveFailed',
      loadFailed: 'recipesLoadFailed',
    },
  }),
);

const form = entryForm(
  {
    button: 'recipesSaveBtn',
    opener: 'recipesOpen',
    ids: { form: 'recipeAddForm', button: 'recipeAddSaveBtn' },
    fields: {
      recipeAddName: textField('recipesNamePh', { required: true, wrong: 'recipesNeedName', maxLength: 120 }),
      recipeAddIngredients: longField('recipesIngredientsPh', { maxLength: 2000 }),
      recipeAddSteps: longField('recipesStepsPh', { maxLength: 4000 }),
      recipeAddQuick: tickField('recipesQuickLabel'),
    },
    save: (typed) =>
      window.BexaroPlatform?.saveRecipe({
        name: typed.recipeAddName,
        ingredients: typed.recipeAddIngredients,
        steps: typed.recipeAddSteps,
        quick: typed.recipeAddQuick,
      }),
    onSaved: () => {
      recipesQuickOnly = false;
    },
  },
  { texts: { saved: 'recipesSaved', failed: 'recipesSaveFailed' }, source: recipes, redraw: drawModesBar },
);

/** The recipes that the user wrote down. Any other comes from the assistant. */
export function recipeBook() {
  if (recipes.isNew) void recipes.load();
  return cardSection({ title: 'recipesTitle', sub: 'recipesSub' }, [
    html`<div class="chips">
      ${filterChip(false)}${filterChip(true)}
      <button class="chip" @click=${() => requestSend(t('recipesAskChat'))}>${t('recipesAskChat')}</button>
    </div>`,
    listOf(recipesQuickOnly).view(),
    form.view(),
  ]);
}

function filterChip(quickOnly: boolean) {
  const choose = () => {
    recipesQuickOnly = quickOnly;
    drawModesBar();
  };
  return html`<button class="chip" aria-pressed=${String(quickOnly === recipesQuickOnly)} @click=${choose}>
    ${t(quickOnly ? 'recipesQuick' : 'recipesAll')}
  </button>`;
}
