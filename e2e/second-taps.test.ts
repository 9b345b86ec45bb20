import type { Page } from 'playwright';
import { afterAll, expect, test } from 'vitest';
import { openApp, startHouse, visitEveryPlace } from './every-place';

/** There are many buttons, and the other tests run beside these. */
const PATIENCE_MS = 300_000;
/** What slides or fades is gone by then. */
const MOTION_MS = 300;
/** Would end what the test looks at. */
const LEADS_OUT = '#logout';
const WHOLE_VIEW = { width: 360, height: 740 };
const ABOVE_KEYBOARD = { width: 360, height: 440 };
/** Longer than a double tap takes. */
const IMPATIENCE_MS = 600;

const house = await startHouse();
afterAll(house.close);

test.concurrent.each(['ar', 'en'] as const)(
  'the second of two quick taps does nothing, whatever button it is and whatever lies there by then: %s',
  { timeout: PATIENCE_MS },
  async (lang) => {
    const seen: string[] = [];
    let fine = 0;
    const look = { lang, theme: 'dark', full: true, touch: true } as const;
    await visitEveryPlace(house.browser, house.url, look, async (app, place, openAgain) => {
      if (seen.length === 0) await stay(app);
      const faults: string[] = [];
      let isFresh = true;
      for (;;) {
        // Far from the buttons, so that the next tap is a first one.
        await app.touchscreen.tap(1, 1);
        const button: Found | undefined = await app.evaluate(nextButton, { place, seen, isFresh, leadsOut: LEADS_OUT });
        if (!button && isFresh) break;
        isFresh = !button;
        if (!button) {
          await openAgain();
          await app.clock.runFor(MOTION_MS);
          continue;
        }
        const { name, x, y, isQuick } = button;
        seen.push(name);
        await Promise.all([app.touchscreen.tap(x, y), app.touchscreen.tap(x, y)]);
        const taken = await app.evaluate(() => window.taken);
        if (taken.length > (isQuick ? 2 : 1)) faults.push(`${name}: ${taken.join(', ')}`);
        else if (taken.length) fine++;
      }
      expect(faults).toEqual([]);
    });
    expect(fine).toBeGreaterThan(400);
  },
);

test('with the keyboard open each tap reaches what lies under the finger, and a further one deletes nothing else', {
  timeout: PATIENCE_MS,
}, async () => {
  const seen: string[] = [];
  let fine = 0;
  let deletions = 0;
  const look = { lang: 'ar', theme: 'light', full: true, touch: true } as const;
  await visitEveryPlace(house.browser, house.url, look, async (app, place, openAgain) => {
    if (seen.length === 0) {
      await stay(app);
      app.on('request', (request) => {
        if (request.method() === 'DELETE' || request.postData()?.includes('"action":"delete"')) deletions++;
      });
    }
    const faults: string[] = [];
    let isFresh = true;
    for (;;) {
      await app.evaluate(write);
      await app.setViewportSize(ABOVE_KEYBOARD);
      const button: Found | undefined = await app.evaluate(nextButton, { place, seen, isFresh, leadsOut: LEADS_OUT });
      if (!button && isFresh) break;
      isFresh = !button;
      if (!button) {
        await openAgain();
        await app.clock.runFor(MOTION_MS);
        continue;
      }
      const { name, x, y } = button;
      seen.push(name);
      deletions = 0;
      await app.touchscreen.tap(x, y);
      // The keyboard leaves, and so does a row, once the account has deleted it.
      await app.setViewportSize(WHOLE_VIEW);
      await app.clock.runFor(IMPATIENCE_MS);
      await app.waitForFunction(() => !document.querySelector('.leaving'));
      await app.touchscreen.tap(x, y);
      const { taken, missed } = await app.evaluate(() => ({ taken: window.taken, missed: window.missed }));
      if (missed.length || deletions > 1) faults.push(`${name}: ${missed.join(', ')}, ${deletions} deletions`);
      else if (taken.length) fine++;
    }
    expect(faults).toEqual([]);
  });
  expect(fine).toBeGreaterThan(400);
});

