import { saveFile } from '../../shell/downloads';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { openForeignFile } from '../../shell/open-address';
import { activeConversation } from '../../store/conversations';
import { libraryGet } from '../../store/file-library';
import { textOf } from '../../util/text';
import { type PlatformFile, platformBytes } from './file-addresses';
import { sessionFile } from './session-files';

/** Hands an attachment to the device's downloads: the platform's copy where there is one, else the device's own. */
export async function openAttachment(libraryId: string, platformId: string): Promise<void> {
  const stored = platformFile(platformId);
  if (openForeignFile(stored?.url)) return;
  const file = stored ? { name: stored.name, blob: await bytesOf(stored) } : await libraryFile(libraryId);
  if (file?.blob) await saveFile(textOf(file.name) || 'attachment', file.blob);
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
