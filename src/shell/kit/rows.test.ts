import { html, render } from 'lit-html';
import { expect, test, vi } from 'vitest';
import '../../style.css';
import { rowList } from './rows';

/** A busy machine draws few frames. */
const PATIENCE = { timeout: 10_000 };

test('a tap waits for the first rows of a long list alone, and only those in view are laid out', async () => {
  const draw = (count: number) => {
    const entries = Array.from({ length: count }, (_, id) => ({ id }));
    render(
      rowList(entries, ({ id }) => html`${id}`),
      document.body,
    );
  };
  const rows = () => [...document.querySelectorAll('li')];
  draw(1000);
  expect(rows().length).toBeLessThan(200);
  draw(999);
  await vi.waitFor(() => expect(rows().at(-1)?.textContent).toBe('998'), PATIENCE);
  expect(rows()).toHaveLength(999);
  expect(getComputedStyle(rows()[500] as Element).contentVisibility).toBe('auto');
});
