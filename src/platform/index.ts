/*
 * Gathers the functions of the platform modules into one object and hangs it on the window, where
 * code that can't import them finds them. The host app delivers the answers of its asynchronous
 * requests through `__onHttpResult` on it, and `chatFull` looks up `chat` on it at call time, so
 * whoever replaces that entry changes which chat answers. Some entries are second names for the
 * same function, as `openPlatform` is for `openExternal`; replacing one leaves the other as it
 * was. Order matters around the spread of `endpoints`: a name in it would win over an equal one
 * above, and lose to one below.
 */
import {
  automationIsDue,
  automationIsMissed,
  automationNextRunAt,
  automationRunStatus,
} from '../store/automation-schedule';
import { previewCommand, sendChat } from './assistant-chat';
import { refreshSessionAsync } from './boot-check';
import { checkPendingGoogleReturn } from './browser-return';
import {
  loginWithGoogle,
  loginWithProvider,
  openGoogleConnect,
  openLogin,
  signUpWithGoogle,
  signUpWithProvider,
} from './browser-sign-in';
import { detectChatLang } from './chat-language';
import { greetingKey, openControlPanel, roleBadge } from './control-panel';
import { endpoints } from './endpoints';
import { designStudioUrl } from './endpoints/designs';
import { emitSseStages, isSseText, parseSseReply } from './event-stream';
import { inferMimeFromName, uploadableMime, verifyFileSignature } from './file-types';
import { health, healthWithRetry } from './health';
import { BUILD_NOTES, hasNativeTransport } from './host-app';
import { clearV1Key, getV1Key, sendChatV1, setV1Key } from './key-chat';
import { loadLibrary, saveConversation, saveLibrary, saveNotebook } from './local-library';
import { chat, chatFull } from './model-adapters';
import { openExternal, openExternalUrl, openPlatformUrl } from './openers';
import { clearReadinessCache, googleMobileReady, providerAvailable } from './readiness';
import { clearRefreshEndpointCache, refreshEndpointState, refreshSession } from './renewal';
import { api } from './request';
import { checkSessionSignedIn, me } from './session';
import { deleteSessionFile, fetchFileBytes, listSessionFiles, uploadLink } from './session-files';
import { login, register } from './sign-in';
import { logout } from './sign-out';
import { speechCapabilities, voiceStatus } from './speech/readiness';
import { hasBrowserRecognition, recognizeInBrowser } from './speech/recognition';
import { speak } from './speech/synthesis';
import { recordAndTranscribe } from './speech/transcription';
import { getSyncStatus, pullSync, pushSync } from './sync-endpoints';
import { syncNow } from './sync-round';
import { __onHttpResult, PLATFORM_BASE_URL } from './transport';
import { uploadCheck, uploadFile } from './upload';

/** The platform client, as the page itself, the host app, the model component and tools reach it. */
export const published = {
  PLATFORM_BASE_URL,
  BUILD_NOTES,
  hasNativeTransport,
  api,
  __onHttpResult,
  me,
  health,
  healthWithRetry,
  refreshSessionAsync,
  refreshSession,
  __refreshEndpointState: refreshEndpointState,
  clearRefreshEndpointCache,
  checkSessionSignedIn,
  login,
  register,
  logout,
  loginWithGoogle,
  signUpWithGoogle,
  loginWithProvider,
  signUpWithProvider,
  openGoogleConnect,
  openLogin,
  checkPendingGoogleReturn,
  checkPendingOAuthReturn: checkPendingGoogleReturn,
  providerAvailable,
  googleMobileReady,
  clearReadinessCache,
  openExternal,
  openPlatform: openExternal,
  openPlatformUrl,
  openExternalUrl,
  roleBadge,
  greetingKey,
  openControlPanel,
  previewCommand,
  detectChatLang,
  __detectChatLang: detectChatLang,
  sendChat,
  __parseSseReply: parseSseReply,
  __emitSseStages: emitSseStages,
  __isSseText: isSseText,
  chat,
  chatFull,
  setV1Key,
  clearV1Key,
  getV1Key,
  sendChatV1,
  getSyncStatus,
  pushSync,
  pullSync,
  syncNow,
  uploadFile,
  uploadLink,
  listSessionFiles,
  deleteSessionFile,
  fetchFileBytes,
  __uploadCheck: uploadCheck,
  __uploadableMime: uploadableMime,
  __inferMimeFromName: inferMimeFromName,
  __verifyFileSignature: verifyFileSignature,
  speechCapabilities,
  hasBrowserRecognition,
  recognizeInBrowser,
  recordAndTranscribe,
  speak,
  voiceStatus,
  loadLibrary,
  saveLibrary,
  saveConversation,
  saveNotebook,
  ...endpoints,
  designStudioUrl,
  __automationNextRunAt: automationNextRunAt,
  __automationIsDue: automationIsDue,
  __automationIsMissed: automationIsMissed,
  __automationRunStatus: automationRunStatus,
};

// This is the same object, not a copy: a `chat` assigned to `published` is at once what `chatFull`
// finds through the window, and the other way round. Until this line has run, `chatFull` finds
// nothing there and uses the platform's own chat, and the host app has no `__onHttpResult` to
// call. Renaming an entry therefore breaks callers that no import leads to.
window.BexaroPlatform = published;
