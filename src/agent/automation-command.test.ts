import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { parseAutomationCommand } from './automation-command';

beforeEach(() => {
  // In Amman it is already the next day.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-05-08T22:00:00Z') });
});
afterEach(() => {
  vi.useRealTimers();
});

const daily = (action: string, time: string, note = '') => ({ action, kind: 'recurring', time, runAt: '', note });
const once = (runAt: string, note: string) => ({ action: 'chat_reminder', kind: 'once', time: '', runAt, note });

test.each([
  ['automation: morning summary 7:05', daily('morning_summary', '07:05')],
  ['أتمتة: ملخص ٠٧:٠٠', daily('morning_summary', '07:00')],
  ['\u200fاتمتة: ملخص 07:00', daily('morning_summary', '07:00')],
  ['اتمته: دليل 07:00', daily('refresh_guide', '07:00')],
  ['تذكير مره واحده: الطبيب 2026-05-10 10:00', once('2026-05-10T07:00:00.000Z', 'الطبيب')],
  ['أتمتة : تذكير 18:30 راجع ١٢ طلبًا', daily('chat_reminder', '18:30', 'راجع ١٢ طلبًا')],
  ['أتمتة: تذكير 8:00 م خذ الدواء', daily('chat_reminder', '20:00', 'خذ الدواء')],
  ['أتمتة: ذكّرني ٨:٠٠ مساءً خذ الدواء', daily('chat_reminder', '20:00', 'خذ الدواء')],
  ['automation: reminder 5:00 pm call mom', daily('chat_reminder', '17:00', 'call mom')],
  ['أتمتة: تذكير 1:00 ظهراً خذ الدواء', daily('chat_reminder', '13:00', 'خذ الدواء')],
  ['أتمتة: تذكير 2:30 بعد الظهر خذ الدواء', daily('chat_reminder', '14:30', 'بعد الظهر خذ الدواء')],
  ['أتمتة: تذكير 8:00 مساء الخير يا أمي', daily('chat_reminder', '20:00', 'مساء الخير يا أمي')],
  ['أتمتة: تذكير 3:30 العصر', daily('chat_reminder', '15:30', 'العصر')],
  ['أتمتة: تذكير 5:30 ليلاً الدواء', { error: 'bad-time' }],
  ['أتمتة: تذكير 8:00 مراجعة الطلبات', daily('chat_reminder', '08:00', 'مراجعة الطلبات')],
  ['automation: reminder 5:00 pmail check', daily('chat_reminder', '05:00', 'pmail check')],
  ['أتمتة: تذكير 16:30 ص الدواء', { error: 'bad-time' }],
  ['automation: remind me of the summary 08:00 please', daily('morning_summary', '08:00')],
  ['automation: remind me 09:00', { error: 'note-required' }],
  ['automation: 09:00 drink water', { error: 'unknown-action' }],
  ['automation: guide', { error: 'usage' }],
  ['Automation: reminder 25:00 x', { error: 'bad-time' }],
  ['automation:', undefined],
  ['the automation: guide 07:00', undefined],
  ['remind once: call 2026-05-10 01:30', once('2026-05-09T22:30:00.000Z', 'call')],
  ['تذكير مرة واحدة: 3 أرغفة 2026-05-09 1:30', once('2026-05-08T22:30:00.000Z', '3 أرغفة')],
  ['تذكير مرة واحدة: الطبيب 2026-05-10 ٤:٣٠ م', once('2026-05-10T13:30:00.000Z', 'الطبيب')],
  ['remind once: call 2026-05-09 01:00', { error: 'once-past' }],
  ['remind once: call 2026-02-30 10:00', { error: 'once-bad-date' }],
  ['remind once: call 2026-05-10 24:00', { error: 'once-bad-date' }],
  ['remind once: 2026-05-10 10:00', { error: 'once-usage' }],
  ['remind once: call tomorrow', { error: 'once-usage' }],
])('«%s» asks for an automation, a wrong one, or none', (text, asked) => {
  expect(parseAutomationCommand(text)).toEqual(asked);
});
