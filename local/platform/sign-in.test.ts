import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DAY_MS } from '../../src/util/time';
import { currentCode, toBase32 } from './one-time-codes';
import { cookieOf, servePlatform } from './test-server';

const salma = { name: 'Salma', businessName: 'Bakery', email: 'salma@example.com', password: 'seven loaves' };

let folder: string;
let platform: Awaited<ReturnType<typeof servePlatform>>;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'platform-'));
  platform = await servePlatform({ data: join(folder, 'data.json') });
});

afterEach(async () => {
  platform.close();
  await rm(folder, { recursive: true });
});

const signIn = async (fields: object) => (await platform.post('/api/auth/login', fields)).status;
const readyAccount = async (email: string) => {
  const { accounts } = await (await platform.get('/local/accounts')).json();
  return accounts.find((account: { email: string }) => account.email === email);
};

test('of many passwords tried at once, five are checked', async () => {
  await platform.post('/api/auth/register', salma);
  const tries = Array.from({ length: 40 }, (_, index) => signIn({ ...salma, password: `${index}` }));
  const statuses = await Promise.all(tries);
  expect(statuses.filter((status) => status === 401)).toHaveLength(5);
  expect(new Set(statuses)).toEqual(new Set([401, 423, 429]));
});

test('an authenticator app shows the same codes', () => {
  vi.useFakeTimers({ now: 1111111109 * 1000 });
  expect(currentCode(toBase32(Buffer.from('12345678901234567890')))).toBe('081804');
  vi.useRealTimers();
});

test('with two-step sign-in the password alone opens nothing', async () => {
  const { code, totpSecret, ...account } = await readyAccount('two-step@example.com');
  const wrong = code === '000000' ? '111111' : '000000';
  expect([await signIn(account), await signIn({ ...account, totp: wrong })]).toEqual([401, 401]);
  expect(await signIn({ ...account, totp: code })).toBe(200);
});

test('who uses the app stays signed in, and who does not for thirty days signs in anew', async () => {
  const cookie = await platform.register(salma);
  const start = Date.now();
  const lookAfter = async (days: number) => {
    vi.useFakeTimers({ now: start + days * DAY_MS, toFake: ['Date'] });
    const answer = await platform.get('/api/auth/me', cookie);
    return [answer.status, answer.headers.get('set-cookie')?.includes('Max-Age=2592000') ?? false];
  };
  const looks = [await lookAfter(0.5), await lookAfter(29), await lookAfter(58), await lookAfter(89)];
  vi.useRealTimers();
  expect(looks).toEqual([
    [200, false],
    [200, true],
    [200, true],
    [401, false],
  ]);
});

test('an account that may only read changes nothing', async () => {
  const cookie = cookieOf(await platform.post('/api/auth/login', await readyAccount('read-only@example.com')));
  expect((await platform.get('/api/buttons', cookie)).status).toBe(200);
  const button = { name: 'x', action: { kind: 'guide' } };
  expect((await platform.post('/api/buttons', button, cookie)).status).toBe(403);
});

test('a browser sign-in brings back a code that opens one session', async () => {
  const choose = async (provider: string, choice: string) =>
    (await (await platform.post(`/api/auth/${provider}`, { choice })).json()).back;
  expect(await choose('github', 'error=denied')).toBe('/local/return?error=denied');
  const back = new URL(await choose('github', 'layla'), platform.url);
  const code = back.searchParams.get('code');
  const exchange = () => platform.post('/api/auth/mobile-exchange', { code });
  const cookie = cookieOf(await exchange());
  expect(await (await platform.get('/api/auth/me', cookie)).json()).toMatchObject({
    user: { email: 'layla.github@example.com', role: 'client' },
  });
  expect((await exchange()).status).toBe(401);
  expect((await platform.post('/api/auth/mobile-exchange', { code: '' })).status).toBe(401);
});
