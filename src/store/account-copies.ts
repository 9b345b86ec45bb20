import { deviceList } from './device-list';
import { owned } from './owner';
import { defineBareRecord } from './records/define';
import { text } from './records/fields';

const id = text(Number.POSITIVE_INFINITY);

/**
 * What conversations have brought of the library's files to the account. It stands beside the files: a conversation may be
 * gone before its file is, and a long film is not written anew for an id.
 */
const copies = deviceList('bexaro.library.copies.v1', defineBareRecord({ file: id, copy: id }));

export function noteAccountCopy(file: string, copy: string): void {
  copies.replace((all) => [...all, owned({ file, copy })]);
}

export function accountCopies(file: string): string[] {
  return copies
    .own()
    .filter((one) => one.file === file)
    .map(({ copy }) => copy);
}

export function forgetAccountCopies(file: string): void {
  copies.replace((all) => all.filter((one) => one.file !== file));
}
