import type { Lang } from '../../src/store/app-state';
import type { AccountRecords } from './records';

/** The language of what somebody wrote, where no request names it. */
export function languageOf(text: string): Lang {
  return /[\u0621-\u064a]/.test(text) ? 'ar' : 'en';
}

/** The language that the account's devices show; Arabic until one of them has told. */
export function readerOf({ shared }: Pick<AccountRecords, 'shared'>): Lang {
  return shared.find('settings', ['settings'])?.data.lang === 'en' ? 'en' : 'ar';
}

export function forReader(asked: Pick<AccountRecords, 'shared'>, texts: Record<Lang, string>): string {
  return texts[readerOf(asked)];
}
