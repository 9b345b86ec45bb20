import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import kinds from '../../../public/app/assets/skills/kinds.json';
import { catalogFile } from '../../../src/agent/skills/catalog-file';
import type { AvatarOutfitState } from '../../../src/platform/endpoints/assistant';
import type { CrosswordPuzzle, PodcastEpisode } from '../../../src/platform/endpoints/play';
import type { ProfessionStudy } from '../../../src/platform/endpoints/profession';
import { STARTER_WORDS } from './crossword-words';
import { openFeatures } from './test-requests';

/** A Wednesday. */
const NOON = '2024-05-08T12:00:00Z';

let as: ReturnType<typeof openFeatures>;
let ask: ReturnType<typeof as>;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(NOON) });
  as = openFeatures();
  ask = as('salma');
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('an account reaches no record of another, and no part of one', async () => {
  const { comparison } = await ask<Made<'comparison'>>('POST', '/api/vorla/savings/comparisons', { title: 'Fridge' });
  const { bill } = await ask<Made<'bill'>>('POST', '/api/vorla/household-bills', { name: 'Water', amount: 9 });
  const { item } = await ask<Made<'item'>>('POST', '/api/memory/items', { text: 'Prefers tea' });
  const other = as('omar');
  for (const [method, path] of [
    ['GET', `/api/vorla/savings/comparisons/${comparison.id}`],
    ['POST', `/api/vorla/savings/comparisons/${comparison.id}/options`],
    ['PATCH', `/api/vorla/savings/comparisons/${comparison.id}/review`],
    ['PATCH', `/api/vorla/household-bills/${bill.id}`],
    ['DELETE', `/api/memory/items/${item.id}`],
  ] as const) {
    await expect(other(method, path, { name: 'Cold', review: 'approved', paid: true })).rejects.toMatchObject({
      status: 404,
    });
  }
  expect(await other('GET', '/api/vorla/my-data')).toEqual({ ok: true, export: { account: expect.anything() } });
});

test('a day without the habit that is noted after midnight is the one that has just ended', async () => {
  const path = '/api/vorla/batch11a/habits';
  const { habit } = await ask<Made<'habit'>>('POST', path, { habit: 'Smoking' });
  const days = [];
  for (const moment of ['08T23:50', '10T00:30', '10T23:30']) {
    vi.setSystemTime(new Date(`2024-05-${moment}+03:00`));
    const day = `2024-05-${moment.slice(0, 2)}`;
    days.push(await ask('POST', `${path}/${habit.id}/checkin`, { day }));
  }
  expect(days).toMatchObject([1, 2, 3].map((checkinDays) => ({ habit: { checkinDays } })));
});

test('what is to do today is neither the summary itself nor a reminder missed on another day, but also one to come', async () => {
  const make = (fields: object) => ask('POST', '/api/automations', fields);
  await make({ action: 'morning_summary', time: '07:00' });
  await make({ action: 'chat_reminder', kind: 'once', runAt: '2024-05-10T13:00:00.000Z', note: 'Dentist' });
  await make({ action: 'chat_reminder', time: '08:00', note: 'Pill' });
  await make({ action: 'chat_reminder', kind: 'once', runAt: '2024-05-09T07:00:00.000Z', note: 'Birthday' });
  vi.setSystemTime('2024-05-10T08:00:00Z');
  const { sections } = await ask<{ sections: { todo: object } }>('GET', '/api/vorla/morning-summary');
  expect(sections.todo).toMatchObject({ items: [{ title: 'Pill' }, { title: 'Dentist', time: '16:00' }] });
});

test('a record names no file but the account’s own', async () => {
  const meal = { name: 'Lentils', day: '2024-05-08', photoFileId: 'another-one' };
  await expect(ask('POST', '/api/vorla/batch11a/meals', meal)).rejects.toMatchObject({ status: 404 });
});

