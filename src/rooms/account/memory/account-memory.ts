import { syncQuietly } from '../../../chat/quiet-sync';
import { unlessMade } from '../../../shell/kit/account/lost-answer';
import { onPlatformBack } from '../../../shell/kit/account/platform-back';
import { unlessGone } from '../../../shell/kit/account/unless-gone';
import { currentRoom } from '../../../shell/rooms';
import { currentScreen } from '../../../shell/screens';
import { isGuest } from '../../../store/roles';
import { ownDeletions } from '../../../store/sync/deletions';
import { onSyncRound } from '../../../store/sync/round-end';
import { recordsOf } from '../../../util/record';

/** Whatever shows something of the account's memory adds here how it is read. */
export const memoryReads: (() => Promise<unknown>)[] = [];

function readMemory(): Promise<unknown> {
  return Promise.all(memoryReads.map((read) => read()));
}

/** Something was deleted here that the account has not heard of. */
export function areDeletionsWaiting(): boolean {
  return ownDeletions().some(({ kind }) => kind === 'memory');
}

let sending: Promise<void> | undefined;

/** What was deleted here goes out before the account is read, where it would still stand. */
export function deletionsSent(): Promise<void> | undefined {
  if (!areDeletionsWaiting()) return undefined;
  sending ??= syncQuietly().finally(() => {
    sending = undefined;
  });
  return sending;
}

/** What is added or deleted on the account comes to its devices with a sync, and the other way round. */
export function bringTogether(): Promise<unknown> {
  void syncQuietly();
  return readMemory();
}

/** One that another device has deleted before is deleted. */
export function deleteCard(id: number): Promise<unknown> | undefined {
  return unlessGone(window.BexaroPlatform?.deleteMemoryItem(id));
}

const isShown = () => currentScreen === 'room' && currentRoom === 'memory' && !isGuest();
onSyncRound(() => {
  // Who sends deletions reads after them.
  if (isShown() && !sending) void readMemory();
});
// What was changed while it was gone has reached one half alone.
onPlatformBack(() => {
  if (isShown()) void bringTogether();
});

/** Has a card made, unless it stands on the account: an earlier try may have made it, although nothing said so. */
export async function rememberOnce(text: string, make: () => Promise<unknown> | undefined): Promise<void> {
  const isThere = async () => {
    const known = await window.BexaroPlatform?.fetchMemoryItems();
    return recordsOf(known?.items).some((card) => card.text === text);
  };
  if (await isThere()) return;
  const request = make();
  if (!request) throw new Error('No platform client');
  await unlessMade(request, isThere);
}
