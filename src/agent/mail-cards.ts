/*
 * Builds the two mail cards of the queue screen: a search for replies to a mail, and a dashboard
 * of unread and unanswered mails. Each card has a remote source that redraws the screen; the
 * search form hands its words to its source through a shared variable. Both draw their hits
 * through the same section and row functions, and both show one note where no mailbox is linked.
 */
import { html } from 'lit-html';
import type { EmailFollowupResult, MailItem } from '../platform/endpoints/mail';
import { remoteSource } from '../shell/kit/account/remote-source';
import { cardSection } from '../shell/kit/card-section';
import { entryForm } from '../shell/kit/entry-form';
import { patternField, textField } from '../shell/kit/form-fields';
import { t } from '../shell/kit/language';
import { lookUp, readAndTell } from '../shell/kit/look-up';
import { dashed } from '../shell/kit/row-texts';
import { emptyNote, listRow, rowButton, rowList } from '../shell/kit/rows';
import { openAddress } from '../shell/open-address';
import { redrawScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { isGuest } from '../store/roles';
import { recordsOf } from '../util/record';

const dashboard = remoteSource(() => window.BexaroPlatform?.fetchEmailDashboard(), redrawScreen);

/**
 * The replies source takes no arguments, so the form leaves its words here and the source reads
 * them when it loads.
 */
let sought = { email: '', subject: '' };
const replies = remoteSource(() => {
  const nothingLinked: EmailFollowupResult = { linked: false, replies: [] };
  // A guest gets an unlinked result without a call to the platform, which then draws as the
  // no-account note. An empty subject is passed on as undefined.
  return isGuest()
    ? Promise.resolve(nothingLinked)
    : window.BexaroPlatform?.checkEmailFollowup(sought.email, sought.subject || undefined);
}, redrawScreen);

const search = entryForm(
  {
    button: 'fuCheckBtn',
    fields: {
      email: patternField('fuEmailPh', /\S/, { type: 'email' }),
      subject: textField('fuSubjectPh'),
    },
    keeps: ['email', 'subject'],
    // The words must be set before the load, or the source would ask with the previous ones. A
    // failure is read from the source afterwards and thrown, so that the form learns of it.
    async save(wanted) {
      sought = wanted;
      await replies.load();
      if (replies.failure) throw replies.failure.error;
    },
  },
  { texts: { failed: 'fuLoadFailed' }, redraw: redrawScreen },
);

export function loadMailDashboard(): void {
  // Guests are skipped here because their card shows a note in place of the dashboard.
  if (!isGuest()) void readAndTell(dashboard, 'emDashFailed');
}

/** Who has answered a mail, and which mails wait: both from the mailbox that the account is linked with. */
export function mailCards() {
  return [
    cardSection(
      { title: 'fuTitle', sub: 'fuSub' },
      html`${search.view()}
        <div role="status">${replies.isAwaited ? t('accountLoading') : replies.told ? '' : found(replies.reply)}</div>
        <p class="meta">${t('fuReplyNote')}</p>`,
    ),
    cardSection(
      { title: 'emDashTitle', sub: 'emDashSub' },
      html`${
        isGuest()
          ? emptyNote(t('fuNoAccount'))
          : lookUp({
              button: 'emDashRefresh',
              source: dashboard,
              failed: 'emDashFailed',
              result: ({ linked, unread, awaitingReply }) =>
                linked === true
                  ? [
                      mailSection('emDashUnread', 'emDashNoUnread', unread?.items),
                      mailSection('emDashAwaiting', 'emDashNoAwaiting', awaitingReply?.items),
                    ]
                  : emptyNote(t('fuNoAccount')),
            })
      }
        <p class="meta">${t('emDashNote')}</p>`,
    ),
  ];
}

/**
 * The order of the tests matters: no reply yet draws nothing, a mailbox that is not linked draws
 * the account note, and only a linked one can be said to have no replies.
 */
function found(result: EmailFollowupResult | undefined) {
  if (!result) return '';
  if (result.linked !== true) return emptyNote(t('fuNoAccount'));
  return result.replies?.length
    ? mailSection('fuRepliesTitle', 'fuNoReplies', result.replies)
    : emptyNote(t('fuNoReplies'));
}

function mailSection(title: TextKey, none: TextKey, listed: MailItem[] | undefined) {
  // Heading and rows use this one list, so the number in brackets matches the rows below it.
  const items = recordsOf(listed);
  return html`<h3>${t(title)} (${items.length})</h3>
    ${items.length ? rowList(items, mailRow) : emptyNote(t(none))}`;
}

/**
 * A mail without an address to open gets no button.
 */
function mailRow({ title, meta, line, url }: MailItem) {
  return listRow({
    title,
    details: dashed(meta, line),
    controls: url ? rowButton(t('openInMail'), () => void openAddress(url), { of: title }) : undefined,
  });
}
