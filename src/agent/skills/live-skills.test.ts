/*
 * Checks which skills count as installed, which of several answers is kept, and when an
 * installation may be asked for. The platform is replaced by small objects with an api function,
 * whose answers the tests choose and, in the second test, release in an order of their own.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../../store/account';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import {
  fetchLiveInstalled,
  installedCount,
  isLiveInstalled,
  liveFetched,
  liveStatus,
  requestInstall,
} from './live-skills';

/**
 * Unchanged, a row counts as installed; each test overrides the one field that it is about.
 */
const row = (key: string, more: object = {}) => ({ key, status: 'activated', installedVersion: '1.0.0', ...more });
const platform = (api: (path: string) => unknown) => ({ api: async (path: string) => api(path) });

beforeEach(showPage);

test('only what the platform lists as running counts as installed', async () => {
  expect([liveStatus('a'), liveFetched(), installedCount()]).toEqual([null, false, 0]);
  const skills = [
    row('a'),
    row('b', { installedVersion: '' }),
    row('c', { kind: 'data-export' }),
    row('d', { status: 'tested' }),
  ];
  // All four are counted as listed, the forbidden one included.
  expect(await fetchLiveInstalled(platform(() => ({ skills })))).toMatchObject({ available: true, totalListed: 4 });
  // Here b has no version, c is of a forbidden kind and d isn't activated.
  expect(['a', 'b', 'c', 'd'].map(isLiveInstalled)).toEqual([true, false, false, false]);
  // The forbidden c is treated as if the platform hadn't listed it.
  expect(['a', 'b', 'c', 'd'].map(liveStatus)).toEqual(['activated', 'activated', 'definition-only', 'tested']);

  // Without a connection nothing is asked, so the earlier answer stands and the count stays 1.
  expect(await fetchLiveInstalled(undefined)).toMatchObject({ available: false, reason: 'لا اتصال بالمنصة' });
  expect(installedCount()).toBe(1);
  // A reply that isn't a record is a failed answer, and that does replace what was known.
  expect(await fetchLiveInstalled(platform(() => null))).toMatchObject({ reason: 'تعذّر جلب المهارات الحية' });
  expect([liveFetched(), installedCount()]).toEqual([false, 0]);
});

test('an older answer doesn’t replace a newer one, nor does one for another account', async () => {
  // Holds the resolvers in the order of asking: 0 is the older call, 1 the newer and 2 the one
  // before the change of account.
  const answers: ((reply: unknown) => void)[] = [];
  const slow = platform(() => new Promise((resolve) => answers.push(resolve)));
  const older = fetchLiveInstalled(slow);
  const newer = fetchLiveInstalled(slow);
  answers[1]?.({ skills: [row('new')] });
  await newer;
  // The older answer comes last and is empty; were it kept, "new" would be gone.
  answers[0]?.({ skills: [] });
  await older;
  expect(isLiveInstalled('new')).toBe(true);

  const theirs = fetchLiveInstalled(slow);
  noteAccountChange();
  answers[2]?.({ skills: [row('theirs')] });
  await theirs;
  expect(liveFetched()).toBe(false);
});

test('an installation is asked for by its key, never for a forbidden kind and not by a guest', async () => {
  const api = vi.fn(async () => ({}));
  await expect(requestInstall({ api }, ' ')).rejects.toThrow('مفتاح المهارة مطلوب');
  await expect(requestInstall({ api }, 'data-export')).rejects.toThrow('مستثناة للأبد');
  await expect(requestInstall({}, 'a')).rejects.toThrow('لا اتصال بالمنصة');
  // An empty address makes a guest. Key and platform are good here, so the refusal can only come
  // from the sign-in check.
  signInAs('');
  await expect(requestInstall({ api }, 'a')).rejects.toThrow('سجّل الدخول أولاً');
  expect(api).not.toHaveBeenCalled();
  signInAs('a@example.com');
  await requestInstall({ api }, 'a/b');
  // The slash is encoded, so the key stays one segment of the path.
  expect(api).toHaveBeenCalledWith('/api/skills/a%2Fb/install', { method: 'POST' });
});
