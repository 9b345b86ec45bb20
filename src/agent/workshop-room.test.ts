/*
 * Plays through the workshop room against a platform whose replies the tests give by hand. Each
 * call of api is noted in sent and stays open in waiting until answer() settles it, so a test can
 * press, redraw or switch accounts between a question and its reply. The tests read the page for
 * what the user sees, and sent for how often the platform was really asked. Before each test the
 * room is opened for a signed-in user with two skills in the catalogue.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { PlatformError } from '../platform/platform-error';
import { t, useLang } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { renderAll } from '../shell/redraw';
import { openRoom } from '../shell/rooms';
import { noteAccountChange } from '../store/account';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { settled } from '../testing/settled';
import { loadCatalog } from './skills/catalog';
import { requestCreation } from './skills/factory';
import { listFoundryRequests, removeFoundryRequest } from './skills/tracked-requests';
import './workshop-room';

interface Request {
  path: string;
  answer: (reply: unknown) => Promise<void>;
}

/** What went out to the platform and waits for its answer. */
let waiting: Request[] = [];
/**
 * Paths stay here after they were answered, unlike in waiting, so counts cover the whole test.
 */
let sent: string[] = [];

function api(path: string): Promise<unknown> {
  sent.push(path);
  return new Promise((resolve, reject) => {
    const answer = async (reply: unknown) => {
      // An Error as the reply makes the call fail, which is how the tests play a lost or refused
      // request.
      if (reply instanceof Error) reject(reply);
      else resolve(reply);
      // What waits for the reply has to run and draw before the test looks at the page.
      await settled();
    };
    waiting.push({ path, answer });
  });
}

async function answer(end: string, reply: unknown): Promise<void> {
  // The end must match exactly: '/request' doesn't find '/request-install'. Of several with the
  // same end, the one asked first is answered.
  const request = waiting.find(({ path }) => path.endsWith(end));
  if (!request) throw new Error(`Nobody asks for ${end}`);
  waiting = waiting.filter((other) => other !== request);
  await request.answer(reply);
}

const status = () => byId('fndStatus').textContent?.trim();
const description = () => byId('fndDesc') as HTMLTextAreaElement;
/**
 * Looked up anew at each call, because a redraw can change which buttons a row has.
 */
const buttons = () => [...byId('fndTracked').querySelectorAll('button')];

beforeEach(async () => {
  showPage();
  useLang('ar');
  replaceState({ ...blankState(), role: 'user' });
  signInAs('salma@example.com');
  noteAccountChange();
  // The list holds only the requests of the current account, so the sign-in has to come first.
  for (const { key } of listFoundryRequests()) removeFoundryRequest(key);
  waiting = [];
  sent = [];
  window.BexaroPlatform = { api } as unknown as Window['BexaroPlatform'];
  const skills = ['a', 'b'].map((id) => ({ id, name: `مهارة ${id}`, description: 'ads: تقرأ' }));
  // Answers a single fetch, the one by which loadCatalog gets its two skills.
  vi.spyOn(window, 'fetch').mockResolvedValueOnce(new Response(JSON.stringify({ skills })));
  await loadCatalog();
  openRoom('workshop');
});

test('a request goes out once, and is followed and installed from its own row', async () => {
  byId('fndSend').click();
  await settled();
  expect(status()).toBe('لم يُرسَل الطلب: الوصف قصير — اكتب 10 أحرف على الأقل');

  description().value = 'عدّ كلمات الخطبة';
  byId('fndSend').click();
  byId('fndSend').click();
  await answer('/request', { skillKey: 'skill-1', stage: 'built', status: 'tested' });
  // One in the whole test: neither the empty description nor the second press got through to the
  // platform.
  expect(sent.filter((path) => path.endsWith('/request'))).toHaveLength(1);
  expect(status()).toContain('المفتاح skill-1 — المرحلة: بُنيت');

  buttons()[1]?.click();
  renderAll();
  // This press follows a redraw, so what holds it back can't depend on the drawing in which the
  // first was made.
  buttons()[1]?.click();
  buttons()[0]?.click();
  await answer('/request-install', { approvalId: 9 });
  expect(sent.filter((path) => path.endsWith('/request-install'))).toHaveLength(1);
  expect(status()).toContain('رقم الطلب: 9');
  await answer('/skill-1', { lifecycle: { status: 'pending_approval' }, sandboxReport: { words: 3 } });
  expect(status()).toContain('{"words":3}');
  // With the approval pending, only one of the row's two buttons is left.
  expect(buttons()).toHaveLength(1);
});

