import { randomUUID } from 'node:crypto';
import fc from 'fast-check';
import type { BrowserContext, Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, phone, send } from './app';

/*
 * Two phones go from hand to hand among three people, who say and note the same again and again. Each must find in their
 * account what they made, and nothing else.
 */

interface Person {
  email: string;
  said: string[];
  tasks: string[];
  saved: number;
}

interface Phone {
  context: BrowserContext;
  app: Page;
  /** Who has signed in; a guest's words and tasks go to the next one who does. */
  user: Person | undefined;
  guest: Pick<Person, 'said' | 'tasks'>;
}

const PASSWORD = 'a good password';
const GOALS = '/api/vorla/savings/savings-goals';
interface Step {
  phone: 0 | 1;
  act: keyof typeof acts;
  /** Who gets the phone. */
  person: number;
  word: string;
}

const words = ['خبز', 'حليب'];
const step: fc.Arbitrary<Step> = fc.record({
  phone: fc.constantFrom(0 as const, 1 as const),
  act: fc.constantFrom('say', 'say', 'note', 'deposit', 'goOffline', 'leave', 'handOn'),
  person: fc.nat(2),
  word: fc.constantFrom(...words),
});

/** One of them uses both phones, without a network on the first, which then goes to somebody else. */
const bothPhones = [
  ...doing(0, 'handOn', 'deposit', 'goOffline', 'deposit', 'say', 'note'),
  ...doing(1, 'say', 'note', 'handOn', 'deposit', 'say', 'note'),
  { phone: 0, act: 'handOn', person: 1, word: '' } as const,
  ...doing(0, 'say', 'note'),
];

function doing(phone: 0 | 1, ...all: Step['act'][]): Step[] {
  return all.map((act) => ({ phone, act, person: 0, word: 'خبز' }));
}

test('of two phones and three people each finds at the end what they said, noted and saved', async () => {
  await fc.assert(
    fc.asyncProperty(fc.array(step, { minLength: 6, maxLength: 10 }), async (steps) => {
      const people = await Promise.all([register(), register(), register()]);
      const phones = await Promise.all([takeUp(0), takeUp(95_000)]);
      for (const { phone, act, person, word } of steps) await acts[act](phones[phone], people[person] as Person, word);
      // What waits on a phone goes out when its owner is back.
      for (const one of phones) {
        for (const person of people) {
          await signIn(one, person);
          await openSavings(one.app);
          await expect.poll(() => waiting(one.app)).toEqual([]);
        }
      }
      for (const { email, said, tasks, saved } of people) {
        expect(await findOf(email)).toEqual({ said: said.sort(), tasks: tasks.sort(), saved });
      }
    }),
    // RUNS=20 SEED=1 searches longer, and elsewhere.
    {
      numRuns: Number(process.env.RUNS ?? 2),
      seed: Number(process.env.SEED ?? 7),
      examples: [[bothPhones]],
      endOnFailure: true,
    },
  );
}, 600_000);

const acts = {
  async say({ app, user, guest }: Phone, _: Person, text: string) {
    const own = app.locator('#chatLog .msg.user');
    const before = await own.count();
    await send(app, text);
    await expect(own).toHaveCount(before + 1);
    (user ?? guest).said.push(text);
  },
  async note({ app, user, guest }: Phone, _: Person, title: string) {
    await goTo(app, 'مهامي');
    await tap(app, 'مهمة جديدة');
    await app.getByRole('textbox', { name: 'مهمة جديدة' }).fill(title);
    await tap(app, 'حفظ');
    await app.getByRole('button', { name: 'رجوع' }).click();
    (user ?? guest).tasks.push(title);
  },
  async deposit(one: Phone) {
    if (!one.user) return;
    const { app } = one;
    await openSavings(app);
    const add = app.getByRole('button', { name: 'أضف مبلغاً مدخراً' });
    if (!(await add.count())) return;
    await add.click();
    await app.getByLabel('المبلغ الذي ادخرته').fill('5');
    // Were its answer lost, only the user would know what became of the amount.
    const isOnline = await app.evaluate(() => navigator.onLine);
    await Promise.all([isOnline && app.waitForResponse(/deposit$/), tap(app, 'حفظ')]);
    one.user.saved += 5;
  },
  async goOffline({ context }: Phone) {
    await context.setOffline(true);
  },
  async leave(one: Phone) {
    await goOnline(one);
    if (one.user) await signOut(one);
  },
  handOn: signIn,
};

