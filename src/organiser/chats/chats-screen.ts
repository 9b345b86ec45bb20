/*
 * Draws the list of conversations, narrowed by search, category and workspace, and sets the drawer
 * entries that lead to it. The filters and the number of rows shown live in this module: the
 * controls change them and ask for a redraw, and the content is built anew from them. On the way
 * to the page the matches are found, sorted into groups, cut to the number of rows and drawn as
 * sections. Filters must be changed before the screen is drawn, since drawing is what reads them.
 */
import { html, nothing } from 'lit-html';
import { syncInView } from '../../chat/quiet-sync';
import { drawerEntries } from '../../shell/drawer';
import { announce } from '../../shell/kit/announce';
import { drawInPlace } from '../../shell/kit/held-view';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedText, ownSentence } from '../../shell/kit/mixed-text';
import { byId } from '../../shell/kit/page';
import { emptyNote, rowButton } from '../../shell/kit/rows';
import { openNewChat } from '../../shell/open-chat';
import { currentScreen, redrawScreen, screens, showScreen } from '../../shell/screens';
import { onAccountChange } from '../../store/account';
import type { Conversation } from '../../store/app-state';
import { findPassages, type Passage } from '../../store/conversation-search';
import { categories, workspaces } from '../../store/labels';
import { pageMerged } from '../../store/sync/round-news';
import { isFirstPullDue } from '../../store/sync/status';
import type { ChatAction } from './chat-actions';
import { type ChatGroup, firstRows, groupChats } from './chat-groups';
import { chatList } from './chat-list';
import { importButton } from './import-chats';
import { workspaceForm } from './label-menus';
import { checkSync } from './sync-check';
import { syncNote } from './sync-note';

const CHAT_LIST_PAGE = 20;
const ACTIONS: ChatAction[] = ['pin', 'export', 'category', 'workspace', 'visibility', 'archive', 'trash'];

/**
 * An empty string means no restriction. `narrow` builds a new object for each change, so these
 * starting values stay as they are.
 */
const noFilters = { search: '', categoryId: '', workspaceId: '' };
/** What the list is narrowed to. It holds while the app runs, for who has set it. */
let filters = noFilters;
/** How many conversations the list shows, all groups together. */
let chatListShown = CHAT_LIST_PAGE;
// Resets without drawing; the next drawing shows it.
onAccountChange(() => narrow(noFilters));
// Merged conversations are drawn at once just while this screen is the current one.
pageMerged.add(() => currentScreen === 'chats' && drawInPlace(redrawScreen));

screens.chats.onOpen = syncInView;
screens.chats.content = () => html`
  ${searchField()}
  <div class="buttons start">
    ${categoryChoice()}<button class="btn main" id="newChatBtn" @click=${openNewChat}>${t('newChat')}</button>
  </div>
  <div id="chatsList" class="stack">${foundChats()}</div>
  <p id="syncNote" class="note">${ownSentence(syncNote())}</p>
  <div class="buttons start">
    <button class="btn" id="syncCheckBtn" @click=${checkSync}>${t('syncCheck')}</button>${importButton()}
  </div>`;

drawerEntries.newWorkspace.open = workspaceForm;
drawerEntries.workspaceAll.open = () => showWorkspace('');
// A function, so that names and the mark of the shown workspace are read when the entries are
// asked for.
drawerEntries.workspaces.each = () =>
  workspaces.list().map(({ id, name }) => ({
    label: name,
    open: () => showWorkspace(id),
    isShown: id === filters.workspaceId,
  }));

/**
 * A search and a category that were set before stay in force; the workspace is narrowed in
 * addition to them. The filter is set first because the screen is drawn from it.
 */
function showWorkspace(workspaceId: string): void {
  narrow({ workspaceId });
  showScreen('chats');
}

/** Another choice begins with the first page again; a blank at the end of the text is none. */
function narrow(change: Partial<typeof noFilters>): void {
  // Must be taken before `filters` is replaced, or the two keys would always be equal.
  const before = filterKey();
  filters = { ...filters, ...change };
  // From “abc” to “abc ” the key stays the same and so does the length of the list; from “abc” to
  // “abcd” the list is back at 20.
  if (filterKey() !== before) chatListShown = CHAT_LIST_PAGE;
}

function filterKey(): string {
  // Written as an array so that the three values cannot run together: a search “ab” differs from a
  // search “a” with category “b”.
  return JSON.stringify([filters.search.trim(), filters.categoryId, filters.workspaceId]);
}

