import { read, slowPost } from '../request';

/** The news cards that the user added to the account. */
export const news = {
  fetchNews: () => read<NewsReply>('/api/vorla/news'),
  addNewsCard: (card: Pick<NewsCard, 'title' | 'summary' | 'url' | 'imageUrl' | 'deadlineAt'>) =>
    change<{ ok: boolean; card: NewsCard }>('add', card),
  likeNewsCard: (id: string) => change<NewsReply>('like', { id }),
  discussNewsCard: (id: string, text: string) => change<NewsReply>('discuss', { id, text }),
  setNewsFilter: (filter: NewsFilter) => change<NewsReply>('setFilter', { filter }),
  deleteNewsCard: (id: string) => change<NewsReply>('delete', { id }),
  /** Notes that the user made a task of it. */
  convertNewsCard: (id: string) => change<{ card: NewsCard }>('convert', { id }),
};

function change<Reply>(action: string, details: object): Promise<Reply | null> {
  return slowPost('/api/vorla/news', { action, ...details });
}

export interface NewsReply {
  ok: boolean;
  cards: NewsCard[];
  filter: NewsFilter;
}

export type NewsFilter = 'all' | 'liked' | 'deadline' | 'expired';

export interface NewsCard {
  id: string;
  title: string;
  summary: string;
  url: string | null;
  imageUrl: string | null;
  createdAt: string;
  deadlineAt: string | null;
  liked: boolean;
  comments: { text: string; at: string }[];
  convertedToTask: boolean;
  convertedAt: string | null;
}
