import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import '../../chat/approvals/approvals-screen';
import { askingWork } from '../../chat/approvals/asking-work';
import type { ChatSendOptions } from '../../platform/chat-turn';
import { notePlatformBack } from '../../shell/kit/account/platform-back';
import { t } from '../../shell/kit/language';
import { showScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { noteAccountChange } from '../../store/account';
import { decide, editDecision } from '../../store/approval-papers';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { wait } from '../../util/async';
import { consentState, loadExpertConsent, saveExpertConsent } from './consent';
import { analyseTask, createRun } from './planning';
import type { ExpertRun, ExpertStep } from './run';
import { cancelRun, retryStep, startRun } from './run-loop';
import { deleteRun, getRun, listRuns, pauseBrokenOffRuns, pauseRun } from './runs';

const KEY = 'bexaro.vorla.experts.v1';

/** A platform that asks before it sends a mail, and carries out each message once. */
let mails: string[];
let asked: Map<string | undefined, number>;
let decided: Map<number, string>;
let sentConsent: boolean[];
let languages: unknown[];
let commands: string[];
/** What goes wrong with the next request of a kind. */
let broken: {
  chat?: 'lost' | 'refused' | 'late';
  check?: 'lost' | 'refused';
  resume?: true;
  cancel?: true;
  consent?: true;
};

beforeEach(() => {
  vi.useFakeTimers();
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  // The desk of the test before would read the requests too.
  showScreen('home');
  [mails, asked, decided, sentConsent, languages, commands, broken] = [[], new Map(), new Map(), [], [], [], {}];
  const fails = (kind: keyof typeof broken) => {
    const fault = broken[kind];
    delete broken[kind];
    return fault;
  };
  window.BexaroPlatform = {
    async sendChat(command: string, { messageId, lang }: ChatSendOptions) {
      languages.push(lang);
      commands.push(command);
      const fault = fails('chat');
      if (fault === 'refused') throw new Error('تعذّر الرد');
      if (fault === 'late') await wait(500);
      if (!command.includes('أرسل')) return { available: true, reply: ` نتيجة ${asked.size} `, source: 'ai' };
      const id = asked.get(messageId) ?? asked.size + 1;
      asked.set(messageId, id);
      if (fault === 'lost') throw new Error('BRIDGE_TIMEOUT');
      return { available: true, reply: '', requests: [{ id }] };
    },
    async assistantRequests() {
      const fault = fails('check');
      if (fault) throw Object.assign(new Error('تعذّر الفحص'), { status: fault === 'refused' ? 403 : 0 });
      const ids = [...asked.values()];
      return {
        requests: ids.filter((id) => !decided.has(id)).map((id) => ({ id })),
        recent: ids.filter((id) => decided.has(id)).map((id) => ({ id, status: decided.get(id) })),
      };
    },
    fetchPlatformApprovals: async () => ({ pending: [...asked.values()].map((id) => ({ id, title: `بريد ${id}` })) }),
    async resumeAssistantRequest(id: number) {
      if (fails('resume')) throw new Error('انقطع الاتصال');
      return { reply: `أُرسل البريد ${id}` };
    },
    async cancelAssistantRequest(id: string) {
      if (fails('cancel')) throw new Error('انقطع الاتصال');
      if (decided.has(Number(id))) throw Object.assign(new Error('حُسم من قبل'), { status: 409 });
      decided.set(Number(id), 'cancelled');
    },
    async saveExpertConsent(granted: boolean) {
      if (broken.consent) throw new Error('لا اتصال');
      sentConsent.push(granted);
      return { granted };
    },
    fetchExpertConsent: async () => ({ granted: sentConsent.at(-1) ?? true }),
  } as unknown as Window['BexaroPlatform'];
});

afterEach(() => {
  vi.useRealTimers();
});

/** The user approves a mail on the platform, which sends it. */
function approveMail(id = 1): void {
  decided.set(id, 'executed');
  mails.push(`mail ${id}`);
}

/** A run whose last step sends a mail, and was allowed by the user already. */
function mailRun(): ExpertRun {
  const run = createRun('أرسل العرض', analyseTask('أرسل العرض'));
  run.steps.splice(0, run.steps.length - 1);
  for (const step of run.steps) step.approvedByUser = true;
  return run;
}

const pass = (ms = 5000) => vi.advanceTimersByTimeAsync(ms);

test('a run asks for the user’s word on the desk, and tells each of its steps on the screen’s record', async () => {
  const run = createRun('عدّل ترتيب الرفوف', analyseTask('عدّل ترتيب الرفوف'));
  void startRun(run.id);
  expect(await startRun(run.id)).toBe(false);
  await pass();
  expect(run).toMatchObject({ status: 'waiting_approval', steps: [{ status: 'done' }, { status: 'done' }, {}] });
  expect(run.steps[0]?.evidence).toEqual({ reply: 'نتيجة 0', source: 'ai', model: null });
  decide(state.decisions[0]?.id, 'rejected');
  await pass();
  expect(run).toMatchObject({ status: 'completed', steps: [{}, {}, { status: 'skipped' }] });
  expect(run.log.at(-1)?.msg).toBe(t('expApprovalRejected'));
  expect(JSON.parse(localStorage.getItem(KEY) ?? '').runs[0]).toMatchObject({ id: run.id, status: 'completed' });
});

test('a task in which nobody signed anything has only been written about, and is not said to be finished', async () => {
  const run = createRun('حط منبه للساعة 6', analyseTask('حط منبه للساعة 6'));
  void startRun(run.id);
  await pass(1000);
  expect(run.status).toBe('completed');
  expect(document.querySelector('#toast span')?.textContent).toBe(`${t('expRunWritten')}: ${run.title}`);
});

test.each<[string, (run: ExpertRun) => unknown]>([
  ['the answer was lost', () => Object.assign(broken, { chat: 'lost' })],
  ['the platform could not be reached', () => Object.assign(broken, { chat: 'refused' })],
  ['one check of the approval failed', () => Object.assign(broken, { check: 'lost' })],
  ['the result did not come', () => Object.assign(broken, { resume: true })],
  ['the user paused it', async (run) => pass(10).then(() => pauseRun(run.id))],
  [
    'another account came and went',
    async () => {
      for (const email of ['b@example.com', 'a@example.com']) {
        await pass(1000);
        signInAs(email);
        noteAccountChange();
      }
    },
  ],
])('one mail goes out although %s', async (what, disturb) => {
  const run = mailRun();
  const disturbed = disturb(run);
  void startRun(run.id);
  await disturbed;
  await pass();
  if (asked.size) approveMail();
  await pass();
  const [step] = run.steps;
  // Only a request that may not have gone out is made again by hand.
  expect(run.status === 'failed').toBe(/lost|reached/.test(what));
  if (run.status === 'failed') void retryStep(run.id, step?.id ?? '');
  else if (run.paused) void startRun(run.id);
  await pass();
  if (!mails.length) approveMail();
  await pass();
  expect(run).toMatchObject({ status: 'completed', steps: [{ evidence: { reply: 'أُرسل البريد 1' } }] });
  expect(mails).toHaveLength(1);
  expect(asked.size).toBe(1);
});

test.each<[string, (run: ExpertRun) => unknown]>([
  ['at once', () => {}],
  ['after a restart', () => pauseBrokenOffRuns()],
  ['after a lost answer', () => Object.assign(broken, { chat: 'lost' })],
  ['where the platform refused it first', () => void decided.set(1, 'rejected')],
])('a changed and signed paper goes out in its new words alone, %s', async (_, disturb) => {
  const task = 'ابنِ موقع ويب وأرسل 500 لسامر';
  const run = createRun(task, analyseTask(task));
  // Two steps that are signed, with one between them, and at the end one that the user has worded by hand.
  const [, , build, review, byHand, carryOut] = run.steps as [ExpertStep, ...ExpertStep[]];
  run.steps = [build, review, carryOut, byHand] as ExpertStep[];
  Object.assign(byHand ?? {}, { instruction: 'اكتب لسامر' });
  void startRun(run.id);
  await pass();
  commands.length = 0;
  const [paper] = state.decisions;
  const what = askingWork.wording?.(paper?.id ?? '');
  expect(what?.match(/سامر/g)).toHaveLength(1);
  disturb(run);
  editDecision(paper?.id, { ...paper, what: what?.replace('500 لسامر', '50 لرنا') });
  decide(paper?.id, 'approved');

  // Whatever still asks is approved, and whatever stands still goes on, up to the last step.
  while (byHand?.status !== 'waiting-approval') {
    if (run.paused) void startRun(run.id);
    for (const { id, status } of run.steps) if (status === 'failed') void retryStep(run.id, id);
    await pass();
    for (const id of asked.values()) if (!decided.has(id)) approveMail(id);
    if (carryOut?.status === 'waiting-approval') decide(carryOut.decisionId, 'approved');
  }
  expect(run.title).toBe('ابنِ موقع ويب وأرسل 50 لرنا');
  expect(commands.length).toBeGreaterThan(2);
  expect(commands.filter((command) => !command.includes('50 لرنا') || command.includes('سامر'))).toEqual([]);
});

test('who signs at the desk sees there what the platform asks next', async () => {
  const run = mailRun();
  for (const step of run.steps) step.approvedByUser = undefined;
  showScreen('approvals');
  void startRun(run.id);
  await pass();
  const desk = document.getElementById('screen-approvals');
  expect(desk?.querySelectorAll('#approvalsPending .paper')).toHaveLength(1);
  decide(state.decisions[0]?.id, 'approved');
  await pass();
  expect(desk?.querySelector('#apprPlatformList')?.textContent).toContain('بريد 1');
});

test.each<[string, TextKey]>([
  ['rejected', 'expPlatformRejected'],
  ['failed', 'apprActFailed'],
])('what the platform calls %s is a new request when it is tried again', async (status, error) => {
  const run = mailRun();
  void startRun(run.id);
  await pass(100);
  decided.set(1, status);
  await pass();
  expect(run).toMatchObject({ status: 'failed', steps: [{ error: t(error) }] });
  void retryStep(run.id, run.steps[0]?.id ?? '');
  await pass();
  approveMail(2);
  await pass();
  expect(run.status).toBe('completed');
});

describe('a run that stood still while its paper waited', () => {
  let run: ExpertRun;

  beforeEach(async () => {
    run = createRun('عدّل الرفوف', analyseTask('عدّل الرفوف'));
    void startRun(run.id);
    await pass();
    for (const email of ['', 'a@example.com']) {
      signInAs(email);
      noteAccountChange();
      await pass();
    }
    showScreen('approvals');
  });

  const approve = () => document.querySelector<HTMLElement>('#approvalsPending .btn.main')?.click();

  test('goes on from the desk, where it is approved', async () => {
    approve();
    await pass();
    expect(run).toMatchObject({ paused: true, status: 'waiting_approval' });
    document.querySelector<HTMLElement>('#toast .toast-action')?.click();
    await pass();
    expect(run.status).toBe('completed');
  });

  test('takes up the same paper when it is resumed first', async () => {
    void startRun(run.id);
    await pass();
    approve();
    await pass();
    expect(run.status).toBe('completed');
    expect(state.decisions).toHaveLength(1);
  });

  test('asks for nothing once it is cancelled', () => {
    cancelRun(run.id);
    expect(state.decisions).toMatchObject([{ status: 'rejected', decisionNote: t('expPaperDropped') }]);
  });
});

test('a task is answered in its own language', async () => {
  const run = createRun('Count the loaves', analyseTask('Count the loaves'));
  void startRun(run.id);
  await pass();
  expect(languages).toEqual(['en', 'en']);
});

test.each<[string, () => unknown, () => unknown, TextKey | undefined]>([
  ['is withdrawn', () => {}, () => {}, 'controlApprovalArrived'],
  ['is withdrawn although it came only afterwards', () => Object.assign(broken, { chat: 'late' }), () => {}, undefined],
  [
    'is withdrawn once the platform is back',
    () => {},
    () => Object.assign(broken, { cancel: true }),
    'expNotWithdrawn',
  ],
  ['is named where it was carried out before', () => {}, () => approveMail(), 'expWithdrawnTooLate'],
])('what a cancelled task asked of the platform %s', async (_, before, disturb, told) => {
  const run = mailRun();
  before();
  void startRun(run.id);
  await pass(100);
  disturb();
  cancelRun(run.id);
  await pass(1000);
  expect(document.querySelector('#toast span')?.textContent).toBe(told && t(told, { task: run.title }));
  notePlatformBack();
  await pass();
  expect(decided.get(1)).toBe(mails.length ? 'executed' : 'cancelled');
});

test('of several acts that one reply asks for, a task waits for all, and a cancelled one withdraws the others', async () => {
  asked = new Map([1, 2].map((id) => [String(id), id]));
  const sendChat = async () => ({ available: true, reply: '', requests: [{ id: 1 }, { id: 2 }] });
  Object.assign(window.BexaroPlatform ?? {}, { sendChat });
  const [run, other] = [mailRun(), mailRun()];
  void startRun(run.id);
  await pass();
  approveMail(1);
  await pass();
  expect(run.status).toBe('waiting_approval');
  approveMail(2);
  await pass();
  expect(run).toMatchObject({ status: 'completed', steps: [{ evidence: { reply: 'أُرسل البريد 1\nأُرسل البريد 2' } }] });

  decided.delete(2);
  void startRun(other.id);
  await pass();
  cancelRun(other.id);
  await pass();
  expect([...decided.values()]).toEqual(['executed', 'cancelled']);
});

test('a refused check ends a task, and deleting it withdraws what it asked', async () => {
  const run = mailRun();
  broken.check = 'refused';
  void startRun(run.id);
  await pass();
  expect(run).toMatchObject({ status: 'failed', steps: [{ error: 'تعذّر الفحص' }] });
  deleteRun(run.id);
  await pass();
  expect([getRun(run.id), decided.get(1)]).toEqual([null, 'cancelled']);
});

test('a cancelled run takes no further step, whatever is still answered', async () => {
  const run = createRun('عدّ الأرغفة', analyseTask('عدّ الأرغفة'));
  void startRun(run.id);
  cancelRun(run.id);
  await pass();
  expect(run).toMatchObject({
    status: 'cancelled',
    steps: [{ status: 'skipped', evidence: null }, { status: 'pending' }],
  });
  expect(await startRun(run.id)).toBe(run);
  expect(run.status).toBe('cancelled');
});

test('a run belongs to who began it, and waits for them after a restart', async () => {
  const run = mailRun();
  void startRun(run.id);
  await pass();
  signInAs('b@example.com');
  noteAccountChange();
  expect([getRun(run.id), listRuns()]).toEqual([null, []]);
  await pass();
  signInAs('a@example.com');
  noteAccountChange();
  run.paused = false;
  pauseBrokenOffRuns();
  expect(getRun(run.id)).toMatchObject({ paused: true, status: 'waiting_approval' });
  expect(run.log.at(-1)?.msg).toContain('استأنف يدوياً');
});

test('a refusal reaches the account before any step does, and no older answer turns it back', async () => {
  broken.consent = true;
  expect(await saveExpertConsent(false)).toBe(false);
  expect(await loadExpertConsent()).toBe(false);
  const run = mailRun();
  void startRun(run.id);
  await pass();
  expect(run).toMatchObject({ status: 'failed', steps: [{ error: 'لا اتصال', attempts: 0 }] });

  delete broken.consent;
  void retryStep(run.id, run.steps[0]?.id ?? '');
  await pass();
  expect(sentConsent).toEqual([false]);
  expect(asked.size).toBe(1);
  signInAs('b@example.com');
  noteAccountChange();
  expect(consentState()).toBe(null);
});
