import type { Page, Route } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, openForm, signedInPhone } from './app';

interface Change {
  /** The entry of the drawer behind which it is asked for. */
  entry: string;
  ask: (app: Page) => Promise<void>;
  /** What says there that it was done. */
  told: string;
  /** Where the account lists it, and how many records it has then. */
  listed: [path: string, name: string, count: number];
}

const tap = (app: Page, name: string) => app.getByRole('button', { name, exact: true }).first().click();

const changes: Change[] = [
  {
    entry: 'طابور الطلبات',
    async ask(app) {
      await app.getByLabel('طلبك من بكسارو').fill('رتّب مواعيد الغد');
      await tap(app, 'أضف إلى الطابور');
    },
    told: 'رتّب مواعيد الغد',
    listed: ['/api/vorla/request-queue', 'queue', 1],
  },
  {
    entry: 'الحياة اليومية',
    async ask(app) {
      await openForm(app, 'dayPlanMorningBtn');
      await app.locator('#dayPlanMorningBtnForm input').fill('08:30');
      await app.locator('#dayPlanMorningBtn').click();
    },
    told: 'فُعّل التذكير الصباحي',
    listed: ['/api/automations', 'automations', 1],
  },
  {
    entry: 'بيت بكسارو',
    async ask(app) {
      await app.locator('#automationsEntry').click();
      await app.locator('#automationsList').getByRole('button').click();
      await app.locator('.modal .danger').click();
    },
    told: 'حُذفت الأتمتة',
    listed: ['/api/automations', 'automations', 0],
  },
  {
    entry: 'الحياة اليومية',
    ask: (app) => tap(app, 'ذكّرني يومياً: نوم مبكر'),
    told: 'أُنشئ تذكير يومي لهذه العادة',
    listed: ['/api/automations', 'automations', 1],
  },
  {
    entry: 'الحياة اليومية',
    async ask(app) {
      await tap(app, 'اعرض بريدي غير المقروء');
      await tap(app, 'لاحقاً: فاتورة الشهر جاهزة');
    },
    told: 'حُفظ القرار',
    listed: ['/api/vorla/batch11a/inbox', 'decisions', 1],
  },
  {
    entry: 'الخبراء',
    async ask(app) {
      await app.getByLabel('اكتب ما تريده من الخبير').fill('راجع أسعار الطحين');
      await tap(app, 'أرسل طلب التكليف');
    },
    told: 'أُرسل طلب التكليف',
    listed: ['/api/vorla/expert-appointments', 'appointments', 1],
  },
  {
    entry: 'ديوان الموافقات',
    ask: (app) => app.locator('#apprPlatformList').getByRole('button', { name: 'أرفض' }).click(),
    told: 'تم تسجيل الرفض',
    listed: ['/api/approvals', 'pending', 0],
  },
];

test.each<[string, (route: Route) => Promise<void>]>([
  ['gets lost', (route) => route.abort()],
  ['is a 502 of the gateway', (route) => route.fulfill({ status: 502, body: 'Bad gateway' })],
])('what the platform did is told as done, and is there once, also where its answer %s', async (_, answer) => {
  const { phone } = await signedInPhone();
  await phone.request.post('/api/google/connect', { data: { need: 'gmail.read' } });
  await phone.request.post('/api/vorla/health-habits', { data: { name: 'نوم مبكر', kind: 'sleep', time: '22:00' } });
  const app = await openApp(phone);
  for (const { entry, ask, told, listed } of changes) {
    await goTo(app, entry);
    const [path, name, count] = listed;
    await phone.route(`**${path}{,/**}`, async (route) => {
      const request = route.request();
      if (request.method() === 'GET' || request.url().endsWith('/preview')) return route.fallback();
      await route.fetch();
      await answer(route);
    });
    await ask(app);
    await expect(app.getByText(told).first()).toBeVisible();
    await phone.unrouteAll();
    const reply = await (await phone.request.get(path)).json();
    expect(reply[name], entry).toHaveLength(count);
  }
});
