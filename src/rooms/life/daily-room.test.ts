import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Answer, fakeHost, lateAnswer } from '../../platform/fake-host';
import { readAgain, readAnew } from '../../shell/kit/account/opening-reads';
import { t } from '../../shell/kit/language';
import { openRoom } from '../../shell/rooms';
import { redrawScreen } from '../../shell/screens';
import { noteAccountChange } from '../../store/account';
import { putTypedBack } from '../../store/kept-typed';
import { replaceState, state } from '../../store/live-state';
import { storedText } from '../../store/own-texts';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import './daily-room';
import { settled } from '../../testing/settled';
import { isHomemaker } from './homemaker-summary';
import { billLine } from './household-bills';
import { categoryLine, summaryLine } from './household-budget';

const PLAN = 'GET /api/vorla/batch11a/day-plan?day=2026-03-01';
const SAVE_PLAN = 'POST /api/vorla/batch11a/day-plan';
const MEALS = 'POST /api/vorla/batch11a/meals';
const HABITS = 'POST /api/vorla/batch11a/habits';
const UPLOAD = 'POST /api/vorla/files?name=soup.png';
const ORDERS = 'GET /api/vorla/household-orders';
const STATUS = 'PATCH /api/vorla/household-orders/1';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-01T20:59:59Z') });
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
});

afterEach(() => {
  vi.useRealTimers();
});

const place = (id: string) => document.getElementById(id) as HTMLElement;
const rowsOf = (id: string) => [...place(id).querySelectorAll('.list-row b')].map((row) => row.textContent?.trim());
const toasted = () => document.querySelector('#toast span')?.textContent;

async function open(answers: Record<string, (Answer | Promise<Answer>)[]>) {
  const sent = fakeHost(answers);
  openRoom('daily');
  await settled();
  return (to: string) => sent.filter((request) => request.to === to).map(({ body }) => JSON.parse(body ?? 'null'));
}

function type(id: string, text: string): void {
  (place(id) as HTMLInputElement).value = text;
  place(id).dispatchEvent(new Event('input', { bubbles: true }));
}

function addToPlan(text: string): void {
  type('dayPlanItem', text);
  place('dayPlanAddItemBtn').click();
}

test('where every card could not be read, one tap reads them all again', async () => {
  const askedAtFirst = fakeHost({});
  openRoom('daily');
  await settled();
  const asked = fakeHost({ [ORDERS]: [{ body: { orders: [{ id: 1, name: 'كرسي', status: 'placed' }] } }] });
  place('roomBody').querySelector<HTMLElement>('.way-on button')?.click();
  await settled();
  const addresses = (requests: typeof asked) => requests.map(({ to }) => to).sort();
  expect(addresses(asked)).toEqual(addresses(askedAtFirst));
  expect(rowsOf('hoList')).toEqual(['كرسي']);
});

test('what is added before the stored plan has come joins it, and goes out under the day of that plan', async () => {
  const late = lateAnswer();
  const sentTo = await open({ [PLAN]: [500, late.promise], [SAVE_PLAN]: [{ body: {} }] });
  expect(place('dayPlanItemsList').textContent).toContain('تعذّر تحميل خطة اليوم');
  addToPlan('خبز');
  place('dayPlanSaveBtn').click();
  await settled();
  expect(sentTo(SAVE_PLAN)).toEqual([]);
  vi.setSystemTime('2026-03-01T21:00:00Z');
  late.resolve({ body: { plan: { items: ['اجتماع'] } } });
  await settled();
  expect(sentTo(SAVE_PLAN)).toEqual([{ day: '2026-03-01', items: ['اجتماع', 'خبز'] }]);
  expect(toasted()).toBe('حُفظت خطة اليوم');
});

