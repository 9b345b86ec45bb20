import { html, nothing } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { once } from '../../shell/kit/account/once';
import { type Came, cameOf } from '../../shell/kit/account/tried-again';
import { busy } from '../../shell/kit/busy';
import { tooLong } from '../../shell/kit/field';
import { t, worded } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { toast } from '../../shell/kit/toast';
import { accountMark, onAccountChange } from '../../store/account';
import type { DecisionCard } from '../../store/app-state';
import { addDecisionCards, NOTE_LENGTH, pendingDecisionAnswers, takeDecisionCards } from '../../store/decision-cards';
import { keepTyped } from '../../store/kept-typed';
import { state } from '../../store/live-state';
import { ownRecords } from '../../store/owner';
import { isGuest } from '../../store/roles';
import { drawHomeStrips, homeStrips, stripReads } from '../home-strips';
import { cardStrip, isUnfolded } from './card-strip';
import { flushDecisionAnswers, isSending, saveAnswer } from './decision-answers';
import { paper } from './paper';
import { refreshButton } from './refresh-button';

const ID = 'decisionCardsStrip';

/** What the user has chosen and written on open cards, but not saved yet. */
let drafts = new Map<string, { choice: string; note: string }>();
const leavesWith = keepTyped(
  ID,
  () => (drafts.size ? [...drafts] : undefined),
  (left = []) => {
    drafts = new Map(left);
  },
);

const refreshing = busy(drawHomeStrips);
const pullOnce = once(pull);
stripReads.push(pullOnce);
let loaded = false;
onAccountChange(() => {
  loaded = false;
});

homeStrips[ID] = () => {
  if (isGuest()) return undefined;
  pullOnce();
  const cards = decisionCardsFromStore();
  const waiting = cards.filter(({ status }) => status === 'open').length;
  if (cards.length === 0 || (waiting === 0 && !isUnfolded(ID))) return undefined;
  return cardStrip({
    id: ID,
    title: 'decCardTitle',
    waiting,
    control: refreshButton(refreshing, 'decCardRefresh', 'decCardTitle', pull),
    cards: repeat(cards, ({ id }) => id, decisionCard),
  });
};

function decisionCardsFromStore(): DecisionCard[] {
  return ownRecords(state.decisionCards).filter(({ id, question, options }) => id && (question || options.length));
}

/** Reads the account's open questions. What the device has kept goes out as soon as the platform answers. */
async function pull(): Promise<Came> {
  const sameAccount = accountMark();
  const before = state.decisionCards;
  let came: Came;
  const list = await window.BexaroPlatform?.fetchOpenDecisions().catch((error) => {
    came = cameOf(error);
  });
  if (!sameAccount() || !list) return came;
  loaded = true;
  // A reply may have brought a question that this list does not know yet.
  if (state.decisionCards === before) takeDecisionCards(list);
  else addDecisionCards(list);
  drawHomeStrips();
  void flushDecisionAnswers();
  return true;
}

function decisionCard(card: DecisionCard) {
  return html`<div data-decision-card=${card.id}>${card.status === 'answered' ? answered(card) : open(card)}</div>`;
}

function answered(card: DecisionCard) {
  const { question, choice, note, savedLocally } = card;
  const running = isSending(card);
  return paper({
    title: ['', question],
    fields: [
      [t('decCardChosen'), choice],
      [t('decCardNote'), note],
    ],
    meta: t(running ? 'decCardSaving' : savedLocally ? 'decCardSavedLocal' : 'decCardSaved'),
    buttons:
      savedLocally && !running
        ? [
            {
              label: t('decCardRetrySync'),
              run: () => void flushDecisionAnswers(),
              look: 'small',
              marks: { 'dec-retry': card.id },
            },
          ]
        : [],
  });
}

function open(card: DecisionCard) {
  const { id, question, options } = card;
  const draft = drafts.get(id) ?? { choice: '', note: '' };
  const change = (next: Partial<typeof draft>) => drafts.set(id, { ...draft, ...drafts.get(id), ...next });
  const choose = (choice: string) => {
    change({ choice });
    drawHomeStrips();
  };
  return paper({
    title: ['', question],
    awaits: true,
    answer: html`
      ${
        options.length
          ? html`<div class="chips">${options.map(
              (option) => html`<button
                class="chip ${option === draft.choice ? 'dec-selected' : ''}"
                data-dec-option=${option}
                aria-pressed=${String(option === draft.choice)}
                @click=${() => choose(option)}
              >${mixedText(option)}</button>`,
            )}</div>`
          : nothing
      }
      <div class="field"><span class="box">
        <textarea
          data-dec-note=${id}
          placeholder=${t('decCardNotePh')}
          aria-label=${t('decCardNotePh')}
          .value=${live(draft.note)}
          @input=${(event: Event) => change({ note: (event.target as HTMLTextAreaElement).value })}
        ></textarea>
      </span></div>`,
    buttons: [{ label: t('decCardSave'), run: () => save(card), look: 'main', marks: { 'dec-save': id } }],
  });
}

function save(card: DecisionCard): void {
  if (card.status !== 'open') return;
  const { choice = '', note = '' } = drafts.get(card.id) ?? {};
  const written = note.trim();
  const wrong = choice || written ? tooLong(written, NOTE_LENGTH) : 'decCardEmpty';
  if (wrong) {
    toast(worded(wrong));
    return;
  }
  drafts.delete(card.id);
  void saveAnswer(card, choice, written);
  leavesWith();
}

export const decisionCards = {
  reload: pull,
  flush: flushDecisionAnswers,
  get state() {
    return { loaded, pending: pendingDecisionAnswers().length };
  },
};
window.BexaroDecisionCards = decisionCards;