test('the activity log cuts its days by the device’s clock', async () => {
  vi.setSystemTime('2024-05-07T22:30:00Z');
  await ask('POST', '/api/vorla/expert-appointments', { expertId: 'data', task: 'Count the loaves' });
  vi.setSystemTime(NOON);
  const log = async (query: string) => (await ask<{ total: number }>('GET', `/api/vorla/activity-log?${query}`)).total;
  expect(await log('filter=today&tzOffset=180')).toBe(1);
  expect(await log('filter=today&tzOffset=0')).toBe(0);
  expect(await log('filter=yesterday')).toBe(1);
  expect(await log('filter=all&limit=100')).toBe(1);
});

test('queued requests run in their order, and only those that may', async () => {
  const path = '/api/vorla/request-queue';
  const add = (command: string) => ask<Made<'item'>>('POST', path, { command, channel: 'chat' });
  const [blocked, first, second] = [
    await add('Keep my password 1234'),
    await add('Plan lunch'),
    await add('Plan dinner'),
  ];
  const claim = ({ item }: Made<'item'>) => ask('POST', `${path}/${item.id}/claim`, {});
  for (const early of [blocked, second]) await expect(claim(early)).rejects.toMatchObject({ status: 409 });
  await claim(first);
  await ask('POST', `${path}/${first.item.id}/complete`, { status: 'done', replyExcerpt: 'Soup' });
  await claim(second);
  expect(await ask('GET', path)).toMatchObject({
    queue: [{ status: 'blocked' }, { status: 'done', result: { replyExcerpt: 'Soup' } }, { status: 'running' }],
  });
});

test('a request whose run never came back may run again', async () => {
  const path = '/api/vorla/request-queue';
  const { item } = await ask<Made<'item'>>('POST', path, { command: 'Plan lunch', channel: 'chat' });
  await ask('POST', `${path}/${item.id}/claim`, {});
  vi.setSystemTime(Date.parse(NOON) + 4 * 60_000);
  expect(await ask('GET', path)).toMatchObject({ queue: [{ status: 'queued' }] });
});

test('a task that its device sends again stays one, and done', async () => {
  const task = { title: 'Swim', clientId: 't' };
  const first = await ask<Made<'task'>>('POST', '/api/vorla/user-tasks', task);
  const done = { done: true, doneAt: '2024-05-03' };
  await ask('PATCH', `/api/vorla/user-tasks/${first.task.id}`, done);
  await ask('POST', '/api/vorla/user-tasks', task);
  expect(await ask('GET', '/api/vorla/user-tasks')).toMatchObject({ tasks: [{ id: first.task.id, ...done }] });
});

test('a streak counts the days in a row on which a task was done, up to now', async () => {
  const doneOn = async (day: string) => {
    vi.setSystemTime(`${day}T09:00:00Z`);
    const { task } = await ask<Made<'task'>>('POST', '/api/vorla/user-tasks', { title: `Walk on ${day}` });
    await ask('PATCH', `/api/vorla/user-tasks/${task.id}`, { done: true });
  };
  for (const day of ['2024-05-03', '2024-05-05', '2024-05-06', '2024-05-07']) await doneOn(day);
  await ask('POST', '/api/vorla/user-tasks', { title: 'Swim' });
  const achievements = () => ask('GET', '/api/vorla/user-tasks/achievements');

  vi.setSystemTime(NOON);
  expect(await achievements()).toEqual({ ok: true, total: 5, done: 4, doneToday: 0, streakDays: 3 });
  await doneOn('2024-05-08');
  expect(await achievements()).toMatchObject({ doneToday: 1, streakDays: 4 });
  vi.setSystemTime('2024-05-10T09:00:00Z');
  expect(await achievements()).toMatchObject({ doneToday: 0, streakDays: 0 });
});

