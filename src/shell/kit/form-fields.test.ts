import { render } from 'lit-html';
import { beforeEach, expect, test, vi } from 'vitest';
import { showPage } from '../../testing/page';
import { meantIn } from './field';
import {
  amountField,
  drawFields,
  type FormFields,
  looseAmount,
  noteAmounts,
  patternField,
  readFields,
  reminderTime,
  textField,
  typedTime,
} from './form-fields';
import { worded } from './language';

type AnyField = FormFields[string];
let form: HTMLFormElement;

beforeEach(() => {
  showPage();
  form = document.body.appendChild(document.createElement('form'));
});

function read(field: AnyField, typed: string, stored?: string): unknown {
  render(drawFields({ field }), form);
  (form.elements.namedItem('field') as HTMLInputElement).value = typed;
  const result = readFields({ field }, form, stored === undefined ? {} : { field: stored });
  return 'values' in result ? result.values.field : worded(result.wrong ?? field.wants ?? 'required');
}

const wantsTime = 'اكتبه هكذا: 16:30 أو 4:30 م';
const appointment = typedTime('kidsApptTimePh');
const reminder = reminderTime('trvReminderTimePh', {});
const price = amountField('savPricePh');
const total = looseAmount('trvTotalPh');
const name = textField('savPurchaseNamePh', { required: true, maxLength: 5 });
const link = patternField('siteCopyUrlPh', /^https?:\/\/\S+$/, { type: 'link' });
const kilometres = patternField('carMaintKmPh', /^[0-9]+$/, { type: 'code' });

test.each<[string, AnyField, typed: string, kept: unknown]>([
  ['an appointment', appointment, '4:30 م', '16:30'],
  ['an appointment', appointment, '٤:٣٠ مساءً', '16:30'],
  ['an appointment', appointment, '4:30 PM', '16:30'],
  ['an appointment', appointment, '16:30 م', '16:30'],
  ['an appointment', appointment, '12:00 م', '12:00'],
  ['an appointment', appointment, '4:30', wantsTime],
  ['an appointment', appointment, '4:30 مراجعة', wantsTime],
  ['an appointment', appointment, ' ', ''],
  ['a reminder', reminder, '٨:٠٠', '08:00'],
  ['a reminder', reminder, '8:00 م', '20:00'],
  ['a reminder', reminder, '', wantsTime],
  ['a price', price, '\u200f٧٥٫٥', 75.5],
  ['a price', price, '75 دينار', 'اكتب رقماً فقط'],
  ['a total', total, '75 دينار', 'اكتب رقماً فقط'],
  ['a total', total, '50%', 'اكتب رقماً فقط'],
  ['a total', total, '-3', null],
  ['a total', total, '', null],
  ['a link', link, '\u2066https://a.b/٢\u2069 ', 'https://a.b/٢'],
  ['a mileage', kilometres, '٤٥ ٠٠٠', '45000'],
  ['a name', name, ' \u200fخبز ', '\u200fخبز'],
  ['a name', name, '\u200f', 'هذا الحقل مطلوب'],
  ['a name', name, 'خبز أسمر', expect.stringMatching(/8.* 5 /)],
])('of %s (%#) “%s” is kept as it was meant, or refused', (_, field, typed, kept) => {
  expect(read(field, typed)).toEqual(kept);
});

test('what a record holds already may stay, however long it is, and no field cuts what is pasted', () => {
  expect(read(name, 'خبز أسمر', 'خبز أسمر')).toBe('خبز أسمر');
  expect(read(name, 'خبز أبيض', 'خبز أسمر')).toMatch(/8/);
  expect(form.querySelector('[maxlength]')).toBeNull();
});

test('a password stays as it was typed', () => {
  expect(meantIn('password', ' س٣\u200f ')).toBe(' س٣\u200f ');
});

test('where a comma could mean either, the toast names the amount, until the next is saved', async () => {
  const said = () => document.querySelector('#toast')?.textContent;
  await noteAmounts({ price, name }, { price: '٢,٢٥٠', name: '1,250' });
  await vi.waitFor(() => expect(said()).toContain('2250'));
  await noteAmounts({ price, name }, { price: '75', name: '1,250' });
  expect(said()).not.toContain('2250');
});
