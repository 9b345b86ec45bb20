import { html } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import type { ExpertCard } from '../../platform/endpoints/experts';
import { once } from '../../shell/kit/account/once';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { busy } from '../../shell/kit/busy';
import { infoModal } from '../../shell/kit/dialogs';
import { label } from '../../shell/kit/label';
import { t } from '../../shell/kit/language';
import type { TextKey } from '../../shell/strings';
import { onWaitingChange } from '../../shell/waiting-changes';
import { isGuest } from '../../store/roles';
import { isText } from '../../util/text';
import { displayMoment } from '../../util/time';
import { drawHomeStrips, homeStrips, stripReads } from '../home-strips';
import { cardStrip } from './card-strip';
import { type PaperButton, type PaperField, paper, paperFields } from './paper';
import { decideRequest } from './platform-decision';
import { refreshButton } from './refresh-button';

const ID = 'expertCardsStrip';

const STATUS_TEXTS: Record<string, TextKey> = {
  thinking: 'expCardThinking',
  working: 'expCardWorking',
  done: 'expCardDone',
  failed: 'expCardFailed',
};

const source = remoteSource(() => window.BexaroPlatform?.fetchExpertCards(), drawHomeStrips);
const loadOnce = once(source.load);
stripReads.push(loadOnce);
// One of the requests may be an expert's task.
onWaitingChange(() => void (isGuest() || source.load()));
const refreshing = busy(drawHomeStrips);
const deciding = busy(drawHomeStrips);

homeStrips[ID] = () => {
  if (isGuest()) return undefined;
  loadOnce();
  const cards = source.reply ?? [];
  if (cards.length === 0) return undefined;
  return cardStrip({
    id: ID,
    title: 'expCardTitle',
    waiting: cards.filter(isWaiting).length,
    control: refreshButton(refreshing, 'expCardRefresh', 'expCardTitle', source.load),
    cards: repeat(cards, ({ id }) => id, expertCard),
  });
};

function isWaiting({ approvalStatus }: ExpertCard): boolean {
  return approvalStatus === 'pending';
}

function expertCard(card: ExpertCard) {
  const { id } = card;
  return html`<div data-expert-card=${id}>${paper({
    title: [t('expCardExpert'), card.expertName],
    fields: [[t('expCardTask'), card.task]],
    meta: expertCardStatusText(card.status),
    awaits: isWaiting(card),
    buttons: [
      ...(isWaiting(card) ? [decisionButton(card, 'once'), decisionButton(card, 'reject')] : []),
      { label: t('expCardDetails'), run: () => showDetails(card), look: 'small bare', marks: { 'exp-details': id } },
      { label: t('expCardOpenResult'), run: () => showResult(card), look: 'small bare', marks: { 'exp-result': id } },
    ],
  })}</div>`;
}

function decisionButton({ approvalId }: ExpertCard, how: 'once' | 'reject'): PaperButton {
  const approves = how === 'once';
  const decide = () =>
    void decideRequest(deciding, {
      id: approvalId,
      action: 'expert.appoint',
      how,
      done: approves ? 'approvedToast' : 'rejectedToast',
      reload: source.load,
      isWaiting: () => source.reply?.some((card) => card.approvalId === approvalId && isWaiting(card)) === true,
    });
  return {
    label: t(approves ? 'approve' : 'reject'),
    run: decide,
    look: approves ? 'small main' : 'small danger',
    running: deciding.isRunning(approvalId),
    marks: { 'exp-decide': how },
  };
}

function expertCardStatusText(status: unknown): string {
  return label(STATUS_TEXTS, status, 'expCardUnknown');
}

function showDetails(card: ExpertCard): void {
  const fields: PaperField[] = [
    [t('expCardExpert'), card.expertName],
    [t('expCardTask'), card.task],
    [t('expCardStatus'), expertCardStatusText(card.status)],
    [t('paperTitle'), card.approvalTitle],
    [t('paperWhat'), card.approvalSummary],
    [t('decidedOn'), displayMoment(card.decidedAt)],
    [t('expCardExecutedAt'), displayMoment(card.executedAt)],
    [t('expCardError'), card.error],
  ];
  infoModal(t('expCardDetails'), paperFields(fields));
}

function showResult({ result, error }: ExpertCard): void {
  const isMissing = result === undefined || result === null;
  infoModal(
    t('expCardOpenResult'),
    html`${
      isMissing
        ? html`<p class="meta">${t('expCardNoResult')}</p>`
        : paperFields([[t('expCardResult'), isText(result) && result ? result : JSON.stringify(result)]])
    }${paperFields([[t('expCardError'), error]])}`,
  );
}

export const expertCards = {
  reload: source.load,
  get state() {
    return { loaded: source.reply !== undefined };
  },
};
window.BexaroExpertCards = expertCards;
