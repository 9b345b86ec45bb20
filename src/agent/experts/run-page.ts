import { html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { busy } from '../../shell/kit/busy';
import { cardSection } from '../../shell/kit/card-section';
import { confirmDelete } from '../../shell/kit/dialogs';
import { safeErrMsg } from '../../shell/kit/failure-text';
import { icon, signed } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedLines, mixedText, ownSentence } from '../../shell/kit/mixed-text';
import { listRow, rowButton } from '../../shell/kit/rows';
import { toast } from '../../shell/kit/toast';
import type { TextKey } from '../../shell/strings';
import { displayMoment } from '../../util/time';
import { expertName } from './new-task';
import type { ExpertRun, ExpertStep } from './run';
import { cancelRun, retryStep, startRun } from './run-loop';
import { shownStatus, statusBadge, stepStatusText, stepsDone } from './run-texts';
import { deleteRun, pauseRun, redrawExperts, saveRuns } from './runs';
import { stepRowEditor } from './step-editor';
import { showRun } from './view';
import { waitPlatformApproval } from './waits';

const checking = busy(redrawExperts);

/** One run: how far it is, what can be done about it, its steps with their results, and its log. */
export function runPage(run: ExpertRun) {
  return html`
    <button class="quiet" @click=${() => showRun(undefined)}>${icon('back', 'flip')}${t('back')}</button>
    <section class="card record-card">
      <h2>${mixedText(run.title)}</h2>
      <div>${statusBadge(run)}</div>
      <p>${t('expProgress')}: <bdi dir="ltr">${stepsDone(run)}</bdi></p>
      <p class="meta">${t('expVerifiedOnly')}</p>
      <div class="buttons">${actionsFor(run).map(actionButton)}</div>
    </section>
    ${repeat(
      run.steps,
      ({ id }) => id,
      (step, place) => stepCard(run, step, place),
    )}
    ${cardSection(
      { title: 'expLog' },
      run.log.map(
        ({ at, msg }) => html`<div><b class="meta">${mixedText(displayMoment(at))}</b><p>${ownSentence(msg)}</p></div>`,
      ),
    )}`;
}

type Action = [label: TextKey, run: () => unknown, look?: 'main' | 'danger'];

function actionsFor(run: ExpertRun): Action[] {
  const { id } = run;
  const cancel: Action = ['expCancel', () => cancelRun(id), 'danger'];
  // A moment ago, "Cancel" stood in the same place.
  const remove: Action = ['del', async () => (await confirmDelete()) && deleteRun(id) && showRun(undefined), 'danger'];
  const failedStep = run.steps.find(({ status }) => status === 'failed');
  switch (run.status) {
    case 'running':
    case 'waiting_approval':
      // A cancelled one ends as soon as what it has sent is answered.
      if (run.cancelled) return [];
      return [cancel, run.paused ? ['expResume', () => startRun(id), 'main'] : ['expPause', () => pauseRun(id)]];
    case 'planning':
      return [remove, cancel, ['expStart', () => startRun(id), 'main']];
    case 'pending':
      return [cancel, ['expStart', () => startRun(id), 'main']];
    case 'failed':
      return [remove, ['expResume', () => failedStep && retryStep(id, failedStep.id), 'main']];
    default:
      return [remove];
  }
}

function actionButton([label, run, look]: Action) {
  return rowButton(t(label), run, { look });
}

function stepCard(run: ExpertRun, step: ExpertStep, place: number) {
  const { id, title, expertId, status, sensitive, error, evidence } = step;
  const isEditable = status === 'pending' && (run.status === 'planning' || run.status === 'pending' || run.paused);
  return html`<section class="card step">
    ${listRow({
      title: [`${place + 1}. ${title}`, expertName(expertId)],
      details: [
        ownSentence([stepStatusText(step, run), error && safeErrMsg(error)].filter(Boolean).join(' — ')),
        sensitive ? signed('warning', t('expSensitive')) : undefined,
      ],
      controls: stepButton(run, step),
    })}
    ${
      evidence?.reply
        ? html`<div class="note">
            <b>${t('expEvidence')}</b>
            ${mixedLines(evidence.reply + (evidence.source ? ` (${evidence.source})` : ''))}
          </div>`
        : nothing
    }
    ${isEditable && shownStatus(run) !== 'cancelled' ? stepRowEditor(step, saveRuns) : nothing}
  </section>`;

  function stepButton(run: ExpertRun, step: ExpertStep) {
    if (status === 'failed') return rowButton(t('expRetryStep'), () => void retryStep(run.id, id), { of: title });
    if (status !== 'waiting-approval' || step.platformApprovalId === null || run.cancelled) return nothing;
    // The run's own loop waits for the same word, and takes it down.
    const check = () => {
      if (run.paused) toast(t('expPaused'));
      void checking.run(() => waitPlatformApproval(run, step), id);
    };
    return rowButton(t('expCheckApproval'), check, { running: checking.isRunning(id), of: title });
  }
}
