import type { UploadedFileRef } from '../../platform/upload';
import { accountMark, onAccountChange } from '../../store/account';
import { keepOnlyFetched } from '../../store/fetched-files';
import { isGuest } from '../../store/roles';

/** The account's files as they were last listed. */
let listed: UploadedFileRef[] = [];
onAccountChange(() => {
  listed = [];
});

/** Lists what was uploaded to the account, from any device. */
export async function refreshSessionFiles(): Promise<UploadedFileRef[]> {
  const sameAccount = accountMark();
  const files = isGuest() ? [] : ((await window.BexaroPlatform?.listSessionFiles()) ?? listed);
  if (!sameAccount()) return files;
  listed = files;
  // What was deleted there, from whichever phone, leaves this one too.
  keepOnlyFetched(files.map(({ id }) => String(id))).catch(console.error);
  return files;
}

export function sessionFile(id: string): UploadedFileRef | undefined {
  return listed.find((file) => String(file.id) === id);
}