/**
 * For controls on this screen, which is already open; from the drawer it is `showWorkspace` that
 * leads here.
 */
function narrowHere(change: Partial<typeof noFilters>): void {
  narrow(change);
  redrawScreen();
}

function searchField() {
  // The note that stands in place of an empty list, or undefined while there are rows.
  const emptyNow = () => byId('chatsList').querySelector('.empty')?.textContent;
  const search = ({ target }: Event) => {
    // Read before the redraw replaces the list. With both readings the note is spoken when it
    // appears or changes, and not again for each further letter typed.
    const before = emptyNow();
    narrowHere({ search: (target as HTMLInputElement).value });
    // Who types hears nothing of the list below.
    const after = emptyNow();
    if (after && after !== before) announce(after);
  };
  // The text is bound as a property: once somebody has typed, a changed `value` attribute would no
  // longer change what the field shows, and cleared filters would leave the old words in it.
  return html`<div class="field search"><span class="box">
    ${icon('search')}
    <input
      id="chatSearch"
      type="search"
      autocomplete="off"
      aria-label=${t('chatSearchPh')}
      placeholder=${t('chatSearchPh')}
      .value=${filters.search}
      @input=${search}
    >
  </span></div>`;
}

function categoryChoice() {
  // The first choice has the empty id, which is also the value for no category in the filters.
  const choices = [{ id: '', name: t('chatAllCategories') }, ...categories.list()];
  const choose = ({ target }: Event) => narrowHere({ categoryId: (target as HTMLSelectElement).value });
  return html`<select id="chatCategoryFilter" aria-label=${t('setCategory')} @change=${choose}>
    ${choices.map(({ id, name }) => html`<option value=${id} ?selected=${id === filters.categoryId}>${name}</option>`)}
  </select>`;
}

/** The search and the category show above the list what they are set to; a workspace is named here, also when it is empty. */
function foundChats() {
  const { workspaceId } = filters;
  return html`${workspaceId ? workspaceNote(workspaceId) : nothing}${chatsInGroups()}`;
}

function chatsInGroups() {
  const { search, categoryId, workspaceId } = filters;
  // The keys are the conversations to list, and their order is kept within a group; the value is
  // the passage found, or undefined where there is none to show.
  const found = findPassages(search, { categoryId, workspaceId });
  if (found.size === 0) {
    const isNarrowed = search.trim() || categoryId || workspaceId;
    // While the first pull is due, an empty list is no proof that there is nothing, so that note
    // goes before the other two.
    return emptyNote(t(isFirstPullDue() ? 'chatsComing' : isNarrowed ? 'chatNoResults' : 'chatsEmpty'));
  }
  // Keeps the numbers on the buttons right when the limit exceeds what was found. With 46 found,
  // 20 are shown, then 40, then a limit of 60 gives 46 and the buttons go.
  const shown = Math.min(chatListShown, found.size);
  return html`
    ${isFirstPullDue() ? html`<p class="note">${t('chatsComing')}</p>` : nothing}
    ${firstRows(groupChats([...found.keys()]), shown).map((group) => drawGroup(group, found))}
    ${
      shown < found.size
        ? html`<div class="buttons start more">
            ${moreButton(`${t('showMore')} (${found.size - shown})`, shown + CHAT_LIST_PAGE)}
            ${moreButton(`${t('showAll')} (${found.size})`, Number.POSITIVE_INFINITY)}
          </div>`
        : nothing
    }`;
}

function workspaceNote(id: string) {
  // A workspace that is not among the labels is shown by its id, so the way back to all
  // conversations remains.
  return html`<div class="note row">
    <span class="grow">${t('workspaces')}: ${mixedText(workspaces.get(id)?.name ?? id)}</span>
    <span class="controls">${rowButton(t('workspaceAll'), () => narrowHere({ workspaceId: '' }))}</span>
  </div>`;
}

function drawGroup({ name, chats }: ChatGroup, found: Map<Conversation, Passage | undefined>) {
  const title = name === 'pinned' ? t('chatSectionPinned') : name === 'noDate' ? t('chatSectionNoDate') : name;
  return html`<section><h2>${title}</h2>${chatList(chats, ACTIONS, found)}</section>`;
}

/**
 * `next` is the new total, not an addition. An infinite one holds until the filters change, so
 * conversations that arrive later are shown as well.
 */
function moreButton(label: string, next: number) {
  return html`<button class="btn" @click=${() => {
    chatListShown = next;
    redrawScreen();
  }}>${label}</button>`;
}
