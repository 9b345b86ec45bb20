/*
 * Fills the app's drawer from a table of entries and puts the user's own card below them. Opening
 * draws the lists first and then shows the panel; while it is open, a redraw of the app draws them
 * again. A drawing turns entries into items and items into buttons, with section headings between
 * them. An entry with nothing to open or list yields no button, so its place in the order is kept
 * until code sets that through the exported table. Labels, badges and chats are read at drawing
 * time.
 */
import { html, nothing, render } from 'lit-html';
import { onAccountChange } from '../store/account';
import { openConversations } from '../store/conversations';
import { isGuest } from '../store/roles';
import { isDrawerOpen, openDrawerPanel } from './drawer-panel';
import { type IconName, icon } from './kit/icon';
import { t } from './kit/language';
import { mixedText } from './kit/mixed-text';
import { byId } from './kit/page';
import { countBadge } from './kit/rows';
import { openChat, openNewChat } from './open-chat';
import { onRedraw } from './redraw';
import { displayName, roleLabel } from './role-label';
import { openRoom, type RoomId, rooms } from './rooms';
import { ABOUT_TITLE, currentScreen, type ScreenName, showScreen } from './screens';
import type { TextKey } from './strings';

/**
 * The limit counts pinned chats too: with six pinned ones, five of them show and no other chat
 * does.
 */
const RECENT_CHATS = 5;

/**
 * One button of the drawer. An entry makes a single one from its own label and action, or a whole
 * list through its function for that.
 */
interface DrawerItem {
  label: string;
  open: () => void;
  /** Whether the entry's screen shows this thing. Without a word, it does. */
  isShown?: boolean;
}

/**
 * The label and the action count only together: while one of them is missing, nothing shows. Where
 * each is given, both are ignored, and the items share the entry's icon, mark and badge.
 */
interface DrawerEntry {
  icon: IconName;
  label?: TextKey | (() => string);
  /** What a tap does. An entry shows as soon as its owner fills this in. */
  open?: () => void;
  /** In place of one entry, one for each thing that the state holds. */
  each?: () => DrawerItem[];
  /** The screen on which the entry is highlighted. */
  mark?: ScreenName;
  /** How many things behind it wait for the user. */
  badge?: () => number;
  /** The heading of the section that begins here; an empty one is a line. */
  section?: TextKey | '';
}

/** The entries below the fixed ones, from top to bottom. */
const table = {
  house: toScreen('settings', 'house', 'house'),
  newChat: { icon: 'newChat', label: 'newChat', open: openNewChat, mark: 'home' },
  tasks: toScreen('tasks', 'tasks', 'myTasks'),
  news: toScreen('news', 'news', 'newsTitle'),
  cycle: toScreen('cycle', 'cycle', 'cycleTitle'),
  activityLog: toScreen('activityLog', 'log', 'actLogTitle'),
  about: toScreen('about', 'about', () => ABOUT_TITLE),
  library: toScreen('library', 'library', 'library'),
  photos: toScreen('photos', 'photos', 'photos'),
  appointments: toScreen('appointments', 'appointments', 'appointments'),
  wall: toScreen('wall', 'wall', 'wall'),
  archive: toScreen('archive', 'archive', 'archive'),
  trash: toScreen('trash', 'trash', 'trash'),
  newNotebook: { icon: 'add', label: 'newNotebook', section: 'notebooks' },
  notebooks: { icon: 'notebook', mark: 'notebook' },
  newWorkspace: { icon: 'add', label: 'newWorkspace', section: 'workspaces' },
  workspaceAll: { icon: 'workspace', label: 'workspaceAll' },
  workspaces: { icon: 'workspace', mark: 'chats' },
  chats: { ...toScreen('chats', 'chats', 'myChats'), section: '' },
  recentChats: { icon: 'chat', each: recentChats, section: 'drawerRecentChats' },
  education: { ...toScreen('education', 'learning', 'learning'), section: '' },
  integrations: toScreen('integrations', 'integrations', 'integrations'),
  experts: toScreen('experts', 'experts', 'experts'),
  queue: toScreen('queue', 'queue', 'requestQueue'),
  guide: toRoom('guide', 'guide'),
  daily: toRoom('daily', 'daily'),
  travel: toRoom('travel', 'travel'),
  play: toRoom('play', 'play'),
  approvals: { ...toScreen('approvals', 'approvals', 'approvals'), section: '' },
  support: { ...toRoom('support', 'support'), badge: () => window.BexaroSupport?.unreadCount() ?? 0 },
  call: { icon: 'call', label: 'call', open: () => window.BexaroBridge.openCall() },
  tools: { icon: 'tools', label: 'tools' },
} satisfies Record<string, DrawerEntry>;

/**
 * These are the same objects as in the table, under a wider type. The keys stay fixed, but a field
 * that an entry leaves out, such as open or each, can still be assigned from elsewhere. The order
 * of the keys is the order on the screen.
 */
