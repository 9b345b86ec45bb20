import { html, render } from 'lit-html';
import { beforeEach, expect, test, vi } from 'vitest';
import { type Answer, fakeHost, lateAnswer } from '../../platform/fake-host';
import { noteAccountChange } from '../../store/account';
import { putTypedBack } from '../../store/kept-typed';
import { replaceState } from '../../store/live-state';
import { storeText } from '../../store/own-texts';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { settled } from '../../testing/settled';
import { remoteSource } from './account/remote-source';
import { amountField, textField } from './form-fields';
import { t } from './language';
import { recordCard } from './record-card';

interface Bill {
  id: number;
  name: string;
  amount: number;
}

const WATER: Bill = { id: 1, name: 'ماء', amount: 9 };
const LIST = 'GET /api/vorla/household-bills';
const ADD = 'POST /api/vorla/household-bills';

let place: HTMLElement;

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  place = document.body.appendChild(document.createElement('div'));
});

/** A card of bills, in a place that also redraws for other reasons. */
function bills() {
  const redraw = () => render(html`${card.view()}`, place);
  const card = recordCard({
    title: 'blTitle',
    id: 'blList',
    source: remoteSource(() => window.BexaroPlatform?.fetchHouseholdBills(), redraw),
    list: ({ bills }) => bills,
    row: ({ id, name, amount }: Bill) => ({
      title: name,
      details: String(amount),
      buttons: [{ label: 'blMarkPaid', send: () => window.BexaroPlatform?.setHouseholdBillPaid(id, true) }],
    }),
    remove: ({ id }) => window.BexaroPlatform?.deleteHouseholdBill(id),
    form: {
      fields: { name: textField('blNamePh', { required: true }), amount: amountField('blAmountPh', { above: 0 }) },
      button: 'blAddBtn',
      keeps: ['amount'],
      save: (bill, edited) =>
        edited
          ? window.BexaroPlatform?.setHouseholdBillPaid(edited.id, true)
          : window.BexaroPlatform?.saveHouseholdBill({ ...bill, dueDate: null }),
    },
    edit: { label: 'attEdit', fill: ({ name, amount }) => ({ name, amount: String(amount) }) },
    texts: { empty: 'blEmpty', failed: 'blFailed', saved: 'saved' },
  });
  void card.load();
  redraw();
  return { redraw, load: card.load };
}

const button = (label: string) =>
  [...place.querySelectorAll('button')].find(({ textContent }) => textContent?.trim() === label);
const input = (name: string) => place.querySelector(`[name=${name}]`) as HTMLInputElement;
const listed = () => [...place.querySelectorAll('.list-row:not(.left) b')].map((title) => title.textContent?.trim());
const toasted = () => document.querySelector('#toast span')?.textContent;

function fill(name: string, amount: string): void {
  input('name').value = name;
  input('amount').value = amount;
  place.querySelector('form')?.requestSubmit();
}

test('a record is sent once, however often the button is tapped, and what is typed meanwhile stays', async () => {
  const saving = lateAnswer();
  const sent = fakeHost({
    [LIST]: [{ body: { bills: [] } }, { body: { bills: [{ id: 1, name: 'ماء', amount: 9 }] } }],
    [ADD]: [saving.promise],
  });
  const { redraw } = bills();
  await settled();
  expect(place.textContent).toContain('لا فواتير بعد');
  fill('ماء', '٩');
  fill('ماء', '٩');
  input('name').value = 'كهرباء';
  input('name').dispatchEvent(new Event('input', { bubbles: true }));
  redraw();
  saving.resolve({ body: { ok: true } });
  await settled();
  expect(sent.filter(({ to }) => to === ADD).map(({ body }) => JSON.parse(body ?? ''))).toEqual([
    { name: 'ماء', amount: 9, dueDate: null },
  ]);
  expect([listed(), input('name').value, input('amount').value]).toEqual([['ماء'], 'كهرباء', '٩']);
  expect(toasted()).toBe('تم الحفظ');
});

test('a refused field is marked and nothing is sent', async () => {
  const sent = fakeHost({ [LIST]: [{ body: { bills: [] } }] });
  bills();
  await settled();
  fill('ماء', '0');
  expect(input('amount').getAttribute('aria-invalid')).toBe('true');
  expect(sent.some(({ to }) => to === ADD)).toBe(false);
});

