/*
 * Answers the sync's requests: counts of the records not deleted, a batch of changes to take, and
 * pages of what was written. The handlers read the request and hold its limits, while `takeChange`
 * decides what a change does and `pullPage` what a page holds. Only a push needs the right to
 * write, and it saves the store once, after its last change.
 */
import { type Account, writing } from '../accounts';
import { readFields, text } from '../fields';
import { accountRecords } from '../records';
import { Refusal } from '../refusal';
import type { Route } from '../route';
import type { Store } from '../store';
import { pullPage } from './pull';
import { saidByNow, takeChange } from './push';
import { sharedRecords } from './shared-records';

const PUSH_LIMIT = 50;
const PULL_LIMIT = 200;

/** The road on which an account's devices exchange their changes. */
export function syncRoutes(store: Store): Route[] {
  const recordsOf = ({ id }: Account) => sharedRecords(store, id);
  return [
    {
      method: 'GET',
      path: '/api/vorla/sync/status',
      handle({ account }) {
        const counts: Record<string, number> = {};
        for (const { kind, deletedAt } of recordsOf(account()).rows()) {
          if (!deletedAt) counts[kind] = (counts[kind] ?? 0) + 1;
        }
        return { body: { ok: true, counts } };
      },
    },
    {
      method: 'POST',
      path: '/api/vorla/sync/push',
      handle({ account, body }) {
        const pushing = writing(account());
        const { deviceId, changes } = readFields(body, { deviceId: text(128), changes: list });
        if (changes.length > PUSH_LIMIT)
          throw new Refusal(
            400,
            `${PUSH_LIMIT} تغييرًا في الطلب على الأكثر`,
            `A request holds ${PUSH_LIMIT} changes at most`,
          );
        const records = accountRecords(store, pushing.id);
        // Times are moved for the whole batch first, as their order shows only side by side.
        // Changes are then taken in turn, so a later one meets what an earlier one wrote, and
        // results keep the places of their changes.
        const results = saidByNow(changes).map((change) => takeChange(records, deviceId, change));
        store.save();
        return { body: { ok: true, results } };
      },
    },
    {
      method: 'GET',
      path: '/api/vorla/sync/pull',
      handle({ account, query }) {
        const asked = Number(query.get('limit'));
        // A missing limit reads as 0 and so gives 200, as do 500 and text that is no number; 2.7
        // gives 2.
        const limit = asked >= 1 && asked <= PULL_LIMIT ? Math.floor(asked) : PULL_LIMIT;
        const page = pullPage(recordsOf(account()), query.get('since') ?? '', query.get('cursor') ?? '', limit);
        return { body: { ok: true, ...page } };
      },
    },
  ];
}

function list(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}
