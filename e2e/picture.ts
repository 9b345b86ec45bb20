import type { Page } from 'playwright';
import { openApp, startHouse } from './every-place';

const SPOKEN = {
  ar: ['ضيفي عالمشتريات كيلوين بندورة وربطة بقدونس', 'وكمان طبق بيض', 'ذكريني بكرا الساعة 9 الصبح بموعد طبيب الأسنان'],
  en: ['Add milk and 2 packs of rice to the list', 'I paid 12.5 JD for groceries', 'What is 15% of 240?'],
};

/** A conversation in each language, and the room that shows what came of the first. */
export async function drawPicture(file: string): Promise<void> {
  const { browser, url, close } = await startHouse();
  try {
    const look = { theme: 'light', full: false, height: 680 } as const;
    const pictures: string[] = [];
    const draw = async (app: Page) => pictures.push((await app.screenshot()).toString('base64'));
    for (const lang of ['ar', 'en'] as const) {
      const app = await openApp(browser, url, { ...look, lang });
      for (const text of SPOKEN[lang]) await say(app, text);
      await draw(app);
      if (lang === 'en') continue;
      await app.evaluate(`house.openRoom('daily')`);
      await app.locator('#hsList li').first().waitFor();
      await app.locator('.card', { has: app.locator('#hsList') }).evaluate((card) => card.scrollIntoView());
      await draw(app);
    }
    const [arabic, room, english] = pictures;
    const sheet = await browser.newPage({ viewport: { width: 1128, height: 704 } });
    const shown = [arabic, english, room].map((picture) => `<img src="data:image/png;base64,${picture}">`);
    await sheet.setContent(`<style>${STYLE}</style>${shown.join('')}`);
    await sheet.screenshot({ path: file, type: 'jpeg', quality: 82 });
  } finally {
    await close();
  }
}

async function say(app: Page, text: string): Promise<void> {
  const answers = app.locator('#chatLog .msg.bexaro:not(.typing)');
  const before = await answers.count();
  await app.locator('#composerInput').fill(text);
  await app.locator('#sendBtn').click();
  await answers.nth(before).waitFor();
}

const STYLE = `
  body { margin: 12px; display: flex; gap: 12px; background: #dedad0 }
  img { width: 360px; border-radius: 16px }`;
