import type { UploadedFileRef } from '../../platform/upload';
import { accountMark, onAccountChange } from '../../store/account';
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
  if (sameAccount()) listed = files;
  return files;
}

export function sessionFile(id: string): UploadedFileRef | undefined {
  return listed.find((file) => String(file.id) === id);
}
