import { html, nothing } from 'lit-html';
import { addTask, tasks } from '../../organiser/tasks';
import { act, KnownFailure } from '../../shell/kit/account/act';
import type { Left } from '../../shell/kit/arrangement';
import { busy } from '../../shell/kit/busy';
import { byAmman } from '../../shell/kit/by-amman';
import { confirmDialog } from '../../shell/kit/dialogs';
import { entryForm } from '../../shell/kit/entry-form';
import { textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { mixedLines, mixedText, ownSentence } from '../../shell/kit/mixed-text';
import { leavingLook, leftNote, rowButton } from '../../shell/kit/rows';
import { toast } from '../../shell/kit/toast';
import { openAddress } from '../../shell/open-address';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import type { NewsCard } from '../../store/records/news';
import { webAddress } from '../../util/address';
import { oneForEach } from '../../util/one-for-each';
import { recordsOf } from '../../util/record';
import { displayAmmanMoment } from '../../util/time';
import { newsCountdown, newsCountdownText } from './deadlines';
import { accountNews, knownNews, loadNews, newsKeeper } from './news-keeper';

const changing = busy(redrawScreen);
/** What is unfolded: the ids of the cards. */
const details = new Set<string>();
const discussions = new Set<string>();

/** A tap may take a card out of the list: its row passes `mayLeave` before. */
export function newsCardView(card: NewsCard, mayLeave: (card: NewsCard, as: Left) => void, left?: Left) {
  const { id, title, summary, imageUrl, createdAt, convertedToTask } = card;
  const running = changing.isRunning(id);
  const picture = webAddress(imageUrl, '');
  const comments = recordsOf(card.comments).length;
  const added = `${t('newsAddedAt')}: ${byAmman(displayAmmanMoment(createdAt))}`;
  const leaves = (as: Left, change: (card: NewsCard) => unknown) => () => {
    mayLeave(card, as);
    void change(card);
  };
  return html`<article class="card news-card ${leavingLook(left)}" aria-label=${title}>
    <h2 class="room-sec">${mixedText(title)}${leftNote(left)}</h2>
    ${picture ? html`<img src=${picture} alt=${title} loading="lazy" @error=${hide}>` : nothing}
    ${summary ? html`<div>${mixedLines(summary)}</div>` : nothing}
    ${countdownLine(card)}
    <p class="meta">${ownSentence(convertedToTask ? `${added} · ${t('newsConverted')}` : added)}</p>
    <div class="buttons start">
      ${unfolds(details, card, t('newsInfo'))}
      ${unfolds(discussions, card, comments ? `${t('newsDiscuss')} (${comments})` : t('newsDiscuss'))}
      ${rowButton(t(card.liked ? 'newsLiked' : 'newsLike'), leaves('moved', like), { running, of: title })}
      ${rowButton(t('newsDoIt'), () => doIt(card), { look: 'main', running: running || convertedToTask, of: title })}
      ${rowButton(t('newsDelete'), leaves('deleted', remove), { look: 'danger', running, of: title })}
    </div>
    ${details.has(id) ? about(card) : nothing}
    ${discussions.has(id) ? discussion(card) : nothing}
  </article>`;
}

/** An image that can't be loaded takes no room. */
function hide({ currentTarget }: Event): void {
  (currentTarget as HTMLElement).hidden = true;
}

function countdownLine({ deadlineAt }: NewsCard) {
  if (!deadlineAt) return html`<p class="meta">${t('newsDeadline')}: ${t('newsNoDeadline')}</p>`;
  const look = newsCountdown(deadlineAt)?.expired ? 'meta expired' : 'meta';
  return html`<p class=${look} data-deadline=${deadlineAt} .textContent=${countdownOf(deadlineAt)}></p>`;
}

function countdownOf(deadlineAt: unknown): string {
  return `${t('newsDeadline')}: ${newsCountdownText(deadlineAt)}`;
}

/** Lets the countdowns on view say the time that is left now. Nothing else of the list moves. */
export function updateCountdowns(): void {
  for (const line of document.querySelectorAll<HTMLElement>('#newsList [data-deadline]')) {
    const { deadline } = line.dataset;
    line.textContent = countdownOf(deadline);
    line.classList.toggle('expired', newsCountdown(deadline)?.expired === true);
  }
}

function unfolds(open: Set<string>, { id, title }: NewsCard, label: string) {
  const turn = () => {
    if (!open.delete(id)) open.add(id);
    redrawScreen();
  };
  return html`<button
    type="button"
    class="btn small"
    aria-expanded=${String(open.has(id))}
    aria-label="${label}: ${title}"
    @click=${turn}
  >${label}</button>`;
}

function about({ url, deadlineAt }: NewsCard) {
  const open = () => {
    if (!openAddress(url)) toast(t('genericFailNote'));
  };
  return html`<div class="note">
    ${url ? rowButton(t('newsOpenSource'), open) : nothing}
    <p>${url ? ownSentence(`${t('newsSource')}: ${url}`) : t('newsNoSource')}</p>
    <p>${ownSentence(`${t('newsDeadline')}: ${deadlineAt ? byAmman(displayAmmanMoment(deadlineAt)) : t('newsNoDeadline')}`)}</p>
  </div>`;
}

function discussion(card: NewsCard) {
  const comments = recordsOf(card.comments) as NewsCard['comments'];
  return html`<div class="note">
    ${comments.map(({ text }) => html`<div>${mixedLines(text)}</div>`)}
    ${commentForm(card.id).view()}
  </div>`;
}

const commentForm = oneForEach((cardId: NewsCard['id']) => {
  const name = cardNow(cardId)?.title ?? '';
  return entryForm(
    {
      fields: {
        text: textField('newsDiscuss', { required: true, placeholder: 'newsCommentPh', wrong: 'newsCommentPh' }),
      },
      button: 'newsCommentAdd',
      of: cardId,
      plain: true,
      save: ({ text }) => newsKeeper().discuss(cardId, text),
      goneBefore: () => goneBefore(cardId, name),
    },
    {
      texts: { saved: 'newsCommentAdded', failed: 'genericFailNote' },
      source: accountNews,
      reload: loadNews,
      redraw: redrawScreen,
    },
  );
});

function like(card: NewsCard): void {
  const { id, liked } = card;
  const wasMade = () => cardNow(id)?.liked !== liked;
  const send = async () => {
    // A second like would take back a first one whose answer got lost.
    if (accountNews.failure && !(await accountNews.load())) throw new KnownFailure('genericFailNote');
    return wasMade() ? undefined : newsKeeper().like(card);
  };
  change(card, { send, wasMade });
}

/** Makes a task of the card. After a failure the first one is still there, and is not made twice. */
function doIt(card: NewsCard): void {
  const task = { title: card.title, date: '', note: [card.summary, card.url].filter(Boolean).join(' — ') };
  const isThere = tasks.records().some(({ title, note, done }) => !done && title === task.title && note === task.note);
  const send = () => {
    if (!isThere) addTask(task);
    return newsKeeper().convert(card);
  };
  const wasMade = () => cardNow(card.id)?.convertedToTask === true;
  change(card, { send, wasMade, done: 'newsConverted', failed: 'newsConvertFailed' });
}

async function remove(card: NewsCard): Promise<void> {
  const isMeant = await confirmDialog(t('newsDelete'), t('newsDeleteConfirm'), t('del'), 'danger');
  const wasMade = () => !cardNow(card.id);
  if (isMeant) change(card, { send: () => newsKeeper().remove(card), wasMade, done: 'newsDeleted' });
}

function goneBefore(id: NewsCard['id'], name: string): string | undefined {
  return cardNow(id) ? undefined : t('goneBefore', { name });
}

/** The card as the account has told it last. */
function cardNow(id: NewsCard['id']): NewsCard | undefined {
  return knownNews()?.cards.find((card) => card.id === id);
}

interface Change {
  send: () => Promise<unknown> | undefined;
  /** Whether the cards show it. */
  wasMade: () => boolean;
  done?: TextKey;
  failed?: TextKey;
}

function change({ id, title }: NewsCard, { failed = 'genericFailNote', wasMade, ...rest }: Change): void {
  const onAccount = { read: loadNews, wasMade, now: () => goneBefore(id, title) };
  void act(changing, { ...rest, key: id, failed, after: loadNews, onAccount });
}
