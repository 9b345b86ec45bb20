/*
 * Plays the same two rounds over a table of records, where a row tells how to make the record,
 * change it from elsewhere, edit it in the app, and what must then stand on the account.
 * `writeThere` plays the other phone with plain requests that share the first phone's session.
 * `onAccount` reads the record both for that write and for the final check, so the account is
 * judged and not the screen. The second round builds on what the first has left.
 */
import type { BrowserContext, Page } from 'playwright';
import { afterEach, beforeEach, test, vi } from 'vitest';
import { expect, goTo, look, openApp, openForm, send, signedInPhone } from './app';

/*
 * Two phones of one account change different parts of the same record. In the first round nothing is read before one of
 * them saves; in the second its form is half-written, and it lies in a pocket for two minutes, while the other writes.
 */

interface Shared {
  what: string;
  /** Where the account tells of it, and how it stands in the answer. */
  at: string;
  // biome-ignore lint/suspicious/noExplicitAny: each answer holds a record of its own.
  of: (reply: any) => any;
  /**
   * Posted before the app opens, so the app starts from a record that already exists.
   */
  made: object;
  /** How a phone sends it. But for `post`, it has an address of its own. */
  by: 'patch' | 'put' | 'post';
  /** What the other phone makes of it. */
  there: (round: number, now: { items: string[] }) => object;
  open: (app: Page) => Promise<void>;
  /**
   * Left out where the app's whole change is made in `save`.
   */
  write?: (app: Page, round: number) => Promise<void>;
  save: (app: Page, round: number) => Promise<void>;
  /**
   * Compared with `toMatchObject`, so a part of the record is enough, but it has to name fields of
   * both phones.
   */
  both: (round: number) => Record<string, unknown>;
}

const today = '2099-03-11';

// No day ends within the two minutes.
beforeEach(() => {
  // Just `Date` is faked, because polling in this process needs real timers.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${today}T08:00:00Z`) });
});
afterEach(() => {
  vi.useRealTimers();
});

const RECORDS: Shared[] = [
  {
    what: 'a goal',
    at: '/api/vorla/goals',
    of: ({ goals }) => goals[0],
    made: { title: 'المشي', category: 'health' },
    by: 'patch',
    there: (round) => ({ answers: { q1: `${round} كم` } }),
    open: (app) => app.getByRole('tab', { name: 'الأهداف' }).click(),
    async save(app) {
      await press(app, 'التقدم +10: المشي');
      await press(app, 'التقدم +10: المشي');
    },
    // Two taps of +10 a round add up to 20 after the first round and 40 after the second.
    both: (round) => ({ answers: { q1: `${round} كم` }, progress: 20 * round }),
  },
  {
    what: 'a task',
    at: '/api/vorla/user-tasks',
    of: ({ tasks }) => tasks[0],
    made: { title: 'الفاتورة', date: '', note: '', clientId: 'c1' },
    by: 'patch',
    there: (round) => ({ note: `في البنك ${round}` }),
    open: (app) => goTo(app, 'مهامي'),
    async save(app, round) {
      // The button's name follows the state: round 1 ticks the task off and confirms it, round 2
      // opens it again, so `done` ends as false.
      await press(app, round === 1 ? 'تمت: الفاتورة' : 'أعد فتحها: الفاتورة');
      if (round === 1) await press(app, 'حفظ');
    },
    both: (round) => ({ note: `في البنك ${round}`, done: round === 1 }),
  },
  {
    what: 'the shopping profile',
    at: '/api/vorla/batch12a/shop-profile',
    of: ({ profile }) => profile,
    made: { sizes: ['M'], colors: [], styles: [], budget: 10, notes: '' },
    by: 'post',
    there: (round) => ({ notes: `حساسية ${round}` }),
    async open(app) {
      await app.getByRole('tab', { name: 'المزيد' }).click();
      await press(app, 'التسوق والبيت');
    },
    async write(app, round) {
      await press(app, 'احفظ ملفي');
      await app.locator('[name=shBudget]').fill(`${round}00`);
    },
    save: (app) => press(app, 'حفظ'),
    both: (round) => ({ sizes: ['M'], notes: `حساسية ${round}`, budget: 100 * round }),
  },
  {
    what: 'the work rules',
    at: '/api/vorla/attendance/policy',
    of: ({ policy }) => policy,
    made: { workStart: '08:00', workEnd: '16:00', graceMinutes: 15, policyText: '' },
    by: 'post',
    there: (round) => ({ graceMinutes: round, policyText: `الجمعة عطلة ${round}` }),
    async open(app) {
      await openRoom(app, 'سجل الدوام');
      await openForm(app, 'attPolicySaveBtn');
    },
    // The end of work becomes 17:00, then 18:00. Grace minutes and text belong to the other phone,
    // so a save that sent older values for them would fail the check.
    write: (app, round) => app.locator('#attPolicySaveBtnForm-workEnd').fill(`1${6 + round}:00`),
    save: (app) => press(app, 'احفظ السياسة'),
    both: (round) => ({ workEnd: `1${6 + round}:00`, graceMinutes: round, policyText: `الجمعة عطلة ${round}` }),
  },
  {
    what: 'an employee',
    at: '/api/vorla/attendance/employees',
    of: ({ employees }) => employees[0],
    made: { name: 'سامر' },
    by: 'put',
    there: (round) => ({ department: `الفرن ${round}` }),
    open: (app) => openRoom(app, 'سجل الدوام'),
    async write(app, round) {
      await press(app, 'تعديل: سامر');
      await app.locator('#attEmpAddBtnForm-job').fill(`خباز ${round}`);
    },
    save: (app) => press(app, 'احفظ بيانات الموظف'),
    both: (round) => ({ department: `الفرن ${round}`, job: `خباز ${round}` }),
  },
  {
    what: 'the day plan',
    at: `/api/vorla/batch11a/day-plan?day=${today}`,
    of: ({ plan }) => plan,
    made: { day: today, items: [] },
    by: 'post',
    // Appends to the list that the account holds now, so the items of the round before are sent
    // along.
    there: (round, { items }) => ({ day: today, items: [...items, `الطبيب ${round}`] }),
    async open(app) {
      await openRoom(app, 'الحياة اليومية');
      await app.locator('#dayPlanFormOpen').click();
    },
    // It stands in its field, and is not added yet.
    write: (app, round) => app.locator('#dayPlanItem').fill(`الخبز ${round}`),
    save: (app) => press(app, 'احفظ خطة اليوم'),
    // Round 2 expects doctor 1, bread 1, doctor 2, bread 2. Arrays are matched in length and
    // order, so the other phone's item has to come first in its round, and nothing may stand
    // twice.
    both: (round) => ({ items: [1, 2].slice(0, round).flatMap((each) => [`الطبيب ${each}`, `الخبز ${each}`]) }),
  },
];

