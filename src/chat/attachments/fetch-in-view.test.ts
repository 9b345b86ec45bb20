/*
 * Checks the queue that fetches pictures near the view: its order, the second try after a loss,
 * and its independence from the device's store. Plain paragraphs take the place of the loading
 * lines, and a replaced fetchFileBytes records what is asked for.
 */
import { expect, test, vi } from 'vitest';
import { fetchInView } from './fetch-in-view';

test('only pictures in view are fetched, one after the other from the lowest, and a lost one again after the others', async () => {
  // Only setTimeout is faked, so that the pause before the next try ends when the test runs the
  // timers.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const asked: string[] = [];
  let end: Record<'succeed' | 'fail', () => void> | undefined;
  const fetchFileBytes = (url: string) =>
    new Promise((resolve, reject) => {
      asked.push(url);
      // Holds the ends of the latest request; one variable is enough because pictures are fetched
      // one at a time.
      end = { succeed: () => resolve({ base64: 'eA==', mime: 'image/png' }), fail: () => reject(new Error('lost')) };
    });
  window.BexaroPlatform = { fetchFileBytes } as unknown as Window['BexaroPlatform'];
  const shown: string[] = [];
  document.body.innerHTML = '<p>1</p><p>2</p><p style="margin-top: 300vh">3</p>';
  for (const place of document.querySelectorAll('p')) {
    const id = place.textContent ?? '';
    fetchInView({ id, url: id }, (address) => address && shown.push(id))(place);
  }
  await vi.waitFor(() => expect(asked).toEqual(['2']));
  const timers = vi.getTimerCount();
  end?.fail();
  // One timer more than before means that the loss was noticed and a new try is due.
  await vi.waitFor(() => expect(vi.getTimerCount()).toBe(timers + 1));
  expect([asked, shown]).toEqual([['2'], []]);
  vi.runAllTimers();
  // Picture 2 is lower but was lost, so 1 goes first and 2 follows.
  await vi.waitFor(() => expect(asked).toEqual(['2', '1']));
  end?.succeed();
  await vi.waitFor(() => expect(asked).toEqual(['2', '1', '2']));
  end?.succeed();
  await vi.waitFor(() => expect(shown).toEqual(['1', '2']));
  expect(asked).toHaveLength(3);
  vi.useRealTimers();
});

test('a picture is fetched also where the device’s object store never answers, unless it has gone out of view', async () => {
  // This request never fires an event, so the lookup ends by its limit of two seconds, well within
  // the five allowed below.
  vi.spyOn(indexedDB, 'open').mockReturnValue({} as IDBOpenDBRequest);
  const fetchFileBytes = vi.fn(async () => ({ base64: 'eA==', mime: 'image/png' }));
  window.BexaroPlatform = { fetchFileBytes } as unknown as Window['BexaroPlatform'];
  document.body.innerHTML = '<p>4</p><p>5</p>';
  const [place, other] = document.querySelectorAll('p');
  const show = vi.fn();
  fetchInView({ id: '4', url: '4' }, show)(place);
  fetchInView({ id: '5', url: '5' }, () => {})(other);
  await vi.waitFor(() => expect(indexedDB.open).toHaveBeenCalled());
  // Moved away while its lookup is still running, so it must have left the queue before its turn.
  other?.setAttribute('style', 'margin-top: 300vh');
  await vi.waitFor(() => expect(show).toHaveBeenCalledWith(expect.stringContaining('blob:')), 5000);
  expect(fetchFileBytes).toHaveBeenCalledOnce();
  vi.restoreAllMocks();
});
