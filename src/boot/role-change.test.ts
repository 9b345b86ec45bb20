import { beforeEach, expect, test, vi } from 'vitest';
import { openDrawer } from '../shell/drawer';
import { onPlatformBack } from '../shell/kit/account/platform-back';
import { closeDialogs } from '../shell/kit/dialog';
import { confirmDialog } from '../shell/kit/dialogs';
import { byId } from '../shell/kit/page';
import { currentScreen, showScreen } from '../shell/screens';
import { noteSessionChange, onAccountChange } from '../store/account';
import {
  activeConversation,
  addMessage,
  appendNote,
  archiveConversation,
  newConversation,
} from '../store/conversations';
import { setDecisionCards } from '../store/decision-cards';
import { KEY } from '../store/key-value-store';
import { saveEducationPlan } from '../store/learning';
import { replaceState, state } from '../store/live-state';
import { owned, ownRecords } from '../store/owner';
import { writeDue } from '../store/persistence';
import { keepProfessions } from '../store/professions';
import { normalizers } from '../store/records';
import { blankState, migrate } from '../store/state-fields';
import { applySyncChanges } from '../store/sync/merge';
import { noteSyncRound } from '../store/sync/round-end';
import { mergeSettings, noteSettingsPulled, settingsToPush } from '../store/sync/settings';
import { newTicket } from '../support/view';
import { showPage } from '../testing/page';
import './bridge';
import { setRole } from './role-change';

beforeEach(() => {
  closeDialogs();
  showPage();
  replaceState(blankState());
  delete window.BexaroPlatform;
});

test('names and addresses are taken over as the platform gives them, in the app’s own words', () => {
  setRole('client', 'ليان', ' Layan@Example.com ');
  expect(state).toMatchObject({ role: 'user', userName: 'ليان', userEmail: 'layan@example.com', seenLogin: true });
  setRole('owner', '', 'layan@example.com');
  expect(state).toMatchObject({ role: 'admin', userName: 'ليان' });
  setRole('viewer', 'ليان', 'layan@example.com');
  expect(state).toMatchObject({ role: 'guest', userName: '', userEmail: '', lastSignedInEmail: 'layan@example.com' });
});

test('a screen that reads the account at every drawing comes to rest', async () => {
  const refreshSessionAsync = vi.fn(async () => setRole('client', 'ليان', 'a@example.com'));
  window.BexaroPlatform = { refreshSessionAsync } as unknown as Window['BexaroPlatform'];
  setRole('client', '', 'a@example.com');
  await vi.waitFor(() => expect(state.userName).toBe('ليان'));
  expect(refreshSessionAsync).toHaveBeenCalledOnce();
  const write = vi.spyOn(Storage.prototype, 'setItem');
  /** How often the state was written for what has happened since the last look. */
  const writes = () => {
    writeDue();
    return write.mock.calls.splice(0).filter(([key]) => key === KEY).length;
  };
  writes();
  for (const email of ['a@example.com', '']) setRole('client', 'ليان', email);
  expect(writes()).toBe(0);
  setRole('viewer', 'x', 'a@example.com');
  expect(writes()).toBe(1);
  setRole('viewer', 'x', 'a@example.com');
  expect(writes()).toBe(0);
  write.mockRestore();
});

test('a new name alone closes no dialog, another account closes them all', async () => {
  setRole('client', '', 'a@example.com');
  const asked = confirmDialog('نقل الأزرار؟', '');
  setRole('client', 'ليان', 'a@example.com');
  expect(document.querySelector('.modal')).not.toBeNull();
  setRole('client', '', 'b@example.com');
  expect(await asked).toBe(false);
  expect(state.userName).toBe('');
});

test('who signs in again after their session has ended comes home, and gets once what it was refused', () => {
  const askAgain = vi.fn();
  onPlatformBack(askAgain);
  setRole('client', 'ليان', 'a@example.com');
  showScreen('login');
  noteSessionChange();
  setRole('client', 'ليان خالد', 'a@example.com');
  setRole('client', 'ليان خالد', 'a@example.com');
  expect(currentScreen).toBe('home');
  expect(askAgain).toHaveBeenCalledOnce();
});

test('an unsent text waits for who wrote it, a guest’s goes along, and nobody else finds it', () => {
  const composer = byId('composerInput') as HTMLTextAreaElement;
  /** As a keyboard does it: over everything that stands there. */
  const write = (text: string) => {
    composer.select();
    composer.dispatchEvent(new InputEvent('beforeinput', { bubbles: true }));
    composer.value = text;
  };
  const foundBy = (...emails: string[]) =>
    emails.map((email) => {
      setRole(email ? 'client' : 'guest', '', email);
      return composer.value;
    });
  write('كضيف');
  expect(foundBy('a@example.com', '', 'a@example.com', '', 'b@example.com')).toEqual([...Array(4).fill('كضيف'), '']);
  write('لسامر');
  expect(foundBy('')).toEqual(['لسامر']);
  write('كضيف');
  expect(foundBy('a@example.com', 'b@example.com')).toEqual(['كضيف', '']);
});

