import { html, render } from 'lit-html';
import { expect, test, vi } from 'vitest';
import '../../style.css';
import { opening } from './account/opening-reads';
import { listRow, rowButton, rowList } from './rows';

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

test('a row of which less is left to say after a tap moves none of those below, until the list is opened again', () => {
  const place = document.body.appendChild(document.createElement('div'));
  const bills = ['ماء', 'كهرباء'].map((id) => ({ id, isPaid: false }));
  const draw = () =>
    render(
      rowList(bills, (bill) => {
        const pay = () => {
          bill.isPaid = true;
          draw();
        };
        const controls = bill.isPaid ? undefined : rowButton('دُفعت', pay);
        return listRow({ title: bill.id, details: bill.isPaid ? 'مدفوعة' : ['متأخرة', 'تستحق اليوم'], controls });
      }),
      place,
    );
  const below = () => place.querySelector('li + li')?.getBoundingClientRect().top ?? 0;
  draw();
  const before = below();
  place.querySelector('button')?.click();
  expect([place.querySelectorAll('button').length, below()]).toEqual([1, before]);
  opening(draw);
  expect(below()).toBeLessThan(before);
});
