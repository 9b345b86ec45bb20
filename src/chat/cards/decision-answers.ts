import { cameOf } from '../../shell/kit/account/tried-again';
import { sentAgain } from '../../shell/kit/account/unsent';
import { busy } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { accountMark } from '../../store/account';
import type { DecisionCard } from '../../store/app-state';
import { markDecisionAnswerSynced, pendingDecisionAnswers, saveDecisionAnswerLocal } from '../../store/decision-cards';
import { isGuest } from '../../store/roles';
import { drawHomeStrips } from '../home-strips';

/*
 * Answers to the agents' questions. An answer is kept on the device before it goes out, and goes again by itself until
 * the platform has it.
 */

const sending = busy(drawHomeStrips);

export function isSending({ id }: DecisionCard): boolean {
  return sending.isRunning(id);
}

export async function saveAnswer({ id }: DecisionCard, choice: string, note: string): Promise<void> {
  const sameAccount = accountMark();
  const card = saveDecisionAnswerLocal(id, choice, note, true);
  if (!card) return;
  const isSent = await send(card);
  if (sameAccount()) toast(t(isSent ? 'decCardSaved' : 'decCardSavedLocal'));
}

/** Sends what the device has kept, one answer after the other. Gives whether the platform has them all. */
export async function flushDecisionAnswers(): Promise<boolean> {
  if (isGuest()) return false;
  const sameAccount = accountMark();
  let all = true;
  for (const card of pendingDecisionAnswers()) {
    if (!sameAccount()) return false;
    if (card.savedLocally && !isSending(card)) all = (await send(card)) && all;
  }
  return all;
}

async function send(card: DecisionCard): Promise<boolean> {
  const { id, choice, note } = card;
  const sameAccount = accountMark();
  let isSent = false;
  await sending.run(async () => {
    try {
      const request = window.BexaroPlatform?.answerDecision(id, { ...(choice && { choice }), ...(note && { note }) });
      await request;
      isSent = request !== undefined && sameAccount() && markDecisionAnswerSynced(id) !== null;
      sendLater(true);
    } catch (error) {
      // It waits on the card.
      sendLater(cameOf(error));
    }
  }, id);
  return isSent;
}

const sendLater = sentAgain({ isDue: () => pendingDecisionAnswers().length > 0, send: flushDecisionAnswers });