test('a guest who signs in over a half-written ticket goes on with it, and nobody else does', () => {
  newTicket.title = 'لا أسمع الصوت';
  const titles = ['a@example.com', 'b@example.com'].map((email) => {
    setRole('client', '', email);
    return newTicket.title;
  });
  expect(titles).toEqual(['لا أسمع الصوت', '']);
});

test('a fault in one place keeps nobody’s words on view', () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {});
  onAccountChange(() => {
    if (state.userEmail === 'next@example.com') throw new Error('A fault');
  });
  setRole('client', '', 'a@example.com');
  addMessage(state.activeConversationId, 'user', 'بيني وبينك');
  showScreen('home');
  expect(byId('chatLog').textContent).toContain('بيني وبينك');
  setRole('client', '', 'next@example.com');
  expect(byId('chatLog').textContent).not.toContain('بيني وبينك');
  expect(quiet).toHaveBeenCalled();
  quiet.mockRestore();
});

test('an open drawer shows nothing more of the account before', () => {
  setRole('client', 'ليان', 'a@example.com');
  addMessage(state.activeConversationId, 'user', 'بيني وبينك');
  openDrawer();
  expect(document.getElementById('drawer')?.textContent).toContain('بيني وبينك');
  setRole('guest');
  expect(document.getElementById('drawer')?.textContent).not.toMatch(/بيني وبينك|ليان/);
});

test('another account begins its own sync, the same one goes on with it', () => {
  setRole('client', 'ليان', 'a@example.com');
  Object.assign(state.sync, { since: '2026-01-01', settingsSynced: {}, conflicts: [{}] });
  setRole('guest');
  setRole('client', 'ليان', 'a@example.com');
  expect(state.sync.since).toBe('2026-01-01');
  setRole('guest');
  setRole('client', 'سامر', 'b@example.com');
  expect(state.sync).toMatchObject({ since: '', conflicts: [] });
});

test('how an account left the phone is not the next one’s choice, what a guest has switched since is', () => {
  state.theme = 'light';
  setRole('client', 'ليان', 'a@example.com');
  expect(settingsToPush()).toMatchObject({ theme: 'light' });
  Object.assign(state.settings, { dialect: 'syrian' });
  setRole('client', 'سامر', 'b@example.com');
  expect([settingsToPush(), state.settings.dialect]).toEqual([undefined, null]);
  // The account has none of its own.
  noteSettingsPulled();
  expect(settingsToPush()).toBeUndefined();
  state.lang = 'en';
  expect([settingsToPush(), state.theme]).toEqual([{ lang: 'en', theme: 'dark' }, 'light']);
  state.lang = 'ar';
  setRole('guest');
  state.theme = 'dark';
  setRole('client', 'ليان', 'a@example.com');
  mergeSettings({ lang: 'ar', theme: 'light' });
  expect([settingsToPush(), state.settings.dialect]).toEqual([{ lang: 'ar', theme: 'dark' }, 'syrian']);
});

test('each account that signs in gets its conversations, also where no guest was between two', () => {
  const syncNow = vi.fn(async () => ({ ok: false }));
  window.BexaroPlatform = { syncNow } as unknown as Window['BexaroPlatform'];
  for (const email of ['a@example.com', 'b@example.com', 'a@example.com']) setRole('client', 'x', email);
  expect(syncNow).toHaveBeenCalledTimes(3);
});

test('who signs in keeps every conversation that they had as a guest, and the open one stays open', () => {
  const written = ['قديمة', 'في الأرشيف', 'المفتوحة'].map((text) => {
    const conversation = newConversation();
    addMessage(conversation.id, 'user', text);
    // On another phone the app's own line would be the assistant's words.
    appendNote(conversation, 'محفوظة على جهازك');
    return conversation.id;
  });
  archiveConversation(written[1]);
  const empty = newConversation();
  state.activeConversationId = written[2] ?? '';
  setRole('client', 'ليان', 'a@example.com');
  expect(state.activeConversationId).toBe(written[2]);
  const own = state.conversations.filter(({ ownerEmail }) => ownerEmail === 'a@example.com');
  expect(own.map(({ id }) => id).sort()).toEqual(written.sort());
  for (const conversation of own) {
    expect(conversation).toMatchObject({
      syncState: 'dirty',
      messages: [{ syncState: 'dirty' }, { syncState: 'never' }],
    });
  }
  expect(empty.ownerEmail).toBe('');
});

test('who has an empty conversation open at the sign-in finds the newest one that they wrote', () => {
  const { id } = newConversation();
  addMessage(id, 'user', 'مرحبا');
  newConversation();
  setRole('client', 'ليان', 'a@example.com');
  expect(state.activeConversationId).toBe(id);
});

