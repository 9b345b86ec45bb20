/*
 * Serves a fixed set of accounts with their sign-in details to this machine. Every password and
 * two-step secret is derived from one stored random key, so a later request tells the same ones as
 * long as that key is kept.
 */
import { createHmac, randomBytes } from 'node:crypto';
import type { Accounts } from './accounts';
import { currentCode, toBase32 } from './one-time-codes';
import type { Route } from './route';
import type { Store } from './store';

/** Accounts of the kinds that nobody can register. */
const KINDS = [
  { email: 'two-step@example.com', name: 'خطوتان · Two steps', role: 'client', twoStep: true },
  { email: 'read-only@example.com', name: 'للقراءة · Read only', role: 'client', readOnly: true },
  { email: 'viewer@example.com', name: 'زائر · Viewer', role: 'viewer', readOnly: true },
] as const;

/** Makes them when somebody asks, and tells how to sign in. Their passwords and secrets grow out of one random key. */
export function readyAccountRoute(store: Store, accounts: Accounts): Route {
  // The key is made on the first call and found in the store from then on. A digest has 256 bits,
  // which give 51 whole base32 letters, so `length` must not go beyond 51.
  function secretFor(use: string, length: number): string {
    const [kept] = store.rows<{ key: string }>('ready-accounts');
    const key = kept?.key ?? randomBytes(32).toString('hex');
    if (!kept) store.rows<{ key: string }>('ready-accounts').push({ key });
    return toBase32(createHmac('sha256', key).update(use).digest()).slice(0, length);
  }

  return {
    method: 'GET',
    path: '/local/accounts',
    onlyHere: true,
    async handle() {
      const ready = [];
      // The leading `twoStep: undefined` gives each kind that property for the type checker; the
      // default then turns undefined into false.
      for (const { email, twoStep = false, ...fields } of KINDS.map((kind) => ({ twoStep: undefined, ...kind }))) {
        const password = secretFor(email, 12);
        const totpSecret = twoStep ? secretFor('two-step', 32) : undefined;
        await accounts.keep({ email, password, totpSecret, businessName: 'Bexaro', ...fields });
        ready.push({ email, password, totpSecret, code: totpSecret && currentCode(totpSecret) });
      }
      return { body: { accounts: ready } };
    },
  };
}
