/*
 * Drives the rendered chat log with DOM events and checks what the page, the stored conversation
 * and the clipboard stub hold afterwards. The tests put messages into the shared conversation
 * through write, which also redraws, and then reach buttons by their data attributes. The open
 * menu and the quoted reply live in module variables that outlast a test, so the setup clears
 * them. Copying ends in a promise, so its outcome is waited for.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { bindStatic } from '../boot/bindings';
import '../boot/bridge';
import '../style.css';
import { closeDialogs } from '../shell/kit/dialog';
import type { ChatMessage, Conversation, MessageExtras } from '../store/app-state';
import { appendMessage, newConversation } from '../store/conversations';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { renderChat } from './conversation-view';
import { closeMsgMenu } from './message-menu';
import { clearPendingReply } from './pending-reply';
import { exitSelectionMode } from './selection';

let conversation: Conversation;
const copied = vi.fn();

// The order matters: clearPendingReply draws into the page's quote, so the page has to stand
// first, and the new conversation follows replaceState, which would otherwise leave it out of the
// state.
beforeEach(() => {
  closeDialogs();
  closeMsgMenu();
  showPage();
  bindStatic();
  clearPendingReply();
  exitSelectionMode();
  replaceState(blankState());
  conversation = newConversation();
  // The reset also drops the rejection that the copy test sets, so a later test finds a clipboard
  // that accepts.
  copied.mockReset().mockResolvedValue(undefined);
  vi.spyOn(navigator.clipboard, 'writeText').mockImplementation(copied);
});

function write(role: ChatMessage['role'], text: string, extras?: MessageExtras): ChatMessage {
  const message = appendMessage(conversation, role, text, extras);
  renderChat();
  return message;
}

const element = (selector: string) => document.querySelector<HTMLElement>(selector);
const toastText = () => element('#toast.show')?.textContent?.trim();

function openMenu({ id }: ChatMessage): void {
  // It has to bubble, because the listener sits on the log and not on the message.
  const event = new MouseEvent('contextmenu', { bubbles: true, cancelable: true });
  element(`[data-msg-id="${id}"] .text`)?.dispatchEvent(event);
}

function choose(message: ChatMessage, action: string): void {
  openMenu(message);
  // A scripted click has a detail of 0, so the menu accepts it without an earlier pointerdown.
  element(`[data-msg-act=${action}]`)?.click();
}

test('the answer to a message carries it along, cut and in one line', () => {
  const long = write('bexaro', `سطر\n${'ن'.repeat(200)}`);
  choose(long, 'reply');
  expect(document.activeElement?.id).toBe('composerInput');
  // The line break becomes a space. The first word and that space take 4 of the 120 characters,
  // which leaves 116 for the repeated letter before the ellipsis.
  const snippet = `سطر ${'ن'.repeat(116)}…`;
  expect(element('#replyQuoteText')?.textContent).toContain(snippet);
  (element('#composerInput') as HTMLTextAreaElement).value = 'نعم';
  element('#sendBtn')?.click();
  expect(conversation.messages.find(({ text }) => text === 'نعم')).toMatchObject({
    replyTo: long.id,
    replyText: snippet,
  });
  expect(element('#replyQuote')?.hidden).toBe(true);
});

test('“copied” is said only when the text is on the clipboard', async () => {
  const reply = write('bexaro', ' رد ');
  choose(reply, 'copy');
  await vi.waitFor(() => expect(toastText()).toBe('نُسخت الرسالة'));
  // The spaces around the word stay: msgDisplayText trims only to see whether there is text at
  // all.
  expect(copied).toHaveBeenCalledWith(' رد ');
  copied.mockRejectedValue(new Error('denied'));
  const command = vi.spyOn(document, 'execCommand').mockReturnValue(false);
  choose(reply, 'copy');
  await vi.waitFor(() => expect(toastText()).toContain('تعذّر النسخ'));
  command.mockRestore();
  // Blank text without an attachment name gives an empty string, which withText answers at once,
  // so nothing is awaited here.
  choose(write('bexaro', '  '), 'copy');
  expect(toastText()).toContain('لا نص في هذه الرسالة');
});

test('selected messages are copied in the order of the conversation, and a tap selects whatever lies below it', async () => {
  const picture = { kind: 'image', source: 'artwork', dataUrl: 'data:image/png;base64,AAAA' } as const;
  const [first, second, third] = [
    write('user', 'أول'),
    write('bexaro', 'ثان', { media: picture }),
    write('user', 'ثالث'),
  ];
  choose(third, 'select');
  // While selecting, the select entry is reached before the picture entry, so this tap marks the
  // message and opens no viewer.
  element(`[data-msg-id="${second.id}"] img`)?.click();
  element(`[data-msg-id="${first.id}"]`)?.click();
  expect(element('#selCount')?.textContent).toContain('3');
  element('#selCopyBtn')?.click();
  // Tapped from third to first, yet copied from first to third, with a blank line between.
  await vi.waitFor(() => expect(copied).toHaveBeenCalledWith('أول\n\nثان\n\nثالث'));
  element('#selCancelBtn')?.click();
  expect(document.querySelectorAll('.msg-selected')).toHaveLength(0);
  expect(element('#selBar')?.hidden).toBe(true);
});

test('a status line has no menu, and one menu takes the place of another', () => {
  const reply = write('bexaro', 'رد');
  write('sys', 'سطر حالة');
  element('.msg.sys')?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
  expect(element('#msgMenu')).toBeNull();
  openMenu(reply);
  openMenu(reply);
  // One backdrop and one sheet: the second opening has removed the first pair.
  expect(document.querySelectorAll('#msgMenu, #msgMenuBackdrop')).toHaveLength(2);
  element('#msgMenuBackdrop')?.click();
  expect(element('#msgMenu')).toBeNull();
});

test('a failure offers the last request again, and a ready prompt waits in the composer', () => {
  write('user', 'شيك على الإيميل');
  write('bexaro', 'لم يكتمل قراءة البريد الآن. أعد المحاولة بعد قليل.');
  write('bexaro', 'ابدأ', { professionButtons: [{ key: 'a', label: 'عرض سعر', prompt: 'اكتب عرض سعر' }] });
  expect(element('.fail-card [data-connect-need]')?.dataset.connectNeed).toBe('gmail.read');
  element('[data-profession-prompt]')?.click();
  expect((element('#composerInput') as HTMLTextAreaElement).value).toBe('اكتب عرض سعر');
  // The prompt went into the composer only; the three messages are those written above.
  expect(conversation.messages).toHaveLength(3);
  element('[data-retry-cmd]')?.click();
  // The question isn't waiting, so askAgain sends its text as a second message instead of
  // resending the first.
  expect(conversation.messages.filter(({ text }) => text === 'شيك على الإيميل')).toHaveLength(2);
});

test('a ready prompt stands below what one is writing, and gives way to the next while nobody has changed it', () => {
  const professionButtons = ['اكتب عرض سعر', 'اكتب رسالة شكر'].map((prompt) => ({ key: '', label: prompt, prompt }));
  write('bexaro', 'ابدأ', { professionButtons });
  const [offer, thanks] = document.querySelectorAll<HTMLElement>('[data-profession-prompt]');
  const composer = element('#composerInput') as HTMLTextAreaElement;
  composer.value = 'عزيزتي رنا\n';
  offer?.click();
  thanks?.click();
  // The first tap put its prompt below the greeting. The second found it unchanged at the end, cut
  // it off and put its own there.
  expect(composer.value).toBe('عزيزتي رنا\nاكتب رسالة شكر');
  // With a word added, the text no longer ends in a ready prompt, so the next one goes below it
  // and removes nothing.
  composer.value += ' قصيرة';
  offer?.click();
  expect(composer.value).toBe('عزيزتي رنا\nاكتب رسالة شكر قصيرة\nاكتب عرض سعر');
});

test('a long press in a selected message marks its words, and a tap that ends the marking leaves it selected', () => {
  const message = write('bexaro', 'اتصل على 0791234567');
  choose(message, 'select');
  const text = element(`[data-msg-id="${message.id}"] .text`) as HTMLElement;
  const press = new MouseEvent('contextmenu', { bubbles: true, cancelable: true });
  text.dispatchEvent(press);
  // pressedMessage finds nothing inside a selected message, so the event keeps its default and the
  // browser can mark the word.
  expect([press.defaultPrevented, element('#msgMenu')]).toEqual([false, null]);
  // Marked text makes isOfMarking true, so the click that follows doesn't toggle the selection.
  // Once the ranges are gone, the same click does.
  getSelection()?.selectAllChildren(text);
  text.click();
  getSelection()?.removeAllRanges();
  expect(document.querySelectorAll('.msg-selected')).toHaveLength(1);
  text.click();
  expect(document.querySelectorAll('.msg-selected')).toHaveLength(0);
});

test.each([
  ['لا يمنح المواعيد. /api/google/connect?need=calendar.read', {}, '[data-connect-url]'],
  ['لا أستطيع حجز الطاولة', { skillBuildOffer: { description: 'احجز لي طاولة' } }, '[data-skill-build]'],
])('a guest who taps what needs an account is offered the sign-in: %s', (text, extras, button) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  write('bexaro', text, extras);
  element(button)?.click();
  element('.modal .main')?.click();
  expect(document.body.dataset.screen).toBe('login');
  // The sign-in takes the place of the action itself, so no window may open for the connect
  // address.
  expect(open).not.toHaveBeenCalled();
  open.mockRestore();
});

test('clearing the conversation asks first, and leaves a new one behind', async () => {
  write('user', 'مرحبا');
  element('#clearChatBtn')?.click();
  element('.modal .main')?.click();
  await vi.waitFor(() => expect(toastText()).toBe('نُقلت إلى السلة'));
  // The old conversation is flagged and not destroyed, so the object held here can still be asked.
  expect(conversation.trashed).toBe(true);
  expect(state.activeConversationId).not.toBe(conversation.id);
  expect(element('#chatLog')?.textContent).toContain('لا محادثات بعد');
});
