import { html } from 'lit-html';
import type { InboxDecision, InboxPreviewResult, MutedSender } from '../../platform/endpoints/daily-life';
import { makingOnce } from '../../shell/kit/account/lost-answer';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { arrangement } from '../../shell/kit/arrangement';
import { cardSection } from '../../shell/kit/card-section';
import { entryForm } from '../../shell/kit/entry-form';
import { textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { lookUp } from '../../shell/kit/look-up';
import { recordList } from '../../shell/kit/record-list';
import { dashed } from '../../shell/kit/row-texts';
import { redrawScreen } from '../../shell/screens';
import { recordsOf } from '../../util/record';
import { oneOf } from '../../util/text';
import { morningReminder } from './morning-reminder';

const DECISIONS = {
  reply: 'inboxDecideReply',
  later: 'inboxDecideLater',
  archive: 'inboxDecideArchive',
  mute: 'inboxDecideMute',
} as const;
const decisionNames = Object.keys(DECISIONS) as InboxDecision['decision'][];

const source = remoteSource(() => window.BexaroPlatform?.fetchInbox(), redrawScreen);
const preview = remoteSource(() => window.BexaroPlatform?.previewInbox(), redrawScreen);

/** The unread mail of the linked mailbox, sorted by the user. Only the choice is kept: no letter is touched. */
export const inbox = {
  load() {
    // Letters that were read earlier may be answered by now.
    preview.forget();
    return source.load();
  },
  view: () =>
    cardSection({ title: 'inboxTitle', sub: 'inboxSub', notes: ['inboxNoAction'] }, [
      // Above what grows with each decision, or the next letter would move away under the finger.
      lookUp({
        button: 'inboxPreviewBtn',
        look: 'main',
        source: preview,
        result: ({ connected }) => (connected === false ? html`<p>${t('inboxGmailOff')}</p>` : unread.view()),
        failed: 'inboxPreviewFailed',
      }),
      muting.view(),
      // Apart from the decisions: a "Reply" among them must not read as muted.
      mutedPart
        .halves(source.reply?.muted?.length ? ['muted'] : [])[0]
        .map(() => html`<div class="note"><h3>${t('inboxMutedLabel')}</h3>${muted.view()}</div>`),
      decisions.view(),
      reminder.view(),
    ]),
};

const unread = recordList({
  id: 'inboxPreviewList',
  source: preview,
  list: ({ items }) => items,
  row: (letter: InboxPreviewResult['items'][number] & { id?: never }) => ({
    title: letter.title ?? '',
    details: letterLine(letter),
    buttons: decisionNames.map((decision) => ({
      label: DECISIONS[decision],
      send: () => decide({ sender: senderOf(letter), subject: letter.title ?? '', decision }),
      returns: null,
      done: 'inboxSaved',
    })),
  }),
  texts: { failed: 'inboxSaveFailed', loadFailed: null },
});

const decided = makingOnce(source);

async function decide(letter: InboxDecision): Promise<void> {
  await decided.make(() => window.BexaroPlatform?.saveInboxDecision(letter), { texts: Object.values(letter) });
  void source.load();
}

const muting = entryForm(
  {
    fields: { sender: textField('inboxMutedLabel', { required: true, wrong: null }) },
    button: 'inboxMuteBtn',
    opener: 'inboxMuteOpen',
    icon: 'muted',
    save: ({ sender }) => window.BexaroPlatform?.saveMutedSender({ sender }),
  },
  { texts: { saved: 'inboxMutedSaved', failed: 'inboxSaveFailed' }, source, redraw: redrawScreen },
);

/** Stays with its rows when the last of them was deleted. */
const mutedPart = arrangement<'muted'>({});
const muted = recordList({
  id: 'inboxMutedList',
  source,
  list: (reply) => reply.muted,
  row: ({ sender }: MutedSender) => ({ title: sender }),
  remove({ id }) {
    mutedPart.mayLeave('muted', 'moved');
    return window.BexaroPlatform?.saveMutedSender({ action: 'delete', id });
  },
  texts: { failed: 'inboxSaveFailed', loadFailed: null },
});

const decisions = recordList({
  id: 'inboxDecisionsList',
  source,
  // They may come without an identity: each is known by how many there were before it.
  list: ({ decisions }) => recordsOf(decisions).map((one, place, all) => ({ id: all.length - place, ...one })),
  growsDaily: true,
  row: ({ subject, sender, decision }: InboxDecision & { id: number }) => ({
    title: subject || sender || '',
    details: dashed(sender, t(DECISIONS[oneOf(decision, decisionNames, 'later')])),
  }),
  texts: { empty: 'inboxEmpty', failed: 'inboxSaveFailed', loadFailed: 'inboxLoadFailed' },
});

const reminder = morningReminder({
  button: 'inboxMorningBtn',
  note: 'inboxMorningNote',
  saved: 'inboxMorningSaved',
  failed: 'inboxMorningFailed',
});

function letterLine({ meta, muted, needsReply }: InboxPreviewResult['items'][number]) {
  return dashed(meta, muted && t('inboxMutedLabel'), needsReply && t('dayPlanNeedsReply'));
}

/** The platform writes the sender first. */
function senderOf({ meta }: { meta?: string }): string {
  return (meta ?? '').split(' — ')[0]?.trim() ?? '';
}
