import { mkdirSync, rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { dirname, resolve } from 'node:path';
import { text } from 'node:stream/consumers';
import { CannotStart } from './cannot-start';

/**
 * Keeps every other server off a data file while this process lives, since two of them would overwrite each other's
 * records. The claim is an open socket beside the file: it ends with its process, so a crash leaves nobody locked out.
 */
export async function claim(file: string): Promise<void> {
  const socket = socketOf(file);
  const holder = await holderOf(socket);
  // The development server opens its platform anew when its settings change.
  if (holder === process.pid) return;
  if (holder) throw new CannotStart(`Process ${holder} is using ${file}. Stop it, or set LOCAL_DATA to another file.`);
  try {
    mkdirSync(dirname(file), { recursive: true });
    rmSync(socket, { force: true });
    await answerAt(socket);
  } catch {
    throw new CannotStart(`${file} can't be written. Set LOCAL_DATA to a file in a folder of your own.`);
  }
}

function answerAt(socket: string): Promise<void> {
  const { pid } = process;
  return new Promise((done, failed) => {
    createServer((caller) => caller.end(String(pid)))
      .on('error', failed)
      .listen(socket, done)
      .unref();
  });
}

function socketOf(file: string): string {
  // Windows keeps all of these in one place, where a name may hold no backslash.
  return process.platform === 'win32' ? `\\\\.\\pipe\\${resolve(file).replaceAll('\\', '/')}` : `${file}.lock`;
}

/** The process that answers at the socket, or 0. */
async function holderOf(socket: string): Promise<number> {
  return Number(await text(connect(socket)).catch(() => 0));
}
