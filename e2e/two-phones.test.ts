/*
 * Follows one account over two phones, and two accounts over one phone, until both sides agree. A
 * test usually acts on one page, polls waiting until nothing is left to send, and only then looks
 * at the other page or asks the account. The helpers read the app's own store inside the page.
 * Opening a context again stands for the next start of that phone.
 */
import type { BrowserContext, Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, phone, platformIs, STORED_AT, send, signedInPhone } from './app';

test('an account’s two phones show the same conversation, and the same theme from the next start on', async () => {
  const { phone: first, email } = await signedInPhone();
  const second = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email });
  const proof = { email, password: 'a good password' };
  expect(await second.request.post('/api/auth/login', { data: proof })).toBeOK();

  const app = await openApp(first);
  await send(app, 'مرحبا من الهاتف');
  // The second phone opens only after the message and its answer have reached the account;
  // otherwise it could start without them.
  await expect.poll(() => waiting(app)).toBe(0);
  const other = await openApp(second);
  // The creation times are compared as well, so both phones must hold the same moments and not
  // just the same words.
  await expect.poll(() => messagesOf(other, 'مرحبا من الهاتف')).toEqual(await messagesOf(app, 'مرحبا من الهاتف'));

  await other.evaluate(() => {
    window.BexaroStore.state.theme = 'light';
    return window.BexaroPlatform?.syncNow();
  });
  await app.close();
  await expect((await openApp(first)).locator('html')).toHaveAttribute('data-theme', 'light');
});

test('two people with one phone find their own language, theme and conversations, and no other phone changes', async () => {
  const { phone: shared, email: salma } = await signedInPhone();
  const { phone: own, email: rana } = await signedInPhone();
  const ranas = await openApp(own);
  await send(ranas, 'رسالة رنا');
  await switchTo(ranas, { theme: 'light' });
  const app = await openApp(shared);
  await switchTo(app, { lang: 'en' });
  // Reads what the page really shows, from the attributes of its root element, and not what the
  // store holds.
  const look = (page: Page) =>
    page.evaluate(() => ({ ...document.documentElement.dataset, lang: document.documentElement.lang }));
  // Dropping the cookies ends the session without a sign-out in the app, so the phone meets the
  // next person with the last one's state still on it.
  const signIn = async (email: string) => {
    await shared.clearCookies();
    await app.evaluate((name) => window.BexaroPlatform?.login(name, 'a good password', ''), email);
  };
  await signIn(rana);
  await expect.poll(() => messagesOf(app, 'رسالة رنا')).toHaveLength(2);
  await expect.poll(() => look(app)).toMatchObject({ lang: 'ar', theme: 'light' });
  // Her own phone starts anew after the shared one took her in. Had that phone's English gone to
  // her account, it would show here.
  await ranas.close();
  const next = await openApp(own);
  await expect.poll(() => waiting(next)).toBe(0);
  expect(await look(next)).toMatchObject({ lang: 'ar', theme: 'light' });
  await signIn(salma);
  await expect.poll(() => look(app)).toMatchObject({ lang: 'en', theme: 'dark' });
});

test('a question and its answer write the state twice, and what the sync notes of them waits for the next write', async () => {
  const { phone: user } = await signedInPhone();
  const app = await openApp(user);
  await send(app, 'مرحبا');
  await expect.poll(() => waiting(app)).toBe(0);
  // Writes that are still due from the first question get five seconds of page time, so that they
  // fall before the counting begins.
  await app.clock.runFor(5000);
  await app.evaluate((key) => {
    const { setItem } = Storage.prototype;
    // A plain function, since the storage arrives as this; an arrow function would lose it. The
    // count stands on the body, where counting causes no further write.
    Storage.prototype.setItem = function (name, text) {
      if (name === key) document.body.dataset.writes = String(Number(document.body.dataset.writes ?? 0) + 1);
      setItem.call(this, name, text);
    };
  }, STORED_AT);
  await send(app, 'كيف حالك؟');
  await expect(app.locator('#chatLog .msg')).toHaveCount(4);
  await expect.poll(() => waiting(app)).toBe(0);
  await app.clock.runFor(5000);
  // One write for the question and one for the answer. A write of its own for the sync's notes
  // would make it three.
  expect(await app.locator('body').getAttribute('data-writes')).toBe('2');
});

