/*
 * Reads the state of the linked mailbox and looks up the replies to one address.
 */
import { asText } from '../../util/text';
import { given, path } from '../path';
import { read } from '../request';

/** The mailbox that the account is linked with. */
export const mail = {
  fetchEmailDashboard: () => read<EmailDashboard>('/api/vorla/email-dashboard'),
  // The address is put in the query object even when it is empty; the optional subject goes
  // through `given` first, as other optional parameters do.
  checkEmailFollowup: (email: string, subject?: string) =>
    read<EmailFollowupResult>(path`/api/vorla/email-followup${{ email: asText(email), ...given({ subject }) }}`),
};

export interface EmailDashboard {
  linked: boolean;
  unread: { items: MailItem[] };
  awaitingReply: { items: MailItem[] };
}

export interface EmailFollowupResult {
  linked: boolean;
  replies: MailItem[];
}

export interface MailItem {
  title: string;
  meta: string;
  line?: string;
  /** Opens the message in the mailbox. */
  url?: string;
}
