import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeHost } from '../../platform/fake-host';
import { t } from '../../shell/kit/language';
import { openRoom } from '../../shell/rooms';
import type { TextKey } from '../../shell/strings';
import { noteAccountChange } from '../../store/account';
import { replaceState } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import './kids-appointments-room';

const LIST = 'GET /api/vorla/kids-appointments';
const ADD = 'POST /api/vorla/kids-appointments';
const training = { childName: 'ليان', title: 'ملاكمة', date: '2024-02-29' };

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
});

afterEach(() => {
  vi.restoreAllMocks();
});

test.each<[Record<string, string>, unknown, TextKey]>([
  [{ ...training, childName: ' ' }, {}, 'required'],
  [{ ...training, date: '2026-02-29', time: '7:30' }, {}, 'kidsApptBadDate'],
  [{ ...training, date: '٢٠٢٤-٠٢-٢٩' }, {}, 'kidsApptBadDate'],
  [{ ...training, time: '24:00' }, {}, 'kidsApptBadTime'],
  [{ ...training, time: '23:59' }, { reminderCreated: true }, 'kidsApptReminderOn'],
  [training, '', 'kidsApptReminderOff'],
  [training, undefined, 'kidsApptFailed'],
  // The answer got lost, and the list shows the appointment.
  [training, null, 'saved'],
])('%j with the answer %j says %s', async (typed, reply, text) => {
  const sent = fakeHost({
    [LIST]: [[], reply === null ? [{ id: 1, ...typed }] : []].map((appointments) => ({
      body: { ok: true, appointments },
    })),
    [ADD]: [reply === undefined || reply === null ? 500 : { body: reply }],
  });
  openRoom('kidsAppointments');
  const button = await vi.waitUntil(() => document.getElementById('kidsApptAddBtn'));
  await vi.waitFor(() => expect(button.ariaDisabled).toBe('false'));
  const input = (name: string) => document.getElementById(`kidsApptAddBtnForm-${name}`) as HTMLInputElement;
  for (const [name, value] of Object.entries(typed)) input(name).value = value;
  button.click();
  await vi.waitFor(() => expect(document.querySelector('#toast span')?.textContent).toBe(t(text)));
  const isSaved = text === 'saved' || text.startsWith('kidsApptReminder');
  expect(input('title').value).toBe(isSaved ? '' : 'ملاكمة');
  if (isSaved) expect(sent.find(({ to }) => to === ADD)?.body).toBe(JSON.stringify(typed));
});

test.each([
  [-180, '29/02/2096 · 16:30', 'الوقت (مثل 16:30) — اختياري'],
  [-240, '29/02/2096 · 16:30 بتوقيت عمّان', 'الوقت (مثل 16:30) — اختياري، بتوقيت عمّان'],
])('with a clock %i minutes from UTC an appointment is at «%s»', async (offset, details, label) => {
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(offset);
  fakeHost({
    [LIST]: [{ body: { ok: true, appointments: [{ id: 1, ...training, date: '2096-02-29', time: '16:30' }] } }],
  });
  openRoom('kidsAppointments');
  const row = await vi.waitUntil(() => document.querySelector('#kidsApptList li'));
  expect(row.textContent).toContain(details);
  expect(document.querySelector('#kidsApptAddBtnForm')?.textContent).toContain(label);
});
