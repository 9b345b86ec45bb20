import { html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import type { NewsFilter } from '../../platform/endpoints/news';
import { act } from '../../shell/kit/account/act';
import { arrangedRows } from '../../shell/kit/arranged-rows';
import { busy } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { failureNote, loadingSign } from '../../shell/kit/remote-view';
import { emptyNote } from '../../shell/kit/rows';
import { redrawScreen } from '../../shell/screens';
import type { NewsCard } from '../../store/records/news';
import { isGuest } from '../../store/roles';
import { oneForEach } from '../../util/one-for-each';
import { filterNames, filterNewsCards, NEWS_FILTERS, newsFilterOf } from './filters';
import { newsCardView } from './news-card';
import { accountNews, knownNews, loadNews, newsKeeper } from './news-keeper';

/** A new card stands among all, whatever the filter is; that holds again from the next opening on. */
let isAllShown = false;

export function showAllNews(isShown: boolean): void {
  isAllShown = isShown;
}

function filterNow(filter: unknown): NewsFilter {
  return isAllShown ? 'all' : newsFilterOf(filter);
}

export function newsList() {
  const news = knownNews();
  const note = accountNews.told ? failureNote(t('newsLoadFailed'), accountNews) : nothing;
  if (!news) return accountNews.told ? note : loadingSign('accountLoading');
  const filter = filterNow(news.filter);
  const { view, mayLeave } = cardsOf(filter);
  const empty = emptyNote(t(news.cards.length ? 'newsFilteredOut' : 'newsEmpty'));
  return [note, view(filterNewsCards(news.cards, filter), (card, left) => newsCardView(card, mayLeave, left), empty)];
}

/** Each filter has its own: what was deleted under one must not stand under the next. */
const cardsOf = oneForEach((_filter: NewsFilter) => arrangedRows<NewsCard>(redrawScreen, { list: stack }));

function stack(cards: readonly NewsCard[], card: (card: NewsCard, place: number) => unknown) {
  return html`<div class="stack">${repeat(cards, ({ id }) => id, card)}</div>`;
}

const choosing = busy(redrawScreen);

export function newsFilterBar() {
  const news = knownNews();
  if (!news) return nothing;
  const current = filterNow(news.filter);
  const isChoosing = choosing.isRunning();
  return html`<div class="chips">${NEWS_FILTERS.map(
    (name) => html`<button
      class="chip ${name === current ? 'active' : ''} ${isChoosing ? 'is-disabled' : ''}"
      aria-pressed=${String(name === current)}
      aria-disabled=${String(isChoosing)}
      @click=${() => choose(name)}
    >${t(filterNames[name])}</button>`,
  )}</div>`;
}

/** The account keeps the filter too, so it works once it is saved there. */
function choose(filter: NewsFilter): void {
  void act(choosing, {
    send: () => newsKeeper().setFilter(filter),
    done: isGuest() ? undefined : 'newsFilterSaved',
    failed: 'genericFailNote',
    after: () => {
      isAllShown = false;
      return loadNews();
    },
    onAccount: { read: loadNews, wasMade: () => knownNews()?.filter === filter },
  });
}
