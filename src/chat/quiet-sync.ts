import { whenUndisturbed } from '../shell/kit/dialog';
import { applyLang } from '../shell/language';
import { renderAll } from '../shell/redraw';
import { currentScreen, redrawScreen } from '../shell/screens';
import { applyTheme } from '../shell/theme';
import { state } from '../store/live-state';
import { isFirstPullDue } from '../store/sync/status';

/** A round was asked for while another ran, which may have missed what it was for. */
let owed = false;

/** Keeps the account's devices equal without a word: how the sync stands is told in the conversation list. */
export async function syncQuietly(): Promise<void> {
  const { lang, theme } = state;
  const isFirst = isFirstPullDue();
  const round = await runRound();
  if (!round?.ok) {
    if (round?.reason === 'ALREADY_RUNNING') owed = true;
    if (currentScreen === 'chats') redrawScreen();
    return;
  }
  const { applied, restored, trashed } = round.merged;
  if (state.theme !== theme) applyTheme();
  // It closes what is open.
  if (state.lang !== lang) void whenUndisturbed(applyLang);
  // After the first, every place knows that nothing more is to come.
  if (isFirst || applied + restored + trashed > 0) renderAll();
  else if (currentScreen === 'chats') redrawScreen();
  if (!owed) return;
  owed = false;
  await syncQuietly();
}

async function runRound() {
  try {
    return await window.BexaroPlatform?.syncNow();
  } catch {
    return undefined;
  }
}