test.each([
  ['is changed', { body: {} }],
  ['is changed although no answer says so', 0],
])('a record that is put into the form %s, and the next one is new again', async (_, answer) => {
  const change = 'PATCH /api/vorla/household-bills/1';
  const sent = fakeHost({
    [LIST]: [9, 10].map((amount) => ({ body: { bills: [{ id: 1, name: 'ماء', amount }] } })),
    [change]: [answer],
    [ADD]: [{ body: {} }],
  });
  bills();
  await settled();
  button('تعديل')?.click();
  expect([input('name').value, input('amount').value]).toEqual(['ماء', '9']);
  fill('ماء', '10');
  await settled();
  await vi.waitFor(() => expect(document.getElementById('blAddBtn')?.ariaDisabled).toBe('false'));
  fill('كهرباء', '5');
  await settled();
  expect(sent.map(({ to }) => to).filter((to) => to !== LIST)).toEqual([change, ADD]);
});

test.each([
  ['refused', 400, 1],
  ['lost', 0, 2],
])(
  'when an answer is %s the text stays, and only a record that may be there is looked for',
  async (_, status, reads) => {
    const sent = fakeHost({ [LIST]: [{ body: { bills: [] } }], [ADD]: [status] });
    bills();
    await settled();
    fill('ماء', '9');
    await settled();
    expect([input('name').value, sent.filter(({ to }) => to === LIST).length]).toEqual(['ماء', reads]);
    expect(toasted()).toContain('تعذّر الوصول إلى فواتير البيت');
  },
);

test('while the account can’t be read, a record that may be there is looked for once at each try, and not sent again', async () => {
  const sent = fakeHost({ [LIST]: [{ body: { bills: [] } }, 0, 0, { body: { bills: [WATER] } }], [ADD]: [0] });
  bills();
  await settled();
  fill('ماء', '9');
  await settled();
  const sentTo = (address: string) => sent.filter(({ to }) => to === address).length;
  expect([toasted(), sentTo(LIST)]).toEqual([t('blFailed'), 2]);
  place.querySelector('form')?.requestSubmit();
  await settled();
  expect([toasted(), sentTo(LIST)]).toEqual([t('blFailed'), 3]);
  place.querySelector('form')?.requestSubmit();
  await settled();
  expect([toasted(), sentTo(ADD), input('name').value]).toEqual([t('saved'), 1, '']);
});

test.each<[string, (Answer | Promise<Answer>)[], number]>([
  ['of a list that was not read', [0, 0, { body: { bills: [WATER] } }], 0],
  [
    'that another phone has changed meanwhile',
    [{ body: { bills: [WATER] } }, { body: { bills: [{ ...WATER, paid: true }] } }],
    1,
  ],
])('an older record %s passes for no new one of the same name', async (_, lists, saves) => {
  const sent = fakeHost({ [LIST]: lists, [ADD]: [0] });
  const { load } = bills();
  await settled();
  fill('ماء', '9');
  await settled();
  void load();
  await settled();
  expect([listed(), input('name').value]).toEqual([['ماء'], 'ماء']);
  expect(sent.filter(({ to }) => to === ADD)).toHaveLength(saves);
  expect(toasted()).toBe(t('blFailed'));
});

test('a record that is sent before the list is there waits for the answer under way', async () => {
  const list = lateAnswer();
  const sent = fakeHost({ [LIST]: [list.promise], [ADD]: [200] });
  bills();
  fill('ماء', '9');
  await settled();
  expect(sent.map(({ to }) => to)).toEqual([LIST]);
  list.resolve({ body: { bills: [] } });
  await settled();
  expect(sent.map(({ to }) => to)).toEqual([LIST, ADD, LIST]);
});

test('a failed save that an earlier version of the app has kept is not taken for an older record', async () => {
  const typed = { name: 'ماء', amount: '9' };
  const doubt = { texts: ['ماء', '9'], before: ['1,ماء,9'] };
  const left = { typed, unclear: { typed, made: [{ name: 'ماء', amount: 9 }, null], doubt } };
  const kept = {
    form: 'blAddBtnForm',
    ownerEmail: 'a@example.com',
    typed: JSON.stringify(left),
    changedAt: Date.now(),
  };
  storeText('bexaro.vorla.typed.v1', JSON.stringify([kept]));
  putTypedBack();
  fakeHost({ [LIST]: [{ body: { bills: [WATER] } }] });
  bills();
  await settled();
  expect([input('name').value, toasted()]).toEqual(['ماء', undefined]);
});

test('what may have been made is not forgotten over a further try without a network, and one more end of the session', async () => {
  const sent = fakeHost({ [LIST]: [{ body: { bills: [] } }, 0, 0, { body: { bills: [WATER] } }], [ADD]: [0] });
  const { load } = bills();
  await settled();
  fill('ماء', '9');
  input('name').dispatchEvent(new Event('input', { bubbles: true }));
  await settled();
  const endSession = () => {
    noteAccountChange('a@example.com', '');
    noteAccountChange('', 'a@example.com');
  };
  endSession();
  place.querySelector('form')?.requestSubmit();
  await settled();
  endSession();
  void load();
  await settled();
  expect([toasted(), input('name').value]).toEqual([t('saved'), '']);
  expect(sent.filter(({ to }) => to === ADD)).toHaveLength(1);
});

