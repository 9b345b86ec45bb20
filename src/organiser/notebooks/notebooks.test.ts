import { beforeEach, expect, test, vi } from 'vitest';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { wordsOf } from '../../shell/kit/row-texts';
import { currentScreen, showScreen } from '../../shell/screens';
import { noteAccountChange } from '../../store/account';
import { newConversation, trashConversation } from '../../store/conversations';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { pinOpeners } from '../space-view';
import { accountNotebooks } from './account-notebooks';
import { saveChatToNotebook } from './notebook-form';
import './notebook-screens';
import { addNotebook, openServerNotebook } from './notebooks';

const createNotebookOnPlatform = vi.fn();

beforeEach(() => {
  showPage();
  vi.resetAllMocks();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  window.BexaroPlatform = { createNotebookOnPlatform } as unknown as Window['BexaroPlatform'];
});

const tap = (text: string) =>
  [...document.querySelectorAll<HTMLElement>('.modal button')].find((one) => one.textContent?.trim() === text)?.click();

test('the first notebook is asked for by name, and holds a conversation once', async () => {
  createNotebookOnPlatform.mockRejectedValue(new Error('asleep'));
  const { id } = newConversation();
  saveChatToNotebook(id);
  (document.querySelector('.modal input') as HTMLInputElement).value = ' وصفات أمي ';
  tap(t('save'));
  expect(createNotebookOnPlatform).toHaveBeenCalledWith('وصفات أمي', expect.anything());
  await vi.waitFor(() => expect(byId('toast').textContent).toContain(t('notebookSavedLocalOnly')));
  saveChatToNotebook(id);
  tap('وصفات أمي');
  expect(state.notebooks).toMatchObject([{ title: 'وصفات أمي', chatIds: [id] }]);
});

test('a notebook whose creation got no answer is found on the account, opens from there as the same one, and is as full there as here', async () => {
  const onAccount = { id: 7, title: 'وصفات', chatCount: 0, createdAt: '', chatIds: [] };
  const fetchNotebooks = vi
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue({ notebooks: [onAccount] });
  createNotebookOnPlatform.mockRejectedValue(new Error('offline'));
  window.BexaroPlatform = { createNotebookOnPlatform, fetchNotebooks } as unknown as Window['BexaroPlatform'];
  addNotebook('وصفات');
  await vi.waitFor(() => expect(byId('toast').textContent).toContain(t('notebookSavedLocalOnly')));
  await pinOpeners.notebook?.('7');
  expect(state.notebooks).toMatchObject([{ title: 'وصفات', serverId: 7 }]);
  expect(createNotebookOnPlatform).toHaveBeenCalledTimes(1);
  state.notebooks[0]?.chatIds.push(newConversation().id);
  expect(wordsOf(accountNotebooks.view())).toContain(t('items', { n: 1 }));
});

test('a notebook of the account has one copy here, which shows the conversations that can be read', () => {
  const [kept, trashed] = [newConversation(), newConversation()];
  trashConversation(trashed.id);
  signInAs('b@example.com');
  const others = newConversation();
  signInAs('a@example.com');
  const chatIds = [kept.id, trashed.id, others.id, 'elsewhere'];
  const notebook = { id: 7, title: 'رحلة', chatCount: 4, createdAt: '', chatIds };
  openServerNotebook(notebook);
  showScreen('home');
  openServerNotebook(notebook);
  expect(state.notebooks).toMatchObject([{ serverId: 7, chatIds }]);
  expect(byId('notebookTitle').textContent?.trim()).toBe('رحلة');
  expect(byId('notebookChats').querySelectorAll('.row')).toHaveLength(1);
});

test('a pinned notebook opens once, whatever the number of taps, and says when it can’t', async () => {
  const notebooks = [{ id: 7, title: 'رحلة', chatCount: 0, createdAt: '', chatIds: [] }];
  const fetchNotebooks = vi.fn(async () => ({ notebooks }));
  window.BexaroPlatform = { fetchNotebooks } as unknown as Window['BexaroPlatform'];
  showScreen('home');
  await Promise.all([pinOpeners.notebook?.('7'), pinOpeners.notebook?.('7')]);
  expect([currentScreen, state.notebooks.length]).toEqual(['notebook', 1]);
  expect(byId('toast').textContent).toBe('');
  await pinOpeners.notebook?.('8');
  expect(byId('toast').textContent).toContain(t('spaceUnavailable'));
  fetchNotebooks.mockRejectedValue(new Error('asleep'));
  await pinOpeners.notebook?.('7');
  expect(byId('toast').textContent).toContain(t('spaceLoadFailed'));
});