test('a phone whose clock runs ahead leaves its file above the answer about it, also on the other phone', async () => {
  const { phone: first, email } = await signedInPhone();
  const app = await openApp(first);
  // The file now gets a time half a minute ahead. If the answer is stamped by a clock that runs
  // right, sorting by the bare times would put the file below it.
  await app.clock.fastForward(30_000);
  const file = { name: 'خطة.txt', mimeType: 'text/plain', buffer: Buffer.from('إربد ثم عجلون') };
  await app.locator('input[type=file]').first().setInputFiles(file);
  await expect(app.locator('.attach-card')).toContainText('أُرسل إلى المنصة');
  await send(app, 'ما رأيك؟');
  await expect(app.getByRole('log')).toContainText('وصلني: خطة.txt');
  await expect.poll(() => waiting(app)).toBe(0);

  const second = await phone({ seenLogin: true });
  expect(await second.request.post('/api/auth/login', { data: { email, password: 'a good password' } })).toBeOK();
  const other = await openApp(second);
  for (const one of [app, other]) {
    // Twelve characters are enough to tell the three apart: the answer is cut to its first word,
    // the colon and the beginning of the file name. Until the conversation has arrived there is no
    // list, and the poll goes on.
    const texts = async () => (await messagesOf(one, 'خطة.txt'))?.map(({ text }) => text.slice(0, 12));
    await expect.poll(texts).toEqual(['خطة.txt', 'ما رأيك؟', 'وصلني: خطة.t']);
  }
});

test('a conversation made public on one phone is private again from the other, and its way to the trash is told there', async () => {
  const { phone: first, email } = await signedInPhone();
  const second = await phone({ seenLogin: true });
  expect(await second.request.post('/api/auth/login', { data: { email, password: 'a good password' } })).toBeOK();
  const app = await openApp(first);
  await send(app, 'خطة السفر');
  await expect.poll(() => waiting(app)).toBe(0);
  await choose(app, 'اجعله عاماً');
  await expect(app.locator('#toast')).toContainText('أصبحت المحادثة عامة');

  const other = await openApp(second);
  // The wait begins before the tap, because a quick answer would otherwise be over before anybody
  // listens.
  const taken = other.waitForResponse((response) => response.url().endsWith('/visibility') && response.ok());
  await choose(other, 'اجعله خاصاً');
  expect(await (await taken).json()).toMatchObject({ visibility: 'private' });
  // Of the two empty conversations in which the phones began, neither came to the account.
  const { counts } = await (await first.request.get('/api/vorla/sync/status')).json();
  expect(counts.conversation).toBe(1);

  // The second phone has the conversation open when the first one trashes it, so it disappears
  // under its reader, who has to be told.
  await other.getByRole('button', { name: 'خطة السفر', exact: true }).click();
  await app.evaluate(() => {
    window.BexaroStore.trashConversation(window.BexaroStore.state.activeConversationId);
    return window.BexaroPlatform?.syncNow();
  });
  await other.evaluate(() => window.BexaroPlatform?.syncNow());
  await expect(other.locator('#toast')).toContainText('«خطة السفر» إلى سلة المحذوفات');
  await other.locator('#toast').getByRole('button').click();
  await expect(other.locator('#trashList')).toContainText('خطة السفر');
});