test('a budget keeps to its month and its categories', async () => {
  const budget = '/api/vorla/household-budget';
  expect(await ask('GET', budget)).toEqual({ ok: true, summary: null, expenses: [] });
  await ask('POST', `${budget}/budget`, { month: '2024-05', category: 'Food', amount: 100 });
  await ask('POST', `${budget}/budget`, { month: '2024-05', category: 'Food', amount: 200 });
  for (const [date, category, amount] of [
    ['2024-05-01', 'Food', 0.1],
    ['2024-05-31', 'Food', 0.2],
    ['2024-05-02', 'Gifts', 30],
    ['2024-05-03', 'هدية', 5],
    ['2024-05-04', 'الهديه', 6],
    ['2024-04-30', 'Food', 99],
  ]) {
    await ask('POST', `${budget}/expenses`, { date, category, amount });
  }
  expect(await ask('GET', `${budget}?month=2024-05`)).toMatchObject({
    summary: {
      totalSpent: 41.3,
      totalBudgeted: 200,
      totalRemaining: 158.7,
      categories: [
        { category: 'Food', budgeted: 200, spent: 0.3, remaining: 199.7 },
        { category: 'Gifts', budgeted: null, spent: 30, remaining: null },
        { category: 'هدية', budgeted: null, spent: 11, remaining: null },
      ],
    },
  });
});

test.each([
  ['2024-05-07', false, 'overdue'],
  ['2024-05-08', false, 'soon'],
  ['2024-05-15', false, 'soon'],
  ['2024-05-16', false, 'ok'],
  ['2024-05-07', true, 'ok'],
  [null, false, 'ok'],
])('a bill due on %s (paid: %s) is %s', async (dueDate, paid, status) => {
  const path = '/api/vorla/household-bills';
  const { bill } = await ask<Made<'bill'>>('POST', path, { name: 'Water', amount: 9, dueDate });
  await ask('PATCH', `${path}/${bill.id}`, { paid });
  const reply = await ask<{ bills: object[]; alerts: object[] }>('GET', path);
  expect(reply.bills).toMatchObject([{ status }]);
  expect(reply.alerts).toHaveLength(status === 'ok' ? 0 : 1);
  expect(await ask('GET', '/api/vorla/housewife-summary')).toMatchObject({ billsDue: status === 'ok' ? 0 : 1 });
});

test('the reminder of a child’s appointment comes at its time in Amman, and goes with it', async () => {
  const path = '/api/vorla/kids-appointments';
  const training = { childName: 'Lian', title: 'Boxing', date: '2024-05-08' };
  expect(await ask('POST', path, { ...training, time: '14:59' })).toMatchObject({ reminderCreated: false });
  const { appointment } = await ask<Made<'appointment'>>('POST', path, { ...training, time: '15:01' });
  const reminders = async () => (await ask<{ automations: object[] }>('GET', '/api/automations')).automations;
  expect(await reminders()).toMatchObject([{ kind: 'once', runAt: '2024-05-08T12:01:00.000Z' }]);
  await ask('DELETE', `${path}/${appointment.id}`);
  expect(await reminders()).toEqual([]);
});

test('attendance is measured by the policy, over working days that have come', async () => {
  const path = '/api/vorla/attendance';
  await ask('POST', `${path}/policy`, { workStart: '08:00', workEnd: '16:00', graceMinutes: 10 });
  const { employee } = await ask<Made<'employee'>>('POST', `${path}/employees`, { name: 'Omar', department: 'Shop' });
  const work = (date: string, checkIn?: string, checkOut?: string) =>
    ask('POST', `${path}/records`, { employeeId: employee.id, date, checkIn, checkOut });
  await work('2024-05-05', '08:10', '16:30');
  await work('2024-05-06', '08:25', '16:00');
  await work('2024-05-07', '08:00', '15:00');

  const week = await ask('GET', `${path}/reports/weekly?weekStart=2024-05-05`);
  const figures = { presentDays: 3, lateDays: 1, absentDays: 1, overtimeMinutes: 30 };
  expect(week).toMatchObject({ report: { perEmployee: [{ employee: { name: 'Omar' }, ...figures }] } });
  expect(await ask('GET', `${path}/analytics?from=2024-05-03&to=2024-05-31`)).toMatchObject({
    analytics: {
      perEmployee: [{ lateMinutes: 25, earlyDays: 1, earlyMinutes: 60, compliance: 25 }],
      perDepartment: [{ department: 'Shop', compliance: 25 }],
      deductions: [{ suggestedMinutes: 85 }],
    },
  });

  const absence = { employeeId: employee.id, date: '2024-05-08', kind: 'absence', reason: 'The card failed' };
  const { adjustment } = await ask<Made<'adjustment'>>('POST', `${path}/adjustments`, {
    ...absence,
    newCheckIn: '08:05',
  });
  const daily = () => ask('GET', `${path}/reports/daily?date=2024-05-08`);
  expect(await daily()).toMatchObject({ report: { counts: { present: 0, absent: 1 } } });
  await ask('POST', `${path}/adjustments/${adjustment.id}/approve`, {});
  expect(await daily()).toMatchObject({ report: { counts: { present: 1, absent: 0 }, rows: [{ status: 'present' }] } });
  await expect(ask('POST', `${path}/adjustments/${adjustment.id}/reject`, {})).rejects.toMatchObject({ status: 409 });

  await ask('DELETE', `${path}/employees/${employee.id}`);
  expect(await ask('GET', `${path}/records`)).toMatchObject({ records: [] });
});

