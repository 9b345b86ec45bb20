/*
 * Drives the attendance room through the page against a fake host: fields are filled by id,
 * buttons are clicked, and what was sent, toasted and left in the forms is compared. Before each
 * test the page and the state are blank and an account is signed in. Each test then calls open,
 * which lays out the answers by method and address, opens the room and returns a reader for the
 * requests that were not GET. The helpers type and send do what a user does in one form.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { type Answer, fakeHost, lateAnswer } from '../../../platform/fake-host';
import { t } from '../../../shell/kit/language';
import { openRoom } from '../../../shell/rooms';
import type { TextKey } from '../../../shell/strings';
import { noteAccountChange } from '../../../store/account';
import { replaceState, state } from '../../../store/live-state';
import { blankState } from '../../../store/state-fields';
import { signInAs } from '../../../testing/account';
import { showPage } from '../../../testing/page';
import { settled } from '../../../testing/settled';
import { DAY_MS, deviceDay } from '../../../util/time';
import './attendance-room';

const at = '/api/vorla/attendance';
/**
 * Used both in the addresses that are answered and in the bodies that are expected, so the two
 * agree.
 */
const today = deviceDay();
const EMPLOYEES = `GET ${at}/employees`;
const RECORD = `POST ${at}/records`;
/**
 * Omar comes first in the default list, so the first edit or delete button is his, and he is sent
 * where nobody was chosen.
 */
const omar = { id: 4, name: 'عمر', department: 'المخبز' };
const rana = { id: 7, name: 'رنا' };
const sara = { id: 9, name: 'سارة' };

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
});

/**
 * Typed as an input even where the id is that of a card or a button, so that value and
 * ariaDisabled can be read without a cast.
 */
const place = (id: string) => document.getElementById(id) as HTMLInputElement;
const toasted = () => document.querySelector('#toast span')?.textContent;
/**
 * Takes the first button with that translated label, or undefined; a click through ?. on a missing
 * one does nothing, and the expectations after it must notice.
 */
const button = (within: string, label: TextKey) =>
  [...place(within).querySelectorAll('button')].find(({ textContent }) => textContent?.trim() === t(label));

/**
 * Answers given by a test are spread last, so they replace the default of the same address and
 * leave the others as they are.
 */
async function open(answers: Record<string, (Answer | Promise<Answer>)[]> = {}) {
  // Thirty days with today among them: the first is 29 days back. The address must match the one
  // the room asks for.
  const from = deviceDay(Date.now() - 29 * DAY_MS);
  const sent = fakeHost({
    [EMPLOYEES]: [{ body: { ok: true, employees: [omar, rana, sara] } }],
    [`GET ${at}/policy`]: [{ body: { ok: true, policy: null } }],
    [`GET ${at}/records?from=${from}&to=${today}`]: [{ body: { ok: true, records: [] } }],
    [`GET ${at}/adjustments`]: [{ body: { ok: true, adjustments: [] } }],
    [`GET ${at}/analytics`]: [{ body: { ok: true, analytics: {} } }],
    [`GET ${at}/analytics/swaps`]: [{ body: { ok: true, swaps: {} } }],
    ...answers,
  });
  openRoom('attendance');
  await settled();
  // The list is filtered when the returned function is called, so it also holds what was sent
  // after the room opened. A request without a body shows null.
  return () => sent.filter(({ to }) => !to.startsWith('GET')).map(({ to, body }) => [to, JSON.parse(body ?? 'null')]);
}

/** As somebody types; a room that is left and opened again must know of it. */
function type(form: TextKey, typed: Record<string, string>): void {
  for (const [name, text] of Object.entries(typed)) {
    // The id joins the key of the form's first button and the field's name, as in
    // attRecSaveBtnForm-checkIn.
    const input = place(`${form}Form-${name}`);
    input.value = text;
    // Setting a value in code fires no event, so the input event is sent by hand, and it bubbles
    // as a typed one does.
    input.dispatchEvent(new Event('input', { bubbles: true }));
  }
}

async function send(form: TextKey): Promise<void> {
  // Waits until the button says it is enabled; the attribute must hold the text "false", so a
  // missing one keeps waiting.
  await vi.waitFor(() => expect(place(form).ariaDisabled).toBe('false'));
  place(form).click();
  await settled();
}

