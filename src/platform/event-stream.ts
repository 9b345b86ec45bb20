import { type AnyRecord, isRecord, parseJson } from '../util/record';
import { isFilled, isText, textOf } from '../util/text';
import type { StageListener } from './chat-turn';
import { unlessLeft } from './page-left';
import { errorTextOf, PlatformError, timedOut } from './platform-error';

/**
 * Reads a turn's events while they arrive: tells each stage and resolves with the last result, if any came.
 * Whatever ends the reading also ends the stream.
 */
export async function readSseStream(
  stream: ReadableStream<Uint8Array>,
  timeLeftMs: number,
  onStage?: StageListener,
): Promise<unknown> {
  const reader = stream.getReader();
  // A stream that has failed by itself refuses to be cancelled.
  const stop = () => reader.cancel().catch(() => undefined);
  let late = false;
  const timer = setTimeout(() => {
    late = true;
    stop();
  }, timeLeftMs);
  try {
    const decoder = new TextDecoder();
    let buffer = '';
    let result: unknown = null;
    for (;;) {
      const { done, value } = await reader.read();
      if (late) throw timedOut();
      const text = decoder.decode(value, { stream: !done });
      buffer += text;
      // An event ends with a line. A long one, like a picture, is not searched anew with each of its pieces.
      if (!done && !text.includes('\n')) continue;
      const events = buffer.split(/\r?\n\r?\n/);
      buffer = done ? '' : (events.pop() ?? '');
      for (const event of events) {
        const data = fieldOf(event, 'data:');
        const name = fieldOf(event, 'event:');
        if (name === 'stage') tellStage(data ?? '{}', onStage);
        if (name === 'result') result = parseJson(data ?? '');
        if (name === 'error') throw new PlatformError(errorTextOf(parseJson(data ?? '')) || 'خطأ من الخادم');
      }
      if (done) return result;
    }
  } catch (error) {
    await unlessLeft();
    throw error;
  } finally {
    clearTimeout(timer);
    stop();
  }
}

/** The reply in a whole event text: the last one, else the joined pieces of one, else null. Throws the stream's error. */
export function parseSseReply(text: string): AnyRecord | null {
  let reply: AnyRecord | null = null;
  let pieces = '';
  let failure = '';
  for (const { event, data } of dataLines(text)) {
    const payload = parseJson(data);
    if (event === 'error') {
      failure = errorTextOf(payload) || messageTextOf(payload) || data;
    } else if (event !== 'stage' && isRecord(payload)) {
      if (isFilled(payload.reply)) reply = payload;
      else pieces += [payload.text, payload.content, payload.delta].find(isFilled) ?? '';
      if (payload.error) failure = isText(payload.error) ? payload.error : messageTextOf(payload.error);
    }
  }
  if (failure) throw new PlatformError(failure);
  return reply ?? (pieces ? { reply: pieces } : null);
}

/** Tells the stages of a whole event text, in their order. */
export function emitSseStages(text: unknown, onStage?: StageListener): void {
  if (!isText(text)) return;
  for (const { event, data } of dataLines(text)) {
    if (event === 'stage') tellStage(data, onStage);
  }
}

export function isSseText(text: unknown): boolean {
  return isText(text) && /(^|\n)\s*(event|data)\s*:/.test(text);
}

/** The data lines of a whole event text. An event's name stays in force until the next one. */
function* dataLines(text: string): Generator<{ event: string; data: string }> {
  let event = '';
  for (const line of text.split(/\r?\n/)) {
    if (line.startsWith('event:')) event = line.slice('event:'.length).trim();
    if (!line.startsWith('data:')) continue;
    const data = line.slice('data:'.length).trim();
    if (data && data !== '[DONE]') yield { event, data };
  }
}

/** The last line of the event that holds the field. */
function fieldOf(event: string, field: 'event:' | 'data:'): string | undefined {
  const lines = event.split(/\r?\n/).filter((line) => line.startsWith(field));
  return lines.at(-1)?.slice(field.length).trim();
}

function tellStage(data: string, onStage?: StageListener): void {
  const stage = parseJson(data);
  if (stage === undefined) return;
  try {
    onStage?.(stage);
  } catch (fault) {
    // A turn does not fail because its progress could not be shown.
    console.error(fault);
  }
}

function messageTextOf(payload: unknown): string {
  return isRecord(payload) ? textOf(payload.message) : '';
}
