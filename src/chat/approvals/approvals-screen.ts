import { html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { t } from '../../shell/kit/language';
import { emptyNote } from '../../shell/kit/rows';
import { touchMark } from '../../shell/kit/touch-mark';
import { redrawScreen, screens } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import type { ApprovalPaper } from '../../store/app-state';
import { state } from '../../store/live-state';
import { ownRecords } from '../../store/owner';
import { decidedRequests, isNothingDecided } from './decided-requests';
import { paperCard, paperForm } from './local-papers';
import { isAnyWaiting, loadPlatformApprovals, platformApprovals } from './platform-requests';

type Tab = 'pending' | 'log';

let approvalsTab: Tab = 'pending';

/** The one place where the user signs what the assistant wants to do, and where every paper is kept. */
screens.approvals.onOpen = ({ id }) => {
  // What announces a paper leads to those that wait, and not to the log that was looked at last.
  if (id) approvalsTab = 'pending';
  const isStillHere = touchMark();
  const reading = loadPlatformApprovals();
  if (id !== 'platform') return;
  // It stands below the papers of the device.
  void reading.then(() => isStillHere() && document.querySelector('#apprPlatformWrap')?.scrollIntoView());
};
screens.approvals.content = () => {
  const papers = ownRecords(state.decisions);
  const isPending = ({ status }: ApprovalPaper) => status === 'pending';
  return html`
    <p class="meta">${t('approvalsSub')}</p>
    <div class="chips">
      ${tabButton('tabPending', 'pending', 'pending')}${tabButton('tabLog', 'log', 'decisionsLog')}
    </div>
    <div id="approvalsPending" class="papers">
      ${approvalsTab === 'pending' ? papersOf(papers.filter(isPending), 'noPending') : nothing}
    </div>
    <div id="decisionsLog" class="papers">
      ${
        approvalsTab === 'log'
          ? [
              decidedRequests(),
              papersOf(
                papers.filter((paper) => !isPending(paper)),
                'noDecisions',
              ),
            ]
          : nothing
      }
    </div>
    ${platformApprovals()}
    <button id="newPaperBtn" class="btn wide" @click=${() => paperForm()}>${t('newPaper')}</button>`;
};

function tabButton(id: string, tab: Tab, label: TextKey) {
  const open = () => {
    approvalsTab = tab;
    redrawScreen();
  };
  return html`<button id=${id} class="chip" aria-pressed=${String(tab === approvalsTab)} @click=${open}>
    ${t(label)}
  </button>`;
}

function papersOf(papers: ApprovalPaper[], empty: TextKey) {
  if (papers.length) return repeat(papers, ({ id }) => id, paperCard);
  // Nobody reads that there is nothing beside what there is.
  const isElsewhere = empty === 'noPending' ? isAnyWaiting() : !isNothingDecided();
  return isElsewhere ? nothing : emptyNote(t(empty));
}
