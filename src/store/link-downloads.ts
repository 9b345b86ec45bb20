/**
 * Files that leave the page through a link. A host app that meets such a download can't read the link's address, and
 * hands it back to the page: until then the file is kept here.
 */

export interface BlobDownloadEntry {
  blob: Blob;
  filename: string;
}

const KEPT_MS = 120_000;
const LINK_MS = 500;

const blobRegistry = new Map<string, BlobDownloadEntry>();

export function registerBlobDownload(address: string, blob: Blob, filename: string): void {
  const entry = { blob, filename };
  blobRegistry.set(address, entry);
  setTimeout(() => blobRegistry.delete(address), KEPT_MS);
}

export function registeredDownload(address: string): BlobDownloadEntry | undefined {
  return blobRegistry.get(address);
}

/** Lets the browser download a file. False when not even that begins. */
export function startDownload(name: string, file: Blob): boolean {
  try {
    const link = document.createElement('a');
    link.href = URL.createObjectURL(file);
    link.download = name;
    link.hidden = true;
    registerBlobDownload(link.href, file, name);
    document.body.append(link);
    link.click();
    setTimeout(() => {
      URL.revokeObjectURL(link.href);
      link.remove();
    }, LINK_MS);
    return true;
  } catch {
    return false;
  }
}
