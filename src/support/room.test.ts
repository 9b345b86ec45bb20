import { beforeEach, expect, test, vi } from 'vitest';
import '../shell/hosts/hosted-views';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { openRoom } from '../shell/rooms';
import { redrawScreen, showScreen } from '../shell/screens';
import { noteAccountChange } from '../store/account';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { published as support } from './index';

let answers: ((reply: unknown) => void)[];

beforeEach(() => {
  localStorage.clear();
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  answers = [];
  window.BexaroPlatform = {
    sendChat: vi.fn(() => new Promise((resolve) => answers.push((reply) => resolve({ available: true, reply })))),
    getServerHistory: async () => ({ messages: [] }),
    previewCommand: (text: string) => ({ chars: Math.min(text.length, 4000) }),
  } as never;
  openRoom('support');
});

const room = () => byId('roomBody');
const shows = (text: string) => vi.waitFor(() => expect(room().textContent).toContain(text));
const toasts = (text: string) => vi.waitFor(() => expect(byId('toast').textContent).toContain(text));
const tap = (label: string) =>
  [...room().querySelectorAll('button')].find((one) => one.textContent?.trim() === label)?.click();
const sent = () => vi.mocked(window.BexaroPlatform?.sendChat as () => unknown).mock.calls.length;

function type(id: string, text: string): void {
  const field = byId(id) as HTMLInputElement;
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

async function write(title: string, body: string): Promise<void> {
  await shows(t('supTickets'));
  tap(t('supNewTicket'));
  type('supTitle', title);
  type('supBody', body);
}

test('a ticket is written, sent once and shown with its answer; a text too long stays in the form', async () => {
  await write('<b>عطل</b>', 'ط'.repeat(3990));
  tap(t('supCreateSend'));
  await toasts('عدد أحرفه 3990');
  type('supBody', 'لا يفتح');
  redrawScreen();
  tap(t('back'));
  tap(t('supNewTicket'));
  expect((byId('supTitle') as HTMLInputElement).value).toBe('<b>عطل</b>');
  tap(t('supCreateSend'));
  tap(t('supCreateSend'));
  await vi.waitFor(() => expect(sent()).toBe(1));
  answers[0]?.('جرّب ثانية');
  await shows('جرّب ثانية');
  expect(room().textContent).toContain('<b>عطل</b>');
  expect(support.unreadCount()).toBe(0);

  type('supReplyText', 'ما زال');
  tap(t('supSendReply'));
  tap(t('supSendReply'));
  await vi.waitFor(() => expect(sent()).toBe(2));
  expect((byId('supReplyText') as HTMLTextAreaElement).value).toBe('');
  answers[1]?.('شكراً');
  await shows('شكراً');
  expect(support.listTickets()[0]?.messages).toHaveLength(4);
});

test('a ticket waits for the files that were picked for it', async () => {
  await write('مع ملف', 'نص');
  const files = new DataTransfer();
  files.items.add(new File(['abc'], 'سجل.txt'));
  const picker = byId('supFiles') as HTMLInputElement;
  picker.files = files.files;
  picker.dispatchEvent(new Event('change'));
  tap(t('supCreateSend'));
  await vi.waitFor(() => expect(sent()).toBe(1));
  expect(support.listTickets()[0]?.attachments).toMatchObject([{ name: 'سجل.txt', size: 3 }]);
});

test('a late answer leaves a second ticket alone that is being written, and is unread behind another screen', async () => {
  await write('الأولى', 'نص');
  tap(t('supCreateSend'));
  await vi.waitFor(() => expect(sent()).toBe(1));
  tap(t('back'));
  await write('الثانية', 'نصفها');
  answers[0]?.('جواب');
  await toasts(t('supSent'));
  expect((byId('supTitle') as HTMLInputElement).value).toBe('الثانية');
  expect(support.unreadCount()).toBe(1);

  support.showDetail(support.listTickets()[0]?.id ?? '');
  showScreen('home');
  support.render(room().querySelector('div'));
  expect(support.unreadCount()).toBe(1);
});

test('another account finds nothing of what the last one wrote, and is told nothing of its ticket', async () => {
  await write('سرّ', 'نص');
  tap(t('supCreateSend'));
  await vi.waitFor(() => expect(sent()).toBe(1));
  signInAs('b@example.com');
  noteAccountChange();
  redrawScreen();
  answers[0]?.('جواب');
  await vi.waitFor(() =>
    expect(JSON.parse(localStorage.getItem(support.LS_KEY) ?? '').tickets[0].delivery).toBe('sent'),
  );
  await shows(t('supNoTickets'));
  expect(room().textContent).not.toContain('سرّ');
});

test('each view opens at its top, and a screen reader goes on there', async () => {
  await shows(t('supTickets'));
  const screen = byId('screen-room');
  screen.style.cssText = 'block-size: 100px; overflow: auto';
  screen.scrollTo(0, 100);
  expect(screen.scrollTop).toBe(100);
  room().querySelector<HTMLElement>('#supportPages button')?.click();
  expect(screen.scrollTop).toBe(0);
  expect(document.activeElement).toBe(room().querySelector('h2'));
});