test('what two phones add, merge and delete of the memory ends equal on both and on the account', async () => {
  const { phone: first, email } = await signedInPhone();
  const second = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email });
  expect(await second.request.post('/api/auth/login', { data: { email, password: 'a good password' } })).toBeOK();
  const rooms = [await openMemory(first), await openMemory(second)] as const;
  const [one, other] = rooms;
  // Every tap now falls into a sync round.
  await platformIs('slow', { seconds: 1 });
  // Both phones add the same sentence at the same time, yet at the end it must stand there once.
  await Promise.all([add(one, 'أسكن في إربد'), add(other, 'أسكن في إربد')]);
  await Promise.all([add(one, 'أحب الهيل'), add(other, 'Works at Aramex')]);
  await one.getByRole('button', { name: 'ادمجها' }).click();
  await expect(one.locator('#toast')).toContainText('دُمجت');
  await other.locator('#memoryList').getByRole('button', { name: 'حذف: Works at Aramex' }).click();
  await one.locator('#memoryServer').getByRole('button', { name: 'حذف: أحب الهيل' }).click();
  await expect(one.locator('#toast')).toContainText('حُذفت');

  await platformIs('normal');
  // Two rounds for each phone: the first phone syncs before the second has sent its last changes,
  // and gets them only in its next round.
  for (const room of [...rooms, ...rooms]) {
    await expect.poll(() => room.evaluate(async () => (await window.BexaroPlatform?.syncNow())?.ok)).toBe(true);
  }
  for (const room of rooms) {
    // What was deleted stays in its place until somebody comes back.
    await enterMemory(room);
    // Checks the account's half and the phone's half. A list of texts must match in number and
    // order, so one leftover or double entry fails.
    for (const half of ['#memoryServer .list-row b', '#memoryList .list-row b']) {
      await expect(room.locator(half)).toHaveText(['أسكن في إربد']);
    }
  }
});

async function openMemory(on: BrowserContext): Promise<Page> {
  const app = await openApp(on);
  await enterMemory(app);
  return app;
}

async function enterMemory(app: Page): Promise<void> {
  await goTo(app, 'بيت بكسارو');
  await app.getByRole('button', { name: 'غرفة الذاكرة' }).click();
}

async function add(room: Page, text: string): Promise<void> {
  await room.locator('#memoryText').fill(text);
  await room.locator('#memoryAdd').click();
  // Waits until the account's half shows the text, so that what follows does not overtake the
  // adding.
  await expect(room.locator('#memoryServer')).toContainText(text);
}

/** Taps something in the menu of the conversation. */
async function choose(app: Page, action: string): Promise<void> {
  await goTo(app, 'محادثاتي');
  await app.getByRole('button', { name: 'إجراءات المحادثة: خطة السفر' }).click();
  await app.getByRole('button', { name: action }).click();
}

/** Switches the language or the theme, and tells the account. */
async function switchTo(app: Page, look: { lang?: 'ar' | 'en'; theme?: 'dark' | 'light' }): Promise<void> {
  // The undefined at the end keeps the whole state from being sent back out of the page.
  await app.evaluate((next) => Object.assign(window.BexaroStore.state, next) && undefined, look);
  await expect.poll(() => app.evaluate(async () => (await window.BexaroPlatform?.syncNow())?.ok)).toBe(true);
  await expect.poll(() => waiting(app)).toBe(0);
}

/** What the phone still has to send, and the messages that are not answered yet. */
function waiting(app: Page): Promise<number> {
  return app.evaluate(() => {
    const { collectSyncChanges, visibleConversations } = window.BexaroStore;
    // A message under way counts too: its answer will change the conversation once more, even when
    // no change is left to send.
    const unanswered = visibleConversations().flatMap(({ messages }) => messages.filter(({ underWay }) => underWay));
    return collectSyncChanges().changes.length + unanswered.length;
  });
}

/** What stands in the conversation that begins so. */
function messagesOf(app: Page, title: string) {
  // Gives undefined as long as no visible conversation has this title, which lets callers poll for
  // its arrival.
  return app.evaluate((name) => {
    const conversation = window.BexaroStore.visibleConversations().find((one) => one.title === name);
    return conversation?.messages.map(({ role, text, createdAt }) => ({ role, text, createdAt }));
  }, title);
}
