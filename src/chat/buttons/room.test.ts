import { beforeEach, expect, test, vi } from 'vitest';
import { closeDialogs } from '../../shell/kit/dialog';
import { openRoom } from '../../shell/rooms';
import { showScreen } from '../../shell/screens';
import { noteAccountChange } from '../../store/account';
import { replaceState } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { renderChat } from '../conversation-view';
import { customButtons } from './custom-buttons';
import './room';
import './strip';

const room = () => document.getElementById('roomBody') as HTMLElement;
const rows = () =>
  [...room().querySelectorAll('[data-my-button]:not(.left) b')].map((name) => name.textContent?.trim());
const fetchCustomButtons = vi.fn();
const deleteCustomButton = vi.fn();

beforeEach(() => {
  closeDialogs();
  showPage();
  replaceState(blankState());
  window.BexaroPlatform = { fetchCustomButtons, deleteCustomButton } as unknown as Window['BexaroPlatform'];
  fetchCustomButtons
    .mockReset()
    .mockResolvedValue(['الجهاز', 'الذاكرة', 'الصوت'].map((name) => ({ id: name, name, action: { kind: 'guide' } })));
  signInAs('a@example.com');
  noteAccountChange();
});

test('a button that the account has deleted, or does not know any more, keeps its place until the next opening', async () => {
  openRoom('buttons');
  await vi.waitFor(() => expect(rows()).toEqual(['الجهاز', 'الذاكرة', 'الصوت']));
  for (const status of [404, 500]) {
    deleteCustomButton.mockRejectedValueOnce(Object.assign(new Error(), { status }));
    await deleteFirst();
  }
  await vi.waitFor(() => expect(document.getElementById('toast')?.textContent).toContain('تعذّر حذف الزر'));
  expect(rows()).toEqual(['الذاكرة', 'الصوت']);
  expect(room().querySelector('[data-my-button]')?.classList).toContain('deleted');
  openRoom('buttons');
  expect(room().querySelectorAll('[data-my-button]')).toHaveLength(2);
});

test('buttons that could not be read can be asked for again', async () => {
  fetchCustomButtons.mockRejectedValueOnce(new Error());
  openRoom('buttons');
  await vi.waitFor(() => expect(room().textContent).toContain('تعذّر تحميل أزرارك'));
  room().querySelector<HTMLElement>('.way-on .btn')?.click();
  expect(room().textContent).not.toContain('تعذّر تحميل أزرارك');
  await vi.waitFor(() => expect(rows()).toHaveLength(3));
});

test('who has buttons finds them on the home screen, at every start', async () => {
  const strip = document.getElementById('customButtonsStrip') as HTMLElement;
  renderChat();
  expect(strip.hidden).toBe(true);
  showScreen('home');
  customButtons.pullOnce();
  await vi.waitFor(() => expect(strip.querySelectorAll('[data-custom-button]')).toHaveLength(3));
  expect(strip.hidden).toBe(false);
});

async function deleteFirst(): Promise<void> {
  room().querySelector<HTMLElement>('[data-my-button]:not(.left) .tap')?.click();
  document.querySelector<HTMLElement>('.modal .danger')?.click();
  await new Promise((settled) => setTimeout(settled, 20));
}
