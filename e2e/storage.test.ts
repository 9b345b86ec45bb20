/*
 * Damages, overfills and shares the app's stored state, and checks that conversations survive.
 * write and read go to localStorage directly, past the app's own store, and a reload then makes
 * the app start from what lies there. A second copy is kept in an IndexedDB database, which
 * isInCopy looks into. Pages of one phone share both stores, so the last test lets two of them
 * write in turn.
 */
import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, phone, STORED_AT, send } from './app';

/**
 * Ends in the middle of a key, so JSON.parse throws on it.
 */
const CUT_OFF = '{"version":3,"conv';

test.each([
  ['a state that was cut off', { [STORED_AT]: CUT_OFF }],
  ['a missing state', { [STORED_AT]: '' }],
  ['a cut-off state with a broken backup', { [STORED_AT]: CUT_OFF, [`${STORED_AT}.bak`]: 'null' }],
])('the conversation comes back after %s', async (_, broken) => {
  const app = await openApp(await phone({ seenLogin: true }));
  await send(app, 'أرني ترجمة');
  await expect(app.getByRole('log')).toContainText('Bonjour');
  await app.evaluate(() => void window.BexaroStore.save());
  await write(app, broken);
  await app.reload();
  await expect(app.getByRole('log')).toContainText('Bonjour');
  // The damaged text is put aside under its own key. For the case without any text the expectation
  // becomes null, which is also what getItem gives for an absent key.
  expect(await read(app, `${STORED_AT}.corrupt`)).toBe(broken[STORED_AT] || null);
});

test('years of messages, more than the key-value store takes, are kept without a word, and found again', async () => {
  // It takes 5.2 million characters.
  const text = 'كلام كثير '.repeat(1300);
  // The last hundred show, and drawing long ones takes long.
  const messages = Array.from({ length: 500 }, (_, place) => {
    // Each long text has 13,000 characters, so 400 of them make 5.2 million: just about all that
    // fits, yet this first write still succeeds.
    return { id: `m${place}`, role: 'user', text: place < 400 ? text : 'كلام كثير' };
  });
  const used = { seenLogin: true, tourSeenLocal: true, theme: 'light' };
  const app = await openApp(await phone());
  await write(app, { [STORED_AT]: JSON.stringify({ ...used, conversations: [{ id: 'c', messages }] }) });
  await app.reload();
  await expect(app.getByRole('log')).toContainText('كلام كثير');
  await app.evaluate(() => {
    const messages = window.BexaroStore.state.conversations[0]?.messages ?? [];
    // A hundred more long messages bring it to 6.5 million characters, beyond the limit. The
    // copies get new ids, "m0" becoming "again m0", so that no two messages share one.
    messages.unshift(...messages.slice(0, 100).map((message) => ({ ...message, id: `again ${message.id}` })));
  });
  await send(app, 'أرني ترجمة');
  await expect(app.getByRole('log')).toContainText('Bonjour');
  // Reloading before the copy is written would lose the answer, as localStorage has no room for
  // this state.
  await expect.poll(() => app.evaluate(isInCopy, 'Bonjour')).toBe(true);
  await expect(app.locator('#toast')).not.toContainText('ما اكتمل الحفظ على الجهاز');
  await app.reload();
  await expect(app.getByRole('log')).toContainText('Bonjour');
  await expect(app.locator('html')).toHaveAttribute('data-theme', 'light');
});

test('of two pages the one in view keeps what the other saved', async () => {
  const user = await phone({ seenLogin: true });
  const first = await openApp(user);
  const second = await openApp(user);
  await send(second, 'أرني ترجمة');
  await expect(second.getByRole('log')).toContainText('Bonjour');

  // Somebody else may have signed in on the other page, so nothing is sent from here before it has caught up.
  const asked: string[] = [];
  first.on('request', (request) => asked.push(request.postData() ?? ''));
  await send(first, 'تاريخ');
  await expect(first.getByRole('log')).toContainText('Bonjour');
  // "Bonjour" was only in what the other page saved. A request with the new word but without it
  // would have left before this page caught up.
  expect(asked.filter((text) => text.includes('تاريخ') && !text.includes('Bonjour'))).toEqual([]);
  await send(first, 'أرني ذاكرة');
  await expect(first.getByRole('log')).toContainText('تذكّرت');
  await lookAt(second);
  await expect(second.getByRole('log')).toContainText('تذكّرت');
  await expect(second.getByRole('log')).toContainText('Bonjour');
});

/** The test browser holds every page for the one in view, and tells none of a change. */
function lookAt(app: Page): Promise<unknown> {
  return app.evaluate(() => window.dispatchEvent(new Event('focus')));
}

/** Whether the copy in the object store has the text; writing that copy takes a moment. */
function isInCopy(text: string): Promise<boolean> {
  return new Promise((resolve) => {
    const opening = indexedDB.open('bexaro-vorla-v2-copy');
    opening.onsuccess = () => {
      const reading = opening.result.transaction('state').objectStore('state').get('text');
      reading.onsuccess = () => {
        // An open connection would block a later upgrade or removal of the database.
        opening.result.close();
        resolve(String(reading.result).includes(text));
      };
    };
  });
}

/**
 * The function runs in the page and sees nothing of this module, so the entries are passed in as
 * an argument.
 */
function write(app: Page, texts: Record<string, string>): Promise<void> {
  return app.evaluate((entries) => {
    for (const [key, text] of entries) localStorage.setItem(key, text);
  }, Object.entries(texts));
}

function read(app: Page, key: string): Promise<string | null> {
  return app.evaluate((name) => localStorage.getItem(name), key);
}
