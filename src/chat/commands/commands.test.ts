/*
 * Checks the chat commands that the device answers itself, first through their parsers and then
 * through the whole path a message takes. Importing the index registers the handlers, which the
 * helper at the end reaches by appending a user message and offering it to the device. Its result
 * tells whether the device took the message, and the last reply in the same conversation tells how
 * it was answered. Replies that wait for the account are polled for.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { rooms } from '../../shell/rooms';
import type { Conversation, MessageAttachmentRef } from '../../store/app-state';
import { appendMessage, newConversation } from '../../store/conversations';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { pendingAttachments } from '../attachments/pending-attachments';
import { isTakenByDevice } from '../device-commands';
import './index';
import { parseAddButtonCommand } from './add-button';
import { parseButtonAction } from './button-action';
import { CUSTOM_BUTTON_ROOM_IDS } from './room-names';
import { isTiredStatement } from './tired';

let conversation: Conversation;

// The state is replaced before the conversation is made, so buttons and messages of an earlier
// test do not count in the next.
beforeEach(() => {
  showPage();
  replaceState(blankState());
  conversation = newConversation();
});

// "الدليل" is one of the guide's own phrases, which are tried before the rooms, while "دليل" is
// only a name of the room. "Send" with a capital gives nothing because that pattern, unlike the
// one for "open", minds the case. "constructor" would find something if rooms were looked up as
// properties of an object instead of searched by name.
test.each([
  ['دليل', { kind: 'room', roomId: 'guide' }],
  ['الدليل', { kind: 'guide' }],
  ['Open The Guide', { kind: 'guide' }],
  ['افتح غرفة: المراجعة العامة', { kind: 'room', roomId: 'publicReview' }],
  ['افتح غرفه الذاكره', { kind: 'room', roomId: 'memory' }],
  ['open kidsappointments', { kind: 'room', roomId: 'kidsAppointments' }],
  ['لغة الإشارة', { kind: 'room', roomId: 'sign' }],
  ['تسجيل الدخول', undefined],
  ['ارسل: كم سعر البندورة؟', { kind: 'send', text: 'كم سعر البندورة؟' }],
  ['Send: hello', undefined],
  ['constructor', undefined],
])('the words %s name an action or none', (words, action) => {
  expect(parseButtonAction(words)).toEqual(action);
});

// Fails both for a room without names and for names without a room. The ids are copied first
// because sort would reorder the shared array.
test('every room can be opened by its id', () => {
  expect([...CUSTOM_BUTTON_ROOM_IDS].sort()).toEqual(Object.keys(rooms).sort());
});

// In "Prices - send a – b" the long dash divides first: the name becomes "Prices - send a" and the
// action "b", which is unknown. With hyphens alone, the second one stays in the text to send, as
// "—" without its spaces.
test.each([
  ['أضف زر: حسابي — افتح الحساب', { name: 'حسابي', action: { kind: 'room', roomId: 'account' } }],
  ['\u200fاضف زر: حسابي — افتح الحساب', { name: 'حسابي', action: { kind: 'room', roomId: 'account' } }],
  ['Add Button : Prices - send a – b', { error: 'unknown-action' }],
  ['أضف زر: صباح - أرسل صباح  -  الخير', { name: 'صباح', action: { kind: 'send', text: 'صباح—الخير' } }],
  ['أضف زر حسابي — افتح الحساب', undefined],
  ['أضف زر: حسابي', { error: 'usage' }],
  ['أضف زر: قهوة — اطلب قهوة', { error: 'unknown-action' }],
])('%s is a command for a button, a wrong one, or none', (text, asked) => {
  expect(parseAddButtonCommand(text)).toEqual(asked);
});

test('a button with a long name, or with a text that would lose its end, is refused', () => {
  // 41 letters are one more than a name may have.
  expect(parseAddButtonCommand(`أضف زر: ${'ا'.repeat(41)} — الدليل`)).toEqual({ error: 'usage' });
  // 150 times four characters make 600, and trimming the last space leaves 599, the number the
  // reply must name beside the limit.
  expect(write(`أضف زر: قائمة — أرسل ${'خبز '.repeat(150)}`)).toBe(true);
  expect(answer()).toMatch(/599.*500/);
  expect(state.customButtons).toEqual([]);
});

// The false rows matter most: a symptom, a fever, despair or a further request after the sigh must
// reach the assistant and not get the stock suggestion to rest.
test.each([
  ['أنا تعبان!', true],
  ['يا بكسارو أنا مُرهَق من الشغل اليوم', true],
  ["I'm so tired", true],
  ['Exhausted', true],
  ['أنا تعبان كثير من الشغل', true],
  ['أنا تعبان كتير اليوم', true],
  ["I'm tired today", true],
  ['أنا تعبان ومش قادر أتنفس', false],
  ['أنا تعبان من الحياة', false],
  ['أنا تعبان وحرارتي 39', false],
  ['حاسس بتعب في صدري', false],
  ["I'm so tired of living", false],
  ['أنا تعبان احجز لي تكسي', false],
  ['أنا تعبان كثير وبدي أنام، ذكرني الساعة 7', false],
  ['i am tired please book a taxi', false],
  ['الجو تعبان اليوم', false],
  ['أنا تعبانة', false],
])('%s: a plain sigh is %s', (text, isSigh) => {
  expect(isTiredStatement(text)).toBe(isSigh);
});

test('with a file attached, also a plain sigh is the assistant’s to answer', () => {
  const file = appendMessage(conversation, 'user', '', { attach: { name: 'فحص دم', type: 'image/jpeg', size: 9 } });
  pendingAttachments.push({ conversation, message: file, attach: file.attach as MessageAttachmentRef });
  expect(write('أنا تعبان')).toBe(false);
  // Emptied in place, since the command reads this same array, and blankState does not reach it
  // for later tests.
  pendingAttachments.length = 0;
  expect(write('أنا تعبان')).toBe(true);
});

test('a guest’s button is there at once, under a name of its own', async () => {
  const fetch = vi.fn();
  window.BexaroPlatform = { createCustomButton: fetch } as unknown as Window['BexaroPlatform'];
  expect(write('أضف زر: Prices — أرسل كم السعر؟')).toBe(true);
  // Checked without waiting: a guest's button is in the state when the command returns. Only the
  // reply comes later, after an await.
  expect(state.customButtons).toMatchObject([{ id: expect.stringMatching(/^cb-local-/), name: 'Prices' }]);
  await vi.waitFor(() => expect(answer()).toContain('أضفت زر «Prices»'));
  // Differs from the first name only in its capital, which counts as the same name.
  write('أضف زر: prices — الدليل');
  expect(answer()).toContain('عندك زر بهذا الاسم');
  expect(state.customButtons).toHaveLength(1);
  expect(fetch).not.toHaveBeenCalled();
});

test('a signed-in user’s button is there when the account has it, also when its answer was lost', async () => {
  signInAs('a@example.com');
  const made = { id: 'b1', name: 'حسابي', action: { kind: 'room', roomId: 'account' }, createdAt: '2027-01-01' };
  const createCustomButton = vi.fn().mockResolvedValueOnce({ button: made });
  const fetchCustomButtons = vi.fn(async () => [made, { ...made, id: 'b2', name: 'الجهاز' }]);
  window.BexaroPlatform = { createCustomButton, fetchCustomButtons } as unknown as Window['BexaroPlatform'];
  write('أضف زر: حسابي — افتح الحساب');
  // Nothing may show yet, as the account has not answered.
  expect(state.customButtons).toEqual([]);
  await vi.waitFor(() => expect(answer()).toContain('أضفت زر «حسابي»'));

  // Status 0 plays the lost answer. The creating call never returns b2, so that id can only come
  // from the list that is fetched.
  createCustomButton.mockRejectedValueOnce(Object.assign(new Error(), { status: 0 }));
  write('أضف زر: الجهاز — افتح الحساب');
  await vi.waitFor(() => expect(answer()).toContain('أضفت زر «الجهاز»'));
  expect(state.customButtons.map(({ id }) => id)).toEqual(['b1', 'b2']);

  // Here the account did answer, with a refusal, so the user is told that saving failed.
  createCustomButton.mockRejectedValueOnce(Object.assign(new Error(), { status: 400 }));
  write('أضف زر: ثالث — الدليل');
  await vi.waitFor(() => expect(answer()).toContain('تعذّر حفظ الزر'));
});

test('“open …” opens a room that exists, and the rest goes to the assistant', () => {
  expect(write('افتح الذاكرة')).toBe(true);
  expect(document.body.dataset.screen).toBe('room');
  expect(answer()).toContain('فتحت لك الغرفة');
  // In turn: no room named, the guide and not a room, an unknown room, and a room's name without
  // "open".
  expect(['افتح', 'افتح الدليل', 'open sesame', 'الذاكرة'].map(write)).toEqual([false, false, false, false]);
});

/**
 * Gives true when the device took the message, false when it is left to the assistant.
 */
function write(text: string): boolean {
  return isTakenByDevice(appendMessage(conversation, 'user', text), conversation);
}

function answer(): string {
  return conversation.messages.findLast(({ role }) => role === 'bexaro')?.text ?? '';
}
