import { beforeEach, expect, test, vi } from 'vitest';
import { PlatformError } from '../../platform/platform-error';
import { noteAccountChange } from '../../store/account';
import { replaceState } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { fetchFactorySkill, refreshTrackedRequests, requestCreation, requestFactoryInstall } from './factory';
import { describeFactoryError } from './factory-error';
import { buildSpec } from './request-document';
import { getFoundryRequest, listFoundryRequests, removeFoundryRequest } from './tracked-requests';

const description = 'يجمع مبيعات الأسبوع';

beforeEach(() => {
  replaceState(blankState());
  changeAccount('salma@example.com');
  for (const { key } of listFoundryRequests()) removeFoundryRequest(key);
});

function changeAccount(email: string): void {
  signInAs(email);
  noteAccountChange();
}

const ask = (key: string, more = {}) =>
  requestCreation({ api: async () => ({ skillKey: key, ...more }) }, { description });
const keys = () => listFoundryRequests().map(({ key }) => key);

test.each([
  ['123456789', 'قصير'],
  ['x'.repeat(2001), 'طويل'],
])('a description of another length is refused before anything is sent', async (text, why) => {
  const api = vi.fn();
  await expect(requestCreation({ api }, { description: text })).rejects.toThrow(why);
  await expect(requestCreation({ api }, { description, kindHint: ' hosting-setup ' })).rejects.toThrow('مستثنى للأبد');
  await expect(requestCreation(undefined, { description })).rejects.toMatchObject({ factoryCode: 'no-platform' });
  expect(api).not.toHaveBeenCalled();
  for (const length of [10, 2000]) expect(buildSpec({ description: ` ${'x'.repeat(length)} ` }).kindHint).toBeNull();
});

test('lists come as texts with commas of both scripts', () => {
  const { inputs, tools } = buildSpec({ description, inputs: ' a ، b,,c\n d ', tools: [' x ', '', 'y'] });
  expect([inputs, tools]).toEqual([
    ['a', 'b', 'c', 'd'],
    ['x', 'y'],
  ]);
});

test.each([
  [new PlatformError('skill not found', 403), 'factory-not-published'],
  [new PlatformError('real_factory_admin_only', 400), 'factory-admin-only'],
  [new PlatformError('HTTP 401', 401), 'not-signed-in'],
  [new PlatformError('ازدحام', 503), 'factory-error'],
])('%s is %s', (error, code) => {
  expect(describeFactoryError(error).code).toBe(code);
});

test('a request is followed once it has a key, and sends what the factory reads', async () => {
  const api = vi.fn(async () => ({ approvalId: 7 }) as object);
  await requestCreation({ api }, { description, kindHint: 'ads', inputs: 'ملف' });
  expect(api).toHaveBeenCalledWith('/api/skills/real/request', {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ description, kindHint: 'ads' }),
  });
  expect(keys()).toEqual([]);

  await ask('a');
  await ask('b', { stage: 'built', status: 'draft' });
  await ask('a', { status: 'tested' });
  expect(keys()).toEqual(['b', 'a']);
  expect(getFoundryRequest('a')).toMatchObject({ stage: 'requested', status: 'tested', lastCheckedAt: null });
  expect(JSON.parse(localStorage.getItem('bexaro.vorla.foundry') ?? '')).toHaveLength(2);
});

test('a request belongs to who asked, also when the answer comes after a change of account', async () => {
  let answer = (_: object) => {};
  const asking = requestCreation({ api: () => new Promise((resolve) => (answer = resolve as never)) }, { description });
  changeAccount('omar@example.com');
  answer({ key: 'hers' });
  await asking;
  expect(keys()).toEqual([]);
  changeAccount('salma@example.com');
  expect(keys()).toEqual(['hers']);
});

test('each request is asked for after the one before, and keeps its own outcome', async () => {
  await ask('good');
  await ask('bad');
  let running = 0;
  const api = async (path: string) => {
    expect(++running).toBe(1);
    await new Promise((resolve) => setTimeout(resolve));
    running--;
    if (path.endsWith('bad')) throw new PlatformError('ازدحام', 503);
    return { lifecycle: { status: 'tested' }, skill: { stage: 'review', testResults: { words: 3 } } };
  };
  const result = { total: 2, updated: 1, failed: 1, skipped: false, reason: null };
  expect(await refreshTrackedRequests({ api })).toEqual(result);
  expect(getFoundryRequest('bad')).toMatchObject({ status: 'proposed', lastAutoError: 'ازدحام' });
  expect(getFoundryRequest('good')).toMatchObject({
    stage: 'review',
    status: 'tested',
    lastAutoError: null,
    testResults: { words: 3 },
  });
  expect(await refreshTrackedRequests({})).toMatchObject({ total: 2, skipped: true, reason: 'no-platform' });
});

test('the answer for a removed request doesn’t bring it back, and the next user’s refresh ends', async () => {
  await ask('a');
  await ask('b');
  const api = vi.fn(async () => {
    removeFoundryRequest('b');
    return {};
  });
  await fetchFactorySkill({ api }, 'b');
  expect(keys()).toEqual(['a']);

  await ask('c');
  api.mockClear();
  const refreshing = refreshTrackedRequests({ api });
  changeAccount('omar@example.com');
  await refreshing;
  expect(api).toHaveBeenCalledOnce();
  await expect(requestFactoryInstall({ api }, ' ')).rejects.toThrow('مفتاح المهارة مطلوب');
});