async function register(): Promise<Person> {
  const email = `${randomUUID()}@example.com`;
  const { request } = await phone();
  const account = { name: 'Salma', email, password: PASSWORD, businessName: 'Bakery' };
  expect(await request.post('/api/auth/register', { data: account })).toBeOK();
  expect(await request.post(GOALS, { data: { title: 'عمرة', targetAmount: 1000 } })).toBeOK();
  return { email, said: [], tasks: [], saved: 0 };
}

/** A phone whose clock is ahead by so much. */
async function takeUp(ahead: number): Promise<Phone> {
  const context = await phone({ seenLogin: true });
  const app = await openApp(context);
  await app.clock.fastForward(ahead);
  return { context, app, user: undefined, guest: { said: [], tasks: [] } };
}

/** The one before has not signed out: the session has ended, and what did not reach the account yet waits here. */
async function signIn(one: Phone, person: Person): Promise<void> {
  const { context, app, user, guest } = one;
  await goOnline(one);
  if (user === person) return;
  await context.request.post('/api/auth/logout', { data: {} });
  await app.evaluate(([email, password]) => window.BexaroPlatform?.login(email, password), [
    person.email,
    PASSWORD,
  ] as const);
  await expect(app.getByRole('textbox', { name: 'رسالة' })).toBeVisible();
  one.user = person;
  person.said.push(...guest.said.splice(0));
  person.tasks.push(...guest.tasks.splice(0));
}

/** Where the app says that something would be lost, its user stays. */
async function signOut(one: Phone): Promise<void> {
  const { app } = one;
  await goTo(app, 'بيت بكسارو');
  await app.getByRole('main').getByRole('button', { name: 'الحساب' }).first().click();
  await app.locator('#logout').click();
  const stay = app.getByRole('dialog').getByRole('button', { name: 'إلغاء' });
  const asGuest = app.getByRole('button', { name: 'المتابعة كضيف' });
  await expect(stay.or(asGuest)).toBeVisible();
  if (await stay.count()) {
    await stay.click();
    return;
  }
  await asGuest.click();
  one.user = undefined;
  // The wiped phone would show its tour again.
  await app.evaluate(() => {
    window.BexaroStore.state.tourSeenLocal = true;
    window.BexaroStore.save();
  });
}

async function goOnline(one: Phone): Promise<void> {
  await one.context.setOffline(false);
  await restart(one);
}

async function restart({ app }: Phone): Promise<void> {
  await app.reload();
  await app.clock.runFor(3600);
}

async function openSavings(app: Page): Promise<void> {
  await app.getByRole('tab', { name: 'المحادثة' }).click();
  await app.getByRole('tab', { name: 'المزيد' }).click();
  await tap(app, 'التوفير');
  await app.getByRole('tab', { name: 'الادخار' }).click();
  await app.waitForTimeout(500);
}

function tap(app: Page, name: string): Promise<void> {
  return app.getByRole('button', { name, exact: true }).click();
}

/** What the phone has still to send after a sync round, beside it too, and the messages that are not answered yet. */
function waiting(app: Page): Promise<unknown[]> {
  return app.evaluate(async () => {
    await window.BexaroPlatform?.syncNow();
    const { collectSyncChanges, visibleConversations, state } = window.BexaroStore;
    const messages = visibleConversations().flatMap((conversation) => conversation.messages);
    const unanswered = messages.filter(({ underWay, status }) => underWay || status === 'waiting');
    const owing = state.savingsGoals.filter((goal) => 'owed' in goal && goal.owed);
    return [...collectSyncChanges().changes, ...unanswered, ...owing];
  });
}

/** What somebody finds on a new phone, and in the account. */
async function findOf(email: string) {
  const context = await phone({ seenLogin: true });
  expect(await context.request.post('/api/auth/login', { data: { email, password: PASSWORD } })).toBeOK();
  const app = await openApp(context);
  await expect.poll(() => app.evaluate(() => window.BexaroStore.state.sync.lastPullAt)).not.toBe('');
  const { goals } = await (await context.request.get(GOALS)).json();
  const found = await app.evaluate(() => ({
    said: window.BexaroStore.visibleConversations().flatMap(({ messages }) =>
      messages.filter(({ role }) => role === 'user').map(({ text }) => text),
    ),
    tasks: window.BexaroStore.state.tasks.map(({ title }) => title),
  }));
  await context.close();
  return { said: found.said.sort(), tasks: found.tasks.sort(), saved: goals[0].savedAmount };
}