test('nothing happens before the user’s word, and only what may be happens without it', async () => {
  const { appointment } = await ask<{ appointment: { approvalId: number } }>('POST', '/api/vorla/expert-appointments', {
    expertId: 'business',
    task: 'Plan the opening',
  });
  const approval = `/api/approvals/${appointment.approvalId}`;
  const cards = () => ask('GET', '/api/vorla/expert-cards');
  expect(await cards()).toMatchObject({ cards: [{ status: 'thinking', approvalStatus: 'pending' }] });
  await ask('POST', `${approval}/approve`, {});
  expect(await cards()).toMatchObject({ cards: [{ status: 'done' }] });
  await expect(ask('POST', `${approval}/reject`, {})).rejects.toMatchObject({ status: 409 });

  const always = (action: string) => ask('POST', '/api/approvals/prefs', { action });
  await expect(always('expert.appoint')).rejects.toMatchObject({ status: 403 });
  const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('abc'));
  const download = () =>
    ask<{ approvalId: number }>('POST', '/api/vorla/downloads/request', { url: 'http://platform.example/a.pdf' });
  const { approvalId } = await download();
  const approve = `/api/approvals/${approvalId}/approve`;
  await expect(ask('POST', approve, {})).rejects.toMatchObject({ status: 404 });
  expect(fetched).not.toHaveBeenCalled();
  await as('admin', 'admin')('POST', approve, {});
  const downloads = [{ filename: 'a.pdf', size: 3, downloadedAt: '2024-05-08 12:00 UTC' }];
  expect(await ask('GET', '/api/vorla/downloads')).toMatchObject({ downloads });
});

test('a skill is built after an administrator’s word, runs on a sample, and is installed after the user’s own', async () => {
  const admin = as('admin', 'admin');
  const request = (description: string, who = ask) =>
    who<Record<string, string>>('POST', '/api/skills/real/request', { description });
  const { approvalId, status } = await request('Count the words of my speech');
  expect(status).toBe('pending_approval');
  expect(await request('Count the words of my speech')).toMatchObject({ approvalId });
  await expect(ask('POST', `/api/approvals/${approvalId}/approve`)).rejects.toMatchObject({ status: 404 });
  await admin('POST', `/api/approvals/${approvalId}/approve`);

  const { skillKey } = await request('Count the words of my speech');
  expect(await ask('GET', `/api/skills/real/${skillKey}`)).toMatchObject({
    lifecycle: { status: 'tested' },
    sandboxReport: { output: { words: 10, sentences: 2 } },
  });
  const install = (key = skillKey, who = ask) =>
    who<{ approvalId: number }>('POST', `/api/skills/real/${key}/request-install`, {});
  const installation = (await install()).approvalId;
  // Asked again after a lost answer.
  expect((await install()).approvalId).toBe(installation);
  await ask('POST', `/api/approvals/${installation}/approve`);
  expect(await ask('GET', '/api/skills/')).toMatchObject({
    skills: [{ key: skillKey, status: 'activated', installedVersion: '1.0.0' }],
  });

  const sales = await request('Add up the sales of a CSV file', admin);
  expect(await admin('GET', `/api/skills/real/${sales.skillKey}`)).toMatchObject({
    sandboxReport: { output: { rows: 3, revenue: 28.7 } },
  });
  const { skillKey: failed, stage } = await request('Paint the kitchen in green', admin);
  expect(stage).toBe('failed');
  await expect(install(failed, admin)).rejects.toMatchObject({ status: 409 });
});

