import { saveFile } from '../../shell/downloads';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { openForeignFile } from '../../shell/open-address';
import { activeConversation } from '../../store/conversations';
import { libraryGet } from '../../store/file-library';
import { textOf } from '../../util/text';
import { type PlatformFile, platformBytes } from './file-addresses';
import { sessionFile } from './session-files';

/** Hands an attachment to the device's downloads: its own copy, which needs no network, else the platform's. */
export async function openAttachment(libraryId: string, platformId: string): Promise<void> {
  const stored = platformFile(platformId);
  if (openForeignFile(stored?.url)) return;
  const own = await libraryFile(libraryId);
  const blob = own?.blob ?? (stored && (await bytesOf(stored)));
  if (blob) await saveFile(own?.name || textOf(stored?.name) || 'attachment', blob);
  else toast(t(stored ? 'attachLoadFailed' : 'attachFailed'));
}

function platformFile(id: string): PlatformFile | undefined {
  const listed = sessionFile(id);
  if (listed) return { ...listed };
  const messages = (id && activeConversation()?.messages) || [];
  return messages.find(({ attach }) => String(attach?.serverFile?.id) === id)?.attach?.serverFile;
}

function bytesOf(file: PlatformFile): Promise<Blob | undefined> {
  return platformBytes(file).catch(() => undefined);
}

async function libraryFile(id: string) {
  return id ? libraryGet(id).catch(() => null) : null;
}
