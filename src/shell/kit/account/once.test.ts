import { expect, test, vi } from 'vitest';
import { signInAs } from '../../../testing/account';
import { HOUR_MS } from '../../../util/time';
import { once } from './once';
import { opening, readAgain } from './opening-reads';

test('what a place pulls once is pulled again where it was left open for hours', () => {
  signInAs('a@example.com');
  const pull = vi.fn(async () => true);
  const pullOnce = once(pull);
  opening(pullOnce);
  readAgain();
  expect(pull).toHaveBeenCalledOnce();
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + HOUR_MS);
  readAgain();
  expect(pull).toHaveBeenCalledTimes(2);
});