test('saving keeps what another phone has added since, and takes along what stands in the field', async () => {
  const lists = [['اجتماع'], ['اجتماع', 'طبيب الأسنان']];
  const sentTo = await open({
    [PLAN]: lists.map((items) => ({ body: { plan: { items } } })),
    [SAVE_PLAN]: [{ body: {} }],
  });
  type('dayPlanItem', 'خبز');
  place('dayPlanSaveBtn').click();
  await settled();
  expect(sentTo(SAVE_PLAN)).toMatchObject([{ items: ['اجتماع', 'طبيب الأسنان', 'خبز'] }]);
});

test('what is to be done twice a day is saved twice', async () => {
  const sentTo = await open({
    [PLAN]: [{ body: { plan: { items: ['دواء الضغط', 'اجتماع'] } } }],
    [SAVE_PLAN]: [{ body: {} }],
  });
  addToPlan('دواء الضغط');
  place('dayPlanSaveBtn').click();
  await settled();
  expect(sentTo(SAVE_PLAN)).toMatchObject([{ items: ['دواء الضغط', 'اجتماع', 'دواء الضغط'] }]);
});

test('of what is to be done twice a day one may be deleted, and no row moves', async () => {
  await open({ [PLAN]: [{ body: { plan: { items: ['دواء الضغط', 'خبز', 'اجتماع', 'دواء الضغط'] } } }] });
  for (const row of [1, 0]) place('dayPlanItemsList').querySelectorAll<HTMLElement>('.controls button')[row]?.click();
  for (let times = 0; times < 5; times++) redrawScreen();
  const deleted = ['دواء الضغط', 'خبز'].map((text) => `${text} ${t('rowDeleted')}`);
  expect(rowsOf('dayPlanItemsList')).toEqual([...deleted, 'اجتماع', 'دواء الضغط']);
});

test('what is deleted after it was saved, or beside its twin, is gone with the next save', async () => {
  const lists = [
    ['دواء', 'مشي', 'دواء'],
    ['دواء', 'مشي', 'دواء'],
    ['دواء', 'مشي', 'دواء', 'خبز'],
  ];
  const sentTo = await open({
    [PLAN]: lists.map((items) => ({ body: { plan: { items } } })),
    [SAVE_PLAN]: [{ body: {} }, { body: {} }],
  });
  addToPlan('خبز');
  place('dayPlanSaveBtn').click();
  await settled();
  for (const row of [3, 2]) place('dayPlanItemsList').querySelectorAll<HTMLElement>('.controls button')[row]?.click();
  place('dayPlanSaveBtn').click();
  await settled();
  expect(sentTo(SAVE_PLAN)).toMatchObject([{ items: lists[2] }, { items: ['دواء', 'مشي'] }]);
});

test('an item deleted by mistake and typed again is saved', async () => {
  const sentTo = await open({
    [PLAN]: [{ body: { plan: { items: ['خبز', 'اجتماع'] } } }],
    [SAVE_PLAN]: [{ body: {} }],
  });
  place('dayPlanItemsList').querySelector<HTMLElement>('button')?.click();
  addToPlan('خبز');
  place('dayPlanSaveBtn').click();
  await settled();
  expect(sentTo(SAVE_PLAN)).toMatchObject([{ items: ['اجتماع', 'خبز'] }]);
  expect(rowsOf('dayPlanItemsList')).toEqual([`خبز ${t('rowDeleted')}`, 'اجتماع', 'خبز']);
});

test.each([
  ['habits', { habit: 'التدخين', reasons: ['الصحة'], steps: ['علكة', 'مشي'] }, ['• الصحة', '', '1. علكة', '2. مشي']],
  ['imports', { title: 'ما يعرفه عني', content: 'أسكن في إربد\nأعمل خبازا' }, ['أسكن في إربد', 'أعمل خبازا']],
])('a tap on one of the %s shows what was written there', async (list, record, lines) => {
  await open({ [`GET /api/vorla/batch11a/${list}`]: [{ body: { [list]: [{ id: 1, ...record }] } }] });
  place(`${list}List`).querySelector<HTMLElement>('.row-open')?.click();
  expect([...document.querySelectorAll('.modal .info > *')].map(({ textContent }) => textContent)).toEqual(lines);
});

