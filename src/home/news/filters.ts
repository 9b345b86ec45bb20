import type { NewsFilter } from '../../platform/endpoints/news';
import type { TextKey } from '../../shell/strings';
import type { NewsCard } from '../../store/records/news';
import { recordsOf } from '../../util/record';
import { oneOf } from '../../util/text';
import { newsCountdown } from './deadlines';

export const filterNames: Record<NewsFilter, TextKey> = {
  all: 'newsFilterAll',
  liked: 'newsFilterLiked',
  deadline: 'newsFilterDeadline',
  expired: 'newsFilterExpired',
};
export const NEWS_FILTERS = Object.keys(filterNames) as NewsFilter[];

export function newsFilterOf(value: unknown): NewsFilter {
  return oneOf(value, NEWS_FILTERS, 'all');
}

export function filterNewsCards(cards: unknown, filter: unknown, nowMs?: number): NewsCard[] {
  const isShown = ({ liked, deadlineAt }: NewsCard) => {
    if (filter === 'liked') return liked === true;
    if (filter === 'deadline') return newsCountdown(deadlineAt, nowMs)?.expired === false;
    return filter !== 'expired' || newsCountdown(deadlineAt, nowMs)?.expired === true;
  };
  return (recordsOf(cards) as NewsCard[]).filter(isShown);
}
