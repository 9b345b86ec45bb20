import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { showPage } from '../../testing/page';
import { closeDialogs, whenUndisturbed } from './dialog';
import { confirmDialog, formModal, showBlockedCard } from './dialogs';
import { isWriting } from './writing';

beforeEach(showPage);
afterEach(closeDialogs);

const top = () => [...document.querySelectorAll<HTMLElement>('.modal-wrap')].at(-1);
const tap = (label: string) =>
  [...(top()?.querySelectorAll('button') ?? [])].find((button) => button.textContent?.trim() === label)?.click();

test.each([
  ['yes', () => tap('نعم'), true],
  ['cancel', () => tap('إلغاء'), false],
  ['a tap beside it', () => top()?.click(), false],
  ['a close from outside', closeDialogs, false],
])('a question is answered by %s', async (_, close, answer) => {
  const asked = confirmDialog('حذف المحادثة؟', 'لا يمكن استعادتها.');
  close();
  expect(await asked).toBe(answer);
  expect(top()).toBeUndefined();
});

test('a form gives its fields after a save, and cancels when it is closed from outside', () => {
  const save = vi.fn((form: HTMLElement) => form.querySelector('input')?.value);
  const cancel = vi.fn();
  const field = document.createElement('input');
  field.value = 'ليان';
  formModal('الاسم', field, save, cancel);
  tap('حفظ');
  expect(save).toHaveReturnedWith('ليان');
  formModal('الاسم', '', save, cancel);
  closeDialogs();
  expect([save.mock.calls.length, cancel.mock.calls.length]).toEqual([1, 1]);
});

test('only the newest dialog can be reached, and the page returns when all are closed', async () => {
  const first = confirmDialog('أولى', '');
  const second = confirmDialog('ثانية', '');
  const reachable = () =>
    [...document.querySelectorAll<HTMLElement>('#page, .modal-wrap')].filter((part) => !part.inert);
  expect(reachable()).toEqual([top()]);
  tap('إلغاء');
  expect(reachable()).toEqual([top()]);
  tap('نعم');
  expect([await first, await second]).toEqual([true, false]);
  expect(reachable()).toEqual([document.getElementById('page')]);
});

test('what nobody has asked for opens when nobody writes and no other dialog is open', async () => {
  const title = () => top()?.querySelector('h2')?.textContent;
  const field = document.getElementById('composerInput');
  field?.focus();
  const offer = whenUndisturbed(() => confirmDialog('تحديث جديد', ''));
  expect(title()).toBeUndefined();
  void confirmDialog('إرسال؟', '');
  await expect.poll(isWriting).toBe(false);
  expect(title()).toBe('إرسال؟');
  tap('نعم');
  // The focus is in the field again.
  field?.blur();
  await expect.poll(title).toBe('تحديث جديد');
  tap('نعم');
  expect(await offer).toBe(true);
});

test('a blocked control offers what works, after the card has closed', () => {
  const steps: string[] = [];
  showBlockedCard({
    why: 'لا صوت',
    alternatives: [{ label: 'اكتب', run: () => steps.push('write') }],
    onClose: () => steps.push('closed'),
  });
  tap('اكتب');
  expect(steps).toEqual(['closed', 'write']);
});
