import { expect, test } from 'vitest';
import { ammanDay } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import { tellWhen } from './day';
import type { Hands } from './hands';

const day = dayAfter(ammanDay(), 1);
const kept: Record<string, object> = {
  '/api/memory/items': { items: [] },
  '/api/automations': {
    automations: [
      { action: 'chat_reminder', kind: 'once', runAt: `${day}T13:00:00.000Z`, note: 'طبيب الأسنان' },
      { action: 'chat_reminder', kind: 'recurring', time: '09:00', note: 'حبة الضغط' },
      { action: 'chat_reminder', kind: 'once', runAt: '2020-01-05T13:00:00.000Z', note: 'اجتماع المدرسة' },
    ],
  },
  '/api/vorla/household-bills': {
    bills: [
      { name: 'Internet', amount: 25, dueDate: day, paid: false },
      { name: 'الماء', amount: 18, dueDate: day, paid: true },
    ],
  },
};
const hands = { read: async (path: string) => kept[path] ?? {} } as Hands;

test.each([
  ['dentist', /^طبيب الأسنان، غداً \S+ الساعة 4 مساءً\.$/],
  ['دكتور الاسنان', /^طبيب الأسنان، غداً/],
  ['حبة الضغط', /^حبة الضغط، كل يوم الساعة 9 صباحاً\.$/],
  ['النت', /^للدفع: Internet.*، غداً/],
  [undefined, /^طبيب الأسنان، غداً [^\n]*$/],
  ['طبيب العيون', /^لا موعد عندي باسم/],
  ['المي', /^لا موعد عندي باسم/],
  ['اجتماع المدرسة', /^لا موعد عندي باسم/],
])('when «%s» is', async (name, told) => {
  const { result } = await tellWhen.carryOut({ hands, lang: 'ar', earlier: [], replaces: [] }, { name });
  expect(result?.ar).toMatch(told);
});
