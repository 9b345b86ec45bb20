/*
 * Reads the platform's requests that were already decided and draws them as rows that tell how
 * each one ended. The loader asks one shared source for them, and both the list and the emptiness
 * check work from the reply that source holds, so they can't disagree. Guests are turned away at
 * each entry point: nothing is loaded, nothing is drawn, and the answer is that nothing was
 * decided.
 */
import type { AssistantRequest } from '../../platform/endpoints/approvals';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { arrangedRows, isOlder } from '../../shell/kit/arranged-rows';
import { readableReason } from '../../shell/kit/failure-text';
import { label } from '../../shell/kit/label';
import { answerView } from '../../shell/kit/remote-view';
import { facts } from '../../shell/kit/row-texts';
import { listRow } from '../../shell/kit/rows';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { isGuest } from '../../store/roles';
import { recordsOf } from '../../util/record';

const STATUSES: Record<string, TextKey> = {
  approved: 'approved',
  executed: 'controlExecuted',
  failed: 'controlFailed',
  rejected: 'rejected',
  expired: 'controlExpired',
  cancelled: 'hoStCancelled',
};

const source = remoteSource(() => window.BexaroPlatform?.assistantRequests(), redrawScreen);
const rows = arrangedRows<AssistantRequest>(redrawScreen, { isOver: isOlder, isRead: () => !source.isLoading });

export function loadDecided(): void {
  if (!isGuest()) void source.load();
}

/** Whether it is known that the platform has asked for nothing that was decided. */
export function isNothingDecided(): boolean {
  // For a signed-in user, a source without a reply gives false, because unknown is not the same as
  // empty. The log then leaves out its "no decisions" note until a reply has shown that the recent
  // list holds nothing.
  return isGuest() || (source.reply !== undefined && recordsOf(source.reply?.recent).length === 0);
}

/** What became of the platform's requests, the newest first. */
export function decidedRequests() {
  if (isGuest()) return '';
  return answerView(source, { failed: 'apprPlatformError' }, ({ recent }) =>
    rows.view(recordsOf(recent) as AssistantRequest[], row),
  );
}

function row({ action, title, summary, status, error }: AssistantRequest) {
  // An empty title falls through to the action as well as a missing one.
  return listRow({
    title: title || action || '',
    details: [summary, facts(label(STATUSES, status), readableReason(error ?? ''))],
  });
}
