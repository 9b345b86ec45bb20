import { refreshOutfitCard } from '../avatar/outfit-of-the-day';
import { onFileChosen, openAttachMenu } from '../chat/attachments/attach-menu';
import { foldStrips } from '../chat/cards/card-strip';
import { clearConversation } from '../chat/clear-conversation';
import { onComposerKey, sendComposed, toggleFullscreen } from '../chat/composer';
import { endGrowing, renderChat } from '../chat/conversation-view';
import { readStrips } from '../chat/home-strips';
import { scrollChatToBottom, updateScrollBottomBtn } from '../chat/log-scroll';
import { onLogTap } from '../chat/log-taps';
import { wireMsgPress } from '../chat/message-press';
import { clearPendingReply } from '../chat/pending-reply';
import { copySelected, exitSelectionMode } from '../chat/selection';
import { sendMessage } from '../chat/turn';
import { type DockSection, readOpenPanel, setDock } from '../organiser/dock';
import { openDrawer } from '../shell/drawer';
import { closeDrawer } from '../shell/drawer-panel';
import { explainModelSetting } from '../shell/hosts/model-room';
import { t } from '../shell/kit/language';
import { byId, leadTo } from '../shell/kit/page';
import { openLanguageMenu, switchLanguage } from '../shell/language-menu';
import { requestPrint } from '../shell/print';
import { screens, showScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { guarded } from '../util/guard';
import { access } from '../voice/access-menu';
import { callToText, closeCall, toggleCallMute, toggleCallSpeaker, toggleCaptions } from '../voice/call-screen';
import { onMicTap } from '../voice/dictation';
import { toggleReadAloud } from '../voice/read-aloud';

/** What the controls of the page's own markup do. */
const bindings: [id: string, event: string, run: (event: Event) => void][] = [
  ['menuBtn', 'click', openDrawer],
  ['drawerScrim', 'click', closeDrawer],
  ['drawerClose', 'click', closeDrawer],
  ['langBtn', 'click', openLanguageMenu],
  ['settingsBtn', 'click', () => showScreen('settings')],
  ['printBtn', 'click', requestPrint],
  ['accessBtn', 'click', access.openMenu],
  ['otherLangBtn', 'click', switchLanguage],
  ['avatarExitFull', 'click', () => window.BexaroAvatarUI?.setSize('small')],
  ['guestChatNotice', 'click', () => showScreen('login')],
  ['welcomeTitle', 'click', () => showScreen('activityLog')],
  ['sendBtn', 'click', sendComposed],
  // The composer keeps the focus, and a phone its keyboard.
  ['sendBtn', 'mousedown', (event) => event.preventDefault()],
  ['composerInput', 'keydown', (event) => onComposerKey(event as KeyboardEvent)],
  ['fullscreenBtn', 'click', toggleFullscreen],
  ['speakerBtn', 'click', toggleReadAloud],
  ['micBtn', 'click', onMicTap],
  ['callMute', 'click', toggleCallMute],
  ['callSpeaker', 'click', toggleCallSpeaker],
  ['callCC', 'click', toggleCaptions],
  ['callSwitchText', 'click', callToText],
  ['callMinimize', 'click', closeCall],
  ['callEnd', 'click', closeCall],
  ['attachBtn', 'click', openAttachMenu],
  ['attachInput', 'change', onFileChosen],
  ['cameraInput', 'change', onFileChosen],
  ['dock', 'click', onDockTap],
  ['scrollBottomBtn', 'click', goToNewest],
  ['homeScroll', 'scroll', updateScrollBottomBtn],
  ['chatLog', 'click', onLogTap],
  ['clearChatBtn', 'click', clearConversation],
  ['replyQuoteCancel', 'click', clearPendingReply],
  ['selCopyBtn', 'click', copySelected],
  ['selCancelBtn', 'click', cancelSelection],
  ['suggestions', 'click', onSuggestion],
  ['main', 'click', explainModelSetting],
];

export function bindStatic(): void {
  for (const [id, event, run] of bindings) guarded(() => byId(id).addEventListener(event, run));
  guarded(() => wireMsgPress(byId('chatLog')));
  screens.home.onOpen = () => {
    void refreshOutfitCard();
    readOpenPanel();
    readStrips();
  };
}

function onDockTap(event: Event): void {
  const section = (event.target as Element).closest<HTMLElement>('[data-dock]')?.dataset.dock;
  if (section) setDock(section as DockSection);
}

function onSuggestion(event: Event): void {
  const key = (event.target as Element).closest('button')?.querySelector('[data-i18n]')?.getAttribute('data-i18n');
  if (key) sendMessage(t(key as TextKey));
}

function goToNewest(): void {
  foldStrips();
  endGrowing();
  scrollChatToBottom();
  // The button leaves with that.
  leadTo(byId('chatLog'));
}

function cancelSelection(): void {
  exitSelectionMode();
  renderChat();
}