test('a room left open over the end of a month shows the new day, with what was added and not saved', async () => {
  vi.setSystemTime('2026-03-31T20:59:59Z');
  const plan = (day: string) => `GET /api/vorla/batch11a/day-plan?day=${day}`;
  await open({
    [plan('2026-03-31')]: [{ body: { plan: { items: ['أمس'] } } }],
    [plan('2026-04-01')]: [{ body: { plan: { items: ['اليوم'] } } }],
  });
  addToPlan('خبز');
  vi.setSystemTime('2026-03-31T21:00:00Z');
  readAnew();
  await settled();
  expect(rowsOf('dayPlanItemsList')).toEqual(['اليوم', 'خبز']);
  expect(place('roomBody').textContent).toContain('04/2026');
});

test('sums stand under their own month where the new one can’t be read', async () => {
  vi.setSystemTime('2026-03-31T20:59:59Z');
  const budget = (month: string) => `GET /api/vorla/household-budget?month=${month}`;
  await open({ [budget('2026-03')]: [{ body: { summary: null, expenses: [] } }], [budget('2026-04')]: [500] });
  vi.setSystemTime('2026-03-31T21:00:00Z');
  readAnew();
  await settled();
  expect(place('roomBody').textContent).toContain('الشهر: 03/2026');
});

test('the day of a saved expense is that of the next one, but neither over midnight nor in a room that is opened anew', async () => {
  await open({ 'POST /api/vorla/household-budget/expenses': Array(3).fill({ body: {} }) });
  const day = () => (place('hbAddExpenseForm-date') as HTMLInputElement).value;
  const saveFor = async (date: string) => {
    type('hbAddExpenseForm-date', date);
    type('hbAddExpenseForm-category', 'نقل');
    type('hbAddExpenseForm-amount', '2');
    place('hbAddExpense').click();
    await vi.waitFor(() => expect(toasted()).toBe('تم الحفظ'));
    await settled();
  };
  await saveFor('2026-03-01');
  vi.setSystemTime('2026-03-01T21:00:00Z');
  redrawScreen();
  readAnew();
  expect(day()).toBe('2026-03-02');

  await saveFor('2026-02-27');
  redrawScreen();
  readAgain();
  expect(day()).toBe('2026-02-27');
  openRoom('daily');
  await settled();
  expect(day()).toBe('2026-03-02');

  await saveFor('2026-03-02');
  type('hbAddExpenseForm-category', 'خبز');
  vi.setSystemTime('2026-03-02T21:00:00Z');
  redrawScreen();
  readAnew();
  expect(day()).toBe('2026-03-03');

  // Whoever has begun the next one has seen the day.
  type('hbAddExpenseForm-category', 'أكل');
  type('hbAddExpenseForm-date', '2026-02-26');
  readAnew();
  expect(day()).toBe('2026-02-26');
});

test('an expense of another month is told with it, and can be deleted until the room is opened again', async () => {
  const expense = { id: 7, date: '2026-02-28', category: 'نقل', amount: 2, note: '' };
  const budget = (...expenses: object[]) => ({ body: { summary: null, expenses } });
  const BUDGET = 'GET /api/vorla/household-budget?month=';
  const older = { ...expense, id: 6, category: 'أكل' };
  const sentTo = await open({
    [`${BUDGET}2026-03`]: [budget()],
    [`${BUDGET}2026-02`]: [budget(expense, older), budget(older)],
    'POST /api/vorla/household-budget/expenses': [{ body: { expense } }],
    'DELETE /api/vorla/household-budget/expenses/7': [{ body: {} }],
  });
  for (const name of ['date', 'category', 'amount'] as const) type(`hbAddExpenseForm-${name}`, String(expense[name]));
  place('hbAddExpense').click();
  await vi.waitFor(() => expect(rowsOf('hbExpenses')).toEqual(['نقل — 2']));
  expect(toasted()).toBe('حُفظ في شهر 02/2026');
  place('hbExpenses').querySelector<HTMLElement>('[aria-label^="حذف"]')?.click();
  await vi.waitFor(() => expect(sentTo('DELETE /api/vorla/household-budget/expenses/7')).toHaveLength(1));
  openRoom('daily');
  await vi.waitFor(() => expect(rowsOf('hbExpenses')).toEqual([]));
});

