/*
 * Reads the news cards and sends each change to them through one helper, as a post to a single
 * address with a named action.
 */
import type { NewsCard } from '../../store/records/news';
import { read, slowPost } from '../request';

/** The news cards that the user added to the account. */
export const news = {
  fetchNews: () => read<NewsReply>('/api/vorla/news'),
  addNewsCard: (card: Pick<NewsCard, 'title' | 'summary' | 'url' | 'imageUrl' | 'deadlineAt'>) =>
    change<{ ok: boolean; card: NewsCard }>('add', card),
  // Replies with the whole list and its filter, whereas adding and converting return a single
  // card.
  likeNewsCard: (id: string) => change<NewsReply>('like', { id }),
  discussNewsCard: (id: string, text: string) => change<NewsReply>('discuss', { id, text }),
  setNewsFilter: (filter: NewsFilter) => change<NewsReply>('setFilter', { filter }),
  deleteNewsCard: (id: string) => change<NewsReply>('delete', { id }),
  /** Notes that the user made a task of it. */
  convertNewsCard: (id: string) => change<{ card: NewsCard }>('convert', { id }),
};

/**
 * Puts the action and its details side by side in one flat body: liking card '7' sends { action:
 * 'like', id: '7' }. The promise may resolve with null, so callers must check.
 */
function change<Reply>(action: string, details: object): Promise<Reply | null> {
  return slowPost('/api/vorla/news', { action, ...details });
}

export interface NewsReply {
  ok: boolean;
  cards: NewsCard[];
  filter: NewsFilter;
}

export type NewsFilter = 'all' | 'liked' | 'deadline' | 'expired';
