import { html, nothing } from 'lit-html';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import { toastAction } from '../shell/kit/toast';
import { showConversation } from '../shell/open-chat';
import { currentScreen, redrawScreen } from '../shell/screens';
import { activeConversation, awaitsReply } from '../store/conversations';
import { requestSend } from './composer';
import { onTurnEnd } from './turn';

/*
 * Questions that a tap asks in the conversation, from wherever in the app it is. The button rests until the answer is
 * there, and who does not see the conversation is told where the question went.
 */

export function isAsked(question: string): boolean {
  const text = question.trim();
  return activeConversation()?.messages.some((message) => message.text === text && awaitsReply(message)) === true;
}

export async function ask(question: string): Promise<void> {
  if (isAsked(question)) return;
  await requestSend(question);
  if (currentScreen === 'home' || !isAsked(question)) return;
  redrawScreen();
  toastAction(t('askedInChat'), t('openChat'), showConversation, undefined, 'home');
}

onTurnEnd(() => {
  if (currentScreen !== 'home') redrawScreen();
});

export function askButton(label: string, question: string, id?: string) {
  return html`<button id=${id ?? nothing} class="btn ${rest(question)}" aria-disabled=${String(isAsked(question))}
    @click=${() => ask(question)}>${label}</button>`;
}

export function askChips(questions: string[]) {
  return html`<div class="chips">${questions.filter(Boolean).map(
    (question) => html`<button class="chip ${rest(question)}" aria-disabled=${String(isAsked(question))}
        @click=${() => ask(question)}>${icon('chat')}${mixedText(question)}</button>`,
  )}</div>`;
}

function rest(question: string): string {
  return isAsked(question) ? 'is-disabled' : '';
}