test('a register that can’t be read again stays, with all that was typed', async () => {
  const swaps = { body: { ok: true, swaps: {} } };
  // The swaps are read three times: well on opening, with a 500 after the save, and well again on
  // the retry.
  await open({ [`GET ${at}/analytics/swaps`]: [swaps, 500, swaps], [RECORD]: [{ body: {} }] });
  type('attEmpAddBtn', { name: 'ليث' });
  type('attRecSaveBtn', { employeeId: '7', checkIn: '08:00' });
  await send('attRecSaveBtn');
  expect(place('roomBody').textContent).toContain(t('attLoadFailed'));
  const shown = () => ['attEmpAddBtnForm-name', 'attRecSaveBtnForm-checkIn'].map((id) => place(id).value);
  // The employee form was never sent and keeps its name, while the record form was saved and is
  // empty again.
  expect(shown()).toEqual(['ليث', '']);
  button('roomBody', 'retry')?.click();
  await settled();
  expect(place('roomBody').textContent).not.toContain(t('attLoadFailed'));
  expect(shown()).toEqual(['ليث', '']);
});

test('an edited employee stays in the form while others are saved, and the next one is new again', async () => {
  const changed = `PUT ${at}/employees/4`;
  const added = `POST ${at}/employees`;
  const changes = await open({ [changed]: [{ body: {} }], [added]: [{ body: {} }], [RECORD]: [{ body: {} }] });
  button('attEmployees', 'attEdit')?.click();
  // The emptied department is missing from the body expected below, since empty fields are left
  // out of what is sent.
  type('attEmpAddBtn', { department: '', job: 'خباز' });
  type('attRecSaveBtn', { employeeId: '7', checkIn: '08:00' });
  await send('attRecSaveBtn');
  // Saving a check-in reads the register again, and that must not end the editing of Omar.
  expect(place('roomBody').textContent).toContain('تعدّل الآن: عمر');
  await send('attEmpAddBtn');
  expect(place('roomBody').textContent).not.toContain('تعدّل الآن');
  // Editing a second time and cancelling must clear both the fields and the link to Omar, so that
  // the next save is a POST and no PUT.
  button('attEmployees', 'attEdit')?.click();
  button('roomBody', 'cancel')?.click();
  expect(place('attEmpAddBtnForm-name').value).toBe('');
  type('attEmpAddBtn', { name: 'ليث' });
  await send('attEmpAddBtn');
  expect(changes()).toEqual([
    [RECORD, { employeeId: 7, date: today, checkIn: '08:00' }],
    [changed, { name: 'عمر', job: 'خباز' }],
    [added, { name: 'ليث' }],
  ]);
});

test('the next check-in can be typed while the last one is on its way, on the same day and with the same hour', async () => {
  const saving = lateAnswer();
  await open({ [RECORD]: [saving.promise] });
  type('attRecSaveBtn', { employeeId: '7', date: '2024-05-07', checkIn: '08:00', checkOut: '16:00' });
  // Clicked directly and not through send, as the answer is still open while the next entry is
  // typed.
  place('attRecSaveBtn').click();
  type('attRecSaveBtn', { employeeId: '9', checkIn: '08:00' });
  saving.resolve({ body: {} });
  await settled();
  const shown = ['employeeId', 'date', 'checkIn', 'checkOut'].map((name) => place(`attRecSaveBtnForm-${name}`).value);
  // The hour typed again stays though it equals the saved one. The check-out belonged to the saved
  // entry and is cleared, and the date is kept for the next person.
  expect(shown).toEqual(['9', '2024-05-07', '08:00', '']);
});

/**
 * Rana's day with a check-in at 08:00 and no check-out; the tests below set new times against it.
 */
const noted = { id: 1, employeeId: 7, date: today, checkIn: '08:00' };
const asked = () => document.querySelector('.modal');

// Each row gives the title, the typed times, the button to press in the question (undefined where
// none may appear) and the number of saves.
test.each([
  ['a time that was missing completes the day', { checkOut: '16:00' }, undefined, 1],
  ['the same time once more changes nothing', { checkIn: '08:00', checkOut: '16:00' }, undefined, 1],
  ['another time takes the place of the first after a yes', { checkIn: '09:00' }, '.main', 1],
  ['without a yes the first one stays, and so does what was typed', { checkIn: '09:00' }, '.bare', 0],
])('%s', async (_, times, answer, saves) => {
  // The list of the month stays empty and only the answer for today alone holds the record, so the
  // room must ask for that day again before it saves.
  const changes = await open({
    // Noted on another phone, since the room was opened.
    [`GET ${at}/records?from=${today}&to=${today}`]: [{ body: { ok: true, records: [noted] } }],
    [RECORD]: [{ body: {} }],
  });
  type('attRecSaveBtn', { employeeId: '7', ...times });
  await send('attRecSaveBtn');
  if (answer) await vi.waitFor(() => expect(asked()?.textContent).toContain('رنا'));
  else expect(asked()).toBeNull();
  // Where no question is expected there is no dialog, and the chain ends before a selector is
  // used.
  asked()
    ?.querySelector<HTMLElement>(answer ?? '')
    ?.click();
  await settled();
  expect(changes()).toHaveLength(saves);
  expect(toasted()).toBe(t(saves ? 'attRecSaved' : 'attRecStays'));
  // A saved form is emptied, while after a no the typed 09:00 is still there to be changed.
  expect(place('attRecSaveBtnForm-checkIn').value).toBe(saves ? '' : '09:00');
});

