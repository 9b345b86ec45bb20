/*
 * Lets somebody choose between text and JSON for one conversation, exports it and says whether
 * that worked.
 */
import { downloadSavedToast } from '../../shell/downloads';
import { t } from '../../shell/kit/language';
import { openMenu } from '../../shell/kit/menu';
import { toast } from '../../shell/kit/toast';
import type { Conversation } from '../../store/app-state';
import { exportConversation, exportConversationText } from '../../store/conversation-export';

/**
 * Just the id is kept, and the conversation is looked up by it when a format is chosen.
 */
export function exportChatMenu({ id }: Conversation): void {
  openMenu(t('exportChat'), [
    { label: t('exportTxt'), run: () => exportAs(id, 'txt') },
    { label: t('exportJson'), run: () => exportAs(id, 'json') },
  ]);
}

async function exportAs(id: string, format: 'txt' | 'json'): Promise<void> {
  // Used for the message alone; the export is given the id and the format, not this name.
  const name = exportConversationText(id, format)?.filename ?? 'bexaro-chat';
  // The name is told after the export has reported success.
  if (await exportConversation(id, format)) downloadSavedToast(name);
  else toast(t('exportFailed'));
}
