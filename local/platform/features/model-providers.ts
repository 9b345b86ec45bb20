/*
 * Reports the one language model behind the assistant and lets an administrator switch it. Both
 * routes shape their answer through the same provider function. On or off isn't one stored
 * setting: administrators leave rows in a table, and lastWord takes the final row across accounts,
 * for these routes as well as for isModelEnabled.
 */
import type { LinkedProvider } from '../../../src/platform/endpoints/connections';
import type { MeResponse } from '../../../src/platform/session';
import { type Asked, type Feature, get, patch } from '../feature';
import { flag, readFields } from '../fields';
import { forReader } from '../language-of';
import { type AccountRecords, accountRecords, table } from '../records';
import { Refusal } from '../refusal';
import type { Store } from '../store';

const ID = 'model';

/** Which administrator has switched it, and how. The last word holds for everybody. */
const switchings = table<{ id: number; enabled: boolean }>('model-switchings');

export function isModelEnabled(store: Store): boolean {
  return lastWord(accountRecords(store, ''));
}

function lastWord({ everybodys }: Pick<AccountRecords, 'everybodys'>): boolean {
  // With no row yet the model counts as enabled, so a new store starts with it on.
  return everybodys(switchings).at(-1)?.enabled ?? true;
}

/** The one server that may answer for the assistant, as the environment names it. */
export function modelProviderFeatures(ai: MeResponse['ai']): Feature[] {
  // Being configured is tested first: a model without configuration stays 'missing' even when
  // enabled is true, and only a configured one becomes 'ready' or 'disabled'.
  const provider = (asked: Asked, enabled: boolean): LinkedProvider => ({
    id: ID,
    label: ai?.provider || forReader(asked, { ar: 'نموذج لغوي', en: 'Language model' }),
    free: ai?.model ?? '',
    hint: '',
    enabled,
    state: !ai?.configured ? 'missing' : enabled ? 'ready' : 'disabled',
  });
  return [
    get<{ providers: LinkedProvider[] }>('/api/vorla/providers', (asked) => ({
      providers: [provider(asked, lastWord(asked))],
    })),
    patch<{ provider: LinkedProvider }>('/api/vorla/providers/:id', (asked) => {
      const { account, mine, param, body } = asked;
      if (account.role !== 'admin') throw new Refusal(403, 'هذا للمدير فقط', 'Only the admin can do this');
      if (param('id') !== ID) throw new Refusal(404, 'لا مزوّد بهذا الاسم', 'There is no provider of this name');
      const { enabled } = readFields(body, { enabled: flag });
      // The administrator's earlier row goes first, so each has at most one row here.
      mine(switchings).clear();
      mine(switchings).add({ enabled });
      return { provider: provider(asked, enabled) };
    }),
  ];
}
