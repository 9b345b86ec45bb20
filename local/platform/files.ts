/*
 * Takes in, hands out and deletes the files of accounts. The record lies in the store and the
 * bytes in a folder under the record's id, so the id alone leads from one to the other. Uploads
 * and links both end in `keep`, which adds the record and saves; a link has a record but no bytes.
 * Bytes are written before their record is added, and on deletion the record goes first, so a
 * listed upload is one whose bytes were completely written.
 */
import { randomUUID } from 'node:crypto';
import { createReadStream, createWriteStream } from 'node:fs';
import { access, mkdir, rename, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import {
  baseType,
  isTextType,
  UPLOAD_MAX_BYTES,
  UPLOAD_TEXT_MAX_BYTES,
  uploadableMime,
} from '../../src/platform/file-types';
import type { UploadedFileRef } from '../../src/platform/upload';
import { webAddress } from '../../src/util/address';
import { type Account, writing } from './accounts';
import type { SentFile } from './assistant/question';
import { oneOf, readFields, text } from './fields';
import { ownRecords, table } from './records';
import { Refusal } from './refusal';
import type { Route, Upload } from './route';
import type { Store } from './store';

type StoredFile = UploadedFileRef & { conversationId: string; visibility: 'public' | 'private' };

/** Under this path the bytes lie, behind the session. */
const BYTES = '/vorla-files';
const PICTURE_MAX_BYTES = 1024 * 1024;

export const files = table<StoredFile>('files', randomUUID);

/** Those of the files that a message took along and that are still there. */
export function sentFiles(all: StoredFile[], ids: string[], folder: string): SentFile[] {
  // An id without a record drops out, so a message may still name a deleted file. Paths are built
  // from the ids of records, not from the message's text, and the result follows the order of the
  // records.
  return all.filter(({ id }) => ids.includes(id)).map(({ id, name, mime }) => ({ name, mime, path: join(folder, id) }));
}

/** Where the small picture of an uploaded photo lies, which a language model gets to see. */
export function pictureBeside(path: string): string {
  // Storing and deleting both ask here, so they agree on the place.
  return `${path}.jpg`;
}

/** The accounts' files: a record of each in the store, its bytes in a file of their own in this folder. */
export function fileRoutes(store: Store, folder: string): Route[] {
  const path = '/api/vorla/files';
  const filesOf = (account: Account) => ownRecords(store, files, account.id);
  const bytesOf = (id: string) => join(folder, id);

  function keep(account: Account, fields: Omit<StoredFile, 'created_at' | 'visibility'>) {
    // A new file starts private, whatever the request says.
    const added = { ...fields, created_at: new Date().toISOString(), visibility: 'private' } as const;
    const file = filesOf(account).add(added);
    store.save();
    return { status: 201, body: { ok: true, file } };
  }

  return [
    {
      method: 'GET',
      path,
      handle: ({ account }) => ({ body: { ok: true, files: filesOf(account()).all().reverse() } }),
    },
    {
      method: 'POST',
      path,
      uploadLimit: UPLOAD_MAX_BYTES,
      async handle({ account, query, upload }) {
        // Account and type are settled before the first byte is written.
        const owner = writing(account());
        const mime = baseType(upload.type);
        if (!uploadableMime(mime)) throw new Refusal(415, 'نوع الملف غير مدعوم', 'This type of file is not taken');
        // This id also names the file on disk; the name that the user sent is only kept in the
        // record.
        const id = randomUUID();
        // If writing fails, the error leaves the handler here and no record is made. Text has a
        // limit of its own.
        const size = await write(upload, bytesOf(id), isTextType(mime) ? UPLOAD_TEXT_MAX_BYTES : UPLOAD_MAX_BYTES);
        // A missing or empty name becomes `file`.
        const name = query.get('name')?.slice(0, 200) || 'file';
        const conversationId = query.get('conversation_id') ?? '';
        return keep(owner, { id, name, mime, size, url: `${BYTES}/${id}`, conversationId });
      },
    },
    {
      method: 'POST',
      path: `${path}/link`,
      handle({ account, body }) {
        const url = webAddress(readFields(body, { url: text(2000) }).url, '');
        if (!url) throw new Refusal(400, 'رابط غير صالح', 'This link is not valid');
        const link = { name: new URL(url).hostname, mime: 'text/uri-list', size: 0, url, conversationId: '' };
        return keep(writing(account()), { id: randomUUID(), ...link });
      },
    },
    {
      method: 'GET',
      path: `${BYTES}/:id`,
      async handle({ account, param }) {
        const { id, mime } = filesOf(account()).get(param('id'));
        // A read stream reports a missing file only when it opens, after this handler has
        // returned. Asking first turns that into a 404, which is also what a link gets.
        await access(bytesOf(id)).catch(() => {
          throw new Refusal(404, 'لا محتوى لهذا الملف', 'There is nothing in this file');
        });
        return { file: { type: mime, content: createReadStream(bytesOf(id)) } };
      },
    },
    {
      method: 'PUT',
      path: `${BYTES}/:id/picture`,
      uploadLimit: PICTURE_MAX_BYTES,
      async handle({ account, param, upload }) {
        // Looking up the record first ties the picture to a file that the account owns.
        const { id } = filesOf(writing(account())).get(param('id'));
        await write(upload, pictureBeside(bytesOf(id)), PICTURE_MAX_BYTES);
        return { body: { ok: true } };
      },
    },
    {
      method: 'DELETE',
      path: `${path}/:id`,
      async handle({ account, param }) {
        const own = filesOf(writing(account()));
        const { id } = own.get(param('id'));
        own.remove(id);
        store.save();
        // Many files have no picture beside them, and links have no bytes either; `force` lets a
        // missing file pass without an error.
        for (const bytes of [bytesOf(id), pictureBeside(bytesOf(id))]) await rm(bytes, { force: true });
        return { body: { ok: true } };
      },
    },
    {
      method: 'PATCH',
      path: `${path}/:id/visibility`,
      handle({ account, param, body }) {
        const file = filesOf(writing(account())).get(param('id'));
        Object.assign(file, readFields(body, { visibility: oneOf(['public', 'private'], 'private') }));
        store.save();
        return { body: { ok: true, file } };
      },
    },
  ];
}

/** Gives the size. What breaks off or is too long leaves nothing behind. */
async function write({ chunks }: Upload, to: string, limit: number): Promise<number> {
  // The bytes gather under another name, so a reader never finds half a file under the final one.
  // The rename puts the whole file in place and replaces an earlier picture.
  const arriving = `${to}.new`;
  // The folder is made when first needed, open to its owner only.
  await mkdir(join(to, '..'), { recursive: true, mode: 0o700 });
  try {
    await pipeline(chunks, createWriteStream(arriving, { mode: 0o600 }));
    const { size } = await stat(arriving);
    // A file of exactly the limit passes; one byte more is refused, and the catch below clears it
    // away.
    if (size > limit) throw new Refusal(413, 'حجم الملف يتجاوز الحد', 'The file is too large');
    await rename(arriving, to);
    return size;
  } catch (error) {
    // The stream may have failed before the file was created, hence `force`. The error is passed
    // on so that no record follows.
    await rm(arriving, { force: true });
    throw error;
  }
}
