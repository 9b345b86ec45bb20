/*
 * Drives whole calls through window.BexaroVoice against a fake speech host and a model whose
 * replies wait until a test gives them, then checks what the callbacks told and what was said
 * aloud. The phone, asked and told are made anew for each test, while the call lives in module
 * state and has to be stopped after each. Timers are fake, so silences and limits pass only as a
 * test advances them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ModelChatResult } from '../chat/model-component';
import { noteAccountChange } from '../store/account';
import { putAway } from '../testing/put-away';
import { fakeSpeechHost, settle } from './fake-speech-host';
import { speech } from './speech';

let phone: ReturnType<typeof fakeSpeechHost>;
let asked: { content: string | undefined; answer: (result: ModelChatResult) => Promise<void> }[];
let told: string[];

const options = {
  onText: (text: string) => void told.push(text),
  onNoVoice: (result: object) => void told.push(`no voice: ${'reason' in result && result.reason}`),
  onError: ({ reason }: { reason: string }) => void told.push(`error: ${reason}`),
  onEnd: (reason: { reason: string } | null) => void told.push(`end: ${reason?.reason ?? 'by the user'}`),
};

beforeEach(() => {
  vi.useFakeTimers();
  phone = fakeSpeechHost();
  asked = [];
  told = [];
  const sendChat = (messages: { content: string }[]) =>
    new Promise<ModelChatResult>((resolve) => {
      const answer = (result: ModelChatResult) => {
        resolve(result);
        return settle();
      };
      asked.push({ content: messages[0]?.content, answer });
    });
  window.BexaroModel = { sendChat };
});

afterEach(() => {
  // Stops a call left running while its fake timers still exist; otherwise the next start would be
  // refused as ALREADY_ACTIVE.
  window.BexaroVoice.stop();
  vi.useRealTimers();
  vi.restoreAllMocks();
  delete window.BexaroNative;
  delete window.BexaroModel;
});

/** A call in one of its phases. */
async function callIn(phase: string): Promise<void> {
  // This promise resolves only when the call is over, so awaiting it would hang the test.
  void window.BexaroVoice.start(options);
  await settle();
  if (phase !== 'listening') await phone.hear('final', { text: 'سؤال' });
  // Two sentences, so that one is still to come while the call is speaking.
  if (phase === 'speaking') await asked[0]?.answer({ text: 'جواب. وبقيته.' });
  expect(window.BexaroVoice.getState().phase).toBe(phase);
}

test('a call listens, asks, speaks and listens again', async () => {
  await callIn('speaking');
  expect(told).toEqual(['سؤال', 'جواب. وبقيته.']);
  await phone.haveSpoken();
  await phone.haveSpoken();
  expect(phone.said()).toEqual(['جواب.', 'وبقيته.']);
  await phone.hear('partial', { text: 'وكم' });
  await phone.hear('end-of-speech');
  await vi.advanceTimersByTimeAsync(1000);
  await phone.hear('final', { text: 'وكم الساعة' });
  expect(asked.map(({ content }) => content)).toEqual(['سؤال', 'وكم الساعة']);
});

test.each(['listening', 'thinking', 'speaking'])(
  'after a hang-up while %s, nothing late shows, speaks or is sent',
  async (phase) => {
    await callIn(phase);
    const before = { told: [...told], said: phone.said(), asked: asked.length };
    window.BexaroVoice.stop();
    // In the other two phases the listening has already given its result, so none is left to stop.
    expect(phone.host.stopListening).toHaveBeenCalledTimes(phase === 'listening' ? 1 : 0);
    // The second call has no callbacks, so whatever joins told from here on comes from the first.
    void window.BexaroVoice.start({});
    await phone.hear('final', { text: 'متأخر' }, 0);
    await asked[0]?.answer({ text: 'متأخر' });
    await phone.haveSpoken();
    expect({ told, said: phone.said(), asked: asked.length }).toEqual({
      ...before,
      told: [...before.told, 'end: by the user'],
    });
  },
);

test('words said while muted reach nobody, and the call hears again afterwards', async () => {
  await callIn('listening');
  window.BexaroVoice.setMuted(true);
  expect(phone.host.stopListening).toHaveBeenCalled();
  await phone.hear('final', { text: 'سر' });
  await vi.advanceTimersByTimeAsync(2000);
  // While muted the loop only looks again every 500 ms, so the one listening is still that from
  // before the mute.
  expect([asked.length, phone.tags().length]).toEqual([0, 1]);
  window.BexaroVoice.setMuted(false);
  await vi.advanceTimersByTimeAsync(500);
  await phone.hear('final', { text: 'مسموع' });
  expect(asked[0]?.content).toBe('مسموع');
  // Muted while thinking, the call still passes the reply to onText but skips speaking it.
  window.BexaroVoice.setMuted(true);
  await asked[0]?.answer({ text: 'مكتوب فقط' });
  expect([told, phone.said()]).toEqual([['مسموع', 'مكتوب فقط'], []]);
});

test('an interruption cuts the reply short, and the call listens', async () => {
  await callIn('speaking');
  window.BexaroVoice.interrupt();
  await settle();
  expect([phone.said(), phone.tags().length]).toEqual([['جواب.'], 2]);
});