test('a finger on the words beside a switch changes it once', async () => {
  const app = await openApp(house.browser, house.url, { lang: 'ar', theme: 'dark', full: false, touch: true });
  await app.evaluate(`house.openRoom('access')`);
  await app.getByText('تباين عالٍ').tap();
  expect(await app.getByRole('switch', { name: 'تباين عالٍ' }).getAttribute('aria-checked')).toBe('true');
  await app.context().close();
});

declare global {
  interface Window {
    /** Where taps have reached the page's own code since the last button was found. */
    taken: string[];
    /** Where one has reached another control than the finger. */
    missed: string[];
    /** What is open in the place that is being looked at. */
    shown: string;
  }
}

/** Counts what reaches the page, and leads nowhere else. */
async function stay(app: Page): Promise<void> {
  await app.context().route('**/*', (route) =>
    // A browser that gets no content stays where it is.
    route.request().isNavigationRequest() ? route.fulfill({ status: 204 }) : route.continue(),
  );
  await app.evaluate(countTaps);
}

/** Lets the keyboard open, if there is anything to write. */
function write(): void {
  const layer = document.querySelector('.modal, #drawer:not([hidden]), #callScreen.active') ?? document.body;
  const fields = [...layer.querySelectorAll<HTMLElement>('textarea, input:not([type=checkbox], [type=file])')];
  fields.find((field) => field.getClientRects().length > 0)?.focus();
}

/** Text fields and choosers take every tap, and what code taps is no finger. */
function countTaps(): void {
  window.taken = [];
  window.missed = [];
  window.confirm = () => false;
  window.open = () => null;
  const controlAt = (target: EventTarget | null) => (target as Element).closest('a, button, summary');
  let pressed: Element | null = null;
  document.addEventListener(
    'pointerdown',
    ({ target }) => {
      pressed = controlAt(target);
    },
    true,
  );
  document.addEventListener(
    'click',
    ({ target, detail }) => {
      const control = controlAt(target);
      if (!control || (detail === 0 && control !== pressed)) return;
      window.taken.push(control.outerHTML.slice(0, 80));
      if (pressed && control !== pressed) window.missed.push(control.outerHTML.slice(0, 80));
    },
    true,
  );
}

interface Found {
  name: string;
  x: number;
  y: number;
  isQuick: boolean;
}

interface Search {
  place: string;
  seen: string[];
  /** Whether the place has just been opened. */
  isFresh: boolean;
  leadsOut: string;
}

/**
 * Brings the next button that was not seen yet into view; nothing where the last tap has led elsewhere. Of equal buttons in
 * several records one is enough, and so it is of what stands around many places.
 */
function nextButton({ place, seen, isFresh, leadsOut }: Search) {
  const layer = document.querySelector('.modal, #drawer:not([hidden]), #callScreen.active') ?? document.body;
  const panel = document.querySelector('#dockPanel:not([hidden])')?.ariaLabel;
  const shown = [layer.id || layer.ariaLabel, document.getElementById('screenHead')?.textContent, panel].join();
  if (isFresh) window.shown = shown;
  else if (shown !== window.shown) return undefined;
  for (const button of layer.querySelectorAll<HTMLElement>('button, summary')) {
    const label = (button.ariaLabel ?? button.textContent ?? '').replace(/[:：].*/s, '').trim();
    const isOwn = button.closest('.screen:not(#screen-home), #dockPanel, .modal, #drawer, #callScreen');
    const name = [isOwn ? place : 'around', button.id, label.slice(0, 40)].join(' ');
    if (seen.includes(name) || button.matches(`:disabled, ${leadsOut}`)) continue;
    button.scrollIntoView({ block: 'center' });
    const { x, y, width, height } = button.getBoundingClientRect();
    const middle = { x: x + width / 2, y: y + height / 2 };
    // Another part may lie over it, such as the composer over the end of a list.
    if (width === 0 || !button.contains(document.elementFromPoint(middle.x, middle.y))) continue;
    window.taken = [];
    window.missed = [];
    return { name, ...middle, isQuick: button.closest('[data-quick]') !== null };
  }
  return undefined;
}