test('a plan that can’t be read is not replaced', async () => {
  const sentTo = await open({ [PLAN]: [500] });
  addToPlan('خبز');
  place('dayPlanSaveBtn').click();
  await settled();
  expect([sentTo(SAVE_PLAN), rowsOf('dayPlanItemsList')]).toEqual([[], ['خبز']]);
  expect(toasted()).toContain('تعذّر حفظ خطة اليوم');
});

function attachPhoto(form = 'mealsSaveBtnForm'): void {
  const photo = new File([new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])], 'soup.png', {
    type: 'image/png',
  });
  const picked = new DataTransfer();
  picked.items.add(photo);
  const input = document.querySelector<HTMLInputElement>(`#${form} [type=file]`) as HTMLInputElement;
  input.files = picked.files;
  input.dispatchEvent(new Event('change'));
}

test('a meal waits for its photo, and the next one goes without', async () => {
  const uploaded = lateAnswer();
  const sentTo = await open({ [UPLOAD]: [uploaded.promise], [MEALS]: [{ body: {} }] });
  attachPhoto();
  type('mealsSaveBtnForm-name', 'شوربة');
  place('mealsSaveBtn').click();
  await settled();
  expect(sentTo(MEALS)).toEqual([]);
  uploaded.resolve({ body: { file: { id: 'f1' } } });
  await vi.waitFor(() => expect(toasted()).toBe('حُفظت الوجبة'));
  await vi.waitFor(() => expect(place('mealsSaveBtn').ariaDisabled).toBe('false'));
  type('mealsSaveBtnForm-name', 'تفاح');
  place('mealsSaveBtn').click();
  const day = '2026-03-01';
  const saved = [
    { name: 'شوربة', day, photoFileId: 'f1' },
    { name: 'تفاح', day },
  ];
  await vi.waitFor(() => expect(sentTo(MEALS)).toEqual(saved));
});

test.each([
  ['تعذّر إرفاق الملف', 500],
  ['تعذّر إرفاق الملف — الصورة أكبر من الحد', { status: 413, body: { error: 'الصورة أكبر من الحد' } }],
])('a photo that does not arrive is told as "%s", and its meal is not saved without it', async (told, answer) => {
  const uploaded = lateAnswer();
  const sentTo = await open({ [UPLOAD]: [uploaded.promise], [MEALS]: [{ body: {} }] });
  attachPhoto();
  type('mealsSaveBtnForm-name', 'شوربة');
  place('mealsSaveBtn').click();
  uploaded.resolve(answer);
  await vi.waitFor(() => expect(toasted()).toBe(told));
  await settled();
  expect(toasted()).toBe(told);
  expect(sentTo(MEALS)).toEqual([]);
});

test('imported knowledge without a title is known by its first line, or by its file', async () => {
  const imports = [
    { id: 1, status: 'pending', content: 'أسكن في إربد\nأعمل خبازا' },
    { id: 2, status: 'pending', fileId: 'f1' },
  ];
  const IMPORTS = 'POST /api/vorla/batch11a/imports';
  const sentTo = await open({
    'GET /api/vorla/batch11a/imports': [{ body: { imports } }],
    [UPLOAD]: [{ body: { file: { id: 'f1' } } }],
    [IMPORTS]: [{ body: {} }],
  });
  expect(rowsOf('importsList')).toEqual(['أسكن في إربد', 'معلومات مستوردة']);
  attachPhoto('importSaveBtnForm');
  place('importSaveBtn').click();
  await vi.waitFor(() => expect(sentTo(IMPORTS)).toMatchObject([{ title: 'soup.png', fileId: 'f1' }]));
});