test('a lost answer is not told as "not sent", and its words still stand when the room is opened again', async () => {
  description().value = 'عدّ كلمات الخطبة';
  byId('fndSend').click();
  openRoom('workshop');
  expect(status()).toBe('');
  // A timeout leaves open whether the request arrived, so the message stands without the words for
  // "not sent" that the refused description gets in the test before.
  await answer('/request', new PlatformError('المنصة في وضع السكون', 0, { timeout: true }));
  expect(status()).toBe('المنصة في وضع السكون');
  openRoom('workshop');
  expect(status()).toBe('المنصة في وضع السكون');

  // This one doesn't go through the form, yet the room tells its outcome too.
  const fromChat = requestCreation(window.BexaroPlatform, { description: 'عدّ كلمات الخطبة' });
  await answer('/request', { approvalId: 7 });
  await fromChat;
  openRoom('workshop');
  expect(status()).toContain('رقم الطلب: 7');

  // Another account must not see what became of the first one's requests.
  signInAs('omar@example.com');
  noteAccountChange();
  renderAll();
  expect(status()).toBe('لم يُرسَل أي طلب بعد في هذه الجلسة.');
});

test('another language keeps what is typed and asks nothing anew', async () => {
  description().value = 'عدّ كلمات الخطبة';
  byId('fndSend').click();
  // The platform's key comes as 'key' here and as 'skillKey' in the first test; both lead to a
  // request that is followed.
  await answer('/request', { key: 'skill-1' });
  openRoom('workshop');
  description().value = 'مهارة ثانية';
  byId('fndAnalyse').click();
  // Counted after the room was opened again, so only what the change of language asks would add to
  // it.
  const before = sent.length;
  useLang('en');
  renderAll();
  expect(description().value).toBe('مهارة ثانية');
  expect(byId('fndAnalysis').textContent).toContain('تحليل محلي');
  expect(byId('fndSend').textContent).toContain('Send the creation request');
  expect(sent).toHaveLength(before);
  // Even an empty reply counts as an update, not as a failure.
  await answer('/skill-1', {});
  expect(byId('fndAutoRefresh').textContent).toContain('1 updated out of 1, 0 failed');
});

test('a wish tells what the administrator decided, and one that was built can be installed', async () => {
  const [words, moon] = ['عدّ كلمات الخطبة', 'خذني إلى القمر'];
  const wish = { action: 'skill.build', status: 'pending' };
  const requests = [{ ...wish, id: 7, summary: words }];
  const recent = [{ ...wish, id: 6, summary: moon, status: 'failed' }];
  const platform = window.BexaroPlatform as unknown as { assistantRequests: () => Promise<unknown> };
  // The room is already open, but loadWishes reads the live skills before it asks for the wishes.
  // As that reading is still unanswered, a function set now is in time.
  platform.assistantRequests = async () => ({ requests, recent });
  await answer('/api/skills/', { skills: [] });
  expect(byId('fndTracked').textContent).toContain(`${t('skillBuildPending')} #7`);
  expect(byId('fndTracked').textContent).toContain(`${t('skillBuildUnbuilt')} #6`);

  // Once executed, the request is no longer among the wishes. Its summary equals the description
  // of 'skill-7', by which loadWishes finds the key, follows the skill and fetches it; hence the
  // two answers below.
  platform.assistantRequests = async () => ({ requests: [], recent: [{ ...requests[0], status: 'executed' }] });
  openRoom('workshop');
  await answer('/api/skills/', { skills: [{ key: 'skill-7', description: words, status: 'tested' }] });
  await answer('/skill-7', { lifecycle: { stage: 'sandbox_tested', status: 'tested' } });
  expect(buttons().map(({ textContent }) => textContent?.trim())).toContain(t('foundryInstall'));
});

test('the catalogue says what the platform lists, and asks once for a skill', async () => {
  const rows = () => [...byId('skillsList').querySelectorAll('.skill')];
  const texts = () => rows().map((row) => row.querySelector('.meta')?.textContent);
  expect(texts()).toEqual(['ads: تقرأ — غير مثبتة بعد', 'ads: تقرأ — غير مثبتة بعد']);
  // Both rows are pressed before any reply, since one request under way doesn't hold back another
  // skill's.
  rows()[0]?.querySelector('button')?.click();
  rows()[1]?.querySelector('button')?.click();
  await answer('/api/skills/', { skills: [{ key: 'a', status: 'monitored', installedVersion: '1' }] });
  // The reply doesn't list 'b', so its row changes to a mere definition.
  expect(texts()).toEqual(['ads: تقرأ — مثبتة حياً', 'ads: تقرأ — تعريف فقط — غير مثبتة']);
  expect(byId('workshopCounts').textContent).toBe('التعريفات في الكتالوج: 2 — المثبتة حياً: 1');

  rows()[0]?.querySelector('button')?.click();
  await answer('/a/install', {});
  await answer('/b/install', new PlatformError('لا تُبنى هنا', 409));
  // Pressed while its request was under way and again after it succeeded, the first row sends
  // nothing more. The second failed, so its button offers the request again, with the reason
  // beside it.
  rows()[0]?.querySelector('button')?.click();
  expect(rows().map((row) => row.querySelector('button')?.textContent)).toEqual(['تم إرسال الطلب', 'طلب تثبيت']);
  expect(rows().map((row) => row.querySelector('[role=alert]')?.textContent)).toEqual(['', 'لا تُبنى هنا']);
  expect(sent.filter((path) => path.endsWith('/install'))).toHaveLength(2);
});
