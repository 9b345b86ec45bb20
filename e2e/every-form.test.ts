import type { Page, Route } from 'playwright';
import { afterAll, expect, test } from 'vitest';
import { openApp, startHouse, visitPlaces } from './every-place';

/** There are many forms, and the other tests run beside these. */
const PATIENCE_MS = 300_000;

/** These set a value, which does no harm twice. */
const SETTERS = /\/(policy|budget)$/;

const house = await startHouse();
afterAll(house.close);

test.concurrent.each<[string, (route: Route) => Promise<void>]>([
  ['every answer gets lost', (route) => route.abort()],
  ['every answer is a 502 of the gateway', (route) => route.fulfill({ status: 502, body: 'Bad gateway' })],
])('what a form sends is made once though %s and it is sent again', { timeout: PATIENCE_MS }, async (how, lose) => {
  const app = await openApp(house.browser, house.url, {
    lang: how.includes('502') ? 'en' : 'ar',
    theme: 'dark',
    full: true,
  });
  let isLosing = false;
  let made: string[] = [];
  await app.context().route('**/api/**', async (route) => {
    const request = route.request();
    if (request.method() === 'POST') {
      const response = await route.fetch({ timeout: PATIENCE_MS });
      const { pathname } = new URL(request.url());
      if (response.ok() && !SETTERS.test(pathname)) made.push(`${pathname} ${request.postData()}`);
      await (isLosing ? lose(route) : route.fulfill({ response }));
    } else await (isLosing ? lose(route) : route.fallback());
  });
  const seen: string[] = [];
  const twice: string[] = [];
  let sent = 0;
  await visitPlaces(app, async (_, place) => {
    for (const id of await app.evaluate(openForms)) {
      if (seen.includes(id)) continue;
      seen.push(id);
      made = [];
      isLosing = true;
      await submit(app, id, true);
      isLosing = false;
      if (made.length === 0) continue;
      sent++;
      await submit(app, id, false);
      if (new Set(made).size < made.length) twice.push(`${place} ${id}: ${made.join(' | ')}`);
    }
  });
  await app.context().unrouteAll({ behavior: 'ignoreErrors' });
  expect(twice).toEqual([]);
  expect(sent).toBeGreaterThan(20);
});

/** A search or a question of one word, and the profile, whose text would pass for saved. */
const UNKEPT = /^(chatSearch|modes|market(Price|Product|Search|Ask|Barcode)|acc-)/;

test.concurrent('what stands in any form is on the device once the app is out of sight', {
  timeout: PATIENCE_MS,
}, async () => {
  const app = await openApp(house.browser, house.url, { lang: 'ar', theme: 'light', full: true });
  const lost: string[] = [];
  let typed = 0;
  await visitPlaces(app, async (_, place) => {
    await app.evaluate(openForms);
    const fields = await app.evaluate(typeAndLeave, place);
    for (const { id, isKept } of fields) {
      if (isKept || UNKEPT.test(id)) typed++;
      else lost.push(`${place}: ${id}`);
    }
  });
  expect(lost).toEqual([]);
  expect(typed).toBeGreaterThan(80);
});

/** Writes into all fields of the place, each time something else, and tells which of it the device then has. */
function typeAndLeave(place: string): { id: string; isKept: boolean }[] {
  const fields = document.querySelectorAll<HTMLInputElement>(
    '.screen.active :is(textarea, input[type=text]):not(#composerInput, [data-xw-cell])',
  );
  const shown = [...fields].filter((field) => field.checkVisibility());
  for (const field of shown) {
    field.value = `${place} ${field.id}.`;
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }
  window.dispatchEvent(new Event('pagehide'));
  const kept = localStorage.getItem('bexaro.vorla.typed.v1') ?? '';
  return shown.map(({ id, value }) => ({ id, isKept: kept.includes(value) }));
}

/** Opens the forms of the place, and gives their ids. */
function openForms(): string[] {
  for (const opener of document.querySelectorAll<HTMLElement>('.screen.active .opener')) opener.click();
  return [...document.querySelectorAll('.screen.active .entry-form[id]')].map(({ id }) => id);
}

/** Taps the form's button, once its fields hold something, and waits until it has done what it does. */
async function submit(app: Page, id: string, isNew: boolean): Promise<void> {
  await app.evaluate(fillAndSend, { id, isNew });
  await app.waitForFunction((form) => !document.querySelector(`#${form} [aria-disabled=true]`), id);
}

function fillAndSend({ id, isNew }: { id: string; isNew: boolean }): void {
  const form = document.getElementById(id) as HTMLFormElement;
  for (const input of isNew ? form.querySelectorAll<HTMLInputElement>('input, textarea') : []) {
    input.checked = true;
    if (input.value || input.type === 'file') continue;
    const isClock = input.type === 'time' || /^(time|work(Start|End)|(new)?check(In|Out))$/i.test(input.name);
    const isNumber = ['decimal', 'numeric'].includes(input.inputMode);
    if (input.type === 'date') input.value = '2027-01-05';
    else if (isClock) input.value = '08:30';
    else if (input.inputMode === 'url') input.value = 'https://example.com/page';
    else input.value = isNumber ? '7' : 'كتاب';
    input.dispatchEvent(new Event('input', { bubbles: true }));
  }
  // What stands in a field, such as "Take a photo", sends nothing.
  form.querySelector<HTMLElement>(':scope > .buttons > button')?.click();
}
