import { uid } from '../util/id';
import { pushFront } from '../util/list';
import { type AnyRecord, isRecord } from '../util/record';
import { cut, isText } from '../util/text';
import { todayNum } from '../util/time';
import type { ApprovalPaper, DecisionCard } from './app-state';
import { noteAudit } from './audit';
import { state } from './live-state';
import { isOwn, owned, ownRecords } from './owner';
import { save } from './persistence';

const CARDS_KEPT = 10;

/** Files a paper that asks for the user's word, first on the approvals desk. */
export function newDecision(paper: unknown): ApprovalPaper {
  const given = isRecord(paper) ? paper : {};
  const filed: ApprovalPaper = owned({
    id: uid(),
    title: asText(given.title),
    what: asText(given.what),
    why: asText(given.why),
    risk: asText(given.risk),
    status: 'pending',
    createdAt: todayNum(),
    decidedAt: '',
    edited: false,
  });
  pushFront(state.decisions, filed);
  noteAudit('ورقة موافقة جديدة', filed.title);
  save();
  return filed;
}

/**
 * Merges incoming decision cards with the account's stored ones: an answer given here outlives an incoming copy that has none,
 * and an open card that no longer comes in is gone.
 */
export function setDecisionCards(list: unknown): DecisionCard[] {
  const cards = ownRecords(state.decisionCards);
  if (!Array.isArray(list)) return cards;
  const incoming = new Map<string, DecisionCard>();
  for (const card of list.map(normalizeDecisionCard)) if (card) incoming.set(card.id, card);

  const merged = cards.flatMap((stored) => {
    const card = incoming.get(stored.id);
    incoming.delete(stored.id);
    if (!card) return stored.status === 'answered' ? [stored] : [];
    return [stored.status === 'answered' && card.status === 'open' ? { ...card, ...answerOf(stored) } : card];
  });
  // New cards come after the stored ones; those that the platform numbers stand first, in the order of their numbers.
  const fresh = Object.values(Object.fromEntries(incoming));
  const kept = [...merged, ...fresh].slice(0, CARDS_KEPT).map(owned);
  state.decisionCards = [...kept, ...state.decisionCards.filter((card) => !isOwn(card))];
  save();
  return kept;
}

export function normalizeDecisionCard(input: unknown): DecisionCard | null {
  if (!isRecord(input)) return null;
  const id = asText(input.id).trim();
  if (!id) return null;
  return {
    id,
    question: asText(input.question).trim(),
    options: optionsOf(input),
    status: input.status === 'answered' ? 'answered' : 'open',
    createdAt: asText(input.createdAt),
    choice: asText(input.choice) || asText(input.answer),
    note: cut(asText(input.note), 1000),
    answeredAt: asText(input.answeredAt),
    savedLocally: input.savedLocally === true,
  };
}

function answerOf({ status, choice, note, answeredAt, savedLocally }: DecisionCard): Partial<DecisionCard> {
  return { status, choice, note, answeredAt, savedLocally };
}

function optionsOf(input: AnyRecord): string[] {
  const options = Array.isArray(input.options) ? input.options.map(asText) : [];
  return options.filter((option) => option.trim() !== '').slice(0, 20);
}

function asText(value: unknown): string {
  if (isText(value)) return value;
  return value === undefined || value === null ? '' : String(value);
}
