/*
 * Asks the platform for a newer version and turns the answer into a dialog, a toast or nothing. An
 * offer that the user asked for shows at once, an automatic one waits until it disturbs nobody.
 * The dialog's main button hands the package address to the download, and `open` holds the latest
 * dialog so that a new offer replaces it.
 */
import { html, nothing } from 'lit-html';
import type { LatestVersionInfo } from '../../platform/endpoints/device';
import { latest } from '../../util/async';
import { type Dialog, openDialog, whenUndisturbed } from '../kit/dialog';
import { t } from '../kit/language';
import { mixedText } from '../kit/mixed-text';
import { toast } from '../kit/toast';
import { resolveApkUrl, startAppUpdateDownload } from './download';

/**
 * Stays set when the user closes the dialog, so `close` may be called on one that is already gone.
 */
let open: Dialog | undefined;
const newest = latest();

/**
 * Asks the platform for a newer version, and offers it. Only who asked by hand learns that there is none, or that
 * nobody knows. Never rejects.
 */
export async function checkAppUpdate({ manual = false } = {}): Promise<LatestVersionInfo | undefined> {
  const info = await askPlatform();
  // A missing `ok` counts as success; `{ ok: false, updateAvailable: true }` offers nothing.
  if (info?.updateAvailable === true && info.ok !== false) offer(info, manual);
  else if (manual) toast(t(info && info.ok !== false ? 'updateUpToDate' : 'updateCheckFailed'));
  return info;
}

function offer(info: LatestVersionInfo, isAsked: boolean): void {
  // Taken for asked offers too, so that an automatic one still waiting drops out instead of
  // replacing the dialog the user called up.
  const isNewest = newest();
  if (isAsked) showAppUpdateDialog(info);
  else void whenUndisturbed(() => isNewest() && showAppUpdateDialog(info));
}

/** Offers an update. A critical one with its package leaves no other way on. */
export function showAppUpdateDialog({ latest = '', force, apkReady, apkUrl }: LatestVersionInfo): void {
  closeAppUpdateDialog();
  // An address without `apkReady` is ignored: `{ force: true, apkUrl: '/app.apk' }` gives an empty
  // one, so `needsAnswer` is false and the dialog can be left with "Later".
  const packageAddress = apkReady === true ? apkUrl : '';
  const needsAnswer = Boolean(force === true && packageAddress);
  open = openDialog({
    title: t(force === true ? 'updateRequired' : 'updateAvailable'),
    needsAnswer,
    content: ({ close }) => html`
      <p>${t('updateNewVersion')} ${mixedText(latest)}</p>
      ${force === true ? html`<p>${t('updateRequiredNote')}</p>` : nothing}
      ${apkReady === true ? nothing : html`<p class="meta">${t('updateNoApk')}</p>`}
      <div class="buttons">
        ${needsAnswer ? nothing : html`<button class="btn bare" @click=${close}>${t('updateLater')}</button>`}
        ${
          packageAddress
            ? html`<button class="btn main" @click=${() => {
                close();
                startAppUpdateDownload(packageAddress);
              }}>${t('updateNow')}</button>`
            : nothing
        }
      </div>`,
  });
  open.element.dataset.testid = 'app-update-dialog';
}

export function closeAppUpdateDialog(): void {
  open?.close();
  open = undefined;
}

/**
 * A missing platform, a null answer and a failed request all become undefined, which is why
 * `checkAppUpdate` never rejects.
 */
async function askPlatform(): Promise<LatestVersionInfo | undefined> {
  try {
    return (await window.BexaroPlatform?.getLatestAppVersion()) ?? undefined;
  } catch {
    return undefined;
  }
}

export const appUpdate = {
  check: checkAppUpdate,
  dialog: showAppUpdateDialog,
  startDownload: startAppUpdateDownload,
  resolveApkUrl,
  currentVersion: () => window.BexaroStore.version,
};
window.BexaroAppUpdate = appUpdate;
