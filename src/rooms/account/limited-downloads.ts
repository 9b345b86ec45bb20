/*
 * Draws two lists that the platform fills, the sources it may download from and the downloads it
 * has made, with a request form between them. `load` reads both lists side by side, while the form
 * brings a source of its own, the assistant's requests, which `load` leaves alone. All three
 * sources are given `redrawScreen`, and the markup is built anew from them at each call of `view`.
 */
import { html } from 'lit-html';
import type { DownloadRecord, DownloadSource } from '../../platform/endpoints/files';
import { KnownFailure } from '../../shell/kit/account/act';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { entryForm } from '../../shell/kit/entry-form';
import { textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordList } from '../../shell/kit/record-list';
import { dashed } from '../../shell/kit/row-texts';
import { redrawScreen } from '../../shell/screens';
import { formatFileSize } from '../../util/file-size';
import { isNumber } from '../../util/number';
import { isRecord } from '../../util/record';
import { displayMoment } from '../../util/time';

/** Downloads that the platform makes from documented sources, each after a yes of its own. The device runs nothing. */
export const limitedDownloads = {
  // The lists are constants further down in the module. That works because these functions run
  // after the module has been evaluated; calling `load` while it is still being evaluated would
  // throw.
  load: () => Promise.all([sources.load(), log.load()]),
  view: () => html`
    <h3>${t('techDlTitle')}</h3>
    <p class="meta">${t('techDlNote')}</p>
    ${sources.view()}
    ${request.view()}
    <h3>${t('techDlLogTitle')}</h3>
    ${log.view()}`,
};

const sources = recordList({
  id: 'techSources',
  source: remoteSource(() => window.BexaroPlatform?.fetchDownloadSources(), redrawScreen),
  list: (reply) => reply,
  row: ({ host, label }: DownloadSource & { id?: never }) => ({ title: host, details: label }),
  texts: { empty: 'techDlNoSources', failed: 'techFailed' },
});

const log = recordList({
  id: 'techDownloads',
  source: remoteSource(() => window.BexaroPlatform?.fetchDownloads(), redrawScreen),
  list: (reply) => reply,
  // A size that is no number hands `false` to `dashed` in place of a text, so `formatFileSize`
  // gets numbers alone.
  row: ({ filename, size, downloadedAt }: DownloadRecord & { id?: never }) => ({
    title: filename,
    details: dashed(isNumber(size) && formatFileSize(size), displayMoment(downloadedAt)),
  }),
  texts: { empty: 'techDlLogEmpty', failed: 'techFailed' },
});

const request = entryForm(
  {
    fields: {
      url: textField('techDlUrlPh', { type: 'link', required: true, maxLength: 2000, wrong: 'techDlEmpty' }),
      filename: textField('techDlFilePh', { maxLength: 120 }),
    },
    button: 'techDlReqBtn',
    icon: 'download',
    // Without a platform client the optional chain ends before `.catch`, and the form receives
    // `undefined` instead of a promise.
    save: ({ url, filename }) =>
      window.BexaroPlatform?.requestLimitedDownload(url, filename).catch((error: unknown) => {
        // A 403 gets a text of its own, the one for an undocumented source. Other errors are
        // thrown on unchanged; swallowing them would turn a failed request into a fulfilled
        // promise.
        throw isRecord(error) && error.status === 403 ? new KnownFailure('techDlNotDocumented') : error;
      }),
  },
  {
    texts: { saved: 'techDlRequested', failed: 'techFailed' },
    source: remoteSource(() => window.BexaroPlatform?.assistantRequests(), redrawScreen),
    redraw: redrawScreen,
  },
);
