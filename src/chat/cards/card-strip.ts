import { html, nothing } from 'lit-html';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { countBadge } from '../../shell/kit/rows';
import type { TextKey } from '../../shell/strings';
import { activeConversation } from '../../store/conversations';
import { drawHomeStrips } from '../home-strips';
import { inPlace } from '../log-scroll';

interface CardStrip {
  /** Its place in the page. */
  id: string;
  title: TextKey;
  /** How many cards wait for the user. */
  waiting: number;
  /** What stands beside the title, once the strip is open. */
  control: unknown;
  cards: unknown;
  /** Only a note, which needs no heading as long as there are no messages. */
  isPlain?: boolean;
}

/** The strips that the user unfolded, each with the question after which it was. */
const unfolded = new Map<string, string>();

/**
 * Cards below the messages. They stand open while there are no messages; then they are one line that the user unfolds,
 * until the next message or another conversation folds it again.
 */
export function cardStrip({ id, title, waiting, control, cards, isPlain = false }: CardStrip) {
  const isOpen = isUnfolded(id);
  const folds = hasMessages();
  if (isPlain && !folds) return cards;
  const head = html`<b>${t(title)}</b>${countBadge(waiting)}`;
  return html`
    <div class="strip-head">
      <h2>${
        folds
          ? html`<button class="strip-fold" aria-expanded=${String(isOpen)} @click=${() => toggle(id)}>
              ${head}${icon('down', isOpen ? 'open' : '')}
            </button>`
          : head
      }</h2>
      ${isOpen && !isPlain ? control : nothing}
    </div>
    ${isOpen ? cards : nothing}`;
}

export function isUnfolded(id: string): boolean {
  if (!hasMessages()) return true;
  if (unfolded.get(id) !== lastQuestion()) unfolded.delete(id);
  return unfolded.has(id);
}

/** The user asked for the strip by another way. */
export function unfoldStrip(id: string): void {
  unfolded.set(id, lastQuestion());
}

/** Back to the messages. */
export function foldStrips(): void {
  unfolded.clear();
  drawHomeStrips();
}

/** Who reads or answers a card stays there when a reply comes or the keyboard opens. */
function toggle(id: string): void {
  inPlace(() => {
    if (!unfolded.delete(id)) unfolded.set(id, lastQuestion());
    drawHomeStrips();
    if (unfolded.has(id)) byId(id).scrollIntoView({ block: 'nearest' });
  });
}

function hasMessages(): boolean {
  return (activeConversation()?.messages.length ?? 0) > 0;
}

function lastQuestion(): string {
  const conversation = activeConversation();
  return conversation?.messages.findLast(({ role }) => role === 'user')?.id ?? conversation?.id ?? '';
}
