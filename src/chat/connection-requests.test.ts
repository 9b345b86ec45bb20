/*
 * Runs connection cards through the real page, bindings and chat drawing, with only the platform's
 * `api` replaced by a mock. Each test starts from a blank state and one reply that offers a
 * Telegram connection, then clicks as a user would and reads the card's status line. Replies must
 * be queued on the mock before the click that uses them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { bindStatic } from '../boot/bindings';
import '../boot/bridge';
import { addMessage, newConversation } from '../store/conversations';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { renderChat } from './conversation-view';

/**
 * One field of each kind: a list, a secret whose value must not reach the page, and one without a
 * key that must be dropped. Two fields are therefore expected.
 */
const FORM = {
  note: 'من إعدادات البوت',
  formFields: [
    { key: 'provider', options: ['', 'a'], value: '' },
    { key: 'botToken', secret: true, value: 'never shown' },
    { value: 'without a key' },
  ],
};
/**
 * Shared by all tests, so `beforeEach` resets its calls and queued replies.
 */
const api = vi.fn();

beforeEach(() => {
  showPage();
  bindStatic();
  replaceState(blankState());
  window.BexaroPlatform = { api } as unknown as Window['BexaroPlatform'];
  api.mockReset();
  addMessage(newConversation().id, 'bexaro', 'اربطه', {
    connections: [{ name: 'telegram', title: 'Telegram', need: '' }],
  });
  renderChat();
});

const element = (selector: string) => document.querySelector<HTMLInputElement>(selector);
const status = () => element('.connection-card [role=status]')?.textContent;

test('a connection’s form keeps what is typed through a redraw, and no secret longer than its request', async () => {
  api.mockResolvedValueOnce(FORM);
  element('[data-open-connection]')?.click();
  // The second click comes while the card is busy and must send nothing, hence the single call
  // below.
  element('[data-open-connection]')?.click();
  await vi.waitFor(() => expect(element('[data-connection-secret]')?.value).toBe(''));
  expect(api.mock.calls).toEqual([['/api/vorla/assistant/controls/connections/telegram?need=', undefined]]);
  expect(document.querySelectorAll('[data-connection-field]')).toHaveLength(2);

  const secret = element('[data-connection-secret]');
  // The card sits inside a message, yet a long press on a field must not open the message's own
  // menu.
  secret?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
  expect(element('#msgMenu')).toBeNull();
  if (secret) secret.value = '12:ab';
  // A redraw between typing and saving: the value must survive in the same element, which is also
  // the one found empty afterwards.
  renderChat();
  api.mockResolvedValueOnce({ reply: 'تم الربط', oauth: '/api/google/connect?need=x' });
  element('[data-save-connection]')?.click();
  await vi.waitFor(() => expect(status()).toBe('تم الربط'));
  // The second call is the save, and its second argument holds the request options.
  expect(JSON.parse(api.mock.calls[1]?.[1].body)).toEqual({
    fields: { provider: '', botToken: '12:ab' },
    need: '',
    access: 'full',
  });
  expect(secret?.value).toBe('');
  expect(element('[data-connect-url]')?.dataset.connectUrl).toBe(`${location.origin}/api/google/connect?need=x`);
});

test('a secret that the platform repeats in its refusal shows nowhere', async () => {
  api.mockResolvedValueOnce(FORM);
  element('[data-open-connection]')?.click();
  await vi.waitFor(() => expect(element('[data-connection-secret]')).not.toBeNull());
  // Typed with spaces around it, while the refusal repeats it without them and also names only the
  // part after the colon. Both must turn into «…».
  Object.assign(element('[data-connection-secret]') ?? {}, { value: ' 12:secret ' });
  api.mockRejectedValueOnce(new Error('الرمز 12:secret مرفوض، ومفتاحه secret'));
  element('[data-save-connection]')?.click();
  await vi.waitFor(() => expect(status()).toBe('الرمز … مرفوض، ومفتاحه …'));
});

test('a refused form says why, and can be asked for again', async () => {
  api.mockRejectedValueOnce(new Error('سجّل دخولك أولاً'));
  element('[data-open-connection]')?.click();
  await vi.waitFor(() => expect(status()).toBe('سجّل دخولك أولاً'));
  // The failed request must release the card, or the button would stay disabled for good.
  expect(element('[data-open-connection]')?.disabled).toBe(false);
});
