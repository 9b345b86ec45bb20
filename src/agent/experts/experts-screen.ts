import { html, render } from 'lit-html';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { cardSection } from '../../shell/kit/card-section';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { lookUp } from '../../shell/kit/look-up';
import { emptyNote, listRow, rowList } from '../../shell/kit/rows';
import { loadQuiet } from '../../shell/quiet-mode';
import { appointmentCard, forgetAppointments } from './appointments';
import { loadExpertConsent } from './consent';
import { consentCard } from './consent-card';
import { expertsNowView, expertsProgressView, fetchExpertsNow, fetchExpertsProgress } from './live-state';
import { newTaskCard } from './new-task';
import { quietCard } from './quiet-card';
import type { ExpertRun } from './run';
import { runPage } from './run-page';
import { statusBadge, stepsDone } from './run-texts';
import { getRun, listRuns, redrawExperts } from './runs';
import { coordinator, team } from './team';
import { shownRun, showRun, toMainPage } from './view';

const now = remoteSource(() => fetchExpertsNow(), redrawExperts);
const progress = remoteSource(() => fetchExpertsProgress(), redrawExperts);

/** Leads to the main page, and reads what it shows without being asked. */
export function showMain(): void {
  toMainPage();
  now.forget();
  progress.forget();
  forgetAppointments();
  void loadExpertConsent();
  void loadQuiet();
  void coordinator.load();
}

/** Draws the experts' screen: a run's page, or the main one. */
export function drawExperts(place: HTMLElement | null | undefined): void {
  if (!place) return;
  const run = shownRun === undefined ? null : getRun(shownRun);
  render(html`<div class="experts stack">${run ? runPage(run) : mainPage()}</div>`, place);
}

function mainPage() {
  return html`
    <p class="meta">${t('expertsSub')}</p>
    ${consentCard()}
    ${quietCard()}
    ${cardSection(
      { title: 'expertsNowTitle' },
      lookUp({
        button: 'expertsNowBtn',
        source: now,
        result: expertsNowView,
        failed: 'expertsNowError',
        failsInPlace: true,
      }),
    )}
    ${cardSection(
      { title: 'expertsProgressTitle' },
      lookUp({
        button: 'expertsProgressBtn',
        source: progress,
        result: expertsProgressView,
        failed: 'expertsProgressError',
        failsInPlace: true,
      }),
    )}
    ${appointmentCard()}
    ${newTaskCard()}
    ${cardSection({ title: 'expRuns' }, runList())}
    ${team(showWork)}`;
}

function runList() {
  const runs = listRuns();
  return runs.length ? rowList(runs, runRow) : emptyNote(t('expNoRuns'));
}

function runRow(run: ExpertRun) {
  return listRow({
    title: run.title,
    details: html`${statusBadge(run)} · <bdi dir="ltr">${stepsDone(run)}</bdi>`,
    end: icon('forward', 'flip'),
    onTap: () => showRun(run.id),
  });
}

function showWork(): void {
  const button = document.getElementById('expertsNowBtn');
  button?.closest('section')?.scrollIntoView();
  button?.click();
}