test.each([
  ['opens', 'the newest conversation once it is there', () => {}, 'رحلة'],
  ['leaves in peace', 'who has gone on to something', () => window.dispatchEvent(new Event('pointerdown')), undefined],
])('a new phone %s, after a sign-in, %s', (_, __, meanwhile, opened) => {
  setRole('client', '', 'a@example.com');
  meanwhile();
  const data = { conversationClientId: 'c', role: 'user', text: 'رحلة', createdAt: '2025-03-05T10:00:00.000Z' };
  applySyncChanges([{ kind: 'message', op: 'upsert', clientId: 'm', data }]);
  noteSyncRound(true);
  expect(activeConversation()?.messages[0]?.text).toBe(opened);
});

test('everybody on the phone finds their own records, and a guest’s go to who signs in next', () => {
  const goals = () => ownRecords(state.goals).map(({ title }) => title);
  const addGoal = (title: string) => state.goals.push(owned(normalizers.normalizeGoal({ title })));
  addGoal('كضيف');
  state.tasks = migrate({ tasks: [{ id: 't', title: 'من نسخة أقدم' }] }).tasks;
  setRole('client', 'ليان', 'a@example.com');
  expect(goals()).toEqual(['كضيف']);
  expect(state.tasks).toMatchObject([{ ownerEmail: 'a@example.com', syncState: 'dirty' }]);
  setDecisionCards([{ id: '1', question: 'لليان' }]);
  state.goals.push(normalizers.normalizeGoal({ title: 'بلا علامة' }));

  setRole('guest');
  expect(goals()).toEqual([]);
  addGoal('بعد انتهاء الجلسة');
  setRole('client', 'سامر', 'b@example.com');
  expect(goals()).toEqual(['بعد انتهاء الجلسة']);
  expect(setDecisionCards([{ id: '2', question: 'لسامر' }])).toHaveLength(1);

  setRole('client', 'ليان', 'a@example.com');
  expect(goals()).toEqual(['كضيف', 'بلا علامة']);
  expect(ownRecords(state.decisionCards)).toMatchObject([{ question: 'لليان' }]);
});

test('nobody finds the profile or the instructions of another, and everybody their own', async () => {
  const own = () => [
    state.professions,
    state.birthDate,
    state.instructions,
    ...state.education.plans.map(({ goal }) => goal),
  ];
  const me = async () => ({ user: {} });
  window.BexaroPlatform = { me, refreshSessionAsync: me } as unknown as Window['BexaroPlatform'];
  Object.assign(state, { userName: 'أبو علي', professions: ['خباز'], profession: 'خباز', instructions: 'باختصار' });
  setRole('client', '', 'a@example.com');
  expect(state.userName).toBe('');
  expect(own()).toEqual([['خباز'], '', 'باختصار']);
  await vi.waitFor(() => expect(document.querySelector('.modal')?.textContent).toContain('خباز'));
  keepProfessions(['طبيبة'], 'account');
  state.birthDate = '1990-01-02';
  saveEducationPlan({ goal: 'القراءة' });

  setRole('guest');
  expect(own()).toEqual([[], '', '']);
  setRole('client', 'سامر', 'b@example.com');
  expect(own()).toEqual([[], '', '']);
  expect(document.querySelector('.modal')).toBeNull();
  state.instructions = 'لسامر';
  setRole('client', 'ليان', 'a@example.com');
  expect(own()).toEqual([['طبيبة'], '1990-01-02', 'باختصار', 'القراءة']);
  replaceState(migrate(JSON.parse(JSON.stringify(state))));
  setRole('client', 'سامر', 'b@example.com');
  expect(own()).toEqual([[], '', 'لسامر']);
});

test('the voice and the word on the microphone that a guest gave go along, and wait for them when somebody else signs in', () => {
  Object.assign(state.settings, { avatarVolume: 0, micConsent: true });
  const given = ['a@example.com', '', 'b@example.com', 'a@example.com'].map((email) => {
    setRole(email ? 'client' : 'guest', '', email);
    const { avatarVolume, micConsent } = state.settings;
    return [avatarVolume, micConsent];
  });
  const own = [0, true];
  const none = [undefined, undefined];
  expect(given).toEqual([own, none, none, own]);
});

test('a guest’s morning alert counts after the sign-in, and not for another account', () => {
  state.travelMorningBundle = true;
  const madeFor = ['a@example.com', 'b@example.com'].map((email) => {
    setRole('client', '', email);
    return state.travelMorningBundle;
  });
  expect(madeFor).toEqual([true, false]);
});

test('who signs in again is in the conversation where the session ended, and no empty one takes its place', () => {
  setRole('client', 'ليان', 'a@example.com');
  const own = state.activeConversationId;
  addMessage(own, 'user', 'مرحبا');
  addMessage(newConversation().id, 'user', 'أحدث');
  state.activeConversationId = own;
  setRole('guest');
  expect(state.activeConversationId).not.toBe(own);
  setRole('client', 'ليان', 'a@example.com');
  expect(state.activeConversationId).toBe(own);
  expect(state.conversations.filter(({ ownerEmail }) => ownerEmail)).toHaveLength(2);
});