test('a time that the list shows is asked about at once, and one that a late answer brings disturbs no next entry', async () => {
  const from = deviceDay(Date.now() - 29 * DAY_MS);
  // The answer for the single day is held back, so the first question can only come from the list
  // that is already shown.
  const day = lateAnswer();
  await open({
    [`GET ${at}/records?from=${from}&to=${today}`]: [{ body: { ok: true, records: [noted] } }],
    [`GET ${at}/records?from=${today}&to=${today}`]: [day.promise],
  });
  type('attRecSaveBtn', { employeeId: '7', checkIn: '09:00' });
  await send('attRecSaveBtn');
  asked()?.querySelector<HTMLElement>('.bare')?.click();
  await settled();
  expect(toasted()).toBe(t('attRecStays'));
  // The 09:00 refused for Rana is still in the form and is now sent for Sara, whose day is not
  // known yet.
  type('attRecSaveBtn', { employeeId: '9' });
  await send('attRecSaveBtn');
  place('attRecSaveBtnForm-checkOut').focus();
  day.resolve({ body: { ok: true, records: [{ ...noted, employeeId: 9 }] } });
  await settled();
  // The late answer shows 08:00 for Sara, but a field has the focus, so the question waits until
  // the field is left.
  expect(asked()).toBeNull();
  place('attRecSaveBtnForm-checkOut').blur();
  await vi.waitFor(() => expect(asked()?.textContent).toContain('سارة'));
  asked()?.querySelector<HTMLElement>('.bare')?.click();
  await settled();
});

test('a record with a mistyped date stands first, where it can be deleted', async () => {
  const from = deviceDay(Date.now() - 29 * DAY_MS);
  // Lies outside the thirty days that were asked for and so comes apart from the list, as the
  // record written last.
  const lastWritten = { ...noted, id: 2, employeeId: 4, date: '2023-11-02' };
  await open({
    [`GET ${at}/records?from=${from}&to=${today}`]: [{ body: { ok: true, records: [noted], lastWritten } }],
  });
  const rows = [...place('attRecords').querySelectorAll('li')].map(({ textContent }) => textContent);
  expect(rows).toEqual([expect.stringContaining('02/11/2023'), expect.stringContaining('رنا')]);
});

test('below a month of records, the form is near: the newest few show, and the others when they are asked for', async () => {
  const from = deviceDay(Date.now() - 29 * DAY_MS);
  // Forty-five are more than both steps, so the 5 and the 30 expected below are cut by the room
  // and not by the data.
  const records = Array.from({ length: 45 }, (_, id) => ({ id, employeeId: 7, date: today, note: `no. ${id}` }));
  const all = `GET ${at}/records?from=${from}&to=${today}`;
  const less = { body: { ok: true, records: records.toSpliced(1, 1) } };
  await open({ [all]: [{ body: { ok: true, records } }, less], [`DELETE ${at}/records/1`]: [{ body: {} }] });
  // Picks "no. 7" and the like out of a row's text, so that rows compare directly with the notes.
  const shown = () =>
    [...place('attRecords').querySelectorAll('li')].map((row) => row.textContent?.match(/no\. \d+/)?.[0]);
  const first = (count: number) => records.slice(0, count).map(({ note }) => note);
  expect(shown()).toEqual(first(5));
  place('attRecords').querySelector<HTMLElement>('.wide')?.click();
  expect(shown()).toEqual(first(30));
  place('attRecords').querySelector<HTMLElement>('.wide')?.click();
  // One that comes into reach in its place is no new one.
  place('attRecords').querySelectorAll<HTMLElement>('li .controls button')[1]?.click();
  await settled();
  expect(shown()).toEqual(first(5));
});

test('whoever is chosen stays chosen when another employee leaves', async () => {
  // Without Omar, Rana moves from the second place to the first, so the choice must hang on her id
  // and not on her position.
  const left = { body: { ok: true, employees: [rana, sara] } };
  await open({
    [EMPLOYEES]: [{ body: { ok: true, employees: [omar, rana, sara] } }, left],
    [`DELETE ${at}/employees/4`]: [{ body: {} }],
  });
  type('attRecSaveBtn', { employeeId: '7' });
  place('attEmployees').querySelector<HTMLButtonElement>('.danger')?.click();
  await settled();
  expect(place('attRecSaveBtnForm-employeeId').value).toBe('7');
});

