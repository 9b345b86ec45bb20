/*
 * Makes a conversation public or private, and lists the account's own public files. A file carries
 * its visibility in its record, while public conversations are a list of ids kept apart from them.
 */
import type { PublicReviewFile, Visibility } from '../../../src/platform/endpoints/files';
import { type Feature, get, patch } from '../feature';
import { oneOf, readFields } from '../fields';
import { files } from '../files';
import { single } from '../records';
import { Refusal } from '../refusal';

const published = single('public-conversations', () => ({ ids: [] as string[] }));

/** What the user has made public. For a conversation it is no change of its own, so no device hears of it. */
export const visibilityFeatures: Feature[] = [
  patch<{ visibility: Visibility }>('/api/vorla/conversations/:id/visibility', ({ my, shared, param, body }) => {
    const id = shared.find('conversation', [param('id')])?.names[0];
    if (!id) throw new Refusal(404, 'المحادثة غير موجودة', 'This conversation does not exist');
    // A missing or unknown value counts as private.
    const { visibility } = readFields(body, { visibility: oneOf(['public', 'private'], 'private') });
    // Taking the id out first keeps it from standing in the list twice when a conversation is
    // published again.
    const others = my(published).ids.filter((one) => one !== id);
    my(published).ids = visibility === 'public' ? [...others, id] : others;
    return { visibility };
  }),
  get<{ files: PublicReviewFile[] }>('/api/vorla/public-review', ({ mine }) => ({
    files: mine(files)
      .all()
      .filter(({ visibility }) => visibility === 'public'),
  })),
];
