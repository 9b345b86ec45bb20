import type { ShoppingItem } from '../../platform/endpoints/household';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { amountField, textField } from '../../shell/kit/form-fields';
import { signed } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { recordCard } from '../../shell/kit/record-card';
import { facts } from '../../shell/kit/row-texts';
import { redrawScreen } from '../../shell/screens';
import { reloadCounted } from './homemaker-summary';

const source = remoteSource(() => window.BexaroPlatform?.fetchHouseholdShopping(), redrawScreen);

/** What is to buy for the home. */
export const householdShopping = recordCard({
  title: 'hsTitle',
  sub: 'hsSub',
  id: 'hsList',
  source,
  reload: reloadCounted(source),
  list: ({ items }) => items,
  isDone: ({ bought }) => bought,
  row: ({ id, name, qty, unit, bought }: ShoppingItem) => ({
    title: name,
    details: facts([qty, unit].filter(Boolean).join(' '), bought ? signed('done', t('hsBought')) : t('hsNotBought')),
    buttons: [
      {
        label: bought ? 'hsNotBought' : 'hsBought',
        otherLabel: bought ? 'hsBought' : 'hsNotBought',
        sets: { bought: !bought },
        send: () => window.BexaroPlatform?.setShoppingBought(id, !bought),
      },
    ],
  }),
  remove: ({ id }) => window.BexaroPlatform?.deleteShoppingItem(id),
  form: {
    fields: {
      name: textField('hsItemPh', { required: true }),
      qty: amountField('hsQtyPh', { above: 0 }),
      unit: textField('hsUnitPh'),
    },
    start: () => ({ qty: '1' }),
    button: 'hsAddBtn',
    keeps: ['qty', 'unit'],
    save: (item) => window.BexaroPlatform?.saveShoppingItem(item),
  },
  texts: { empty: 'hsEmpty', failed: 'hsFailed', saved: 'saved' },
});