test('a definition of the app is installed only if it can be built', async () => {
  const install = (key: string) => ask<{ approvalId: number }>('POST', `/api/skills/${key}/install`);
  const { skills } = catalogFile(kinds, 0);
  const idOf = (wanted: string) => skills.find(({ kind }) => kind === wanted)?.id ?? '';
  const { approvalId } = await install(idOf('text-stats'));
  expect(await install(idOf('text-stats'))).toMatchObject({ approvalId });
  await expect(install(idOf('home-control'))).rejects.toMatchObject({ status: 409 });
  await expect(install('data-export')).rejects.toMatchObject({ status: 403 });
});

test('no reply holds a saved secret', async () => {
  const form = '/api/vorla/assistant/controls/connections/telegram';
  await ask('POST', form, { fields: { botToken: 'bot-token-1234', chatId: '77' } });
  await ask('POST', form, { fields: { botToken: '', chatId: '78' } });
  const replies = [
    await ask('GET', form),
    await ask('GET', '/api/connections'),
    await ask('GET', '/api/vorla/my-data'),
  ];
  expect(replies[1]).toMatchObject({
    providers: [{ connected: true, saved: { hint: '1234', fields: { chatId: '78' } } }],
  });
  expect(JSON.stringify(replies)).not.toContain('bot-token');
});

test('an administrator switches the language model, for everybody', async () => {
  const path = '/api/vorla/providers/model';
  await expect(ask('PATCH', path, { enabled: false })).rejects.toMatchObject({ status: 403 });
  expect(await as('admin', 'admin')('PATCH', path, { enabled: false })).toMatchObject({ provider: { enabled: false } });
  expect(await ask('GET', '/api/vorla/providers')).toMatchObject({ providers: [{ enabled: false }] });
});

test('mail and calendar are there from the moment the user allows it', async () => {
  const gather = () => ask('POST', '/api/vorla/batch11a/day-plan/gather', { day: '2024-05-08' });
  expect(await gather()).toMatchObject({
    gmail: { connected: false, items: [] },
    calendar: { connected: false, items: [] },
  });
  await ask('POST', '/api/google/connect', { need: 'gmail.read' });
  expect(await gather()).toMatchObject({ gmail: { connected: true }, calendar: { connected: false } });
  expect(await ask('GET', '/api/vorla/email-dashboard')).toMatchObject({ linked: true });
});

test('the day’s crossword stays, is judged on the platform, and tells no answer', async () => {
  const puzzle = () => ask<CrosswordPuzzle>('GET', '/api/vorla/play/crossword');
  const today = await puzzle();
  expect(today.available).toBe(true);
  await ask('POST', '/api/vorla/play/crossword/words', { word: 'شمس', definition: 'نجم النهار' });
  expect((await puzzle()).slots).toEqual(today.slots);

  const wordFor = new Map(STARTER_WORDS.map(({ word, definition }) => [definition, word]));
  const answers = Object.fromEntries(today.slots.map(({ id, clue }) => [id, wordFor.get(clue) ?? '']));
  const told = JSON.stringify(today).replaceAll(/"clue":"[^"]*"/g, '');
  expect(Object.values(answers).filter((word) => told.includes(word))).toEqual([]);
  const [first = ''] = Object.keys(answers);
  const check = (given: object) =>
    ask('POST', '/api/vorla/play/crossword/progress', { date: '2024-05-08', answers: given });
  expect(await check({ ...answers, [first]: ' ب' })).toMatchObject({
    total: today.slots.length,
    progress: { correct: { [first]: false }, solved: false },
  });
  expect((await puzzle()).progress?.filled[first]).toBe(' ب');
  // As most people type it.
  const typed = Object.entries(answers).map(([id, word]) => [id, word.replace(/[أإآ]/g, 'ا').replace(/ة$/, 'ه')]);
  expect(Object.values(answers).join()).toMatch(/[أإآة]/);
  expect(await check(Object.fromEntries(typed))).toMatchObject({ progress: { solved: true } });

  const days = ['2024-05-09', '2024-05-10', '2024-05-11'];
  const later = await Promise.all(
    days.map((day) => ask<CrosswordPuzzle>('GET', `/api/vorla/play/crossword?date=${day}`)),
  );
  const clues = [today, ...later].flatMap(({ slots }) => slots.map(({ clue }) => clue));
  expect(new Set(clues).size).toBe(clues.length);
});

