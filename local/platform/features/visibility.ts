import type { Visibility } from '../../../src/platform/endpoints/files';
import { type Feature, patch } from '../feature';
import { oneOf, readFields } from '../fields';
import { single } from '../records';
import { Refusal } from '../refusal';

const published = single('public-conversations', () => ({ ids: [] as string[] }));

/** Which conversations others may read. It is no change of the conversation, so no device hears of it. */
export const visibilityFeatures: Feature[] = [
  patch<{ visibility: Visibility }>('/api/vorla/conversations/:id/visibility', ({ my, shared, param, body }) => {
    const id = param('id');
    if (!shared.find('conversation', [id])) throw new Refusal(404, 'المحادثة غير موجودة');
    const { visibility } = readFields(body, { visibility: oneOf(['public', 'private'], 'private') });
    const others = my(published).ids.filter((one) => one !== id);
    my(published).ids = visibility === 'public' ? [...others, id] : others;
    return { visibility };
  }),
];
