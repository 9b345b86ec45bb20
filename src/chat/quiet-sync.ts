import { type Came, cameOf, triedAgain } from '../shell/kit/account/tried-again';
import { whenUndisturbed } from '../shell/kit/dialog';
import { drawInPlace } from '../shell/kit/held-view';
import { applyLang } from '../shell/language';
import { renderAll } from '../shell/redraw';
import { currentScreen, redrawScreen } from '../shell/screens';
import { applyTheme } from '../shell/theme';
import { onAccountChange } from '../store/account';
import { state } from '../store/live-state';
import { isGuest } from '../store/roles';
import { isFirstPullDue } from '../store/sync/status';
import { MINUTE_MS } from '../util/time';

/** A round was asked for while another ran, which may have missed what it was for. */
let owed = false;
let syncedAt = 0;
onAccountChange(() => {
  syncedAt = 0;
});
const settle = triedAgain(() => void syncQuietly());

/** For a place that shows conversations: they are no older than a minute. */
export function syncInView(): void {
  if (!isGuest() && Math.abs(Date.now() - syncedAt) >= MINUTE_MS) void syncQuietly();
}

/**
 * Keeps the account's devices equal without a word: how the sync stands is told in the conversation list. A round that
 * got no answer is made again.
 */
export async function syncQuietly(): Promise<void> {
  const { lang, theme } = state;
  const isFirst = isFirstPullDue();
  let came: Came;
  const runRound = async () => window.BexaroPlatform?.syncNow();
  const round = await runRound().catch((error) => {
    came = cameOf(error);
  });
  settle(round?.ok || came);
  if (!round?.ok) {
    if (round?.reason === 'ALREADY_RUNNING') owed = true;
    if (currentScreen === 'chats') redrawScreen();
    return;
  }
  syncedAt = Date.now();
  const { applied, restored, trashed } = round.merged;
  if (state.theme !== theme) applyTheme();
  // It closes what is open.
  if (state.lang !== lang) void whenUndisturbed(applyLang);
  // After the first, every place knows that nothing more is to come.
  if (isFirst || applied + restored + trashed > 0) drawInPlace(renderAll);
  else if (currentScreen === 'chats') redrawScreen();
  if (!owed) return;
  owed = false;
  await syncQuietly();
}
