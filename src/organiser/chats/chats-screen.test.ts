/*
 * Tests the screen of conversations through its page: conversations are put into the live state,
 * the screen is shown, and the search field, the category choice and the buttons are used by
 * events. The filters and the number of rows shown are kept by the screen's module and so outlive
 * a single test. For that reason the setup also reports a change of account, after the page and
 * the state were renewed.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { drawerEntries } from '../../shell/drawer';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { currentScreen, redrawScreen, showScreen } from '../../shell/screens';
import { noteAccountChange } from '../../store/account';
import type { Conversation } from '../../store/app-state';
import { appendMessage, blankConversation, newConversation } from '../../store/conversations';
import { categories, workspaces } from '../../store/labels';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import './chats-screen';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('');
  // Puts the filters back to none, which a blank state alone would not do.
  noteAccountChange();
});

/**
 * Puts conversations straight into the state. `fields` comes last, so it can also replace the
 * numbered title.
 */
function add(count: number, fields: Partial<Conversation>): void {
  for (let number = 0; number < count; number++) {
    state.conversations.push({ ...blankConversation(), title: `محادثة ${number}`, ...fields });
  }
}

const list = () => byId('chatsList');
/**
 * What is drawn, as pairs of heading and number of rows, so that one comparison covers order,
 * headings and paging.
 */
const groups = () =>
  [...list().querySelectorAll('section')].map((group) => [
    group.querySelector('h2')?.textContent,
    group.querySelectorAll('.row').length,
  ]);
const tap = (text: string) =>
  [...list().querySelectorAll('button')].find((button) => button.textContent?.includes(text))?.click();

function search(text: string): void {
  const field = byId('chatSearch') as HTMLInputElement;
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

// 46 conversations are to be listed: 12, 1, 1, 30 and 2. The first page of 20 holds the 2 pinned
// and 18 of 2026, which leaves 26. The second goes to 40: 2, 30 and 8 of 2025.
test('the pinned come first, then the years as they were written, page by page across all groups', () => {
  // East of Greenwich this moment already falls in 2026; the group must still be 2025, as written.
  add(12, { updatedAt: '2025-12-31T23:59:59.000Z' });
  add(1, { updatedAt: '31/12/2024' });
  // Neither date pattern fits and `Date` cannot read it, so it goes under the heading for no date.
  add(1, { updatedAt: 'غدًا', createdAt: 'غدًا' });
  add(30, { updatedAt: '2026-01-01T00:00:00.000Z' });
  add(2, { updatedAt: '2020-05-05T00:00:00.000Z', pinned: true });
  // This one is in the trash and the next belongs to another owner; neither may appear in the
  // count of 26.
  add(1, { trashed: true });
  add(1, { ownerEmail: 'somebody@example.com' });
  showScreen('chats');
  const pinned = [t('chatSectionPinned'), 2];
  expect(groups()).toEqual([pinned, ['2026', 18]]);
  expect(list().textContent).toContain(`${t('showMore')} (26)`);
  tap(t('showMore'));
  // Another drawing must keep the longer list.
  redrawScreen();
  expect(groups()).toEqual([pinned, ['2026', 30], ['2025', 8]]);
  tap(t('showAll'));
  expect(groups()).toEqual([pinned, ['2026', 30], ['2025', 12], ['2024', 1], [t('chatSectionNoDate'), 1]]);
  expect(list().textContent).not.toContain(t('showMore'));
  // A blank is no search, so the list stays as long as “show all” made it, with its five groups.
  search(' ');
  expect(groups()).toHaveLength(5);
  // This fits more than a page of titles, and a new search starts again with 20 rows.
  search('محادثة');
  expect(list().querySelectorAll('.row')).toHaveLength(20);
});

test('a search joins the category, and neither outlasts a change of account', () => {
  const family = categories.add('العائلة')?.id ?? '';
  add(1, { title: 'رحلة العقبة', categoryId: family });
  add(1, { title: 'رحلة العمل' });
  showScreen('chats');
  search('سفينة');
  // The empty result is spoken too, not just shown in the list.
  expect(byId('said').textContent).toBe(t('chatNoResults'));
  search('رحلة');
  expect(list().querySelectorAll('.row')).toHaveLength(2);
  const choice = byId('chatCategoryFilter') as HTMLSelectElement;
  choice.value = family;
  choice.dispatchEvent(new Event('change'));
  expect(list().querySelectorAll('.row')).toHaveLength(1);
  search('لا أحد');
  expect(list().textContent).toBe(t('chatNoResults'));
  noteAccountChange();
  // The change of account resets the filters without drawing, so the page is drawn here before the
  // field and the choice are read.
  redrawScreen();
  expect([(byId('chatSearch') as HTMLInputElement).value, choice.value]).toEqual(['', '']);
  expect(list().querySelectorAll('.row')).toHaveLength(2);
});

test('a row shows what was found in its conversation, and leads to that message', () => {
  const conversation = newConversation();
  // With 150 messages before it and 150 after, the one that is found is neither the first nor the
  // last of the conversation.
  for (let place = 0; place < 150; place++) appendMessage(conversation, 'user', `رسالة ${place}`);
  const message = appendMessage(
    conversation,
    'bexaro',
    'سألت الجيران عمّن أصلح لهم المغسلة: السبّاك أبو علي، 0791234567',
  );
  for (let place = 0; place < 150; place++) appendMessage(conversation, 'user', `رسالة ${place}`);
  showScreen('chats');
  // Without a search the row shows the last message.
  expect(list().textContent).toContain('رسالة 149');
  // Typed without the doubling mark that the message has; it must be found all the same.
  search('سباك');
  // Sixteen characters back from the match lies at the end of the word before لهم. The rest of
  // that broken word is dropped, so the text begins with لهم after the ellipsis.
  expect(list().textContent).toContain('…لهم المغسلة: السبّاك أبو علي، 0791234567');
  tap('السبّاك');
  // Takes the first message in the log, so the log must begin with the one that was found.
  expect(byId('chatLog').querySelector<HTMLElement>('[data-msg-id]')?.dataset.msgId).toBe(message.id);
});

test('an empty workspace leads back to all conversations', () => {
  add(1, {});
  workspaces.add('المخبز');
  const [entry] = drawerEntries.workspaces.each?.() ?? [];
  entry?.open();
  // The `s` flag lets the dot run over line breaks, which may stand between the name and the note.
  expect(list().textContent).toMatch(new RegExp(`المخبز.*${t('chatNoResults')}`, 's'));
  tap(t('workspaceAll'));
  expect(list().querySelectorAll('.row')).toHaveLength(1);
});

// Archived conversations stay in this list with a mark of their own; opening one must also clear
// its `archived` field.
test('a tap on an archived conversation brings it back and opens it', async () => {
  add(1, { archived: true, title: 'قديمة' });
  showScreen('chats');
  expect(list().textContent).toContain(t('chatIsArchived'));
  tap('قديمة');
  const [conversation] = state.conversations;
  expect(currentScreen).toBe('home');
  expect([state.activeConversationId, conversation?.archived]).toEqual([conversation?.id, false]);
  await vi.waitFor(() => expect(byId('toast').textContent).toContain(t('unarchived')));
});
