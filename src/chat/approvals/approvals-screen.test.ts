import { beforeEach, expect, test, vi } from 'vitest';
import { closeDialogs } from '../../shell/kit/dialog';
import { t } from '../../shell/kit/language';
import { showScreen } from '../../shell/screens';
import { noteAccountChange } from '../../store/account';
import { newDecision } from '../../store/approval-papers';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import './approvals-screen';

const decidePlatformApproval = vi.fn();
const deleteApprovalPref = vi.fn();
/** What became of the requests that were decided. */
let decided: { id: number; status: string; title?: string; error?: string }[];
let preferences: { action: string; label: string }[];
const requests = [
  { id: 1, action: 'calendar.create', title: 'موعد مع سامر', summary: '' },
  { id: 2, action: 'gmail.send', title: '', summary: 'بريد' },
  { id: 3, action: 'file.download', title: 'ملف', summary: '', sensitiveCheck: { neverAuto: true } },
];
const list = (id: string) => document.getElementById(id) as HTMLElement;
const buttons = (within: Element | null | undefined) => [...(within?.querySelectorAll('button') ?? [])];
const labels = (within: Element | null | undefined) => buttons(within).map(({ textContent }) => textContent?.trim());

beforeEach(() => {
  closeDialogs();
  showPage();
  replaceState(blankState());
  [preferences, decided] = [[], []];
  decidePlatformApproval.mockReset();
  deleteApprovalPref.mockReset().mockResolvedValue({});
  window.BexaroPlatform = {
    decidePlatformApproval,
    deleteApprovalPref,
    async fetchPlatformApprovals() {
      const isPending = ({ id }: { id: number }) => !decided.some((one) => one.id === id);
      return { pending: requests.filter(isPending), canApprove: true };
    },
    assistantRequests: async () => ({ requests: [], recent: decided }),
    fetchApprovalPrefs: async () => preferences,
  } as unknown as Window['BexaroPlatform'];
});

test('only a kind of act that may run unasked offers “always”', async () => {
  await openAsUser();
  const papers = [...list('apprPlatformList').children];
  expect(list('approvalsPending').textContent?.trim()).toBe('');
  expect(papers.map(labels)).toEqual([
    ['دائماً تلقائياً', 'هذه المرة فقط', 'أرفض'],
    ['هذه المرة فقط', 'أرفض'],
    ['هذه المرة فقط', 'أرفض'],
  ]);
});

test('an “always” that was noted although the approval failed shows with its way back', async () => {
  await openAsUser();
  decidePlatformApproval.mockImplementation(async () => {
    preferences = [{ action: 'calendar.create', label: 'موعد في التقويم' }];
    throw Object.assign(new Error(), { status: 409 });
  });
  const [always] = buttons(list('apprPlatformList'));
  always?.click();
  always?.click();
  await vi.waitFor(() => expect(labels(list('apprPrefsList'))).toEqual(['إلغاء التفضيل']));
  expect(decidePlatformApproval).toHaveBeenCalledExactlyOnceWith(1, 'always', 'calendar.create');
  await vi.waitFor(() => expect(list('toast').textContent).toContain('تعذّر الوصول'));
});

test('a preference that was revoked keeps its row, and the next one stays under the next tap', async () => {
  preferences = ['calendar.create', 'memory.save'].map((action) => ({ action, label: '' }));
  await openAsUser();
  deleteApprovalPref.mockImplementation(async () => {
    preferences = preferences.slice(1);
  });
  const rows = () => [...list('apprPrefsList').querySelectorAll('.list-row')];
  await vi.waitFor(() => expect(rows()).toHaveLength(2));
  buttons(rows()[0])[0]?.click();
  await vi.waitFor(() => expect(rows().map((row) => row.matches('.left'))).toEqual([true, false]));
});

