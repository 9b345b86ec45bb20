import { watchAutomations } from '../agent/automation-watch';
import { pauseBrokenOffRuns } from '../agent/experts/runs';
import { requeueBrokenOff } from '../agent/queue';
import { loadCatalog } from '../agent/skills/catalog';
import { setSkillsCatalog } from '../agent/skills-chip';
import { restorePendingAttachments } from '../chat/attachments/uploads';
import { watchComposerHeight } from '../chat/composer';
import { noteSessionRestoreFailure, onStillOffline, recheckConnection, setConnState } from '../chat/connection';
import { renderChat } from '../chat/conversation-view';
import { keepDraft } from '../chat/draft';
import { keepNewestInView } from '../chat/log-scroll';
import { syncQuietly } from '../chat/quiet-sync';
import { flushWaitingOnReconnect, noteModelComponent } from '../chat/turn';
import { maybeShowTour } from '../home/tour';
import { finishSignOut } from '../platform/sign-out';
import { applyAccessibility } from '../shell/accessibility';
import { addIconSymbols } from '../shell/kit/icon';
import { applyLang } from '../shell/language';
import { openRoom } from '../shell/rooms';
import { showScreen } from '../shell/screens';
import { hideSplash } from '../shell/splash';
import { applyTheme } from '../shell/theme';
import { checkAppUpdate } from '../shell/updates/app-update';
import { activeConversation, openConversations } from '../store/conversations';
import { putTypedBack } from '../store/kept-typed';
import { state } from '../store/live-state';
import { takeCharge } from '../store/page-in-charge';
import { load, prepareLoad, save } from '../store/persistence';
import { isGuest } from '../store/roles';
import { guarded } from '../util/guard';
import { normalizeA11ySettings } from '../voice/stored-settings';
import { bindStatic } from './bindings';
import { watchDays } from './left-open';

const SESSION_CHECK_AFTER_MS = 100;

/**
 * The steps from the loaded page to the first usable screen. None of them waits for the network. They touch every area, and
 * read better here than in a table that each area would fill.
 */
const steps = [
  load,
  finishSignOut,
  pauseBrokenOffRuns,
  requeueBrokenOff,
  () => setConnState('connecting'),
  resumeGuestConversation,
  addIconSymbols,
  normalizeA11ySettings,
  applyTheme,
  applyAccessibility,
  bindStatic,
  keepDraft,
  putTypedBack,
  watchComposerHeight,
  keepNewestInView,
  () => window.BexaroAvatarUI?.init(),
  applyLang,
  readSkillsCatalog,
  showFirstScreen,
  () => void maybeShowTour(),
  watchAutomations,
  noteModelComponent,
  () => setTimeout(restorePendingAttachments, SESSION_CHECK_AFTER_MS),
  () => setTimeout(() => void checkSession(), SESSION_CHECK_AFTER_MS),
  () => setTimeout(checkAppUpdate, SESSION_CHECK_AFTER_MS),
  watchConnection,
  watchDays,
  hideSplash,
];

export async function boot(): Promise<void> {
  takeCharge();
  await prepareLoad();
  for (const step of steps) guarded(step);
}

function resumeGuestConversation(): void {
  const latest = openConversations()[0];
  if (!isGuest() || activeConversation() || !latest) return;
  state.activeConversationId = latest.id;
  save();
}

function showFirstScreen(): void {
  const isNew = isGuest() && !state.seenLogin;
  showScreen(isNew ? 'login' : 'home');
  // The sign-in leads to a conversation that is there already.
  if (isNew) renderChat();
}

/** Without the catalogue the skills chip goes on telling of the guide. */
function readSkillsCatalog(): void {
  loadCatalog().then(
    ({ skills }) => setSkillsCatalog({ count: skills.length, download: () => openRoom('workshop') }),
    () => {},
  );
}

async function checkSession(how?: { quietly: boolean }): Promise<void> {
  const wasSignedIn = !isGuest();
  noteSessionRestoreFailure(await recheckConnection(how), wasSignedIn);
  flushWaitingOnReconnect();
  if (!isGuest()) void syncQuietly();
}

function watchConnection(): void {
  onStillOffline(() => void checkSession({ quietly: true }));
  window.addEventListener('offline', () => setConnState('offline'));
  window.addEventListener('online', () => {
    flushWaitingOnReconnect();
    void checkSession();
  });
}
