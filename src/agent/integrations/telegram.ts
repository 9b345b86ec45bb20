/*
 * Connects a bot in two steps that share one module variable. The first asks the platform for a
 * task and holds its id; the second sends the bot's values under that id, then drops it and
 * refreshes the live state. Saving without a held task throws, so the first step must have
 * succeeded under the same account.
 */
import { t } from '../../shell/kit/language';
import { accountMark, onAccountChange } from '../../store/account';
import { isRecord } from '../../util/record';
import { withoutSecret } from '../../util/secrets';
import { changed } from './change';
import { live, refresh, unavailable, wordsOf } from './live-state';
import { connectionOf } from './service-state';

const PROVIDER = 'telegram';

/** The platform takes a bot's values through a task. */
let task: { id: number } | null = null;
// A task belongs to the account that asked for it, so a change of account makes the first step due
// again.
onAccountChange(() => {
  task = null;
});

export async function startTelegramConnect(): Promise<{ id: number }> {
  const platform = window.BexaroPlatform;
  if (!platform?.createConnectTask) throw new Error(unavailable('createConnectTask'));
  const sameAccount = accountMark();
  const creating = platform.createConnectTask(PROVIDER).then(taskOf);
  await changed(PROVIDER, 'connect-task', creating);
  // If the account changed while the platform answered, the caller still gets the id but it is not
  // held here, so the next account can't save under it.
  if (sameAccount()) task = await creating;
  return creating;
}

/** Hands the bot over to the platform. Its token is kept nowhere else, not even in what a refusal says. */
export async function saveTelegramConnection(botToken: string, chatId = ''): Promise<unknown> {
  if (!task) throw new Error(t('intConnectTaskMissing'));
  const platform = window.BexaroPlatform;
  if (!platform?.saveConnectionViaTask) throw new Error(unavailable('saveConnectionViaTask'));
  const token = botToken.trim();
  const chat = chatId.trim();
  // A blank chat id trims to '' and spreading that adds no key, so ' ' sends only the token.
  const values = { botToken: token, ...(chat && { chatId: chat }) };
  const saving = platform.saveConnectionViaTask(task.id, PROVIDER, values).catch((error: unknown) => {
    // The message is rebuilt without the token, and the status is copied over because a new Error
    // would lose it.
    throw Object.assign(new Error(withoutSecret(wordsOf(error), token)), isRecord(error) && { status: error.status });
  });
  const sameAccount = accountMark();
  const reply = await changed(PROVIDER, 'connect-save', saving, isSaved);
  if (sameAccount()) {
    task = null;
    await refresh();
  }
  return reply;
}

/** The values are only asked for while no bot is connected. */
function isSaved(): boolean {
  return connectionOf(live.connections, PROVIDER)?.connected === true;
}

export function isBotToken(text: string): boolean {
  // Six to fifteen digits, a colon and at least 30 characters: '123456:' with 30 letters passes,
  // with 29 it fails. Outer blanks are ignored, as in saving.
  return /^\d{6,15}:[A-Za-z0-9_-]{30,}$/.test(text.trim());
}

function taskOf(reply: { task?: { id: number } } | null): { id: number } {
  const id = reply?.task?.id;
  // Only undefined and null count as missing; an id of 0 passes.
  if (id === undefined || id === null) throw new Error(t('intConnectTaskFailed'));
  return { id };
}