test.each([
  ['executed', 'apprOnceDone'],
  ['failed', 'apprActFailed'],
  ['rejected', 'apprWasRejected'],
  ['cancelled', 'apprWasDecided'],
] as const)('a request that turns out to be %s is not called out of reach', async (status, text) => {
  await openAsUser();
  decidePlatformApproval.mockImplementation(async () => {
    decided = [{ id: 2, status }];
    throw Object.assign(new Error(), { status: 409 });
  });
  buttons(list('apprPlatformList').children[1])[0]?.click();
  await vi.waitFor(() => expect(list('toast').textContent).toContain(t(text)));
  expect(list('apprPlatformList').children).toHaveLength(2);
});

test('who says no after an “always” without an answer is asked again next time', async () => {
  await openAsUser();
  decidePlatformApproval.mockRejectedValueOnce(Object.assign(new Error(), { status: 0 }));
  const [always, , reject] = buttons(list('apprPlatformList'));
  always?.click();
  await vi.waitFor(() => expect(list('toast').textContent).toContain('تعذّر الوصول'));
  deleteApprovalPref.mockRejectedValueOnce(Object.assign(new Error(), { status: 0 }));
  reject?.click();
  await vi.waitFor(() => expect(deleteApprovalPref).toHaveBeenCalledWith('calendar.create'));
  expect(decidePlatformApproval).toHaveBeenCalledOnce();
  await vi.waitFor(() => expect(reject?.ariaDisabled).toBe('false'));
  for (const _ of [1, 2]) {
    reject?.click();
    await vi.waitFor(() => expect(reject?.ariaDisabled).toBe('false'));
  }
  expect(decidePlatformApproval).toHaveBeenCalledTimes(3);
  expect(deleteApprovalPref).toHaveBeenCalledTimes(2);
});

test('papers of the device are approved, rejected with a reason, and amended', () => {
  for (const title of ['ثالثة', 'ثانية', 'أولى']) newDecision({ title, what: 'شيء' });
  showScreen('approvals');
  const card = (place: number) => list('approvalsPending').querySelectorAll('.paper')[place];
  buttons(card(0))[0]?.click();
  buttons(card(0))[1]?.click();
  submit({ note: 'غالية' });
  buttons(card(0))[2]?.click();
  submit({ title: '' });
  buttons(card(0))[2]?.click();
  submit({ title: 'ثالثة أرخص' });
  expect(state.decisions).toMatchObject([
    { title: 'أولى', status: 'approved' },
    { title: 'ثانية', status: 'rejected', decisionNote: 'غالية' },
    { title: 'ثالثة أرخص', what: 'شيء', status: 'pending', edited: true },
  ]);
  list('tabLog').click();
  expect(list('decisionsLog').querySelectorAll('.paper')).toHaveLength(2);
  expect(labels(list('decisionsLog'))).toEqual([]);
  list('tabPending').click();
});

test('the log also tells what became of the platform’s requests, and of nothing only once that is known', async () => {
  await openAsUser();
  list('tabLog').click();
  await vi.waitFor(() => expect(list('decisionsLog').textContent).toContain(t('noDecisions')));
  decidePlatformApproval.mockImplementation(async (id: number) => {
    decided = [{ id, status: 'failed', title: 'إرسال بريد', error: 'لا بريد مربوط' }];
  });
  buttons(list('apprPlatformList'))[1]?.click();
  await vi.waitFor(() => expect(list('decisionsLog').textContent).toMatch(/إرسال بريد\s+فشل · لا بريد مربوط/));
  expect(list('decisionsLog').textContent).not.toContain(t('noDecisions'));
  list('tabPending').click();
});

async function openAsUser(): Promise<void> {
  signInAs('a@example.com');
  noteAccountChange();
  showScreen('approvals');
  await vi.waitFor(() => expect(list('apprPlatformList').children).toHaveLength(3));
}

function submit(values: Record<string, string>): void {
  const form = document.querySelector('.modal form') as HTMLFormElement;
  for (const [name, value] of Object.entries(values)) (form.elements.namedItem(name) as HTMLInputElement).value = value;
  form.requestSubmit();
}
