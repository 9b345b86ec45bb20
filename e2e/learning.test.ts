import type { BrowserContext, Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, phone, platformIs, signedInPhone } from './app';

test.each(['guest', 'user'])(
  "a %s is told that the tutor can't be reached, then gets a quiz, and finds its result again",
  async (role) => {
    const device = role === 'guest' ? await phone({ seenLogin: true }) : (await signedInPhone()).phone;
    const app = await openLearning(device);
    await app.getByRole('button', { name: 'اسأل المدرس الذكي' }).click();
    await app.getByLabel('الموضوع').fill('جدول الضرب');
    await platformIs('refusing', { status: 500 });
    await app.getByRole('button', { name: 'اشرح لي الدرس' }).click();
    await expect(app.locator('.tutor-output')).toContainText('المدرس الذكي غير متاح الآن');
    await platformIs('normal');
    await app.getByRole('button', { name: 'حوّله إلى اختبار' }).click();

    const questions = app.getByRole('group');
    await expect(questions).toHaveCount(3);
    for (const question of await questions.all()) {
      const [first = 0, second = 0] =
        (await question.locator('b').innerText()).match(/\d+(?= [×=])/g)?.map(Number) ?? [];
      await question.getByRole('radio', { name: String(first * second), exact: true }).check();
    }
    await app.getByRole('button', { name: 'تحقق من إجاباتي' }).click();
    await expect(app.getByText('ممتاز — كل الإجابات صحيحة!')).toBeInViewport();
    await app.close();

    const restarted = await openLearning(device);
    await restarted.getByRole('button', { name: 'نتائجي المحفوظة' }).click();
    await expect(restarted.locator('#educationBody .list-row')).toContainText('جدول الضرب — 3/3');
  },
);

async function openLearning(on: BrowserContext): Promise<Page> {
  const app = await openApp(on);
  await goTo(app, 'التعلّم');
  return app;
}