test('an episode takes only a web address for its sound, and never goes back to an earlier state', async () => {
  const change = (body: object) => ask<{ episode: PodcastEpisode }>('POST', '/api/vorla/play/podcasts', body);
  await change({ action: 'createSeries', title: 'قصص' });
  const { episode } = await change({ action: 'addEpisode', seriesId: 1, title: 'الأولى', script: 'كان يا ما كان' });
  const ids = { seriesId: 1, episodeId: episode.id };
  const publish = { action: 'publishEpisode', ...ids };
  const verify = { action: 'verifyEpisode', ...ids };
  await expect(change(publish)).rejects.toMatchObject({ status: 409 });
  for (const step of [verify, publish, verify]) await change(step);
  const link = (audioUrl: string | null) => change({ action: 'setAudio', ...ids, audioUrl });
  expect((await link('https://example.com/a.mp3')).episode).toMatchObject({ status: 'published' });
  await expect(link('example.com/a.mp3')).rejects.toMatchObject({ status: 400 });
  expect((await link(null)).episode.audioUrl).toBeNull();
});

type Made<Item extends string> = Record<Item, { id: number }>;

test('what the avatar wears follows the weather, waits for the word of who proposed it, and shows to everybody', async () => {
  const outfit = () => ask<AvatarOutfitState>('GET', '/api/vorla/avatar-outfit');
  expect(await outfit()).toMatchObject({ status: 'unavailable', outfit: null, weather: { temperatureC: 23 } });
  await expect(ask('POST', '/api/vorla/avatar-outfit/propose')).rejects.toMatchObject({ status: 403 });
  const admin = as('admin', 'admin');
  const { approvalId } = await admin<AvatarOutfitState>('POST', '/api/vorla/avatar-outfit/propose');
  expect((await outfit()).status).toBe('proposed');
  await admin('POST', `/api/approvals/${approvalId}/approve`);
  expect(await outfit()).toMatchObject({ status: 'approved', outfit: { label: 'بدلة خفيفة بلا ربطة عنق' } });
});

test('a draft keeps its ticks through a correction, and a known trade needs no draft', async () => {
  const study = '/api/vorla/profession-study';
  const profession = (name: string) => ask('PATCH', '/api/auth/profile', { professions: [name] });
  await profession('Florist');
  const { items } = await ask<ProfessionStudy>('GET', study);
  await ask('POST', `${study}/progress`, { itemId: items[1]?.id, done: true });
  await ask('PATCH', study, { notes: '', items: ['Roses', items[1]?.en, 'Roses'] });
  expect(await ask('GET', study)).toMatchObject({ status: 'draft', progress: { done: [items[1]?.id], total: 2 } });
  for (const [name, matched] of [
    ['فني صيانة ثلاجات', 'fridgeRepair'],
    ['Salon owner', 'hairdresser'],
    ['تصليح موبايلات', 'mobileRepair'],
    ['كوافيره', 'hairdresser'],
    ['تصليح الموبايلات', 'mobileRepair'],
    ['محل خضار وفواكه', 'grocer'],
    ['صاحب فرن', 'baker'],
    ['فني غسالات', 'washingRepair'],
    ['تبريد وتكييف', 'acRepair'],
  ] as const) {
    await profession(name);
    expect(await ask('GET', study)).toMatchObject({ status: 'catalog', matched });
  }
});

