import { cut, textOf } from '../util/text';
import { CHAT_MAX_CHARS, completeReply } from './chat-turn';
import { nativeBridge } from './host-app';
import { messageOf, PlatformError, statusOf } from './platform-error';
import { api, JSON_HEADERS } from './request';

/** The key's name in the host app's secure storage. It is written nowhere else. */
const KEY_NAME = 'bexaro_v1_key';

/** The key where the host app has no secure storage; it ends with the page. */
let v1Key = '';

export type V1ChatResult =
  | { available: true; reply: string; provider: string | null; model: string | null; source: 'v1-text-only' }
  | { available: false; reason: string; message: string };

const REFUSALS = new Map<number | undefined, string>([
  [401, 'V1_KEY_INVALID'],
  [403, 'V1_KEY_INVALID'],
  [429, 'V1_RATE_LIMITED'],
  [503, 'V1_NO_MODEL'],
]);

export function setV1Key(key = ''): { stored: 'secure-storage' | 'memory-only' } {
  const host = nativeBridge();
  if (!host?.secureStore) {
    v1Key = key;
    return { stored: 'memory-only' };
  }
  host.secureStore(KEY_NAME, key);
  v1Key = '';
  return { stored: 'secure-storage' };
}

export function clearV1Key(): void {
  v1Key = '';
  nativeBridge()?.secureDelete?.(KEY_NAME);
}

/** The kept key, or an empty text. */
export async function getV1Key(): Promise<string> {
  const host = nativeBridge();
  return host?.secureGet ? textOf(await host.secureGet(KEY_NAME)) : v1Key;
}

/** A text-only chat that a key of the user's own opens, also without the host app. */
export async function sendChatV1(message = '', key?: string): Promise<V1ChatResult> {
  const text = cut(message.trim(), CHAT_MAX_CHARS);
  if (!text) throw new PlatformError('أرسل رسالة أولاً');
  const used = key || (await getV1Key());
  if (!used) {
    const missing = 'الشات النصي البديل يحتاج مفتاح API بنطاق chat — أدخله من إعداداتك (ينشئه المالك من المنصة).';
    return { available: false, reason: 'V1_KEY_REQUIRED', message: missing };
  }
  try {
    const headers = { ...JSON_HEADERS, Authorization: `Bearer ${used}` };
    const answer = await api<{ provider?: string; model?: string }>('/api/v1/chat', {
      method: 'POST',
      headers,
      body: JSON.stringify({ message: text }),
    });
    const { reply } = completeReply(answer);
    return {
      available: true,
      reply,
      provider: answer?.provider || null,
      model: answer?.model || null,
      source: 'v1-text-only',
    };
  } catch (error) {
    const reason = REFUSALS.get(statusOf(error));
    if (!reason) throw error;
    return { available: false, reason, message: messageOf(error) };
  }
}
