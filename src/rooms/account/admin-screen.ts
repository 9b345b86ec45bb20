/*
 * Shows the control panel once the platform has said yes, and otherwise the reason why not with a
 * way on. Drawing the screen starts the check if the role permits it and none exists; the reply is
 * stored in that check and the screen is drawn again. `check` belongs to one opening, while
 * `asking` holds the question itself, which can outlast an opening and serve several checks. To
 * ask anew, the code clears `check` and draws.
 */
import { html, nothing, type TemplateResult } from 'lit-html';
import type { Gate } from '../../platform/control-panel';
import { busy } from '../../shell/kit/busy';
import { cardSection } from '../../shell/kit/card-section';
import { clientFailure } from '../../shell/kit/failure-text';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { pairs } from '../../shell/kit/pairs';
import { failureNote, loadingSign } from '../../shell/kit/remote-view';
import { facts } from '../../shell/kit/row-texts';
import { emptyNote, listRow, rowList } from '../../shell/kit/rows';
import { toast } from '../../shell/kit/toast';
import { renderAll } from '../../shell/redraw';
import { currentScreen, redrawScreen, screens, showScreen } from '../../shell/screens';
import { enrolWebauthn, wipeWebauthnEnrolled } from '../../shell/wipe-gate/authenticator';
import { mayChangeProtection } from '../../shell/wipe-gate/wipe-gate';
import { accountMark } from '../../store/account';
import { pendingPapers } from '../../store/approval-papers';
import { state } from '../../store/live-state';
import { ownRecords } from '../../store/owner';
import { save } from '../../store/persistence';
import { canDo } from '../../store/roles';
import { isRefusedSignIn } from '../../util/refusal';

const AUDIT_SHOWN = 30;

/** One check for each opening of the screen; without an outcome it is under way. */
interface Check {
  outcome?: Gate;
}

let check: Check | undefined;

/** The administrator's control panel, behind the platform's word on the role and the device's on who holds it. */
screens.admin.onOpen = () => {
  // A yes from an earlier opening is not carried over; the next draw finds no check and starts
  // one.
  check = undefined;
};
screens.admin.content = () => {
  // Tested at each draw, so losing the role also discards a yes that was already given. With no
  // check, the body below shows the locked view instead of the loading sign.
  if (!canDo('openAdminPanel') || !window.BexaroPlatform) check = undefined;
  else if (!check) startCheck();
  const isWaiting = check && !check.outcome;
  return html`${isWaiting ? loadingSign() : nothing}
    <div id="adminBody" class="stack">${isWaiting ? nothing : body(check?.outcome)}</div>`;
};

function body(outcome?: Gate): TemplateResult {
  return outcome?.allowed ? adminContent() : adminLocked(outcome);
}

function startCheck(): void {
  // The object's identity stands for this opening: once `check` holds another one, or none, the
  // reply to this one no longer counts.
  const started: Check = {};
  check = started;
  // Asked again after any waiting, so that no prompt appears for a screen the user has left.
  const isWanted = () => check === started && currentScreen === 'admin';
  void askOnce(isWanted).then((outcome) => {
    // Without an outcome no question was put. A check that has been replaced keeps its reply from
    // reaching the screen.
    if (!outcome || check !== started) return;
    started.outcome = outcome;
    redrawScreen();
  });
}

/** The question that the platform and the authenticator are working on. */
let asking: { sameAccount: () => boolean; outcome: Promise<Gate | undefined> } | undefined;

/** The authenticator fails a second request during the first, so that one serves all openings by the same account. */
async function askOnce(isWanted: () => boolean): Promise<Gate | undefined> {
  // A question for another account is waited out and its reply ignored. The loop looks again each
  // time, because another waiter may have started a new question first.
  while (asking && !asking.sameAccount()) await asking.outcome;
  if (asking) return asking.outcome;
  if (!isWanted()) return undefined;
  // `finally` clears `asking` before the promise it returns settles, so whoever waits for that
  // promise finds the place free.
  const outcome = window.BexaroPlatform?.openControlPanel().finally(() => {
    asking = undefined;
  });
  // Nothing is awaited between the test of `asking` and this line, so two openings can't both
  // start a question.
  if (outcome) asking = { sameAccount: accountMark(), outcome };
  return outcome;
}

