import { beforeEach, expect, test, vi } from 'vitest';
import '../../boot/bridge';
import { noteAccountChange } from '../../store/account';
import { showPage } from '../../testing/page';
import { closeDialogs } from './dialog';
import { amountField, checksField, choiceField, dateField, optionalAmount, textField } from './form-fields';
import { recordForm } from './record-form';

const fields = {
  name: textField('savPurchaseNamePh', { required: true }),
  price: amountField('savPricePh', { above: 0 }),
  rating: optionalAmount('savRatingPh', { most: 5 }),
  kind: choiceField('goalCategory', { health: 'goalCatHealth', work: 'goalCatWork' }),
  day: dateField('apptDate'),
};
const accept = vi.fn();

beforeEach(() => {
  showPage();
  noteAccountChange();
  accept.mockClear();
});

function open(): Record<string, HTMLInputElement> {
  recordForm('savAddPurchase', fields, accept);
  const inputs = document.querySelectorAll<HTMLInputElement>('.modal [name]');
  return Object.fromEntries([...inputs].map((input) => [input.name, input]));
}

function fill(typed: Record<string, string>): void {
  const inputs = open();
  for (const [name, text] of Object.entries(typed)) (inputs[name] as HTMLInputElement).value = text;
  document.querySelector<HTMLFormElement>('.modal form')?.requestSubmit();
}

test('gives the values that were meant', () => {
  fill({ name: ' خبز ', price: '١٢٫٥', kind: 'work', day: '2027-01-01' });
  expect(accept).toHaveBeenCalledWith({ name: 'خبز', price: 12.5, rating: null, kind: 'work', day: '2027-01-01' });
  expect(document.querySelector('.modal')).toBeNull();
});

test.each([
  ['a missing text', { name: ' ', price: '3' }, 'مطلوب', 'مطلوب'],
  ['a missing amount', { name: 'خبز', price: '' }, 'مطلوب', 'أكبر من صفر'],
  ['an amount below the least', { name: 'خبز', price: '0' }, 'أكبر من صفر', 'أكبر من صفر'],
  ['an amount with its currency', { name: 'خبز', price: '75 JD' }, 'أكبر من صفر', 'أكبر من صفر'],
  ['an optional amount above the most', { name: 'خبز', price: '3', rating: '6' }, 'من 0 إلى 5', 'من 0 إلى 5'],
])(
  '%s is refused, and the form opened again still holds the rest and leads to what is wrong',
  (_, typed, said, wanted) => {
    fill(typed);
    expect(accept).not.toHaveBeenCalled();
    expect(document.querySelector('#toast')?.textContent).toContain(said);
    expect(open()).toMatchObject(Object.fromEntries(Object.entries(typed).map(([name, value]) => [name, { value }])));
    expect(document.activeElement?.getAttribute('aria-invalid')).toBe('true');
    expect(document.querySelector('.modal .bad')?.textContent).toContain(wanted);
  },
);

test('what was typed waits for its writer, whatever closed the form, until it is given up or saved', () => {
  const typed = () => open().name?.value;
  const signIn = (email: string) => window.BexaroBridge.setRole('user', 'ليان', email);
  const leave = (close: () => void) => {
    open().name?.focus();
    document.execCommand('insertText', false, 'خبز');
    close();
    return typed();
  };
  const tapBeside = () => document.querySelector<HTMLElement>('.modal-wrap')?.click();
  const cancel = () => document.querySelector<HTMLElement>('.modal .bare')?.click();
  signIn('a@example.com');
  expect([leave(tapBeside), leave(cancel)]).toEqual(['خبز', '']);
  expect(leave(() => signIn('b@example.com'))).toBe('');
  signIn('a@example.com');
  expect(typed()).toBe('خبز');
  closeDialogs();
  fill({ price: '3' });
  expect([accept.mock.calls.length, typed()]).toEqual([1, '']);
});

test('what the form has made comes into view, however far above it stands', () => {
  const list = document.body.appendChild(document.createElement('div'));
  list.style.cssText = 'block-size: 100px; overflow: auto';
  list.innerHTML = '<div class="list-row" style="block-size: 300px"></div>';
  list.scrollTop = 200;
  accept.mockImplementationOnce(() => list.insertAdjacentHTML('afterbegin', '<p class="list-row">خبز</p>'));
  fill({ name: 'خبز', price: '3' });
  expect(list.scrollTop).toBeLessThan(40);
  list.remove();
});

test('neither an open form of one account nor what was typed is shown to the next', () => {
  fill({ name: 'لليان', price: '' });
  open();
  noteAccountChange();
  expect(document.querySelector('.modal')).toBeNull();
  expect(open().name?.value).toBe('');
});

test('what could not be sent stands in the form again, and only in that record’s', async () => {
  const note = { note: textField('savDraft') };
  const open = (about: string, send: () => Promise<boolean>) => {
    recordForm('savDraft', note, send, { about });
    return document.querySelector('.modal input') as HTMLInputElement;
  };
  const save = async () => {
    document.querySelector<HTMLFormElement>('.modal form')?.requestSubmit();
    await new Promise((resolve) => setTimeout(resolve));
  };
  open('b1', async () => false).value = 'عرض أفضل';
  await save();
  expect(open('b2', async () => true).value).toBe('');
  await save();
  expect(open('b1', async () => true).value).toBe('عرض أفضل');
  await save();
  expect(open('b1', async () => true).value).toBe('');
});

test('of several boxes one at least is ticked, and a refused form still holds the ticks', () => {
  const cover = { fire: 'shpCovFire', theft: 'shpCovTheft', roadside: 'shpCovRoadside' } as const;
  const fields = { cover: checksField('shpCoveragePh', cover), name: textField('shpInsurerPh', { required: true }) };
  const save = (name: string, ...ticked: string[]) => {
    recordForm('shpAddPolicy', fields, accept);
    for (const value of ticked) document.querySelector<HTMLElement>(`.modal [value=${value}]`)?.click();
    (document.querySelector('.modal [name=name]') as HTMLInputElement).value = name;
    document.querySelector<HTMLFormElement>('.modal form')?.requestSubmit();
  };
  save('GIG');
  save('', 'fire', 'theft');
  expect(accept).not.toHaveBeenCalled();
  save('GIG');
  expect(accept).toHaveBeenCalledWith({ cover: { fire: true, theft: true, roadside: false }, name: 'GIG' });
});