test('what is typed is still there after another room, unless it was saved meanwhile', async () => {
  const saving = lateAnswer();
  await open({ 'POST /api/vorla/household-shopping': [saving.promise] });
  type('importSaveBtnForm-content', 'ملاحظات طويلة');
  type('hsAddBtnForm-name', 'خبز');
  place('hsAddBtn').click();
  openRoom('usage');
  saving.resolve({ body: {} });
  await settled();
  openRoom('daily');
  await settled();
  const shown = ['importSaveBtnForm-content', 'hsAddBtnForm-name', 'hsAddBtnForm-qty'];
  expect(shown.map((id) => (place(id) as HTMLInputElement).value)).toEqual(['ملاحظات طويلة', '', '1']);
});

test('a form opens at its button and closes with the room, unless something unsaved stands in it', async () => {
  await open({ 'POST /api/vorla/household-budget/expenses': [{ body: {} }] });
  const isOpen = () => ['mealsSaveBtnForm', 'hbAddExpenseForm', 'dayPlanForm'].map((id) => !place(id).hidden);
  expect(isOpen()).toEqual([false, false, false]);
  for (const form of ['dayPlanForm', 'hbAddExpenseForm', 'mealsSaveBtnForm']) place(`${form}Open`).click();
  expect([isOpen(), document.activeElement?.id]).toEqual([[true, true, true], 'mealsSaveBtnForm-name']);
  type('mealsSaveBtnForm-name', 'شوربة');
  type('hbAddExpenseForm-category', 'نقل');
  type('hbAddExpenseForm-amount', '2');
  place('hbAddExpense').click();
  await vi.waitFor(() => expect(toasted()).toBe('تم الحفظ'));
  await settled();
  openRoom('usage');
  openRoom('daily');
  expect(isOpen()).toEqual([true, false, false]);
  await settled();
  // What helps with the next entry is still there.
  expect((place('hbAddExpenseForm-amount') as HTMLInputElement).value).toBe('2');
});

test('what waits in the room reaches nobody else, and is there again for who wrote it', async () => {
  const uploaded = lateAnswer();
  const sentTo = await open({ [UPLOAD]: [uploaded.promise], [MEALS]: [{ body: {} }], [PLAN]: [500] });
  addToPlan('سر');
  type('habitSaveBtnForm-reasons', 'سبب');
  place('habitAddReasonBtn').click();
  attachPhoto();
  type('mealsSaveBtnForm-name', 'شوربة');
  place('mealsSaveBtn').click();
  const found = () => [
    rowsOf('dayPlanItemsList'),
    rowsOf('habitSaveBtnForm'),
    (place('mealsSaveBtnForm-name') as HTMLInputElement).value,
  ];
  signInAs('b@example.com');
  noteAccountChange('a@example.com', 'b@example.com');
  openRoom('daily');
  uploaded.resolve({ body: { file: { id: 'f1' } } });
  await settled();
  expect([sentTo(MEALS), ...found()]).toEqual([[], [], [], '']);
  signInAs('a@example.com');
  noteAccountChange('b@example.com', 'a@example.com');
  openRoom('daily');
  await settled();
  expect(found()).toEqual([['سر'], ['سبب'], 'شوربة']);
});

