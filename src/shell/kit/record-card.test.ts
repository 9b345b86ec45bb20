import { html, render } from 'lit-html';
import { beforeEach, expect, test } from 'vitest';
import { fakeHost, lateAnswer } from '../../platform/fake-host';
import { noteAccountChange } from '../../store/account';
import { replaceState } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { amountField, textField } from './form-fields';
import { recordCard } from './record-card';
import { remoteSource } from './remote-source';

interface Bill {
  id: number;
  name: string;
  amount: number;
}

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
    row: ({ name, amount }: Bill) => ({ title: name, details: String(amount) }),
    remove: ({ id }) => window.BexaroPlatform?.deleteHouseholdBill(id),
    form: {
      fields: { blName: textField('blNamePh', { required: true }), blAmount: amountField('blAmountPh', { above: 0 }) },
      button: { label: 'blAddBtn' },
      keeps: ['blAmount'],
      save: ({ blName: name, blAmount: amount }) =>
        window.BexaroPlatform?.saveHouseholdBill({ name, amount, dueDate: null }),
    },
    texts: { empty: 'blEmpty', failed: 'blFailed', saved: 'saved' },
  });
  redraw();
  return { redraw };
}

const input = (name: string) => place.querySelector(`[name=${name}]`) as HTMLInputElement;
const listed = () => [...place.querySelectorAll('.list-row b')].map((title) => title.textContent?.trim());
const toasted = () => document.querySelector('#toast span')?.textContent;
const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

function fill(name: string, amount: string): void {
  input('blName').value = name;
  input('blAmount').value = amount;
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
  input('blName').value = 'كهرباء';
  redraw();
  saving.resolve({ body: { ok: true } });
  await settled();
  expect(sent.filter(({ to }) => to === ADD).map(({ body }) => JSON.parse(body ?? ''))).toEqual([
    { name: 'ماء', amount: 9, dueDate: null },
  ]);
  expect([listed(), input('blName').value, input('blAmount').value]).toEqual([['ماء'], 'كهرباء', '٩']);
  expect(toasted()).toBe('تم الحفظ');
});

test('a refused field is marked and nothing is sent', async () => {
  const sent = fakeHost({ [LIST]: [{ body: { bills: [] } }] });
  bills();
  await settled();
  fill('ماء', '0');
  expect(input('blAmount').getAttribute('aria-invalid')).toBe('true');
  expect(sent.some(({ to }) => to === ADD)).toBe(false);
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
    expect([input('blName').value, sent.filter(({ to }) => to === LIST).length]).toEqual(['ماء', reads]);
    expect(toasted()).toContain('تعذّر الوصول إلى فواتير البيت');
  },
);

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
  expect([listed(), input('blName').value, toasted() ?? '']).toEqual([[], '', '']);
});
