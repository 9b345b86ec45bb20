import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { MemoryCard } from '../../../src/platform/endpoints/memory';
import { factIn } from './memory-facts';
import { openFeatures } from './test-requests';

let ask: ReturnType<ReturnType<typeof openFeatures>>;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-01-01T12:00:00Z') });
  ask = openFeatures()('salma');
});

afterEach(() => {
  vi.useRealTimers();
});

test.each([
  ['مرحبا! أسكن في إربد. ما الطقس؟', 'أسكن في إربد', 'personal'],
  ['I work at a bakery, by the way', 'I work at a bakery, by the way', 'work'],
  ['رقمي 0791234567', 'رقمي 0791234567', 'contact'],
  ['عندي حساسية من الفستق', 'عندي حساسية من الفستق', 'personal'],
  ["I'm allergic to nuts", "I'm allergic to nuts", 'personal'],
  ['هل أعمل اليوم؟', undefined, undefined],
  ['اكتب رسالة إلى المدرسة', undefined, undefined],
])('%s', (message, text, category) => {
  expect(factIn(message)).toEqual(text && { text, category });
});

test('an answer to the introduction becomes a card with the user’s yes alone', async () => {
  const cards = async () => (await ask<{ items: MemoryCard[] }>('GET', '/api/memory/items')).items;
  const answer = (text: string) => ask('POST', '/api/memory/items/intro', { text, category: 'style' });
  await answer('خاطبني بلطف');
  await answer('لا تمزح');
  await answer('اختصر');
  const [brief, serious, kind] = await cards();
  expect(kind).toMatchObject({ group: 'preferences', approval: 'pending' });
  await ask('POST', `/api/approvals/${kind?.id}/approve`);
  await ask('POST', `/api/approvals/${serious?.id}/reject`);
  await ask('DELETE', `/api/memory/items/${brief?.id}`);
  expect(await cards()).toEqual([expect.objectContaining({ text: 'خاطبني بلطف', approval: 'approved' })]);
});

test('quiet mode ends at its time, and holds back nothing urgent', async () => {
  const notify = (kind: string) => ask('POST', '/api/vorla/quiet/notify', { kind, title: 'x' });
  await ask('PATCH', '/api/vorla/quiet', { enabled: true, until: '2027-01-01T13:00:00Z' });
  expect(await notify('proactive')).toMatchObject({ deferred: true });
  for (const kind of ['approval', 'security', 'payments']) {
    expect(await notify(kind)).toMatchObject({ deferred: false });
  }
  vi.setSystemTime('2027-01-01T13:00:01Z');
  expect(await ask('GET', '/api/vorla/quiet')).toMatchObject({ enabled: false, quietNow: false });
  expect(await ask('GET', '/api/vorla/quiet/digest')).toMatchObject({ deferredCount: 1 });
});
