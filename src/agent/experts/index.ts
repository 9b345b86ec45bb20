import { render } from 'lit-html';
import { consentReady, consentState, loadExpertConsent, saveExpertConsent, setConsentForTest } from './consent';
import { drawExperts, showMain } from './experts-screen';
import {
  type CoordinatorSummary,
  coordinatorStatusText,
  coordinatorSummary,
  expertsNowView,
  expertsProgressView,
  fetchCoordinatorStatus,
  fetchExpertsNow,
  fetchExpertsProgress,
} from './live-state';
import { analyseTask, createRun } from './planning';
import { COORDINATOR, EXPERTS, expertById } from './roster';
import { cancelRun, retryStep, startRun } from './run-loop';
import { statusText } from './run-texts';
import { deleteRun, getRun, listRuns, pauseRun } from './runs';
import { executeStep } from './steps';
import { waitLocalApproval, waitPlatformApproval } from './waits';

/** The experts as the shell, the host app and tools reach them. */
export const published = {
  EXPERTS,
  COORDINATOR,
  expertById,
  analyseTask,
  createRun,
  getRun,
  listRuns,
  startRun,
  pauseRun,
  resumeRun: startRun,
  cancelRun,
  deleteRun,
  retryStep,
  executeStep,
  waitLocalApproval,
  waitPlatformApproval,
  render: drawExperts,
  showMain,
  fetchExpertsNow,
  drawExpertsNow: (box: HTMLElement, data: Parameters<typeof expertsNowView>[0]) => render(expertsNowView(data), box),
  fetchExpertsProgress,
  drawExpertsProgress: (box: HTMLElement, data: Parameters<typeof expertsProgressView>[0]) =>
    render(expertsProgressView(data), box),
  coordinatorSummary,
  coordinatorStatusText,
  fetchCoordinatorStatus,
  drawCoordinatorStatus(box: HTMLElement | null, summary?: CoordinatorSummary | null): void {
    if (box) box.textContent = coordinatorStatusText(summary);
  },
  consentState,
  consentReady,
  loadExpertConsent,
  saveExpertConsent,
  setConsentForTest,
  statusText,
};

window.BexaroExperts = published;
