import type { NewsFilter } from '../../platform/endpoints/news';
import { causeKnown, KnownFailure } from '../../shell/kit/account/act';
import { remoteSource, soundReply } from '../../shell/kit/account/remote-source';
import { unlessGone } from '../../shell/kit/account/unless-gone';
import { redrawScreen } from '../../shell/screens';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { type NewsCard, newsCard } from '../../store/records/news';
import { isGuest } from '../../store/roles';
import { pushFront, takeOut } from '../../util/list';
import { nowIso } from '../../util/time';

/** A guest's cards never leave the device; anybody else's stand on the account alone. */
export const accountNews = remoteSource(() => soundReply(window.BexaroPlatform?.fetchNews(), 'cards'), redrawScreen);

/** Reads anew what the account holds: at each opening, and after each change. */
export async function loadNews(): Promise<void> {
  if (!isGuest()) await accountNews.load();
}

/** The cards and the chosen filter; nothing before the account has told them. */
export function knownNews(): { cards: NewsCard[]; filter: unknown } | undefined {
  return isGuest() ? { cards: state.newsCards, filter: state.newsFilter } : accountNews.reply;
}

type NewCard = Pick<NewsCard, 'title' | 'summary' | 'url' | 'imageUrl' | 'deadlineAt'>;
type Change = Promise<unknown> | undefined;

interface NewsKeeper {
  add(card: NewCard): Change;
  like(card: NewsCard): Change;
  discuss(id: NewsCard['id'], text: string): Change;
  convert(card: NewsCard): Change;
  remove(card: NewsCard): Change;
  setFilter(filter: NewsFilter): Change;
}

/** What can be done to the cards, there where they are kept. */
export function newsKeeper(): NewsKeeper {
  return isGuest() ? device : account;
}

const device: NewsKeeper = {
  add: (card) => keep(() => pushFront(state.newsCards, newsCard(card))),
  like: (card) => keep(() => Object.assign(card, { liked: !card.liked })),
  discuss: (cardId, text) =>
    keep(() => state.newsCards.find(({ id }) => id === cardId)?.comments.push({ text, at: nowIso() })),
  convert: (card) => keep(() => Object.assign(card, { convertedToTask: true, convertedAt: nowIso() })),
  remove: (card) => keep(() => takeOut(state.newsCards, card)),
  setFilter: (filter) => keep(() => Object.assign(state, { newsFilter: filter })),
};

async function keep(change: () => unknown): Promise<void> {
  change();
  save();
}

const account: NewsKeeper = {
  add: (card) => causeKnown(window.BexaroPlatform?.addNewsCard(card))?.then(mustHoldCard),
  like: ({ id }) => window.BexaroPlatform?.likeNewsCard(id),
  discuss: (id, text) => window.BexaroPlatform?.discussNewsCard(id, text),
  convert: ({ id }) => window.BexaroPlatform?.convertNewsCard(id),
  remove: ({ id }) => unlessGone(window.BexaroPlatform?.deleteNewsCard(id)),
  setFilter: (filter) => window.BexaroPlatform?.setNewsFilter(filter),
};

function mustHoldCard(reply: { ok: boolean; card: NewsCard } | null): void {
  if (!reply?.ok || !reply.card) throw new KnownFailure('newsAddFailed');
}