const enrolling = busy(redrawScreen);

/** Why nobody enters, and the way on that works. */
function adminLocked(outcome?: Gate): TemplateResult {
  // Stays undefined where no question was put, as with a missing role or platform; the general
  // refusal at the end covers that.
  const refusal = outcome && !outcome.allowed ? outcome : undefined;
  // Not being signed in counts as an ended session only if `isRefusedSignIn` agrees. Otherwise the
  // platform is shown as unreachable and the user can try again.
  if (refusal?.reason === 'NOT_SIGNED_IN' && !isRefusedSignIn(refusal)) {
    return failureNote(t('adminUnreachable'), { load: askAgain, redraw: redrawScreen });
  }
  if (refusal?.reason === 'WEBAUTHN_FAILED') {
    // With an enrolled authenticator, trying again is the main way on and enrolling comes second.
    // Without one, a retry is not offered and enrolling becomes the main button.
    const isKnown = wipeWebauthnEnrolled();
    return html`
      <p class="note">${t(isKnown ? 'adminNotRecognised' : 'adminNeedsEnrolment')}</p>
      ${isKnown ? html`<button class="btn main primary wide" @click=${askAgain}>${t('retry')}</button>` : nothing}
      <button
        id="adminEnrol"
        class="btn wide ${isKnown ? '' : 'main primary'}"
        @click=${() => enrolling.run(enrol)}
      >${t('adminEnrol')}</button>`;
  }
  return html`
    <p class="note">${ownSentence(refusalText(refusal))}</p>
    <button class="btn main primary wide" @click=${() => showScreen('login')}>${t('login')}</button>`;
}

/**
 * The empty default lets the caller pass no refusal at all, which ends in the `adminOnly` text.
 */
function refusalText({ reason, message }: { reason?: string; message?: string } = {}): string {
  if (reason === 'NOT_SIGNED_IN') return t('sessionExpiredWhy');
  return clientFailure(message, reason === 'WEBAUTHN_UNAVAILABLE' ? 'adminNoAuthenticator' : 'adminOnly');
}

async function askAgain(): Promise<void> {
  check = undefined;
  // No call to the platform is needed here: drawing without a check starts one.
  redrawScreen();
}

/** The panel opens to the device's own lock alone. Whoever has enrolled it is asked for it at once. */
async function enrol(): Promise<void> {
  // Kept to see, after the two waits below, whether the same refusal still stands. A newer check
  // that began meanwhile is left alone.
  const refused = check;
  if (!(await mayChangeProtection())) return;
  if (!(await enrolWebauthn())) toast(t('adminEnrolFailed'));
  else if (check === refused) check = undefined;
}

function adminContent(): TemplateResult {
  return html`
    <p><span class="badge">${t('roleAdmin')}</span></p>
    ${
      canDo('previewAsUser')
        ? html`<button id="adminPreview" class="btn wide" @click=${flipPreview}>
            ${t(state.settings.adminPreviewAsUser ? 'switchToAdmin' : 'switchToUser')}
          </button>`
        : nothing
    }
    ${cardSection(
      { title: 'approvals' },
      html`${pairs([{ label: t('pending'), value: String(pendingPapers().length) }])}
        <p class="meta">${t('adminSectionsSoon')}</p>`,
    )}
    ${canDo('viewAuditLog') ? cardSection({ title: 'auditLog' }, auditRows()) : nothing}`;
}

function auditRows(): TemplateResult {
  // Filters before cutting to the limit, so records of others don't use up any of the 30 places.
  const entries = ownRecords(state.audit);
  if (entries.length === 0) return emptyNote(t('auditEmpty'));
  return rowList(entries.slice(0, AUDIT_SHOWN), ({ action, detail, ts }) =>
    listRow({ title: action, details: facts(ts, detail) }),
  );
}

/** Changes whose eyes the app is seen with, and asks again who is looking. */
function flipPreview(): void {
  // Tested again at the tap, since the right may have gone after the button was drawn.
  if (!canDo('previewAsUser')) return;
  state.settings.adminPreviewAsUser = !state.settings.adminPreviewAsUser;
  save();
  // Cleared before the drawing, so that `renderAll` already starts the new question. Everything is
  // drawn, as the role also shows outside this screen.
  check = undefined;
  renderAll();
}
