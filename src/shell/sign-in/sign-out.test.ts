import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../../store/account';
import { appendNote, newConversation, trashConversation } from '../../store/conversations';
import { libraryAdd, libraryWipe } from '../../store/file-library';
import { workspaces } from '../../store/labels';
import { recordEducationResult, saveEducationPlan } from '../../store/learning';
import { replaceState, state } from '../../store/live-state';
import { owned } from '../../store/owner';
import { appointment } from '../../store/records/appointments';
import { savingsBill } from '../../store/records/savings';
import { marketDraft, type ShopOutfit, shopOutfit } from '../../store/records/shop';
import { blankState } from '../../store/state-fields';
import { deleteForGood } from '../../store/trash';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { waitingTask } from '../../testing/waiting-records';
import { policies } from '../kit/account/account-rows';
import { collection } from '../kit/account/collection';
import { closeDialogs } from '../kit/dialog';
import { currentScreen, showScreen } from '../screens';
import { findOnlyHere, ownOnlyHere } from './only-here';
import { doLogout } from './sign-out';

const syncNow = vi.fn();
const logout = vi.fn();
const question = () => document.querySelector<HTMLElement>('.modal');
const agree = () => question()?.querySelector<HTMLElement>('.danger')?.click();

beforeEach(async () => {
  showPage();
  replaceState(blankState());
  await libraryWipe();
  signInAs('layan@example.com');
  showScreen('room');
  vi.resetAllMocks();
  // The object store has its own clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  syncNow.mockResolvedValue({ ok: true });
  logout.mockResolvedValue({ ok: true });
  window.BexaroPlatform = { syncNow, logout } as unknown as Window['BexaroPlatform'];
});

afterEach(() => {
  closeDialogs();
  vi.useRealTimers();
  delete window.BexaroPlatform;
});

test.each<[how: string, round: () => Promise<unknown>, rounds: number, ms: number]>([
  ['fails', () => Promise.reject(new Error('offline')), 1, 0],
  ['hangs', () => new Promise(() => {}), 1, 10_000],
  ['waits for another', () => Promise.resolve({ ok: false, reason: 'ALREADY_RUNNING' }), 50, 10_000],
])(
  'a last sync round that %s lets nobody wait for long, and what would be lost is named first',
  async (_, round, rounds, ms) => {
    waitingTask({ title: 'خبز' });
    deleteForGood(newConversation().id);
    syncNow.mockImplementation(round);
    const leaving = doLogout();
    await vi.advanceTimersByTimeAsync(Math.max(0, ms - 1));
    if (ms) expect(question()).toBeNull();
    await vi.advanceTimersByTimeAsync(1);
    await vi.waitFor(() => expect(question()?.textContent).toMatch(/مهامي\s*1\s*عمليات حذف لم تصل إلى حسابك\s*1/));
    expect(logout).not.toHaveBeenCalled();
    expect(syncNow).toHaveBeenCalledTimes(rounds);
    agree();
    await leaving;
    expect(logout).toHaveBeenCalledOnce();
    expect(currentScreen).toBe('login');
  },
);

test('who signs out sends what is due in every list, and is asked nothing when all has arrived', async () => {
  const save = vi.fn(async () => ({ id: 7 }));
  const looks = collection({
    list: () => state.shopOutfits,
    normalize: shopOutfit,
    redraw: () => {},
    policy: policies.device,
    notes: { created: 'savSavedLocalOnly', changed: 'savSavedLocalOnly' },
    madeOf: ['title'],
    create: save,
    changes: {},
    pull: async () => [],
    fieldsOf: () => ({}),
  });
  let answer = (_: { id: number }) => {};
  save.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  looks.add({ title: 'للعيد' } as Partial<ShopOutfit>);
  const leaving = doLogout();
  await vi.advanceTimersByTimeAsync(1000);
  expect(logout).not.toHaveBeenCalled();
  answer({ id: 7 });
  await leaving;
  expect(question()).toBeNull();
  expect(logout).toHaveBeenCalledOnce();
});

test('what never leaves the phone is named, of other people’s things the number, and a no changes nothing', async () => {
  waitingTask({ title: 'لعمر' });
  state.appointments.push(appointment({ title: 'لعمر' }));
  for (const record of [...state.tasks, ...state.appointments]) record.ownerEmail = 'omar@example.com';
  state.appointments.push(owned(appointment({ title: 'الطبيب' })));
  saveEducationPlan({ goal: 'القراءة' });
  recordEducationResult({ topic: 'الجمع', score: 3, total: 3 });
  await libraryAdd(new File(['…'], 'photo.png'));
  const leaving = doLogout();
  await vi.waitFor(() => expect(question()).not.toBeNull());
  expect(question()?.textContent).toMatch(/مواعيد بكسارو\s*1\s*الملفات\s*1\s*التعلّم\s*2/);
  expect(question()?.textContent).toContain('عنصرين');
  closeDialogs();
  await leaving;
  expect(logout).not.toHaveBeenCalled();
  expect([state.userEmail, currentScreen]).toEqual(['layan@example.com', 'room']);
  // The copy of their data holds what was named.
  expect(await ownOnlyHere()).toEqual({
    appointments: [expect.objectContaining({ title: 'الطبيب' })],
    files: [expect.objectContaining({ name: 'photo.png' })],
    education: state.education,
  });
});

test('a message that the account has, but gives back to no phone, is named', async () => {
  state.marketDrafts.push(owned(marketDraft({ draftText: 'كم آخر سعر؟', serverId: 4 })));
  const bill = { provider: 'زين', monthlyAmount: 30, serverId: 5 };
  state.savingsBills.push(...[bill, { ...bill, draftText: 'أريد باقة أرخص' }].map((one) => owned(savingsBill(one))));
  const own = ['dockSavings', 'dockShop'].map((name) => ({ name, n: 1 }));
  expect(await findOnlyHere()).toEqual({ own, others: 0 });
});

test('a line of the app that never leaves the phone is no loss', async () => {
  appendNote(newConversation(), 'لم تُرسل');
  expect(await findOnlyHere()).toEqual({ own: [], others: 0 });
});

test('of what lies in the trash nobody is asked alone, but a full notebook and a workspace with conversations are named, and the trash with them', async () => {
  const [kept, thrown] = [newConversation(), newConversation()];
  const notebook = { id: 'n', title: 'وصفات', createdAt: '', serverId: 7, chatIds: [] as string[] };
  state.notebooks.push(notebook);
  workspaces.put(thrown.id, workspaces.add('المخبز')?.id);
  trashConversation(thrown.id);
  expect(await findOnlyHere()).toEqual({ own: [], others: 0 });
  notebook.chatIds.push(kept.id);
  workspaces.put(kept.id, workspaces.add('المخبز')?.id);
  const counts = { workspaces: 1, notebooksCount: 1, trash: 1 };
  const own = Object.entries(counts).map(([name, n]) => ({ name, n }));
  expect(await findOnlyHere()).toEqual({ own, others: 0 });
  expect(await ownOnlyHere()).toMatchObject({ workspaces: [{ name: 'المخبز', chatIds: [thrown.id, kept.id] }] });
});

test('who has signed in during the last round stays', async () => {
  waitingTask({ title: 'خبز' });
  syncNow.mockReturnValue(new Promise(() => {}));
  const leaving = doLogout();
  signInAs('omar@example.com');
  noteAccountChange();
  await vi.advanceTimersByTimeAsync(10_000);
  await leaving;
  expect(logout).not.toHaveBeenCalled();
  expect([state.userEmail, currentScreen]).toEqual(['omar@example.com', 'room']);
});