test('what is being saved stays on the device until it is answered, also the plan, a photo and a list of reasons', async () => {
  putTypedBack();
  const never = () => [lateAnswer().promise];
  await open({
    [PLAN]: [{ body: { plan: { items: [] } } }],
    [UPLOAD]: [{ body: { file: { id: 'f1' } } }],
    [SAVE_PLAN]: never(),
    [MEALS]: never(),
    [HABITS]: never(),
  });
  addToPlan('خبز');
  place('dayPlanSaveBtn').click();
  attachPhoto();
  type('mealsSaveBtnForm-name', 'شوربة');
  place('mealsSaveBtn').click();
  type('habitSaveBtnForm-reasons', 'سبب');
  place('habitAddReasonBtn').click();
  type('habitSaveBtnForm-habit', 'التدخين');
  place('habitSaveBtn').click();
  await vi.waitFor(() => {
    window.dispatchEvent(new Event('pagehide'));
    const kept = storedText('bexaro.vorla.typed.v1');
    for (const text of ['خبز', 'شوربة', 'f1', 'التدخين', 'سبب']) expect(kept).toContain(text);
  });
});

test('an order shows its stored status at first and after a refusal', async () => {
  const refusal = lateAnswer();
  const orders = [{ id: 1, name: 'LG', note: '', status: 'shipped' }];
  await open({ [ORDERS]: [{ body: { orders } }], [STATUS]: [refusal.promise] });
  const chooser = document.querySelector('#hoList select') as HTMLSelectElement;
  expect(chooser.value).toBe('shipped');
  chooser.value = 'delivered';
  chooser.dispatchEvent(new Event('change'));
  expect(chooser.value).toBe('delivered');
  refusal.resolve(400);
  await settled();
  expect(chooser.value).toBe('shipped');
});

test('the daily reminder of a habit is known here at once, and does not outlive it unnoticed', async () => {
  const [water, reminder] = [{ id: 1, name: 'الماء', kind: 'health', time: '08:00', note: '' }, '/api/automations'];
  const row = { id: 'r1', action: 'chat_reminder', kind: 'recurring', time: '08:00', note: 'الماء' };
  const sentTo = await open({
    'GET /api/vorla/health-habits': [{ body: { habits: [water] } }, { body: { habits: [] } }],
    'DELETE /api/vorla/health-habits/1': [{ body: {} }],
    [`POST ${reminder}`]: [{ body: { automation: row } }],
    [`GET ${reminder}`]: [{ body: { automations: [row, { ...row, id: 'r2', time: '09:00' }] } }],
    [`DELETE ${reminder}/r1`]: [{ body: {} }],
  });
  const [remind, drop] = document.querySelectorAll<HTMLElement>('#hhList .list-row button');
  remind?.click();
  await settled();
  expect(state.automations.map(({ id }) => id)).toEqual(['r1', 'r2']);
  drop?.click();
  await vi.waitFor(() => expect(toasted()).toContain('«الماء»'));
  document.querySelector<HTMLElement>('#toast button')?.click();
  await vi.waitFor(() => expect(toasted()).toBe('حُذفت الأتمتة'));
  expect(sentTo(`DELETE ${reminder}/r1`)).toHaveLength(1);
  expect(state.automations.map(({ id }) => id)).toEqual(['r2']);
});

test('a list that can’t be read again stays, below the word that it may be old', async () => {
  await open({ [ORDERS]: [{ body: { orders: [{ id: 1, name: 'LG', note: '', status: 'placed' }] } }, 500] });
  openRoom('daily');
  await settled();
  expect(place('hoList').textContent).toContain('تعذّر الوصول إلى طلبات البيت');
  expect(rowsOf('hoList')).toEqual(['LG']);
});

test.each([
  ['2026-03-01T20:59:59Z', '2026-03-01', '2026-03'],
  ['2026-03-01T21:00:00Z', '2026-03-02', '2026-03'],
  ['2026-01-31T21:30:00Z', '2026-02-01', '2026-02'],
])('at %s it is %s in Amman, also for a new expense and a new bill', async (now, day, month) => {
  vi.setSystemTime(now);
  await open({});
  expect([window.BexaroDaily.today(), window.BexaroDaily.budgetMonth()]).toEqual([day, month]);
  const dates = ['hbAddExpenseForm-date', 'blAddBtnForm-dueDate'].map((id) => (place(id) as HTMLInputElement).value);
  expect(dates).toEqual([day, day]);
});

