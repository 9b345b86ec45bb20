import { html, nothing, render } from 'lit-html';
import { activeConversation, newConversation, openConversations } from '../store/conversations';
import { state } from '../store/live-state';
import { save } from '../store/persistence';
import { afterFrame } from '../util/async';
import { isDrawerOpen, openDrawerPanel } from './drawer-panel';
import { type IconName, icon } from './kit/icon';
import { t } from './kit/language';
import { byId } from './kit/page';
import { toast } from './kit/toast';
import { onRedraw } from './redraw';
import { displayName, roleLabel } from './role-label';
import { openRoom, type RoomId } from './rooms';
import { ABOUT_TITLE, currentScreen, type ScreenName, showScreen } from './screens';

interface DrawerEntry {
  icon: IconName;
  label: string;
  open: () => void;
  /** The screen on which the entry is highlighted. */
  mark?: ScreenName;
}

const RECENT_CHATS = 5;

/** The entries below the fixed ones, from top to bottom; a text is a heading, and an empty one a line. */
function entries(): (DrawerEntry | string)[] {
  return [
    toScreen('house', t('house'), 'settings'),
    { icon: 'newChat', label: t('newChat'), open: openNewChat, mark: 'home' },
    toScreen('tasks', t('myTasks'), 'tasks'),
    toScreen('news', t('newsTitle'), 'news'),
    toScreen('cycle', t('cycleTitle'), 'cycle'),
    toScreen('log', t('actLogTitle'), 'activityLog'),
    toScreen('about', ABOUT_TITLE, 'about'),
    toScreen('library', t('library'), 'library'),
    toScreen('photos', t('photos'), 'photos'),
    toScreen('appointments', t('appointments'), 'appointments'),
    toScreen('wall', t('wall'), 'wall'),
    toScreen('archive', t('archive'), 'archive'),
    toScreen('trash', t('trash'), 'trash'),
    ...headed(t('notebooks'), notebooks()),
    '',
    toScreen('chats', t('myChats'), 'chats'),
    ...headed(t('drawerRecentChats'), recentChats()),
    '',
    toScreen('learning', t('learning'), 'education'),
    toScreen('integrations', t('integrations'), 'integrations'),
    toScreen('experts', t('experts'), 'experts'),
    toScreen('queue', t('requestQueue'), 'queue'),
    toRoom('guide', t('guide'), 'guide'),
    toRoom('daily', t('dailyRoom'), 'daily'),
    toRoom('travel', t('trvRoom'), 'travel'),
    toRoom('play', t('playRoom'), 'play'),
    '',
    toScreen('approvals', t('approvals'), 'approvals'),
    toRoom('support', t('supportRoom'), 'support'),
    { icon: 'call', label: t('call'), open: () => window.BexaroBridge.openCall() },
  ];
}

export function openDrawer(): void {
  openDrawerPanel();
  renderDrawerLists();
}

function renderDrawerLists(): void {
  byId('drawerRole').textContent = roleLabel(state.role);
  render(html`${entries().map(drawerItem)}${userCard()}`, byId('drawerLists'));
}

onRedraw(() => {
  if (isDrawerOpen()) renderDrawerLists();
});

function drawerItem(entry: DrawerEntry | string) {
  if (typeof entry === 'string') return entry ? html`<h3>${entry}</h3>` : html`<hr>`;
  const active = entry.mark === currentScreen;
  return html`<button
    class="drawer-item ${active ? 'active' : ''}"
    aria-current=${active ? 'page' : nothing}
    @click=${entry.open}
  >
    ${icon(entry.icon)}<bdi>${entry.label}</bdi>
  </button>`;
}

function userCard() {
  const name = displayName();
  return html`<hr><button class="user-card" @click=${() => openRoom('account')}>
    <span class="initial" aria-hidden="true">${[...name][0] ?? nothing}</span><b><bdi>${name}</bdi></b>
  </button>`;
}

function toScreen(name: IconName, label: string, screen: ScreenName): DrawerEntry {
  return { icon: name, label, open: () => showScreen(screen), mark: screen };
}

function toRoom(name: IconName, label: string, room: RoomId): DrawerEntry {
  return { icon: name, label, open: () => openRoom(room) };
}

/** A list below its heading; without entries neither shows. */
function headed(heading: string, list: DrawerEntry[]): (DrawerEntry | string)[] {
  return list.length ? [heading, ...list] : [];
}

function notebooks(): DrawerEntry[] {
  return state.notebooks.map(({ id, title }) => ({
    icon: 'notebook',
    label: title,
    open: () => showScreen('notebook', { id }),
    mark: 'notebook',
  }));
}

function openNewChat(): void {
  // One that is still empty is new enough.
  if (activeConversation()?.messages.length !== 0) newConversation();
  showScreen('home');
  toast(t('newChatDone'));
}

function recentChats(): DrawerEntry[] {
  const open = openConversations();
  const pinnedFirst = [...open.filter((chat) => chat.pinned), ...open.filter((chat) => !chat.pinned)];
  return pinnedFirst.slice(0, RECENT_CHATS).map(({ id, title }) => ({
    icon: 'chat',
    label: title || t('newChat'),
    open: () => openChat(id),
  }));
}

/** Makes a conversation the open one and shows it. */
export function openChat(id: string): void {
  state.activeConversationId = id;
  showScreen('home');
  // With long conversations, writing the state takes far longer than drawing.
  afterFrame(save);
}
