/*
 * Draws the screen of waiting requests and wires its buttons to the queue. Opening it loads the
 * requests and the mail dashboard; each drawing then reads the current requests, puts the ended
 * ones last and turns each into a row with its status, warnings, reply and verdict. Adding a
 * request goes through the form, which reloads the list to show the new row. The same list and a
 * way to open the screen are also put on the window.
 */
import { html } from 'lit-html';
import { CHAT_MAX_CHARS } from '../platform/chat-turn';
import { arrangement } from '../shell/kit/arrangement';
import { entryForm } from '../shell/kit/entry-form';
import { readableReason } from '../shell/kit/failure-text';
import { longField } from '../shell/kit/form-fields';
import { t } from '../shell/kit/language';
import { newRowWatch } from '../shell/kit/new-row';
import { emptyNote, listRow, rowButton, rowList } from '../shell/kit/rows';
import { tellUnseen } from '../shell/kit/toast';
import { redrawScreen, screens, showScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { isGuest } from '../store/roles';
import { loadMailDashboard, mailCards } from './mail-cards';
import {
  enqueue,
  isBrokenOff,
  loadQueue,
  platformQueue,
  requests,
  runNext,
  running,
  runRequest,
  type WaitingRequest,
} from './queue';
import { check, verdictOn } from './queue-verdicts';

/**
 * The Record type demands words for each known status.
 */
const STATUSES: Record<WaitingRequest['status'], TextKey> = {
  queued: 'queueQueued',
  running: 'queueRunning',
  waiting: 'queueWaiting',
  done: 'queueDone',
  failed: 'queueFailed',
  blocked: 'queueBlocked',
};

const form = entryForm(
  {
    button: 'queueAdd',
    fields: { command: longField('queueCommandPh', { required: true, maxLength: CHAT_MAX_CHARS }) },
    async save({ command }) {
      // Called before the request is sent; what it returns runs only if enqueue succeeds, since a
      // throw skips it.
      const tell = tellUnseen();
      await enqueue(command);
      tell(command);
    },
  },
  { texts: { failed: 'queueLoadFailed' }, source: platformQueue, reload: showWaiting, redraw: redrawScreen },
);

const ENDED: WaitingRequest['status'][] = ['done', 'failed', 'blocked'];
const order = arrangement<WaitingRequest>({
  isOver: ({ status }) => ENDED.includes(status),
  // A guest's list lies on the device and counts as read at once; an account's does so only after
  // the platform has replied.
  isRead: () => isGuest() || platformQueue.reply !== undefined,
});

screens.queue.onOpen = () => {
  void loadQueue();
  loadMailDashboard();
};

/** Requests that wait for the user's tap, and the mail that waits for the user. */
screens.queue.content = () => {
  // With both halves oldest first, 1 done, 2 queued and 3 failed are drawn as 2, 3, 1.
  const [waiting, ended] = order.halves(requests());
  // Who comes back for an answer mostly means the newest.
  const inOrder = [...waiting, ...ended.reverse()];
  return html`
    <p class="note">${t('queueSub')}</p>
    <section class="card">${form.view()}</section>
    <button id="queueRunNext" class="btn wide ${running ? 'is-disabled' : ''}" @click=${runAndShow}>
      ${t(running ? 'queueRunning' : 'queueRunNext')}
    </button>
    ${mailCards()}
    <div id="queueList">${inOrder.length ? rowList(inOrder, row) : emptyNote(t('queueEmpty'))}</div>`;
};

/* The list lies below the mail. */

async function showWaiting(): Promise<void> {
  // The watch has to start before the load, so that it can tell the new row from those already
  // there.
  const showNewRow = newRowWatch();
  await loadQueue();
  showNewRow();
}

function runAndShow(): void {
  // A run sets `running` and asks for a redraw before its first await, so the row marked 'runs' is
  // looked up only after this call. Without such a row nothing scrolls.
  runNext();
  document.querySelector('#queueList .runs')?.scrollIntoView({ block: 'center' });
}

function row(request: WaitingRequest) {
  const { command, analysis, result } = request;
  // A request that broke off is still 'running' on the platform; drawn as queued, it gets the
  // button with which the user can run it again.
  const status = isBrokenOff(request) ? 'queued' : request.status;
  const warning = analysis?.blocked
    ? `${t('queueBlockedReason')}: ${analysis.reason ?? ''}`
    : analysis?.sensitive && analysis.warning;
  // The row in progress is found by id, since a reload may bring another object for the same
  // request. A status without words shows as it came.
  return listRow({
    title: command,
    look: running?.id === request.id ? 'runs' : '',
    details: [
      STATUSES[status] ? t(STATUSES[status]) : status,
      warning || '',
      readableReason(result?.replyExcerpt ?? ''),
      verdictOn(request),
    ],
    controls: [
      status === 'queued'
        ? rowButton(t('queueRunOne'), () => void runRequest(request), { look: 'main', of: command })
        : '',
      rowButton(t('rqCheckBtn'), () => void check(request), { of: command }),
    ],
  });
}

export const queueDoor = { open: () => showScreen('queue'), list: requests };
window.BexaroQueue = queueDoor;
