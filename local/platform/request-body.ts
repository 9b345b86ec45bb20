import type { IncomingMessage } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { Refusal } from './refusal';

const JSON_LIMIT = 1024 * 1024;

/** The request's JSON; undefined when it has no body. */
export async function readJson(request: IncomingMessage): Promise<unknown> {
  const bytes = await buffer(readChunks(request, JSON_LIMIT));
  if (!bytes.length) return undefined;
  if (!request.headers['content-type']?.startsWith('application/json'))
    throw new Refusal(415, 'المنصة تقبل JSON فقط', 'The platform takes JSON only');
  try {
    return JSON.parse(bytes.toString('utf8'));
  } catch {
    throw new Refusal(400, 'الطلب غير مفهوم', 'The request can’t be read');
  }
}

/** The body as it arrives. One that is too long is read to its end all the same, or the client misses the refusal. */
export async function* readChunks(request: IncomingMessage, limit: number): AsyncGenerator<Buffer> {
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size <= limit) yield chunk;
  }
  if (size > limit) throw new Refusal(413, 'الطلب أكبر من المسموح', 'The request is too large');
}
