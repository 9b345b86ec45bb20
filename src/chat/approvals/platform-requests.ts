/*
 * Shows what the platform asks the user to approve, and below it the standing permissions that can
 * be revoked. Two remote sources hold the replies, and the cards and rows are drawn from them.
 * Deciding a request or revoking a permission is given the common loader to read the platform's
 * state again, which also refreshes the decided requests. Guests load nothing and get a sign-in
 * note in place of both lists.
 */
import { html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import type { ApprovalPref, PlatformApprovalRequest } from '../../platform/endpoints/approvals';
import { act } from '../../shell/kit/account/act';
import { type RemoteSource, remoteSource } from '../../shell/kit/account/remote-source';
import { unlessGone } from '../../shell/kit/account/unless-gone';
import { arrangedRows } from '../../shell/kit/arranged-rows';
import type { Left } from '../../shell/kit/arrangement';
import { busy } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { answerView } from '../../shell/kit/remote-view';
import { facts } from '../../shell/kit/row-texts';
import { emptyNote, listRow, rowButton } from '../../shell/kit/rows';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { noteWaitingChange } from '../../shell/waiting-changes';
import { isGuest } from '../../store/roles';
import { recordsOf } from '../../util/record';
import { paper } from '../cards/paper';
import { decideRequest } from '../cards/platform-decision';
import { loadDecided } from './decided-requests';

/** The kinds of act that are asked about every time, whatever the platform says of them. */
const NEVER_AUTO_ACTIONS = [
  'skill.build',
  'skill.install',
  'gmail.send',
  'youtube.upload',
  'browser.act',
  'browser.download',
  'mcp.call',
  'expert.appoint',
  'avatar.outfit',
];

const requests = remoteSource(() => window.BexaroPlatform?.fetchPlatformApprovals(), redrawScreen);
const preferences = remoteSource(() => window.BexaroPlatform?.fetchApprovalPrefs(), redrawScreen);
/**
 * One tracker serves both lists: cards ask it about a request's id, rows about a preference's
 * action.
 */
const task = busy(redrawScreen);
const preferenceRows = arrangedRows<ApprovalPref>(redrawScreen, { keyOf: ({ action }) => action });

export async function loadPlatformApprovals(): Promise<void> {
  if (isGuest()) return;
  loadDecided();
  // Both reads run side by side, but just the result of the first is looked at: the waiting count
  // depends on the requests, so a failed read of the preferences doesn't hold back the notice. The
  // decided requests were started above and aren't waited for.
  const [areRead] = await Promise.all([requests.load(), preferences.load()]);
  // Another phone may have decided what is still told of elsewhere.
  if (areRead) noteWaitingChange();
}

export function isAnyWaiting(): boolean {
  // No reply yet counts as nothing waiting, so the screen may show its own empty note until the
  // requests are read.
  return !isGuest() && recordsOf(requests.reply?.pending).length > 0;
}

/** What the platform asks, and the kinds of act that it no longer asks about. */
export function platformApprovals() {
  return html`
    <section id="apprPlatformWrap" class="papers">
      <h2 id="apprPlatformTitle">${t('apprPlatformTitle')}</h2>
      <div id="apprPlatformList" class="papers">
        ${listOf(requests, ({ pending, canApprove }) => {
          const waiting = recordsOf(pending);
          return waiting.length
            ? repeat(
                waiting,
                ({ id }) => id,
                (request) => platformPaperCard(request, canApprove),
              )
            : emptyNote(t('apprPlatformEmpty'));
        })}
      </div>
    </section>
    <h2 id="apprPrefsTitle">${t('apprPrefsTitle')}</h2>
    <div id="apprPrefsList">
      ${listOf(preferences, (known) => preferenceRows.view(known, preferenceRow, emptyNote(t('apprPrefsEmpty'))))}
    </div>`;
}

function listOf<Reply>(source: RemoteSource<Reply>, content: (reply: Reply) => unknown) {
  // Checked before the source is looked at, so a guest sees the sign-in note and not an error or
  // an endless wait.
  if (isGuest()) return emptyNote(t('apprPlatformSignin'));
  return answerView(source, { failed: 'apprPlatformError' }, content);
}

function platformPaperCard(
  { id, action, title, summary, sensitiveCheck }: PlatformApprovalRequest,
  canApprove: boolean,
) {
  // Either side can demand a question each time. For "gmail.send" without any sensitiveCheck the
  // list alone makes this true: "always" is left out and "once" takes the main look. An action
  // outside the list needs neverAuto to be exactly true.
  const alwaysAsks = sensitiveCheck?.neverAuto === true || NEVER_AUTO_ACTIONS.includes(action);
  const running = task.isRunning(id);
  // A function and not a value, because it has to look at the reply held when it is called, which
  // may be newer than the one this card was drawn from.
  const isWaiting = () => recordsOf(requests.reply?.pending).some((request) => request.id === id);
  const button = (how: 'always' | 'once' | 'reject', label: TextKey, done: TextKey, look: string) => ({
    label: t(label),
    run: () => void decideRequest(task, { id, action, how, done, reload: loadPlatformApprovals, isWaiting }),
    look,
    running,
  });
  // Without canApprove the card still shows the request and any warning, but has no buttons.
  return paper({
    title: [t('paperTitle'), title || action],
    fields: [[t('paperWhat'), summary]],
    meta: facts(action, t('pending')),
    warning: sensitiveCheck?.sensitive
      ? html`<div class="warning">
          <b>${t('sensitiveWarnTitle')}</b>
          <p>${mixedText(sensitiveCheck.warning)}</p>
          <p>${t('sensitiveWarnExplicit')}</p>
        </div>`
      : nothing,
    awaits: true,
    buttons: canApprove
      ? [
          ...(alwaysAsks ? [] : [button('always', 'apprApproveAlways', 'apprAlwaysSaved', 'main')]),
          button('once', 'apprApproveOnce', 'apprOnceDone', alwaysAsks ? 'main' : ''),
          button('reject', 'reject', 'rejectedToast', 'danger'),
        ]
      : [],
  });
}

function preferenceRow(preference: ApprovalPref, left?: Left) {
  const { action, label } = preference;
  const running = task.isRunning(action);
  const revoke = () => {
    // Told to the rows before anything is sent, so the reason is known by the time a reload drops
    // the preference.
    preferenceRows.mayLeave(preference, 'deleted');
    return act(task, {
      key: action,
      send: () => unlessGone(window.BexaroPlatform?.deleteApprovalPref(action)),
      done: 'apprRevoked',
      failed: 'apprPlatformError',
      after: loadPlatformApprovals,
      onAccount: {
        read: loadPlatformApprovals,
        // True only when a reply is there and no longer lists the action. With no reply the
        // optional chain gives undefined, which the comparison turns into false, so a revocation
        // isn't taken as made on missing knowledge.
        wasMade: () => preferences.reply?.every((known) => known.action !== action) === true,
      },
    });
  };
  // The action is the title when there is no label, and then isn't repeated as details.
  return listRow({
    title: label || action,
    ...(label && { details: action }),
    controls: rowButton(t('apprRevoke'), revoke, { running, of: label || action }),
    left,
  });
}