// Each row names the button, what is typed and the text of the refusal. An adjustment at 24:00 is
// refused for its missing reason first, and for the time only once a reason is there. 2023-02-29
// is refused as 2023 has no such day.
test.each<[TextKey, Record<string, string>, TextKey]>([
  ['attRecSaveBtn', { date: '٢٠٢٤-٠٥-٠٧', checkIn: '8' }, 'attRecBadDate'],
  ['attRecSaveBtn', { checkIn: '٢٤:٠٠' }, 'attRecBadTime'],
  ['attRecSaveBtn', { checkIn: '4:30' }, 'attRecBadTime'],
  ['attRecSaveBtn', {}, 'attRecNoTime'],
  ['attRecSaveBtn', { checkIn: '16:00', checkOut: '08:00' }, 'attRecBadOut'],
  ['attPolicySaveBtn', { workStart: '22:00', workEnd: '06:00', graceMinutes: '121' }, 'attRecBadOut'],
  ['attPolicySaveBtn', { workStart: '' }, 'attRecBadTime'],
  ['attPolicySaveBtn', { graceMinutes: '7.5' }, 'attRecBadTime'],
  ['attPolicySaveBtn', { graceMinutes: '' }, 'attRecBadTime'],
  ['attAdjAddBtn', { newCheckIn: '24:00' }, 'required'],
  ['attAdjAddBtn', { newCheckIn: '24:00', reason: 'x' }, 'attRecBadTime'],
  ['attAdjAddBtn', { reason: 'x' }, 'attRecNoTime'],
  ['attRepWeeklyBtn', { date: '2023-02-29' }, 'attRecBadDate'],
  ['attProfCompBtn', {}, 'attProfEmpty'],
])('%s with %j says %s', async (form, typed, text) => {
  // These two are second buttons of their forms. The field ids carry the key of the first button,
  // so typing goes by that one and sending by the other.
  const first = { attRepWeeklyBtn: 'attRepDailyBtn', attProfCompBtn: 'attProfBtn' }[form as string] ?? form;
  const changes = await open();
  type(first as TextKey, typed);
  await send(form);
  // Both are compared at once: the refusal is told, and no change has reached the host.
  expect([toasted(), changes()]).toEqual([t(text), []]);
});

test('without employees nobody can be recorded, and the empty field says so', async () => {
  // An empty list leaves nothing to choose, so the required field stays empty although a time was
  // typed.
  const changes = await open({ [EMPLOYEES]: [{ body: { ok: true, employees: [] } }] });
  type('attRecSaveBtn', { checkIn: '08:00' });
  await send('attRecSaveBtn');
  expect([toasted(), changes()]).toEqual([t('required'), []]);
  expect(place('attRecSaveBtnForm-employeeId').ariaInvalid).toBe('true');
});

test('an absence needs no times, and a policy begins the form that saved it', async () => {
  const policy = { workStart: '09:00', workEnd: '16:00', graceMinutes: 0 };
  const changes = await open({
    [`POST ${at}/adjustments`]: [{ body: {} }],
    [`POST ${at}/policy`]: [{ body: {} }],
    [`GET ${at}/policy`]: [{ body: { ok: true, policy: null } }, { body: { ok: true, policy } }],
  });
  type('attAdjAddBtn', { kind: 'absence', reason: 'مريض' });
  await send('attAdjAddBtn');
  type('attPolicySaveBtn', { workStart: '09:00', graceMinutes: '٠' });
  await send('attPolicySaveBtn');
  // Omar's id 4 is sent though nobody was chosen, and the Arabic digit typed for the grace minutes
  // arrives as the number 0.
  expect(changes().map(([, body]) => body)).toEqual([
    { employeeId: 4, date: today, kind: 'absence', reason: 'مريض' },
    policy,
  ]);
  // The hour now comes from the policy that was read again, not from an emptied form.
  expect(place('attPolicySaveBtnForm-workStart').value).toBe('09:00');
});