test('a list that could not be read is complained about until it can be', async () => {
  fakeHost({ [LIST]: [0, { body: { bills: [WATER] } }] });
  const { load } = bills();
  await settled();
  expect(toasted()).toBe(t('blFailed'));
  void load();
  await settled();
  expect([toasted() ?? '', listed()]).toEqual(['', ['ماء']]);
});

test.each([
  ['', () => {}],
  [
    ', also for who had to sign in again',
    () => {
      noteAccountChange('a@example.com', '');
      expect(input('name').value).toBe('');
      noteAccountChange('', 'a@example.com');
    },
  ],
])('a save that seemed to fail ends as one as soon as the account shows the record%s', async (_, interrupt) => {
  fakeHost({ [LIST]: [{ body: { bills: [] } }, 0, { body: { bills: [WATER] } }], [ADD]: [0] });
  const { load } = bills();
  await settled();
  input('name').value = 'ماء';
  input('name').dispatchEvent(new Event('input', { bubbles: true }));
  fill('ماء', '9');
  await settled();
  expect(toasted()).toBe(t('blFailed'));
  interrupt();
  expect(input('name').value).toBe('ماء');
  void load();
  await settled();
  expect([toasted(), listed(), input('name').value]).toEqual([t('saved'), ['ماء'], '']);
});

test.each<[string, Answer, Bill[], string]>([
  ['has deleted', 404, [], t('goneBefore', { name: 'ماء' })],
  ['has changed', 409, [{ ...WATER, amount: 12 }], t('changedBefore', { name: 'ماء', now: '12' })],
  ['has left as it was', 409, [WATER], t('blFailed')],
])(
  'a tap on a record that another device %s hears how that stands, and the list shows it',
  async (_, answer, now, text) => {
    const answers = [{ body: { bills: [WATER] } }, { body: { bills: now } }];
    fakeHost({ [LIST]: answers, [`PATCH ${LIST.slice(4)}/1`]: [answer] });
    bills();
    await settled();
    button(t('blMarkPaid'))?.click();
    await settled();
    expect([toasted(), listed()]).toEqual([text, now.map(({ name }) => name)]);
  },
);

test('what could not be done leaves the screen once the same button works, which says nothing of itself', async () => {
  fakeHost({ [LIST]: [{ body: { bills: [WATER] } }], [`PATCH ${LIST.slice(4)}/1`]: [500, { body: {} }] });
  bills();
  await settled();
  button(t('blMarkPaid'))?.click();
  await settled();
  expect(toasted()).toBe(t('blFailed'));
  button(t('blMarkPaid'))?.click();
  await settled();
  expect(toasted() ?? '').toBe('');
});

test('a change that seemed to fail is no longer said to have failed as soon as the list shows it', async () => {
  const answers = [{ body: { bills: [WATER] } }, 0, { body: { bills: [{ ...WATER, paid: true }] } }];
  fakeHost({ [LIST]: answers, [`PATCH ${LIST.slice(4)}/1`]: [0] });
  const { load } = bills();
  await settled();
  button(t('blMarkPaid'))?.click();
  await settled();
  expect(toasted()).toBe(t('blFailed'));
  void load();
  await settled();
  expect(toasted() ?? '').toBe('');
});

test('a record that another device has deleted already leaves the list without a complaint', async () => {
  const bill = { id: 1, name: 'ماء', amount: 9 };
  fakeHost({ [LIST]: [{ body: { bills: [bill] } }, { body: { bills: [] } }], [`DELETE ${LIST.slice(4)}/1`]: [404] });
  bills();
  await settled();
  place.querySelector<HTMLButtonElement>('.controls .tap')?.click();
  await settled();
  expect([listed(), toasted() ?? '']).toEqual([[], '']);
});

test('nothing of one account reaches the next: neither its list, nor what it typed, nor its outcome', async () => {
  const saving = lateAnswer();
  fakeHost({
    [LIST]: [{ body: { bills: [{ id: 1, name: 'لليان', amount: 1 }] } }, { body: { bills: [] } }],
    [ADD]: [saving.promise],
  });
  const { redraw } = bills();
  await settled();
  fill('سر', '5');
  signInAs('b@example.com');
  noteAccountChange();
  redraw();
  saving.resolve({ body: { ok: true } });
  await settled();
  expect([listed(), input('name').value, toasted() ?? '']).toEqual([[], '', '']);
});
