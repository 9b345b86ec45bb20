import type { HouseholdOrder } from '../../platform/endpoints/household';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordCard } from '../../shell/kit/record-card';
import { facts } from '../../shell/kit/row-texts';
import { redrawScreen } from '../../shell/screens';
import { oneOf } from '../../util/text';
import { reloadCounted } from './homemaker-summary';

const STATUSES = {
  placed: 'hoStPlaced',
  shipped: 'hoStShipped',
  delivered: 'hoStDelivered',
  cancelled: 'hoStCancelled',
} as const;

const source = remoteSource(() => window.BexaroPlatform?.fetchHouseholdOrders(), redrawScreen);

/** What was ordered for the home, with the status that the user follows. */
export const householdOrders = recordCard({
  title: 'hoTitle',
  sub: 'hoSub',
  id: 'hoList',
  source,
  reload: reloadCounted(source),
  list: ({ orders }) => orders,
  isDone: ({ status }) => status === 'delivered' || status === 'cancelled',
  row: ({ id, name, note, status: stored }: HouseholdOrder) => {
    const status = oneOf(stored, Object.keys(STATUSES) as HouseholdOrder['status'][], 'placed');
    return {
      title: name,
      details: facts(t(STATUSES[status]), note),
      choice: {
        label: 'hoStatusLabel',
        options: STATUSES,
        value: status,
        sets: 'status',
        send: (next) => window.BexaroPlatform?.setHouseholdOrderStatus(id, next as HouseholdOrder['status']),
      },
    };
  },
  remove: ({ id }) => window.BexaroPlatform?.deleteHouseholdOrder(id),
  form: {
    fields: { name: textField('hoNamePh', { required: true }), note: textField('hoNotePh') },
    button: 'hoAddBtn',
    keeps: ['note'],
    save: (order) => window.BexaroPlatform?.saveHouseholdOrder(order),
  },
  texts: { empty: 'hoEmpty', failed: 'hoFailed', saved: 'saved' },
});
