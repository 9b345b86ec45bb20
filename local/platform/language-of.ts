import type { Lang } from '../../src/store/app-state';
import type { Account } from './accounts';
import type { AccountRecords } from './records';
import type { Store } from './store';
import { type SharedRecords, sharedRecords } from './sync/shared-records';

/** The language of what somebody wrote, where no request names it. */
export function languageOf(text: string): Lang {
  return /[\u0621-\u064a]/.test(text) ? 'ar' : 'en';
}

/** The language that an account's devices show; Arabic until one of them has told, and for a guest. */
export function readerOf(store: Store, account: Account | undefined): Lang {
  return account ? languageIn(sharedRecords(store, account.id)) : 'ar';
}

/** A text in that language. */
export function forReader({ shared }: Pick<AccountRecords, 'shared'>, texts: Record<Lang, string>): string {
  return texts[languageIn(shared)];
}

function languageIn(shared: SharedRecords): Lang {
  return shared.find('settings', ['settings'])?.data.lang === 'en' ? 'en' : 'ar';
}
