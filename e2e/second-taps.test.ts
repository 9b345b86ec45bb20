import type { Page } from 'playwright';
import { afterAll, expect, test } from 'vitest';
import { type Look, openApp, startHouse, visitEveryPlace } from './every-place';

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
  (lang) =>
    tapEveryButton({ lang, theme: 'dark' }, async (app, { x, y, isQuick }) => {
      await Promise.all([app.touchscreen.tap(x, y), app.touchscreen.tap(x, y)]);
      const { taken } = await tapped(app);
      return taken.length > (isQuick ? 2 : 1) && taken.join(', ');
    }),
);

test.concurrent.each([
  ['in the rooms', 'ar', true],
  ['everywhere else', 'en', false],
] as const)(
  'with the keyboard open each tap reaches what lies under the finger, and a further one deletes nothing else: %s',
  { timeout: PATIENCE_MS },
  async (_, lang, areRooms) => {
    let tap: Awaited<ReturnType<typeof fingerOn>> | undefined;
    /** What was asked to be deleted; a record that the account still shows may be asked for again. */
    const deletions = new Set<string>();
    await tapEveryButton(
      { lang, theme: 'light', writes: true, part: (place) => place.startsWith('room ') === areRooms },
      async (app, { x, y, isWriting }) => {
        if (!tap) {
          tap = await fingerOn(app);
          app.on('request', (request) => {
            const change = `${request.url()} ${request.postData()}`;
            if (request.method() === 'DELETE' || change.includes('"action":"delete"')) deletions.add(change);
          });
        }
        deletions.clear();
        await tap(x, y, 0);
        // The keyboard leaves, and so does a row, once the account has deleted it.
        if (isWriting) await app.setViewportSize(WHOLE_VIEW);
        await app.clock.runFor(IMPATIENCE_MS);
        await app.waitForFunction(() => !document.querySelector('.leaving'));
        await tap(x, y, IMPATIENCE_MS);
        const { missed } = await tapped(app);
        return (missed.length > 0 || deletions.size > 1) && [...missed, ...deletions].join(', ');
      },
    );
  },
);

test('a finger on the words beside a switch changes it once', async () => {
  const app = await openApp(house.browser, house.url, { lang: 'ar', theme: 'dark', full: false, touch: true });
  await app.evaluate(`house.openRoom('access')`);
  await app.getByText('تباين عالٍ').tap();
  expect(await app.getByRole('switch', { name: 'تباين عالٍ' }).getAttribute('aria-checked')).toBe('true');
  await app.context().close();
});

interface Round extends Pick<Look, 'lang' | 'theme'> {
  /** Whether the keyboard is open wherever there is something to write. */
  writes?: boolean;
  /** The places that are looked at; all unless given. */
  part?: (place: string) => boolean;
}

/** `tapTwice` gives what went wrong, if anything did. */
async function tapEveryButton(
  { writes = false, part, ...look }: Round,
  tapTwice: (app: Page, button: Found & { isWriting: boolean }) => Promise<string | false>,
): Promise<void> {
  const seen: string[] = [];
  let isStaying = false;
  let fine = 0;
  await visitEveryPlace(
    house.browser,
    house.url,
    { ...look, full: true, touch: true },
    async (app, place, openAgain) => {
      if (part && !part(place)) return;
      if (!isStaying) await stay(app);
      isStaying = true;
      const faults: string[] = [];
      let isFresh = true;
      for (;;) {
        // Far from the buttons, so that the next tap is a first one.
        await app.touchscreen.tap(1, 1);
        const isWriting = writes && (await app.evaluate(write));
        if (isWriting) await app.setViewportSize(ABOVE_KEYBOARD);
        const button: Found | undefined = await app.evaluate(nextButton, { place, seen, isFresh, leadsOut: LEADS_OUT });
        if (!button && isFresh) break;
        isFresh = !button;
        if (!button) {
          await openAgain();
          await app.clock.runFor(MOTION_MS);
          continue;
        }
        seen.push(button.name);
        const fault = await tapTwice(app, { ...button, isWriting });
        if (fault) faults.push(`${button.name}: ${fault}`);
        else if ((await tapped(app)).taken.length) fine++;
      }
      expect(faults).toEqual([]);
    },
  );
  expect(fine).toBeGreaterThan(part ? 150 : 400);
}

function tapped(app: Page): Promise<Pick<Window, 'taken' | 'missed'>> {
  return app.evaluate(() => ({ taken: window.taken, missed: window.missed }));
}

declare global {
  interface Window {
    /** Where taps have reached the page's own code since the last button was found. */
    taken: string[];
    /** Where one has arrived that began on another control. */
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

/** Taps so long after the one before, however fast the test is: else the browser would take the two for a double tap. */
async function fingerOn(app: Page) {
  const touch = await app.context().newCDPSession(app);
  let last = 0;
  return async (x: number, y: number, afterMs: number) => {
    last = afterMs ? last + afterMs / 1000 : Date.now() / 1000;
    const send = (type: 'touchStart' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
      touch.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: last });
    await Promise.all([send('touchStart', { x, y }), send('touchEnd')]);
  };
}

/** Puts the focus into a field, and gives whether there is one. */
function write(): boolean {
  const layer = document.querySelector('.modal, #drawer:not([hidden]), #callScreen.active') ?? document.body;
  const fields = [...layer.querySelectorAll<HTMLElement>('textarea, input:not([type=checkbox], [type=file])')];
  const field = fields.find((each) => each.getClientRects().length > 0);
  field?.focus();
  return field !== undefined;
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
      const text = (control ?? (target as Element)).outerHTML.slice(0, 80);
      if (pressed && control !== pressed && detail > 0) window.missed.push(text);
      else if (control && (control === pressed || detail > 0)) window.taken.push(text);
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
