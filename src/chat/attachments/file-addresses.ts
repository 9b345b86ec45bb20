import { accountMark, onAccountChange } from '../../store/account';
import type { MessageAttachmentRef } from '../../store/app-state';
import { fetchedFile, keepFetched } from '../../store/fetched-files';
import { libraryGet } from '../../store/file-library';
import { wait } from '../../util/async';
import { fromBase64 } from '../../util/base64';
import { isNumber } from '../../util/number';
import { isFilled, textOf } from '../../util/text';

/** An object store may never answer, and then the platform has the file all the same. */
const KEPT_WITHIN_MS = 2000;

/** The platform's copy of a file, as an attachment keeps it. */
export type PlatformFile = NonNullable<MessageAttachmentRef['serverFile']>;

interface Copy {
  /** Empty until the bytes are there. */
  address: string;
  reading: Promise<string>;
}

/** The addresses under which the page shows files, each made once: of copies on the device and on the platform. */
const copies = new Map<string, Copy>();

/** The address of a library file whose bytes were read before, or an empty text. */
export function attachBlobUrl(libraryId: unknown): string {
  return copies.get(`device ${libraryId}`)?.address ?? '';
}

/** The address of a library file's bytes; empty when there are none. */
export async function localBlobUrlFor(libraryId: unknown): Promise<string> {
  if (!isFilled(libraryId)) return '';
  return addressOf(`device ${libraryId}`, async () => (await libraryGet(libraryId))?.blob).catch(() => '');
}

/** The address of the bytes that the platform holds; empty when they can't be had. */
export async function serverBlobUrlFor(file: PlatformFile | undefined): Promise<string> {
  return fetchServerBlob(file).catch(() => '');
}

/** The same, but for who wants to know why they can't. */
export async function fetchServerBlob(file: PlatformFile | undefined): Promise<string> {
  return file?.id ? addressOf(`platform ${file.id}`, () => fetchAndKeep(file)) : '';
}

/** The address of what this phone has fetched at an earlier start; empty when it has to be fetched. */
export async function keptBlobUrlFor(file: PlatformFile | undefined): Promise<string> {
  if (!file?.id) return '';
  const late = () => wait(KEPT_WITHIN_MS).then(() => undefined);
  return addressOf(`kept ${file.id}`, () => Promise.race([fetchedFile(String(file.id)), late()])).catch(() => '');
}

async function fetchAndKeep(file: PlatformFile): Promise<Blob | undefined> {
  const sameAccount = accountMark();
  const bytes = await platformBytes(file);
  // Without room it is fetched again at the next start.
  if (bytes && sameAccount()) keepFetched(String(file.id), bytes).catch(() => {});
  return bytes;
}

export async function platformBytes(file: PlatformFile): Promise<Blob | undefined> {
  const address = textOf(file.url) || `/vorla-files/${file.id}`;
  const answer = await window.BexaroPlatform?.fetchFileBytes(address, isNumber(file.size) ? file.size : undefined);
  return answer && new Blob([fromBase64(answer.base64)], { type: answer.mime || textOf(file.mime) });
}

/** The file was taken out of the conversation. */
export function forgetLibraryAddress(libraryId: unknown): void {
  forget(`device ${libraryId}`);
}

function addressOf(key: string, read: () => Promise<Blob | undefined>): Promise<string> {
  const known = copies.get(key);
  if (known) return known.reading;
  const copy: Copy = { address: '', reading: Promise.resolve('') };
  copies.set(key, copy);
  copy.reading = read().then(
    (bytes) => {
      if (copies.get(key) !== copy) return '';
      if (bytes) copy.address = URL.createObjectURL(bytes);
      else copies.delete(key);
      return copy.address;
    },
    (error) => {
      if (copies.get(key) === copy) copies.delete(key);
      throw error;
    },
  );
  return copy.reading;
}

function forget(key: string): void {
  const address = copies.get(key)?.address;
  if (address) URL.revokeObjectURL(address);
  copies.delete(key);
}

// The library belongs to the device; what the platform gave was meant for the account before.
onAccountChange(() => {
  for (const key of [...copies.keys()]) if (!key.startsWith('device ')) forget(key);
});