test('an idea that was hidden in one place is hidden in the other', async () => {
  const [ideas, proactive] = ['/api/vorla/profession-ideas', '/api/vorla/proactive'];
  for (const [profession, hiddenIn, other, idea] of [
    ['Baker', proactive, ideas, 'bake-subscription'],
    ['Grocer', ideas, proactive, 'grocer-basket'],
  ] as const) {
    await ask('PATCH', '/api/auth/profile', { professions: [profession] });
    expect(JSON.stringify(await ask('GET', other))).toContain(idea);
    await ask('POST', `${hiddenIn}/dismiss`, { ideaId: idea, suggestionId: idea });
    expect(JSON.stringify(await ask('GET', other))).not.toContain(idea);
  }
});

test('of many dye mixes the newest five come first, and the others by name', async () => {
  const path = '/api/vorla/hair-tools/mixes';
  for (const name of 'hcbafedg') await ask('POST', path, { name, formula: '1:2' });
  const { mixes } = await ask<{ mixes: { name: string }[] }>('GET', path);
  expect(mixes.map(({ name }) => name).join('')).toBe('gdefabch');
});

test('a sender is muted by the decision, and a website copy waits at the approvals desk', async () => {
  const path = '/api/vorla/batch11a';
  const mute = { sender: 'Rania Haddad', subject: 'Re: offer', decision: 'mute' };
  for (const _ of ['once', 'again']) await ask('POST', `${path}/inbox/decisions`, mute);
  expect(await ask('GET', `${path}/inbox`)).toMatchObject({ muted: [{ sender: 'Rania Haddad' }] });
  await ask('POST', `${path}/site-copies`, { url: 'https://example.com', title: '' });
  expect(await ask('GET', '/api/approvals')).toMatchObject({
    pending: [{ action: 'skill.build', summary: 'https://example.com/' }],
  });
});

test('suggestions come from the profession’s words, open papers and what runs today in Amman', async () => {
  await ask('PATCH', '/api/auth/profile', { professions: ['معلمة رياضيات، في إربد'] });
  vi.setSystemTime('2024-05-08T09:00:00Z');
  for (const time of ['14:00', '18:30']) await ask('POST', '/api/automations', { action: 'refresh_guide', time });
  await ask('POST', '/api/automations', { action: 'refresh_guide', kind: 'once', runAt: '2024-05-08T21:30:00Z' });
  vi.setSystemTime(NOON);
  const { suggestions } = await ask<{ suggestions: { id: string; time?: string }[] }>('GET', '/api/vorla/proactive');
  expect(suggestions.map(({ id, time }) => time ?? id)).toEqual(['14:00', '18:30', 'teach-review']);
});

test('what two devices have carried out in one second is one run', async () => {
  vi.setSystemTime('2024-05-08T09:00:00Z');
  const daily = { action: 'refresh_guide', time: '14:00' };
  const { automation } = await ask<{ automation: { id: string } }>('POST', '/api/automations', daily);
  vi.setSystemTime(NOON);
  for (const _ of ['one', 'other']) await ask('POST', `/api/automations/${automation.id}/ran`, { status: 'ok' });
  expect(await ask('GET', '/api/automations')).toMatchObject({ automations: [{ runs: [{ status: 'ok' }] }] });
});

test('the digest keeps a notice once, though every start sends it', async () => {
  await ask('PATCH', '/api/vorla/quiet', { enabled: true });
  const notice = { kind: 'proactive', title: 'Plan the week' };
  for (let start = 0; start < 2; start++) await ask('POST', '/api/vorla/quiet/notify', notice);
  expect(await ask('GET', '/api/vorla/quiet/digest')).toMatchObject({ deferredCount: 1 });
});
