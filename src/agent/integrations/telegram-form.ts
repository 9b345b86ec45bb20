/*
 * Draws the two steps of connecting a Telegram bot: a button that has the platform begin, then a
 * form for the bot's token and chat id. The form appears once the first step has succeeded, and a
 * page mark kept by the module hides it when that page is left. Both steps run through workOn
 * under the service's id, so they share its busy mark and their failures show on the page.
 */
import { html, nothing } from 'lit-html';
import { busyButton } from '../../shell/kit/busy';
import { field } from '../../shell/kit/field';
import { t } from '../../shell/kit/language';
import { typedCode } from '../../util/number';
import { textOf } from '../../util/text';
import { sayOnPage, working, workOn } from './page-work';
import { isBotToken, saveTelegramConnection, startTelegramConnect } from './telegram';
import { pageMark } from './view';

/** Holds while the page is open on which the user asked for the form. */
let isAskedFor = () => false;

/** Connects a bot: first the platform opens a task, then it takes the bot's values. */
export function telegramForm(serviceId: string) {
  const start = () => {
    // Taken at the tap, before any waiting, so that a user who moves on meanwhile does not find
    // the form or the note on another page.
    const isHere = pageMark();
    workOn(serviceId, async () => {
      await startTelegramConnect();
      // Reached only if the platform has begun; an error goes to workOn, and the form stays
      // hidden.
      isAskedFor = isHere;
      sayOnPage(() => t('intConnectTaskReady'), isHere);
    });
  };
  return html`<p class="meta">${t('intTelegramHint')}</p>
    ${busyButton(working, {
      id: 'tgStart',
      look: isAskedFor() ? 'plain' : 'main',
      key: serviceId,
      label: t('intTelegramConnect'),
      busyLabel: t('intTelegramConnect'),
      onTap: start,
    })}
    ${isAskedFor() ? valuesForm(serviceId) : nothing}`;
}

function valuesForm(serviceId: string) {
  const send = (event: SubmitEvent) => {
    // Without this the browser would submit the form itself and leave the page.
    event.preventDefault();
    const form = event.currentTarget as HTMLFormElement;
    // A copy of the values, taken before the fields are cleared. The chat id is read from it after
    // the reset.
    const typed = new FormData(form);
    const token = typedCode(textOf(typed.get('botToken')));
    // This check and the next come before the reset, so what was typed stays in the fields if
    // nothing is sent.
    if (working.isRunning(serviceId)) return;
    if (!isBotToken(token)) {
      sayOnPage(() => t('intBotTokenInvalid'));
      return;
    }
    // From here on the token is in the request and nowhere else.
    form.reset();
    // The fields are empty by now, so after a failed save the token has to be typed again.
    workOn(serviceId, () => saveTelegramConnection(token, typedCode(textOf(typed.get('chatId')))), 'intConnected');
  };
  return html`<form class="form note" novalidate @submit=${send}>
    ${field({ id: 'tgToken', name: 'botToken', type: 'password', label: t('intBotToken'), placeholder: '123456789:AAH…' })}
    ${field({ id: 'tgChat', name: 'chatId', type: 'code', label: t('intChatId') })}
    ${busyButton(working, { id: 'tgSave', key: serviceId, label: t('intSaveConnection'), busyLabel: t('intSaveConnection') })}
  </form>`;
}
