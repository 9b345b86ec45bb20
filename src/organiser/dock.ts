import { html, nothing, render } from 'lit-html';
import { readStrips } from '../chat/home-strips';
import { opening } from '../shell/kit/account/opening-reads';
import { anewFor } from '../shell/kit/anew-for';
import { t } from '../shell/kit/language';
import { byId, leadTo } from '../shell/kit/page';
import { emptyNote } from '../shell/kit/rows';
import { onLedToConversation } from '../shell/open-chat';
import { onRedraw } from '../shell/redraw';
import type { TextKey } from '../shell/strings';
import { accountMark } from '../store/account';
import { guarded } from '../util/guard';

interface Panel {
  title: TextKey;
  sub?: TextKey;
  /** What must happen at each opening, but not at each redraw: reading anew what the platform holds. */
  onOpen?: () => void;
  /** What the panel holds. Until its owner fills it in, the panel says that it is planned. */
  content?: () => unknown;
}

/** The panels below the conversation, each a section of the dock. */
const table = {
  goals: { title: 'dockGoals', sub: 'dockGoalsSub' },
  files: { title: 'dockFiles', sub: 'dockFilesSub' },
  more: { title: 'moreTitle' },
  savings: { title: 'dockSavings', sub: 'dockSavingsSub' },
  shop: { title: 'dockShop', sub: 'dockShopSub' },
  ideas: { title: 'dockIdeas', sub: 'dockIdeasSub' },
  brief: { title: 'dockBrief', sub: 'dockBriefSub' },
  translate: { title: 'translateTitle' },
} satisfies Record<string, Panel>;

type PanelName = keyof typeof table;
export type DockSection = 'chat' | PanelName;
export const panels: Record<PanelName, Panel> = table;

/** The open section. With `chat` the conversation has the whole screen. */
export let dockSection: DockSection = 'chat';
/** Holds while the account for which the open panel was opened is still there. */
let openedHere = accountMark();

export function setDock(section: DockSection): void {
  if (section !== dockSection) openedHere = accountMark();
  const wasOpen = dockSection !== 'chat';
  dockSection = section;
  lightButtons();
  const panel = byId('dockPanel');
  const hadFocus = panel.contains(document.activeElement);
  panel.hidden = section === 'chat';
  // In a low view the page makes room for a panel.
  document.body.classList.toggle('dock-open', !panel.hidden);
  if (section === 'chat') {
    render(nothing, panel);
    if (wasOpen) readHome();
    if (hadFocus) leadTo(byId('chatLog'));
    return;
  }
  readHome();
  renderDockPanel();
  panel.scrollTop = 0;
  // Where not everything fits, the panel comes into view with the way to the others.
  byId('dock').scrollIntoView();
}

/** The strips stay in view beside a panel, and are read again with it. */
function readHome(): void {
  opening(() => {
    readStrips();
    readOpenPanel();
  });
}

/** The home screen comes back with the panel that was left open there. */
export function readOpenPanel(): void {
  if (dockSection !== 'chat') panels[dockSection].onOpen?.();
}

/** Draws the open panel again; what is typed into it stays. */
export function renderDockPanel(): void {
  if (dockSection === 'chat') return;
  const { title, sub, content } = panels[dockSection];
  // Another account finds the panel as if newly opened.
  if (!openedHere()) {
    openedHere = accountMark();
    readHome();
  }
  const panel = byId('dockPanel');
  panel.setAttribute('aria-label', t(title));
  const body = content ? guarded(content) : emptyNote(t('blockedUnbuiltWhen'));
  render(
    anewFor(
      openedHere,
      html`<h3 aria-level="2">${t(title)}</h3>
        ${sub ? html`<p class="meta sub">${t(sub)}</p>` : nothing}
        ${body}`,
    ),
    panel,
  );
}
onRedraw(renderDockPanel);
onLedToConversation(() => setDock('chat'));

/** A panel that has no button of its own in sight is found behind the one for more. */
function lightButtons(): void {
  const buttons = [...document.querySelectorAll<HTMLElement>('#dock [data-dock]')];
  const isMoved = buttons.some(
    ({ dataset, classList }) => dataset.dock === dockSection && classList.contains('dock-moved'),
  );
  for (const button of buttons) {
    const isLit = button.dataset.dock === dockSection || (isMoved && button.dataset.dock === 'more');
    button.classList.toggle('active', isLit);
    button.setAttribute('aria-selected', String(isLit));
  }
}
