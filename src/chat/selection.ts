import { inConversation } from '../shell/back-button';
import { copyText } from '../shell/kit/copy-text';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { toast } from '../shell/kit/toast';
import { onRedraw } from '../shell/redraw';
import { onAccountChange } from '../store/account';
import { activeConversation } from '../store/conversations';
import { msgDisplayText } from './message-text';

/** The selected messages. While there are any, a tap on a bubble selects it or lets it go. */
const selected = new Set<string>();

export function isSelected(messageId: string): boolean {
  return selected.has(messageId);
}

export function isSelecting(): boolean {
  return selected.size > 0;
}

export function toggleSelectMsg(messageId: string): void {
  if (!selected.delete(messageId)) selected.add(messageId);
  updateSelBar();
}

export function exitSelectionMode(): void {
  selected.clear();
  updateSelBar();
}

/** Copies what is selected in the open conversation, in its order. */
export async function copySelected(): Promise<void> {
  const messages = activeConversation()?.messages.filter(({ id }) => selected.has(id)) ?? [];
  const texts = messages.map(msgDisplayText).filter(Boolean);
  if (texts.length) toast(t((await copyText(texts.join('\n\n'))) ? 'selCopied' : 'copyFailed'));
}

function updateSelBar(): void {
  byId('selBar').hidden = selected.size === 0;
  byId('selCount').textContent = t('selCount', { n: selected.size });
}

inConversation.selection = () => {
  const isOpen = isSelecting();
  if (isOpen) exitSelectionMode();
  return isOpen;
};
onAccountChange(exitSelectionMode);
onRedraw(updateSelBar);