test.each(RECORDS)(
  'what two phones write of $what is whole on the account',
  async ({ open, write, save, both, ...shared }) => {
    const { phone } = await signedInPhone();
    expect(await phone.request.post(shared.at, { data: shared.made })).toBeOK();
    const app = await openApp(phone);
    await open(app);
    for (const round of [1, 2]) {
      await write?.(app, round);
      if (round === 1) await writeThere(phone, shared, round);
      else {
        await look(app, 'away');
        await app.clock.fastForward(120_000);
        await writeThere(phone, shared, round);
        // The wait is set up before the app comes back, or a quick answer could pass unnoticed.
        // Saving after it means that the newer record has reached the app while its form was
        // half-written.
        const isRead = app.waitForResponse((response) => response.url().endsWith(shared.at));
        await look(app, 'at it');
        await isRead;
      }
      await save(app, round);
      // Polled, since a press can return before its write has reached the account.
      await expect.poll(() => onAccount(phone, shared)).toMatchObject(both(round));
    }
  },
);

async function writeThere(phone: BrowserContext, shared: Pick<Shared, 'at' | 'of' | 'by' | 'there'>, round: number) {
  const { at, by, there } = shared;
  const now = await onAccount(phone, shared);
  // `post` goes to the address the record is read from; `patch` and `put` need its id as well,
  // which the read above supplies.
  const address = by === 'post' ? at : `${at}/${now.id}`;
  // The changes are laid over the whole current record, so this write does not itself drop what
  // the app saved in the round before.
  expect(await phone.request[by](address, { data: { ...now, ...there(round, now) } })).toBeOK();
}

async function onAccount(phone: BrowserContext, { at, of }: Pick<Shared, 'at' | 'of'>) {
  return of(await (await phone.request.get(at)).json());
}

function press(app: Page, name: string): Promise<void> {
  return app.getByRole('button', { name, exact: true }).click();
}

async function openRoom(app: Page, name: string): Promise<void> {
  await send(app, `افتح ${name}`);
  // Lets timers of the page that are due within a second fire, before the caller looks for the
  // room's buttons.
  await app.clock.runFor(1000);
}
