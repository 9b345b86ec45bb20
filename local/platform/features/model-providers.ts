import type { LinkedProvider } from '../../../src/platform/endpoints/connections';
import type { MeResponse } from '../../../src/platform/session';
import { type Feature, get, patch } from '../feature';
import { flag, readFields } from '../fields';
import { single } from '../records';
import { Refusal } from '../refusal';

const ID = 'model';

const preferences = single('model-provider', () => ({ enabled: true }));

/** The one server that may answer for the assistant, as the environment names it. */
export function modelProviderFeatures(ai: MeResponse['ai']): Feature[] {
  const provider = ({ enabled }: { enabled: boolean }): LinkedProvider => ({
    id: ID,
    label: ai?.provider || 'نموذج لغوي',
    free: ai?.model ?? '',
    hint: '',
    enabled,
    state: !ai?.configured ? 'missing' : enabled ? 'ready' : 'disabled',
  });
  return [
    get<{ providers: LinkedProvider[] }>('/api/vorla/providers', ({ my }) => ({
      providers: [provider(my(preferences))],
    })),
    patch<{ provider: LinkedProvider }>('/api/vorla/providers/:id', ({ account, my, param, body }) => {
      if (account.role !== 'admin') throw new Refusal(403, 'هذا للمدير فقط');
      if (param('id') !== ID) throw new Refusal(404, 'لا مزوّد بهذا الاسم');
      return { provider: provider(Object.assign(my(preferences), readFields(body, { enabled: flag }))) };
    }),
  ];
}
