import { accountMark } from '../../store/account';
import { TEXT_DIALECT_IDS, type TextDialectId } from '../../store/app-state';
import { state } from '../../store/live-state';
import { currentOwnerEmail } from '../../store/owner';
import { save } from '../../store/persistence';
import { isGuest } from '../../store/roles';
import { unlessMade } from '../kit/account/lost-answer';
import { saveSetting } from '../kit/account/save-setting';
import { cameOf } from '../kit/account/tried-again';
import { sentAgain } from '../kit/account/unsent';
import type { TextKey } from '../strings';
import type { AccountField } from './account-field';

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
export async function chooseTextDialect(next: TextDialectId): Promise<void> {
  const change = { dialect: next, dialectUnsentOf: currentOwnerEmail() };
  await saveSetting(change, {
    send: () => send(next),
    texts: { saved: 'dialectSaved', local: 'dialectSavedLocal', failed: 'dialectSaveFailed' },
  });
}

/**
 * The account's dialect holds on all its devices. A choice that the account did not take yet comes first, and so does
 * one that it has nothing against.
 */
export const dialect: AccountField = () => {
  const chosen = textDialect();
  const unsent = isUnsent();
  return async (user) => {
    // Who chose one meanwhile has sent it.
    if (textDialect() !== chosen) return;
    const accounts = knownDialect(user.dialect);
    if (accounts && !(chosen && unsent)) adopt(accounts);
    else if (chosen) await send(chosen);
  };
};

function adopt(next: TextDialectId): void {
  if (textDialect() === next) return;
  state.settings.dialect = next;
  save();
}

let sending: Promise<unknown> = Promise.resolve();

/** One choice after the other, so that the account ends with the last one, and never with another person's. */
function send(chosen: TextDialectId): Promise<unknown> | undefined {
  const platform = window.BexaroPlatform;
  if (!platform) return undefined;
  const sameAccount = accountMark();
  const isChosen = async () => (await platform.fetchDialect()) === chosen;
  const next = async () => {
    if (!sameAccount()) return;
    await unlessMade(platform.saveDialect(chosen), isChosen);
    if (sameAccount()) noteSent(chosen);
  };
  sending = sending.then(next, next);
  void sending.then(
    () => sendLater(true),
    (error) => sendLater(cameOf(error)),
  );
  return sending;
}

const sendLater = sentAgain({
  isDue: () => isUnsent() && !isGuest(),
  async send() {
    const chosen = textDialect();
    if (chosen) await send(chosen)?.catch(() => {});
  },
});

function isUnsent(): boolean {
  return state.settings.dialectUnsentOf === currentOwnerEmail();
}

function noteSent(sent: TextDialectId): void {
  if (textDialect() !== sent || state.settings.dialectUnsentOf === undefined) return;
  state.settings.dialectUnsentOf = undefined;
  save();
}

function knownDialect(value: unknown): TextDialectId | null {
  return TEXT_DIALECT_IDS.find((id) => id === value) ?? null;
}