test('what another phone has written of an employee and of the work rules since stays, and unread nothing is sent', async () => {
  const elsewhere = { ...omar, department: 'الفرن', job: 'خباز' };
  const rules = { workStart: '08:00', workEnd: '16:00', graceMinutes: 15 };
  // One object answers the reads of the policy, and changing its body later plays the part of the
  // other phone.
  const now = { body: { ok: true, policy: { ...rules, policyText: '' } } };
  const [changed, saved] = [`PUT ${at}/employees/4`, `POST ${at}/policy`];
  const sentTo = await open({
    [EMPLOYEES]: [{ body: { ok: true, employees: [omar] } }, 500, { body: { ok: true, employees: [elsewhere] } }],
    [`GET ${at}/policy`]: [now],
    [changed]: [{ body: {} }],
    [saved]: [{ body: {} }],
  });
  button('attEmployees', 'attEdit')?.click();
  type('attEmpAddBtn', { name: 'عمر علي' });
  await send('attEmpAddBtn');
  expect([sentTo(), toasted(), place('attEmpAddBtnForm-name').value]).toEqual([[], t('attFailed'), 'عمر علي']);
  await send('attEmpAddBtn');
  type('attPolicySaveBtn', { workEnd: '17:00' });
  now.body.policy = { ...rules, policyText: 'حساسية' };
  await send('attPolicySaveBtn');
  now.body.policy = { ...rules, workEnd: '17:00', policyText: 'مكسرات' };
  // Typed before the room is opened again: the new read may refresh the other fields but not this
  // one.
  type('attPolicySaveBtn', { workStart: '07:00' });
  // As a return to the app does.
  openRoom('attendance');
  await settled();
  await send('attPolicySaveBtn');
  // Only what was typed here differs from the newest answer. The last save sends 07:00 from this
  // form, with the text written elsewhere in the meantime.
  expect(sentTo()).toEqual([
    [changed, { name: 'عمر علي', department: 'الفرن', job: 'خباز' }],
    [saved, { ...rules, workEnd: '17:00', policyText: 'حساسية' }],
    [saved, { ...rules, workStart: '07:00', workEnd: '17:00', policyText: 'مكسرات' }],
  ]);
});

test('a week’s report says which days it is of', async () => {
  const report = { perEmployee: [{ employee: rana, presentDays: 1 }] };
  // The week begins with the typed day, and its seventh day falls into the next year.
  await open({ [`GET ${at}/reports/weekly?weekStart=2026-12-27`]: [{ body: { ok: true, report } }] });
  type('attRepDailyBtn', { date: '2026-12-27' });
  await send('attRepWeeklyBtn');
  expect(place('roomBody').textContent).toContain('من 27/12/2026 إلى 02/01/2027');
});

test('a report stays when the next one fails, and goes when the register has changed', async () => {
  const report = { counts: { present: 2 }, rows: [{ employee: { name: 'رنا' }, status: 'late', record: null }] };
  await open({
    [`GET ${at}/reports/daily?date=${today}`]: [{ body: { ok: true, report } }],
    [`GET ${at}/reports/weekly?weekStart=${today}`]: [{ body: { ok: true } }],
    [RECORD]: [{ body: {} }],
  });
  await send('attRepDailyBtn');
  await send('attRepWeeklyBtn');
  expect([toasted(), place('roomBody').textContent?.includes('رنا — تأخير')]).toEqual([t('attFailed'), true]);
  // A saved record makes the room read the register again, which drops the report that was looked
  // up before.
  type('attRecSaveBtn', { checkIn: '08:00' });
  await send('attRecSaveBtn');
  expect(place('roomBody').textContent).not.toContain('رنا — تأخير');
});

// Each row gives the word for the title, the button pressed in the dialog, the professions
// afterwards and the requests to the profile.
test.each([
  ['yes', '.main', ['طبيب'], ['PATCH /api/auth/profile']],
  ['no', '.bare', ['معلمة', 'كاتبة'], []],
])('a region question replaces the user’s own professions only after a %s', async (_, answer, professions, sent) => {
  const me = { user: { professions: ['معلمة', 'كاتبة'] } };
  const changes = await open({ 'GET /api/auth/me': [{ body: me }], 'PATCH /api/auth/profile': [{ body: {} }] });
  type('attProfBtn', { profession: 'طبيب' });
  // The region question is asked with the profession typed in the other form, and that is what the
  // dialog asks about.
  type('regionSectionBtn', { region: 'إربد' });
  await send('regionSectionBtn');
  document.querySelector<HTMLElement>(`.modal ${answer}`)?.click();
  await settled();
  expect(state.professions).toEqual(professions);
  expect(
    changes()
      .map(([to]) => to)
      .filter((to) => to.includes('profile')),
  ).toEqual(sent);
  // The question itself is asked after a yes and after a no; only the change of the profile
  // depends on the answer.
  const asked = state.conversations.flatMap(({ messages }) => messages.map(({ text }) => text));
  expect(asked).toContain('خصوصية منطقتي: إربد');
});
