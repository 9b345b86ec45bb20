/*
 * Stores a user's news cards and the filter chosen for them. A single POST route takes every
 * action: setting the filter and deleting answer at once with the refreshed list, while the others
 * go on to a card, new or found by id, change it in place and return it beside the list.
 */
import { randomUUID } from 'node:crypto';
import type { NewsFilter, NewsReply } from '../../../src/platform/endpoints/news';
import type { NewsCard } from '../../../src/store/records/news';
import { webAddress } from '../../../src/util/address';
import { textOf } from '../../../src/util/text';
import { type Asked, type Feature, get, post } from '../feature';
import { always, flag, moment, needed, oneOf, type Reader, readFields, written } from '../fields';
import { single, table } from '../records';

const ACTIONS = ['add', 'like', 'discuss', 'setFilter', 'delete', 'convert'] as const;
const FILTERS = ['all', 'liked', 'deadline', 'expired'] as const;

const cards = table<NewsCard>('news-cards', randomUUID);
const view = single('news-view', () => ({ filter: 'all' as NewsFilter }));

/** The news cards that the user added. All of them go out; the screen filters. */
export const newsFeatures: Feature[] = [
  get<NewsReply>('/api/vorla/news', reply),
  post<NewsReply>('/api/vorla/news', (asked) => {
    const { mine, my, body } = asked;
    const { action, id } = readFields(body, { action: needed(oneOf(ACTIONS, undefined)), id: (value) => value });
    if (action === 'setFilter') {
      // A body without a filter falls back to 'all'.
      my(view).filter = readFields(body, { filter: oneOf(FILTERS, 'all') }).filter;
      return reply(asked);
    }
    if (action === 'delete') {
      mine(cards).remove(id);
      return reply(asked);
    }
    // Fields of a new card are read only for 'add'; the remaining actions need the id of a card
    // that exists.
    const card = action === 'add' ? mine(cards).add(readFields(body, newCard)) : mine(cards).get(id);
    const now = new Date().toISOString();
    // Liking is a toggle: a second like takes the first one back.
    if (action === 'like') card.liked = !card.liked;
    if (action === 'discuss') card.comments.push({ ...readFields(body, { text: needed(written) }), at: now });
    // Converting again keeps the first convertedAt, so the time tells when the card first became a
    // task.
    if (action === 'convert') Object.assign(card, { convertedToTask: true, convertedAt: card.convertedAt ?? now });
    return { ...reply(asked), card };
  }),
];

function reply({ mine, my }: Asked): Omit<NewsReply, 'ok'> {
  return { cards: mine(cards).all().reverse(), filter: my(view).filter };
}

/**
 * webAddress only decides whether the link is acceptable; what is kept is the text as textOf gives
 * it, or null.
 */
const link: Reader<string | null> = (value) => (webAddress(value, '') ? textOf(value) : null);

const newCard = {
  title: needed(written),
  summary: written,
  url: link,
  imageUrl: link,
  deadlineAt: moment,
  liked: flag,
  // A function makes a fresh array for each card. One shared array would show a comment on every
  // card, because 'discuss' pushes into it.
  comments: () => [],
  convertedToTask: always(false),
  convertedAt: always(null),
};