test('only a clear no means that the mailbox is not linked, and old letters leave with the room', async () => {
  const letter = { title: 'عرض السعر', meta: 'Rania — 07:45' };
  await open({
    'POST /api/vorla/batch11a/inbox/preview': [{ body: { items: [letter] } }, { body: { connected: false } }],
  });
  const shown = async () => {
    place('inboxPreviewBtn').click();
    await settled();
    return place('roomBody').textContent;
  };
  expect(await shown()).toContain('عرض السعر');
  openRoom('usage');
  openRoom('daily');
  await settled();
  expect(place('roomBody').textContent).not.toContain('عرض السعر');
  expect(await shown()).toContain('البريد غير مربوط');
});

test('a letter stays where it is while others are decided on, and old decisions stay behind "Show more"', async () => {
  const decision = { sender: 'Rania', subject: 'عرض السعر', decision: 'mute' };
  const earlier = ['6', '5', '4', '3', '2', '1'].map((subject) => ({ sender: 'Omar', subject, decision: 'later' }));
  await open({
    'POST /api/vorla/batch11a/inbox/preview': [{ body: { items: [{ title: 'عرض السعر', meta: 'Rania — 07:45' }] } }],
    'POST /api/vorla/batch11a/inbox/decisions': [{ body: { decision } }],
    'GET /api/vorla/batch11a/inbox': [
      { body: { decisions: earlier, muted: [] } },
      { body: { decisions: [decision, ...earlier], muted: [{ id: 1, sender: 'Rania' }] } },
    ],
  });
  place('inboxPreviewBtn').click();
  await settled();
  const letterAt = () => place('inboxPreviewList').getBoundingClientRect().top;
  const before = letterAt();
  place('inboxPreviewList').querySelector<HTMLElement>('button:last-of-type')?.click();
  await settled();
  expect([rowsOf('inboxMutedList'), letterAt() - before]).toEqual([['Rania'], 0]);
  expect(rowsOf('inboxDecisionsList')).toEqual(['عرض السعر', '6', '5', '4', '3', '2']);
});

test('the muted senders keep their place when the last of them is deleted', async () => {
  await open({
    'GET /api/vorla/batch11a/inbox': [[{ id: 1, sender: 'Rania' }], []].map((muted) => ({
      body: { decisions: [], muted },
    })),
    'POST /api/vorla/batch11a/inbox/muted': [{ body: {} }],
  });
  place('inboxMutedList').querySelector('button')?.click();
  await settled();
  expect(rowsOf('inboxMutedList')).toEqual([`Rania ${t('rowDeleted')}`]);
});

test('a guest reads that the room needs an account, and asks the platform nothing', async () => {
  state.role = 'guest';
  const sent = fakeHost({});
  openRoom('daily');
  await settled();
  expect(place('roomBody').textContent).toContain('سجّل دخولك أولاً');
  expect(sent).toEqual([]);
});

test('what was bought folds below the rest when the room opens, and keeps its place until then', async () => {
  const [soap, bread, milk] = ['صابون', 'خبز', 'حليب'].map((name, id) => ({ id: id + 1, name, qty: 1, bought: !id }));
  const items = (...list: unknown[]) => ({ body: { items: list } });
  const boughtBread = items(soap, { ...bread, bought: true }, milk);
  const needSoap = items({ ...soap, bought: false }, { ...bread, bought: true }, milk);
  await open({
    'GET /api/vorla/household-shopping': [items(soap, bread, milk), boughtBread, needSoap, needSoap],
    'PATCH /api/vorla/household-shopping/2': [{ body: {} }],
    'PATCH /api/vorla/household-shopping/1': [{ body: {} }],
  });
  const tap = async (label: string) => {
    const buttons = [...place('hsList').querySelectorAll('button')];
    buttons.find(({ ariaLabel, textContent }) => (ariaLabel ?? textContent)?.trim() === label)?.click();
    await settled();
    return rowsOf('hsList');
  };
  expect(await tap('اشتريته: خبز')).toEqual(['خبز', 'حليب']);
  expect(await tap('عرض المزيد (1)')).toEqual(['خبز', 'حليب', 'صابون']);
  expect(await tap('لم أشترِه بعد: صابون')).toEqual(['خبز', 'حليب', 'صابون']);
  expect(await tap('عرض أقل')).toEqual(['صابون', 'خبز', 'حليب']);
  openRoom('usage');
  openRoom('daily');
  await settled();
  expect(rowsOf('hsList')).toEqual(['صابون', 'حليب']);
});

