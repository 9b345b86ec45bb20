import { beforeEach, expect, test, vi } from 'vitest';
import { isTakenByDevice } from '../chat/device-commands';
import { t } from '../shell/kit/language';
import { noteAccountChange } from '../store/account';
import type { Conversation } from '../store/app-state';
import { appendMessage, newConversation } from '../store/conversations';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import './automation-chat';

let conversation: Conversation;

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  conversation = newConversation();
});

const say = (text: string) => isTakenByDevice(appendMessage(conversation, 'user', text), conversation);
const answers = () => conversation.messages.filter(({ role }) => role === 'bexaro').map(({ text }) => text);

test('a sentence in the chat makes one automation, although it is sent twice and its answer is lost', async () => {
  const rows: object[] = [];
  window.BexaroPlatform = {
    fetchAutomations: async () => rows,
    async createAutomation(action: string, time: string) {
      rows.push({ id: `a${rows.length}`, action, time });
      throw new Error('BRIDGE_TIMEOUT');
    },
  } as unknown as Window['BexaroPlatform'];
  expect(say('كيف حالك؟')).toBe(false);
  expect(say('أتمتة: ملخص 07:00')).toBe(true);
  expect(say('أتمتة: ملخص 07:00')).toBe(true);
  expect(say('أتمتة: ملخص 27:00')).toBe(true);
  await vi.waitFor(() => expect(answers()).toHaveLength(3));
  expect(answers()).toContain(t('automationDuplicate'));
  expect(answers()).toContain(t('automationBadTime'));
  expect(answers().at(-2)).toMatch(/عرض الملخص الصباحي 07:00.*7:00 ص/);
  expect(state.automations).toHaveLength(1);
});

test('a reminder that waits for the same one is not made for whoever has signed in since', async () => {
  let fail = (_: Error) => {};
  const createAutomation = vi.fn(() => new Promise((_, reject) => (fail = reject)));
  window.BexaroPlatform = { fetchAutomations: async () => [], createAutomation } as unknown as Window['BexaroPlatform'];
  for (let times = 0; times < 2; times++) say('أتمتة: تذكير 21:00 دواء الضغط');
  await vi.waitFor(() => expect(createAutomation).toHaveBeenCalledOnce());
  signInAs('');
  noteAccountChange();
  fail(new Error('BRIDGE_TIMEOUT'));
  await vi.waitFor(() => expect(answers()).toHaveLength(2));
  expect(state.automations).toEqual([]);
});

test('who asks again for a reminder that is still being made has it made where the first request failed', async () => {
  let fail = (_: Error) => {};
  const automation = { id: 'a1', action: 'chat_reminder', time: '21:00', note: 'دواء الضغط' };
  const createAutomation = vi
    .fn(async () => ({ automation }))
    .mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  window.BexaroPlatform = { fetchAutomations: async () => [], createAutomation } as unknown as Window['BexaroPlatform'];
  for (let times = 0; times < 2; times++) say('أتمتة: تذكير 21:00 دواء الضغط');
  expect(conversation.messages.map(({ underWay }) => underWay)).toEqual([true, true]);
  fail(new Error('BRIDGE_TIMEOUT'));
  await vi.waitFor(() => expect(answers()).toHaveLength(2));
  expect(answers()).toEqual([t('automationCreateFailed'), expect.stringContaining('كل يوم الساعة 9:00 م')]);
  expect(state.automations).toHaveLength(1);
});

test('where the hour is in doubt, the person is asked, and nothing is made', () => {
  const createAutomation = vi.fn();
  window.BexaroPlatform = { createAutomation } as unknown as Window['BexaroPlatform'];
  expect(say('أتمتة: تذكير ٠٨:٠٠ خذ الدواء كل مسا')).toBe(true);
  expect(answers().at(-1)).toContain('8:00 ص أم 8:00 م؟');
  expect(createAutomation).not.toHaveBeenCalled();
});

test('a reminder that would lose its end is not made', async () => {
  const createAutomation = vi.fn();
  window.BexaroPlatform = { createAutomation } as unknown as Window['BexaroPlatform'];
  const note = `${'خذ الحبة الأولى مع الطعام. '.repeat(8)}والثانية بعد ساعتين`;
  expect(say(`أتمتة: تذكير 8:00 م ${note}`)).toBe(true);
  expect(say(`تذكير مرة واحدة: ${note} 2099-05-10 10:00`)).toBe(true);
  expect(answers()).toEqual(Array(2).fill(t('tooLong', { n: note.length, m: 200 })));
  expect(createAutomation).not.toHaveBeenCalled();
});
