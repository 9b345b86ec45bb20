/*
 * Checks what is announced to somebody who does not see the conversation: the thinking line, then
 * the reply or the failure, and silence when an old log is merely opened again. A fake model
 * leaves its promise open until the test calls `answer`, so the test decides when a turn ends. The
 * later tests use a fake speech host to hold a line back while a reading or a dictation goes on.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import '../boot/bridge';
import { t } from '../shell/kit/language';
import { applyLang } from '../shell/language';
import { renderAll } from '../shell/redraw';
import type { Lang } from '../store/app-state';
import { activeConversation, newConversation } from '../store/conversations';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { recordSaid } from '../testing/said';
import { fakeSpeechHost } from '../voice/fake-speech-host';
import type { ModelChatResult } from './model-component';
import { noteModelComponent, resendMessage, sendMessage } from './turn';

/**
 * Settles the newest `sendChat` call; an earlier one can no longer be answered once another has
 * begun.
 */
let answer: (result: ModelChatResult) => void;

beforeEach(() => {
  showPage();
  replaceState(blankState());
  window.BexaroModel = { sendChat: () => new Promise((resolve) => (answer = resolve)) };
  window.BexaroPlatform = {} as Window['BexaroPlatform'];
  noteModelComponent();
});

// The language was switched to English by the last row, and the tests below expect Arabic texts.
afterAll(() => {
  state.lang = 'ar';
  applyLang();
});

test.each<[Lang, thinking: string, failed: string]>([
  ['ar', 'بكسارو يفكّر…', 'تعذّر إرسال رسالتك الآن'],
  ['en', 'Bexaro is thinking…', 'Your message could not be sent right now'],
])('of a turn one hears that the assistant thinks, and then its answer or the failure: %s', async (lang, ...texts) => {
  const [thinking, failed] = texts;
  state.lang = lang;
  newConversation();
  applyLang();
  const said = recordSaid();
  // Compares the whole list, so an extra or repeated line fails too. It is emptied in place
  // because the recorder goes on writing to this same array.
  const hears = async (line: unknown) => {
    await vi.waitFor(() => expect(said).toEqual([line]));
    said.length = 0;
  };
  sendMessage('كم سعر الخبز؟');
  await hears(thinking);
  answer({ text: 'ربع دينار' });
  await hears('ربع دينار');
  sendMessage('وغداً؟');
  await hears(thinking);
  answer({ error: 'BUSY' });
  await hears(expect.stringContaining(failed));
  // The last message is now the app's line on the failure, so the user's own is sought by its
  // role.
  resendMessage(activeConversation()?.messages.findLast(({ role }) => role === 'user')?.id ?? '');
  await hears(thinking);
  answer({ error: 'BUSY' });
  await hears(expect.stringContaining(failed));

  // Without a connection each message waits, and one hears so.
  for (const question of ['وبعد غد؟', 'والجمعة؟']) {
    sendMessage(question);
    await vi.waitFor(() => expect(said).toContain(thinking));
    answer({ error: 'network' });
    await vi.waitFor(() => expect(said.at(-1)).toContain(t('engineWaking')));
    said.length = 0;
  }

  // Leaves for an empty conversation and comes back. The messages drawn again are old, so none of
  // them may be announced.
  const { id } = activeConversation() ?? {};
  newConversation();
  renderAll();
  state.activeConversationId = id ?? null;
  renderAll();
  // Silence cannot be waited for; 50 ms give a line that is due after the next frame time to show
  // up.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(said).toEqual([]);
});

test('what fails while an older reply is read aloud is said after it', async () => {
  const host = fakeSpeechHost();
  state.settings.readAloud = true;
  newConversation();
  applyLang();
  sendMessage('كم سعر الخبز؟');
  answer({ text: 'ربع دينار' });
  await vi.waitFor(() => expect(host.said()).toEqual(['ربع دينار']));
  // Recording starts once the first reply is being read, so what follows falls into that reading.
  const said = recordSaid();
  sendMessage('وغداً؟');
  answer({ error: 'BUSY' });
  // The failure must have reached the log first, or the silence checked below would prove nothing.
  await vi.waitFor(() => expect(activeConversation()?.messages.at(-1)?.role).toBe('sys'));
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(said).toEqual([]);
  await host.haveSpoken();
  // `say` looks again every 500 ms, so the failure follows soon after the reading. The thinking
  // line of that turn is not made up for.
  await vi.waitFor(() => expect(said).toEqual([expect.stringContaining('تعذّر إرسال رسالتك الآن')]));
});

test('a reply is not said into an open microphone, but after it', async () => {
  const phone = fakeSpeechHost();
  // With reading aloud off, the reply has to be announced, and so can collide with the microphone.
  state.settings.readAloud = false;
  newConversation();
  applyLang();
  sendMessage('كم سعر الخبز؟');
  // Not awaited: the microphone has to stay open while the answer arrives.
  void window.BexaroVoice.listenOnce();
  const said = recordSaid();
  answer({ text: 'ربع دينار' });
  await vi.waitFor(() => expect(activeConversation()?.messages.at(-1)?.role).toBe('bexaro'));
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(said).toEqual([]);
  // The timeout ends the listening, and the next look finds the way free.
  await phone.hear('error', { error: 'ERROR_SPEECH_TIMEOUT' });
  await vi.waitFor(() => expect(said).toEqual([expect.stringContaining('ربع دينار')]));
});
