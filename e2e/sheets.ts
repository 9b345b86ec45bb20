import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Browser } from 'playwright';
import { type Look, startHouse, visitEveryPlace } from './every-place';

const FOLDER = '.local/sheets';
const COLUMNS = 9;
const AT_ONCE = 2;
const LANGUAGES = ['ar', 'en'] as const;
const THEMES = ['dark', 'light'] as const;

/** Draws every screen and room on one sheet for each language and theme, empty and full. */
export async function drawSheets(width: number, text: number, height: number): Promise<void> {
  const { browser, url, close } = await startHouse();
  mkdirSync(FOLDER, { recursive: true });
  try {
    const languages = LANGUAGES.flatMap((lang) => THEMES.map((theme) => ({ lang, theme })));
    const looks = languages.flatMap((look) => [false, true].map((full) => ({ ...look, full, width, text, height })));
    // More at once than a busy machine can draw in time.
    for (let start = 0; start < looks.length; start += AT_ONCE) {
      await Promise.all(looks.slice(start, start + AT_ONCE).map((look) => drawSheet(browser, url, look)));
    }
  } finally {
    await close();
  }
}

async function drawSheet(browser: Browser, address: string, look: Look & { width: number }): Promise<void> {
  const pictures: string[] = [];
  await visitEveryPlace(browser, address, look, async (app, place) => {
    // The browser leaves out what was below the view a moment ago.
    await app.addStyleTag({ content: '* { content-visibility: visible !important }' });
    await app.evaluate(unfold);
    const picture = (await app.screenshot({ fullPage: true })).toString('base64');
    await app.evaluate("document.documentElement.removeAttribute('style')");
    pictures.push(`<figure><figcaption>${place}</figcaption><img src="data:image/png;base64,${picture}"></figure>`);
  });
  const sheet = await browser.newPage({ viewport: { width: COLUMNS * (look.width + 12) + 12, height: 800 } });
  await sheet.setContent(`<style>${STYLE}</style><main>${pictures.join('')}</main>`);
  const file = join(FOLDER, `${look.lang}-${look.theme}-${look.full ? 'full' : 'empty'}.png`);
  await sheet.screenshot({ path: file, fullPage: true });
  await sheet.close();
  console.log(file);
}

/** Makes the page as long as what its screen holds. The view keeps its size, by which the styles go. */
function unfold(): void {
  const screen = document.querySelector('.screen.active');
  const hidden = screen ? screen.scrollHeight - screen.clientHeight : 0;
  document.documentElement.style.cssText = `overflow: visible; height: ${innerHeight + hidden}px`;
}

const STYLE = `
  body { margin: 12px; background: #888; font: 14px sans-serif }
  main { columns: ${COLUMNS}; column-gap: 12px }
  figure { margin: 0 0 12px; break-inside: avoid }
  img { display: block }`;
