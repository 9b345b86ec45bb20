/*
 * Checks where the focus goes when the focused element leaves the page. Each step draws the list,
 * focuses a button by its label, draws again without it, and reads what has the focus then.
 */
import { html, nothing, render } from 'lit-html';
import { expect, test } from 'vitest';
import './focus-heir';
import { deleteButton, emptyNote, listRow, rowButton, rowList } from './kit/rows';

const place = document.body.appendChild(document.createElement('div'));

/** Tasks that can be deleted, and one step of each that can be taken once. */
function draw(tasks: { id: string; isDone?: boolean }[]): void {
  const row = ({ id, isDone }: (typeof tasks)[number]) =>
    listRow({
      title: id,
      controls: [isDone ? nothing : rowButton('تمت', () => {}, { of: id }), deleteButton(id, () => {})],
    });
  const list = tasks.length ? rowList(tasks, row) : emptyNote('لا مهام بعد');
  render(html`<section role="group" aria-label="المهام">${list}</section>`, place);
}

/**
 * The observer reports in a microtask that the change itself queues, so one awaited promise is
 * enough for the focus to have moved.
 */
async function after(change: () => void): Promise<string | undefined> {
  change();
  await Promise.resolve();
  return document.activeElement?.textContent?.replace(/\s+/g, ' ').trim();
}

test('who deletes a row goes on at the next one, and on no button', async () => {
  const [bread, milk, tea] = ['خبز', 'حليب', 'شاي'].map((id) => ({ id }));
  const focus = (name: string) => place.querySelector<HTMLElement>(`[aria-label="${name}"]`)?.focus();
  draw([bread, milk, tea] as { id: string }[]);
  focus('حذف: حليب');
  expect(await after(() => draw([bread, tea] as { id: string }[]))).toMatch(/^شاي/);
  expect(document.activeElement?.localName).toBe('li');
  focus('حذف: شاي');
  expect(await after(() => draw([bread] as { id: string }[]))).toMatch(/^خبز/);
  expect(document.activeElement?.localName).toBe('li');
  // Here the row stays and only its button leaves, so the focus goes to the row that held it. In
  // the last step no row is left, and the note gets it.
  focus('تمت: خبز');
  expect(await after(() => draw([{ id: 'خبز', isDone: true }]))).toMatch(/^خبز/);
  focus('حذف: خبز');
  expect(await after(() => draw([]))).toBe('لا مهام بعد');
});
