/*
 * Reads the account's files, its public ones, the download sources and the past downloads, and
 * sends visibility changes and download requests. Both visibility setters pass their value through
 * one helper before it is sent, so files and conversations follow the same rule. An id that is
 * missing goes into the address as an empty string instead of the word "undefined".
 */
import { asText } from '../../util/text';
import { path } from '../path';
import { patch, post, read, readList } from '../request';
import type { UploadedFileRef } from '../upload';

/** The account's files, what of its records is public, and downloads from documented sources. */
export const files = {
  fetchVorlaFiles: () => readList<UploadedFileRef>('/api/vorla/files', 'files'),
  setFileVisibility: (id: string, visibility: Visibility) =>
    patch(path`/api/vorla/files/${id || ''}/visibility`, publicOnlyIfSaid(visibility)),
  setConversationVisibility: (id: string, visibility: Visibility) =>
    patch(path`/api/vorla/conversations/${id || ''}/visibility`, publicOnlyIfSaid(visibility)),
  fetchPublicReview: () => read<{ files: PublicReviewFile[] }>('/api/vorla/public-review'),

  fetchDownloadSources: () => readList<DownloadSource>('/api/vorla/download-sources', 'sources'),
  /** Files a request for approval; nothing is downloaded yet. */
  requestLimitedDownload: (url: string, filename?: string) =>
    post('/api/vorla/downloads/request', { url: asText(url), filename: asText(filename) }),
  fetchDownloads: () => readList<DownloadRecord>('/api/vorla/downloads', 'downloads'),
};

/**
 * Anything but the exact word 'public', such as undefined or 'Public', comes out as 'private', so
 * a bad argument at run time hides a record and never publishes it.
 */
function publicOnlyIfSaid(visibility: Visibility): { visibility: Visibility } {
  return { visibility: visibility === 'public' ? 'public' : 'private' };
}

export type Visibility = 'public' | 'private';

export type PublicReviewFile = Pick<UploadedFileRef, 'id' | 'name' | 'mime'>;

export interface DownloadSource {
  host: string;
  label: string;
}

export interface DownloadRecord {
  filename: string;
  /** In bytes. */
  size: number;
  downloadedAt: string;
}
