/*
 * Checks how a turn's server-sent events become a reply, both through sendChat with a fake host
 * and directly on the functions for whole texts. The same events are run once as a stream of
 * single bytes and once as one body, so both readers must agree. The last group uses fake timers
 * to show that a stalled stream ends on time.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { sendChat } from './assistant-chat';
import { emitSseStages, parseSseReply } from './event-stream';
import { type Answer, fakeHost } from './fake-host';

beforeEach(() => {
  // The turns below are expected at the assistant address, so the state needs the role of a user
  // before each test.
  replaceState({ ...blankState(), role: 'user' });
});

/**
 * The empty line at the end closes the event, so these texts can be joined into longer ones.
 */
const STAGE = 'event: stage\ndata: {"stage":"thinking"}\n\n';
const REPLY = 'event: result\ndata: {"reply":"أهلاً 👋","model":"m"}\n\n';
const INCOMPLETE = 'لم يصل رد مكتمل';

/** The same events as the two kinds of host hand them over. */
const roads = [
  ['as they arrive', (events: string): Answer => ({ stream: byteByByte(events) })],
  ['as one text', (events: string): Answer => ({ body: events })],
] as const;

describe.each(roads)('events read %s', (_, answer) => {
  const ask = (events: string, onStage?: (stage: unknown) => void) => {
    fakeHost({ 'POST /api/vorla/assistant': [answer(events)] });
    return sendChat('مرحبا', { onStage });
  };

  // Without the final empty line the last event is still in the buffer when the stream ends, and
  // must be read then.
  test.each([
    ['with line feeds', STAGE + REPLY],
    ['with carriage returns', (STAGE + REPLY).replaceAll('\n', '\r\n')],
    ['without the empty line at the end', (STAGE + REPLY).trimEnd()],
  ])('%s give the whole reply, also when its progress cannot be shown', async (_, events) => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    // The listener throws on purpose: the reply must still arrive, and the fault must be logged
    // exactly once.
    const fault = new Error('no stage line');
    const onStage = vi.fn(() => {
      throw fault;
    });
    expect(await ask(events, onStage)).toEqual({ available: true, reply: 'أهلاً 👋', model: 'm' });
    expect(onStage.mock.calls).toEqual([[{ stage: 'thinking' }]]);
    expect(log.mock.calls).toEqual([[fault]]);
    log.mockRestore();
  });

  // In the last case a good reply follows the error, which shows that the error wins.
  test.each([
    ['there is no result', STAGE, INCOMPLETE],
    ['the result has an empty text', 'event: result\ndata: {"reply":" "}\n\n', INCOMPLETE],
    ['the result is cut off', `${STAGE}event: result\ndata: {"reply":"أه`, INCOMPLETE],
    ['the platform reports an error', `event: error\ndata: {"error":"تعطّل"}\n\n${REPLY}`, 'تعطّل'],
  ])('fail the turn when %s', async (_, events, message) => {
    await expect(ask(events)).rejects.toThrow(message);
  });
});

// Streams only: here unreadable data gives the general message, while parseSseReply would fall
// back to the raw data.
test('an error event without JSON fails a turn in a stream', async () => {
  fakeHost({ 'POST /api/vorla/assistant': [{ stream: byteByByte(`event: error\ndata: <html>\n\n${REPLY}`) }] });
  await expect(sendChat('مرحبا')).rejects.toThrow('خطأ من الخادم');
});

// Pieces are joined and [DONE] is skipped; a full reply beats pieces, and the last one beats
// earlier ones. In the third text the empty line does not end the stage event, so its second data
// line is no reply.
test.each([
  ['data: {"delta":"أه"}\ndata: {"delta":"لاً"}\ndata: [DONE]', { reply: 'أهلاً' }],
  ['data: {"text":"piece"}\ndata: {"reply":"one"}\ndata: {"reply":"two","model":"m"}', { reply: 'two', model: 'm' }],
  ['event: stage\ndata: {}\n\ndata: {"reply":"still a stage"}', null],
])('the text %j holds the reply %j', (text, reply) => {
  expect(parseSseReply(text)).toEqual(reply);
});

test('an error beside a reply in an event text counts', () => {
  expect(() => parseSseReply('data: {"reply":"x","error":{"message":"تعطّل"}}')).toThrow('تعطّل');
});

test('stages go on after one that cannot be read', () => {
  const onStage = vi.fn();
  emitSseStages(null, onStage);
  emitSseStages('event: stage\ndata: {"sta\ndata: "executing"\n', onStage);
  expect(onStage.mock.calls).toEqual([['executing']]);
});

describe('a stream that stalls', () => {
  beforeEach(() => {
    vi.useFakeTimers();
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  // The headers arrive after 100000 ms and the body never ends. The turn fails at 180000 ms in
  // total, so the wait for the headers counts and the stream gets only the 80000 ms left.
  test('fails the turn in its time and is closed', async () => {
    const cancel = vi.fn();
    const stream = new ReadableStream<Uint8Array>({ start: (body) => body.enqueue(bytesOf(STAGE)), cancel });
    const head = new Promise<Answer>((resolve) => setTimeout(() => resolve({ stream }), 100000));
    fakeHost({ 'POST /api/vorla/assistant': [head] });
    const failed = vi.fn();
    sendChat('مرحبا').catch(failed);
    await vi.advanceTimersByTimeAsync(179999);
    expect(failed).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(failed).toHaveBeenCalledWith(expect.objectContaining({ status: 0, timeout: true }));
    expect(cancel).toHaveBeenCalled();
    expect(vi.getTimerCount()).toBe(0);
  });
});

/**
 * Single bytes split the Arabic letters and the emoji, so the reader has to keep unfinished
 * characters between chunks.
 */
function byteByByte(text: string): ReadableStream<Uint8Array> {
  return new ReadableStream({
    start(body) {
      for (const byte of bytesOf(text)) body.enqueue(Uint8Array.of(byte));
      body.close();
    },
  });
}

function bytesOf(text: string): Uint8Array {
  return new TextEncoder().encode(text);
}