test('an order that has come, or will not, folds below the others', async () => {
  const orders = ['delivered', 'placed', 'cancelled', 'shipped'].map((status, id) => ({
    id: id + 1,
    name: status,
    status,
  }));
  await open({ [ORDERS]: [{ body: { orders } }] });
  expect(rowsOf('hoList')).toEqual(['placed', 'shipped']);
});

test.each([
  [{ paid: true, status: 'overdue', dueDate: '2026-03-01' }, 'مدفوعة'],
  [{ status: 'overdue', dueDate: '2026-03-01' }, 'متأخرة'],
  [{ status: 'soon', dueDate: '2026-03-01' }, 'استحقاقها قريب — تستحق في 01/03/2026'],
  [{ status: 'ok', dueDate: '2026-03-01' }, 'تستحق في 01/03/2026'],
  [{ dueDate: null }, 'غير مدفوعة'],
])('the bill %o reads %s', (bill, line) => {
  expect(billLine(bill as Parameters<typeof billLine>[0])).toBe(line);
});

test('the budget tells what remains only where something was planned', () => {
  const summary = { totalSpent: 120.5, totalBudgeted: 0, totalRemaining: 79.5, categories: [] };
  expect(summaryLine(summary)).toBe('إجمالي المصروف: 120.5');
  expect(summaryLine({ ...summary, totalBudgeted: 200 })).toBe('إجمالي المصروف: 120.5 · إجمالي المتبقي: 79.5');
  expect(categoryLine({ category: 'نقل', budgeted: null, spent: 30, remaining: null })).toBe(
    'نقل — الميزانية: — · المصروف: 30',
  );
});

test('the homemaker’s summary is read as well when the account tells the profession late', async () => {
  await open({ 'GET /api/vorla/housewife-summary': [{ body: { ok: true, tasksOpen: 3 } }] });
  state.profession = 'ربة منزل';
  redrawScreen();
  await vi.waitFor(() => expect(place('roomBody').textContent).toContain('3 مهام لم تُنجز بعد'));
});

test('the homemaker’s summary follows what is ticked off in the lists that it counts', async () => {
  state.profession = 'ربة منزل';
  await open({
    'GET /api/vorla/housewife-summary': [1, 0].map((shoppingLeft) => ({ body: { ok: true, shoppingLeft } })),
    'GET /api/vorla/household-shopping': [{ body: { items: [{ id: 1, name: 'خبز', qty: 1, bought: false }] } }],
    'PATCH /api/vorla/household-shopping/1': [{ body: {} }],
  });
  expect(place('roomBody').textContent).toContain('صنف تسوق واحد');
  place('hsList').querySelector('button')?.click();
  await settled();
  expect(place('roomBody').textContent).not.toContain('صنف تسوق واحد');
});

test.each([
  ['ربة المنزل', true],
  ['ربه البيت', true],
  ['ست بيت', true],
  ['a proud Homemaker', true],
  ['مدير منزل', false],
  ['مديرة بيت', false],
  [undefined, false],
])('whether %s runs a home: %s', (profession, answer) => {
  expect(isHomemaker(profession)).toBe(answer);
});
