/*
 * Carries out the two requests of a connection card: fetching its form and saving what was typed.
 * Both find their card from the clicked button, go through `ask`, and write the answer into the
 * shared card object before drawing the chat again. `ask` owns the busy flag and the failure text,
 * so an undefined reply means that the caller has nothing more to show.
 */
import { statusOf } from '../platform/platform-error';
import type { HttpOptions } from '../platform/transport';
import { safeErrMsg } from '../shell/kit/failure-text';
import { t } from '../shell/kit/language';
import type { TextKey } from '../shell/strings';
import { accountMark } from '../store/account';
import { isGuest } from '../store/roles';
import type { AnyRecord } from '../util/record';
import { withoutSecret } from '../util/secrets';
import { textOf, withoutUnseen } from '../util/text';
import { askToSignIn } from './connect-address';
import { type ConnectionCard, connectionCardOf, consentPath } from './connection-card';
import { renderChat } from './conversation-view';
import { inPlace } from './log-scroll';

/** Fetches the form of the connection card around a button. */
export async function openConnectionCard(button: HTMLElement): Promise<void> {
  const { name, need, card } = cardAround(button);
  // The name comes already encoded from `cardAround`, the need does not: it is encoded here for
  // the query, but sent as it is in the JSON body when saving.
  const reply = await ask(card, 'connectionLoading', `${name}?need=${encodeURIComponent(need)}`);
  if (!reply) return;
  Object.assign(card, { form: reply, oauth: consentPath(reply), status: '' });
  inPlace(renderChat);
}

/** Sends what was typed into the card. A secret stays in its field no longer than the request takes, and nowhere else. */
export async function saveConnectionCard(button: HTMLElement): Promise<void> {
  const { name, need, card, typed } = cardAround(button);
  const fields = Object.fromEntries(typed.map((field) => [field.dataset.connectionField, withoutUnseen(field.value)]));
  const secretFields = typed.filter(({ dataset }) => dataset.connectionSecret !== undefined);
  // Copied before the request, because the fields are emptied after it while the texts are still
  // needed to strike the secrets out of the answer.
  const secrets = secretFields.map(({ value }) => withoutUnseen(value));
  const request = {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ fields, need, access: 'full' }),
  } as const;
  const reply = await ask(card, 'connectionSaving', name, request, secrets);
  // Stands before the check of the reply, so that a refused request empties the secret fields too.
  for (const field of secretFields) field.value = '';
  if (!reply) return;
  // An address that came with the form stays; the answer to saving only fills a gap.
  card.oauth ??= consentPath(reply);
  // Each secret is struck out in turn, and an empty text falls back to the general word for saved.
  card.status = secrets.reduce(withoutSecret, textOf(reply.reply)) || t('saved');
  inPlace(renderChat);
}

function cardAround(button: HTMLElement) {
  const place = button.closest<HTMLElement>('[data-connection-name]');
  const { connectionKey = '', connectionName = '', connectionNeed = '' } = place?.dataset ?? {};
  return {
    name: encodeURIComponent(connectionName),
    need: connectionNeed,
    card: connectionCardOf(connectionKey),
    typed: [...(place?.querySelectorAll<HTMLInputElement>('[data-connection-field]') ?? [])],
  };
}

/** One request at a time for each card. Nothing comes back when it failed, or when another account uses the app now. */
async function ask(
  card: ConnectionCard,
  underWay: TextKey,
  path: string,
  options?: HttpOptions,
  secrets: string[] = [],
): Promise<AnyRecord | undefined> {
  const api = window.BexaroPlatform?.api;
  // Checked before anything is written, or a second click would replace the status of the request
  // under way.
  if (card.busy) return undefined;
  Object.assign(card, { busy: api !== undefined, status: t(api ? underWay : 'connectionUnavailable') });
  inPlace(renderChat);
  if (!api) return undefined;
  // Taken before the wait, so that the answer is measured against the account that asked.
  const sameAccount = accountMark();
  try {
    const reply = await api<AnyRecord>(`/api/vorla/assistant/controls/connections/${path}`, options);
    // An empty answer becomes an empty record, because undefined stands for failure here.
    return sameAccount() ? (reply ?? {}) : undefined;
  } catch (error) {
    // For a guest, a 401 leads to the offer to sign in instead of an error line on the card.
    const needsAccount = isGuest() && statusOf(error) === 401;
    card.status = needsAccount ? '' : secrets.reduce(withoutSecret, safeErrMsg(error, 'connectionUnavailable'));
    if (needsAccount) askToSignIn();
    return undefined;
  } finally {
    // Runs before the caller goes on, so the buttons are free again by the time it writes its own
    // status and redraws.
    card.busy = false;
    inPlace(renderChat);
  }
}
