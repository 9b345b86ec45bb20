import { type AnyRecord, isRecord, recordsOf } from '../util/record';
import { asText, cut } from '../util/text';
import { nowIso } from '../util/time';
import type { DecisionCard } from './app-state';
import { state } from './live-state';
import { isOwn, owned, ownRecords } from './owner';
import { save } from './persistence';

const CARDS_KEPT = 10;
export const NOTE_LENGTH = 1000;

/**
 * Merges incoming decision cards with the account's stored ones: an answer given here outlives an incoming copy that
 * has none, and an open card that no longer comes in is gone.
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

/** Takes in the questions of a reply. It brings the new ones alone, so those that are open stay. */
export function addDecisionCards(list: unknown): void {
  takeDecisionCards([...openCards(), ...recordsOf(list)]);
}

/** Takes in all questions that are open on the account. Answers that the platform has make room, the oldest first. */
export function takeDecisionCards(list: { id?: unknown }[]): void {
  if (list.length === 0 && openCards().length === 0) return;
  const incoming = new Set(list.map(({ id }) => asText(id).trim()));
  const answered = ownRecords(state.decisionCards).filter(
    ({ id, status }) => status === 'answered' && !incoming.has(id),
  );
  const tooMany = Math.max(0, answered.length + incoming.size - CARDS_KEPT);
  const leaving = answered.filter(({ savedLocally }) => !savedLocally).slice(0, tooMany);
  state.decisionCards = state.decisionCards.filter((card) => !leaving.includes(card));
  setDecisionCards(list);
}

function openCards(): DecisionCard[] {
  return ownRecords(state.decisionCards).filter(({ status }) => status === 'open');
}

/** Keeps the user's answer; `savedLocally` while the platform does not have it yet. */
export function saveDecisionAnswerLocal(
  id: unknown,
  choice: unknown,
  note: unknown,
  savedLocally: unknown,
): DecisionCard | null {
  return changeCard(id, {
    status: 'answered',
    choice: asText(choice),
    note: cut(asText(note), NOTE_LENGTH),
    answeredAt: nowIso(),
    savedLocally: savedLocally === true,
  });
}

export function markDecisionAnswerSynced(id: unknown): DecisionCard | null {
  return changeCard(id, { savedLocally: false });
}

/** The answers that still wait to reach the platform. */
export function pendingDecisionAnswers(): DecisionCard[] {
  return ownRecords(state.decisionCards).filter((card) => card.status === 'answered' && card.savedLocally === true);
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
    note: cut(asText(input.note), NOTE_LENGTH),
    answeredAt: asText(input.answeredAt),
    savedLocally: input.savedLocally === true,
  };
}

function changeCard(id: unknown, change: Partial<DecisionCard>): DecisionCard | null {
  const card = ownRecords(state.decisionCards)
    .filter((stored) => asText(stored.id) === asText(id))
    .at(-1);
  if (!card) return null;
  Object.assign(card, change);
  save();
  return card;
}

function answerOf({ status, choice, note, answeredAt, savedLocally }: DecisionCard): Partial<DecisionCard> {
  return { status, choice, note, answeredAt, savedLocally };
}

function optionsOf(input: AnyRecord): string[] {
  const options = Array.isArray(input.options) ? input.options.map(asText) : [];
  return options.filter((option) => option.trim() !== '').slice(0, 20);
}
