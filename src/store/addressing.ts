import { isRecord } from '../util/record';
import { isText } from '../util/text';

/** How the assistant addresses an account: the owner has an honorific, everybody else none. */
export const addressing = {
  /** The owner account's e-mail, a setting of the build; empty for none. */
  OWNER_EMAIL: accountEmail(__OWNER_EMAIL__),
  accountEmail,
  isOwnerAccount(account: unknown): boolean {
    const email = accountEmail(account);
    return email !== '' && email === addressing.OWNER_EMAIL;
  },
  getAddressing(account: unknown): string {
    return addressing.isOwnerAccount(account) ? 'يا مهندس' : '';
  },
  /** Only an accepted request is answered with the word of acceptance. */
  shouldSayAbshar(requestAccepted: unknown): boolean {
    return requestAccepted === true;
  },
  abshar(account: unknown): string {
    return addressing.isOwnerAccount(account) ? 'أبشر يا مهندس' : 'أبشر';
  },
};

/** The normalized e-mail of an account: a text, a record with `email`, or a session reply with `user.email`. */
function accountEmail(account: unknown): string {
  if (isText(account)) return account.trim().toLowerCase();
  if (!isRecord(account)) return '';
  if (isText(account.email)) return accountEmail(account.email);
  return isRecord(account.user) && isText(account.user.email) ? accountEmail(account.user.email) : '';
}
