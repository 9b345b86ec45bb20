import { composerInput } from './composer-field';
import { openConnectAction } from './connect-address';
import { openConnectionCard, saveConnectionCard } from './connection-requests';
import { renderChat } from './conversation-view';
import { toggleListenReply } from './listen';
import { inPlace } from './log-scroll';
import { isSelecting, toggleSelectMsg } from './selection';
import { requestSkillBuildForMessage } from './skill-build';
import { toggleThinking } from './thinking-panels';
import { resendMessage, sendMessage } from './turn';

interface TapTarget {
  at: string;
  /** Nothing while the module that the target belongs to has not filled it in. */
  run?: (target: HTMLElement) => void;
  when?: () => boolean;
}

/** Everything in the log that can be tapped. The first one that a tap lies in gets it, and no other. */
export const tapTargets = {
  thinking: {
    at: '[data-think-toggle]',
    run({ dataset }) {
      toggleThinking(dataset.thinkToggle ?? '');
      inPlace(renderChat);
    },
  },
  listen: { at: '[data-listen-msg]', run: ({ dataset }) => toggleListenReply(dataset.listenMsg ?? '') },
  professionPrompt: { at: '[data-profession-prompt]', run: ({ dataset }) => compose(dataset.professionPrompt ?? '') },
  openConnection: { at: '[data-open-connection]', run: openConnectionCard },
  saveConnection: { at: '[data-save-connection]', run: saveConnectionCard },
  connect: { at: '[data-connect-url]', run: openConnectAction },
  retryCommand: { at: '[data-retry-cmd]', run: ({ dataset }) => sendMessage(dataset.retryCmd ?? '') },
  select: {
    at: '[data-msg-id]',
    when: isSelecting,
    run({ dataset }) {
      toggleSelectMsg(dataset.msgId ?? '');
      renderChat();
    },
  },
  picture: { at: 'img.m-attach[src], .m-attach img[src]' },
  video: { at: 'video.m-attach[src], .m-attach video[src]' },
  retryAttachment: { at: '[data-retry-attach]' },
  resend: { at: '[data-resend-msg]', run: ({ dataset }) => resendMessage(dataset.resendMsg ?? '') },
  skillBuild: {
    at: '[data-skill-build]',
    run: ({ dataset }) => requestSkillBuildForMessage(dataset.skillBuild ?? ''),
  },
  attachment: { at: '[data-attach-id], [data-server-id]' },
} satisfies Record<string, TapTarget> as Record<string, TapTarget>;

export function onLogTap(event: Event): void {
  for (const { at, when, run } of Object.values(tapTargets)) {
    const target = run && when?.() !== false && (event.target as Element).closest<HTMLElement>(at);
    if (!target) continue;
    run(target);
    return;
  }
}

/** Puts a ready text into the composer, as if the user had typed it there. */
function compose(text: string): void {
  const input = composerInput();
  input.value = text;
  input.focus();
  input.dispatchEvent(new Event('input', { bubbles: true }));
}