test.each([
  ['ERROR_NO_MATCH', []],
  ['PERMISSION_DENIED', ['no voice: PERMISSION_DENIED', 'end: PERMISSION_DENIED']],
])('a listening that ends with %s tells %j', async (error, expected) => {
  await callIn('listening');
  await phone.hear('error', { error });
  expect(told).toEqual(expected);
  // An empty list stands for an ending that the call passes over to listen again.
  expect(window.BexaroVoice.getState().active).toBe(expected.length === 0);
});

test('a call without a reply ends with the reason', async () => {
  await callIn('thinking');
  await asked[0]?.answer({ error: 'QUOTA', message: 'انتهت الحصة' });
  // Only NO_ROUTE_AVAILABLE reaches onEnd unchanged; QUOTA is told to onError and becomes
  // PLATFORM_DOWN at the end.
  expect(told).toEqual(['سؤال', 'error: QUOTA', 'end: PLATFORM_DOWN']);
});

test('a recogniser that fails at once leaves the page its time', async () => {
  await callIn('listening');
  // No time passes between these errors, so each listening lasts under 300 ms. The third in a row
  // makes the call wait 500 ms, and the seven errors after it start no further listening.
  for (let turn = 0; turn < 10; turn++) await phone.hear('error', { error: 'ERROR_SPEECH_TIMEOUT' });
  expect(phone.tags()).toHaveLength(3);
  await vi.advanceTimersByTimeAsync(500);
  expect(phone.tags()).toHaveLength(4);
});

test('a call ends the reading before it, and nothing is read into it', async () => {
  const onEnd = vi.fn();
  speech.read('رد طويل', onEnd);
  await callIn('listening');
  expect(onEnd).toHaveBeenCalledOnce();
  speech.read('رد جديد', onEnd);
  // One end is the first reading's, cut off by the call; the other is the second's, which ends
  // without being said.
  expect([onEnd.mock.calls.length, phone.said()]).toEqual([2, ['رد طويل']]);
});

test('neither mute nor loudspeaker outlasts a call, also when none runs', async () => {
  window.BexaroVoice.setMuted(true);
  window.BexaroVoice.setSpeaker(false);
  // With no call running, stop just sets the session back to unmuted with the loudspeaker on.
  window.BexaroVoice.stop();
  speech.read('رد', () => {});
  await settle();
  expect(phone.said()).toEqual(['رد']);
  speech.stop();
});

test('out of sight a call ends after a minute without a word, but not while the assistant speaks, and after ten in any case', async () => {
  await callIn('listening');
  /** A recogniser gives up after a few seconds. */
  const pass = async (seconds: number) => {
    // Each listening lasts five seconds, well over 300 ms, so the call listens again without a
    // pause.
    for (let passed = 0; passed < seconds; passed += 5) {
      await vi.advanceTimersByTimeAsync(5000);
      await phone.hear('error', { error: 'ERROR_SPEECH_TIMEOUT' });
    }
    return window.BexaroVoice.getState().active;
  };
  // On view, the check that runs each second renews both time marks, so neither limit comes
  // nearer.
  expect(await pass(200)).toBe(true);
  putAway(true);
  expect(await pass(50)).toBe(true);
  await phone.hear('final', { text: 'سؤال' });
  // The silence limit counts only in the listening phase, so two minutes of waiting for the reply
  // don't end the call.
  expect(await pass(120)).toBe(true);
  await asked[0]?.answer({ text: 'جواب' });
  await phone.haveSpoken();
  expect(await pass(55)).toBe(true);
  // Listening began anew after the reply, so 55 + 5 seconds reach the 60 of silence. Out of sight
  // it has been about 50 + 120 + 60 = 230 seconds, far from the 600.
  expect(await pass(5)).toBe(false);
  expect(told.at(-1)).toBe('end: UNSEEN');

  putAway(false);
  await callIn('listening');
  putAway(true);
  // A partial result every seven seconds keeps the silence short, so only the limit of 600 seconds
  // can end this call.
  const television = setInterval(() => phone.hear('partial', { text: 'الأخبار' }), 7000);
  expect(await pass(595)).toBe(true);
  expect(await pass(5)).toBe(false);
  clearInterval(television);
});

test('out of sight a call goes on between people who speak, also where the page’s timers run once a minute', async () => {
  await callIn('thinking');
  putAway(true);
  // Moves the clock without running the timers, as if the check were a minute late. Speaking and
  // listening each note the time as they begin, so the next check finds about one second of
  // silence, not 61.
  vi.setSystemTime(Date.now() + 60_000);
  await asked[0]?.answer({ text: 'جواب' });
  await phone.haveSpoken();
  await vi.advanceTimersByTimeAsync(1000);
  expect(window.BexaroVoice.getState()).toMatchObject({ active: true, phase: 'listening' });
});

test('a call ends with the account that made it', async () => {
  await callIn('thinking');
  // The account change ends the call with a null reason, which told shows as an end by the user.
  noteAccountChange();
  await asked[0]?.answer({ text: 'سر' });
  expect(told).toEqual(['سؤال', 'end: by the user']);
});