export const drawerEntries: Record<keyof typeof table, DrawerEntry> = table;

/**
 * The redraw listener skips a closed drawer and an account change empties it, so the lists must be
 * drawn at each opening.
 */
export function openDrawer(): void {
  // While it is hidden, nothing of it has to be laid out.
  renderDrawerLists();
  openDrawerPanel();
}

/**
 * The role is plain text in an element of its own. The rest goes through one lit-html render into
 * one container, which updates the buttons in place at later calls.
 */
function renderDrawerLists(): void {
  byId('drawerRole').textContent = roleLabel();
  render(html`${drawerLists()}${userCard()}`, byId('drawerLists'));
}

// Chat titles of the account before must not stay in the page. Emptying through render, and not by
// hand, keeps lit-html's record of the container right for the next drawing.
onAccountChange(() => render(nothing, byId('drawerLists')));
onRedraw(() => {
  if (isDrawerOpen()) renderDrawerLists();
});

/** A section shows with its first entry; one that holds nothing leaves no heading behind. */
function drawerLists() {
  // The heading that still waits for an entry with items. newNotebook sets 'notebooks' but has no
  // action, so the heading waits; if the notebooks entry then lists two items, it stands above the
  // first. If that lists none, newWorkspace replaces the waiting heading with 'workspaces'.
  let section: DrawerEntry['section'];
  return Object.values(drawerEntries).map((entry) => {
    // An empty string is a section too, so this must be ?? and not ||. With ||, chats could take
    // over a 'workspaces' heading that still waits, in place of its line.
    section = entry.section ?? section;
    const items = itemsOf(entry);
    if (items.length === 0) return nothing;
    const begins = section;
    // Cleared only once an entry has shown, so that the next entries of the section don't repeat
    // the heading.
    section = undefined;
    return html`${sectionHead(begins)}${items.map((item) => drawerItem(entry, item))}`;
  });
}

/**
 * Gives an empty list for an entry that can't show yet, which also keeps its section heading
 * waiting.
 */
function itemsOf({ each, open, label }: DrawerEntry): DrawerItem[] {
  if (each) return each();
  return open && label ? [{ label: typeof label === 'function' ? label() : t(label), open }] : [];
}

/**
 * Three cases: undefined gives nothing, the empty string a line, and a text key a heading.
 */
function sectionHead(section: DrawerEntry['section']) {
  if (section === undefined) return nothing;
  return section ? html`<h2>${t(section)}</h2>` : html`<hr>`;
}

function drawerItem({ icon: name, mark, badge }: DrawerEntry, { label, open, isShown = true }: DrawerItem) {
  // Items from one list share the entry's mark, so the screen alone can't tell which of them is
  // shown; isShown decides among them.
  const active = isShown && mark === currentScreen;
  const waiting = badge?.() ?? 0;
  // An attribute whose value is nothing is left out altogether, so an entry without a mark carries
  // no data-screen.
  return html`<button
    class="drawer-item ${active ? 'active' : ''}"
    data-screen=${mark ?? nothing}
    aria-current=${active ? 'page' : nothing}
    @click=${open}
  >
    ${icon(name)}<span class="grow">${mixedText(label)}</span>${countBadge(waiting)}
  </button>`;
}

function userCard() {
  // Spreading the name below splits it by code points, so an initial such as an emoji isn't cut in
  // half. An empty name gives no initial.
  const name = displayName();
  return html`<hr><div class="user-row">
    <button class="user-card" @click=${() => openRoom('account')}>
      <span class="initial" aria-hidden="true">${[...name][0] ?? nothing}</span><b>${mixedText(name)}</b>
    </button>
    ${isGuest() ? html`<button class="btn small main" @click=${() => showScreen('login')}>${t('login')}</button>` : nothing}
  </div>`;
}

/**
 * The mark is the screen that the tap opens, so the entry is highlighted there. As a function
 * declaration this is hoisted, which lets the table above call it while the module loads.
 */
function toScreen(screen: ScreenName, name: IconName, label: TextKey | (() => string)): DrawerEntry {
  return { icon: name, label, open: () => showScreen(screen), mark: screen };
}

/**
 * Sets no mark, so the entry of a room isn't highlighted. The room's title is read once, when the
 * table is built.
 */
function toRoom(room: RoomId, name: IconName): DrawerEntry {
  return { icon: name, label: rooms[room].title, open: () => openRoom(room) };
}

/**
 * Both groups keep the order of the open conversations. With three pinned chats and four others,
 * the three come first and then the first two others.
 */
function recentChats() {
  const open = openConversations();
  const pinnedFirst = [...open.filter((chat) => chat.pinned), ...open.filter((chat) => !chat.pinned)];
  return pinnedFirst.slice(0, RECENT_CHATS).map(({ id, title }) => ({
    label: title || t('newChat'),
    open: () => openChat(id),
  }));
}
