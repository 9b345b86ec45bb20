import { html, render } from 'lit-html';
import { unfoldStrip } from '../chat/cards/card-strip';
import { renderChat } from '../chat/conversation-view';
import { readStrips } from '../chat/home-strips';
import { inPlace } from '../chat/log-scroll';
import { comeIntoView } from '../shell/kit/account/opening-reads';
import { t } from '../shell/kit/language';
import { leadTo } from '../shell/kit/page';
import { currentScreen, showScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { onAccountChange } from '../store/account';
import { isGuest } from '../store/roles';
import { setDock } from './dock';

/** The blocks that the home screen keeps out of the way. */
export type HomeBlock =
  | 'modesBar'
  | 'starters'
  | 'skillsChip'
  | 'outfitCard'
  | 'professionChips'
  | 'professionIdeas'
  | 'smallBusinessIdeas'
  | 'customButtonsStrip';

/** What stands in place of a block that has nothing to show, and the one way on from there. */
interface EmptyNote {
  noteKey?: TextKey;
  actionLabel?: TextKey;
  action?: () => void;
}

/** What a note says is true of one account. */
onAccountChange(() => {
  for (const note of document.querySelectorAll('.more-empty-card')) note.remove();
});

/** Brings blocks into view; they stay there until the app starts again. */
export function revealHomeBlock(ids: HomeBlock[], emptyNote: EmptyNote = {}): void {
  if (currentScreen !== 'home') showScreen('home');
  setDock('chat');
  const blocks = ids.map((id) => document.getElementById(id)).filter((block) => block !== null);
  const [first] = blocks;
  if (!first) return;
  for (const block of blocks) {
    block.classList.add('clean-revealed');
    block.hidden = false;
    block.style.removeProperty('display');
    unfoldStrip(block.id);
  }
  // What is revealed may have to be read first.
  renderChat();
  comeIntoView(readStrips);
  const noteId = `moreEmpty-${ids[0]}`;
  let note = document.getElementById(noteId);
  if (blocks.some(isFilled)) {
    note?.remove();
    note = null;
  } else if (!note) {
    note = buildNote(emptyNote, () => revealHomeBlock(ids, emptyNote));
    note.id = noteId;
    first.after(note);
    removeWhenFilled(note, blocks);
  }
  leadToBlock(note ?? first);
}

/** Brings something above the messages into view, and whoever hears the page to its heading. */
export function leadToBlock(block: HTMLElement): void {
  // What closes or grows at the same moment would lead on to the newest message.
  inPlace(() => block.scrollIntoView());
  leadTo(block.querySelector<HTMLElement>('h2, h3') ?? block);
}

function isFilled(block: HTMLElement): boolean {
  return block.childElementCount > 0 || block.textContent.trim() !== '';
}

function buildNote({ noteKey, actionLabel, action }: EmptyNote, revealAgain: () => void): HTMLElement {
  const guest = isGuest();
  const text = noteKey ?? (guest ? 'moreGuestNote' : 'moreEmptyNote');
  const label = actionLabel ?? (guest ? 'login' : 'retry');
  const signIn = () => showScreen('login');
  const note = document.createElement('div');
  note.className = 'card more-empty-card';
  // Built once, and named by key, so that a change of language reaches them.
  render(
    html`<p data-i18n=${text}>${t(text)}</p>
      <button class="btn main" data-i18n=${label} @click=${action ?? (guest ? signIn : revealAgain)}>${t(label)}</button>`,
    note,
  );
  return note;
}

function removeWhenFilled(note: HTMLElement, blocks: HTMLElement[]): void {
  const watch = new MutationObserver(() => {
    if (!blocks.some(isFilled)) return;
    note.remove();
    watch.disconnect();
  });
  for (const block of blocks) watch.observe(block, { childList: true, characterData: true, subtree: true });
}
