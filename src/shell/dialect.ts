import { accountMark } from '../store/account';
import { TEXT_DIALECT_IDS, type TextDialectId } from '../store/app-state';
import { state } from '../store/live-state';
import { currentOwnerEmail } from '../store/owner';
import { save } from '../store/persistence';
import { once } from './kit/once';
import { saveSetting } from './kit/save-setting';
import { onRedraw } from './redraw';
import { currentScreen, redrawScreen } from './screens';
import type { TextKey } from './strings';

/** The dialects of the assistant's written replies, with the text of each. */
export const TEXT_DIALECTS: readonly { id: TextDialectId; key: TextKey }[] = [
  { id: 'jordanian', key: 'dialectJordanian' },
  { id: 'syrian', key: 'dialectSyrian' },
  { id: 'egyptian', key: 'dialectEgyptian' },
  { id: 'iraqi', key: 'dialectIraqi' },
  { id: 'kuwaiti', key: 'dialectKuwaiti' },
  { id: 'bahraini', key: 'dialectBahraini' },
  { id: 'gulf', key: 'dialectGulf' },
  { id: 'formal', key: 'dialectFormal' },
];

/** The chosen dialect; null when there is none yet. */
export function textDialect(): TextDialectId | null {
  return knownDialect(state.settings.dialect);
}

/** Chooses a dialect on this device and, for who is signed in, on the account. */
export async function chooseTextDialect(dialect: TextDialectId): Promise<void> {
  const change = { dialect, dialectUnsentOf: currentOwnerEmail() };
  const saved = await saveSetting(change, {
    send: () => send(dialect),
    texts: { saved: 'dialectSaved', local: 'dialectSavedLocal', failed: 'dialectSaveFailed' },
  });
  if (saved) noteSent(dialect);
}

/**
 * The account's dialect holds on all its devices. A choice that the account did not take yet comes first, and so does
 * one that it has nothing against.
 */
async function syncDialect(): Promise<boolean> {
  const sameAccount = accountMark();
  const chosen = textDialect();
  const unsent = chosen && state.settings.dialectUnsentOf === currentOwnerEmail();
  const accounts = unsent ? null : knownDialect(await window.BexaroPlatform?.fetchDialect());
  // Who chose one meanwhile has sent it.
  if (!sameAccount() || textDialect() !== chosen) return true;
  if (accounts) adopt(accounts);
  else if (chosen) {
    await send(chosen);
    if (sameAccount()) noteSent(chosen);
  }
  return true;
}
onRedraw(once(syncDialect));

function adopt(dialect: TextDialectId): void {
  if (textDialect() === dialect) return;
  state.settings.dialect = dialect;
  save();
  if (currentScreen === 'settings') redrawScreen();
}

let sending: Promise<unknown> = Promise.resolve();

/** One choice after the other, so that the account ends with the last one. */
function send(dialect: TextDialectId): Promise<unknown> | undefined {
  const platform = window.BexaroPlatform;
  if (!platform) return undefined;
  const next = () => platform.saveDialect(dialect);
  sending = sending.then(next, next);
  return sending;
}

function noteSent(dialect: TextDialectId): void {
  if (textDialect() !== dialect || state.settings.dialectUnsentOf === undefined) return;
  state.settings.dialectUnsentOf = undefined;
  save();
}

function knownDialect(value: unknown): TextDialectId | null {
  return TEXT_DIALECT_IDS.find((id) => id === value) ?? null;
}
