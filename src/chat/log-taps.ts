/*
 * Turns a tap in the chat log into one action. onLogTap walks a table of selectors from top to
 * bottom, and the first entry that fits the tapped element or one of its ancestors runs, so the
 * order of the entries is part of the behaviour. Most entries hand an id from a data attribute to
 * another module. Ready prompts and repeated requests are worked out here, from the active
 * conversation as it is at the moment of the tap.
 */
import { activeConversation } from '../store/conversations';
import { openMediaViewer } from './attachments/media-viewer';
import { openAttachment } from './attachments/save-attachment';
import { retryAttachmentUpload } from './attachments/uploads';
import { composerInput } from './composer-field';
import { openConnectAction } from './connect-address';
import { openConnectionCard, saveConnectionCard } from './connection-requests';
import { renderChat, showOlder } from './conversation-view';
import { toggleListenReply } from './listen';
import { inPlace } from './log-scroll';
import { isOfMarking, openMenuOf } from './message-press';
import { isSelecting, toggleSelectMsg } from './selection';
import { requestSkillBuildForMessage } from './skill-build';
import { toggleThinking } from './thinking-panels';
import { resendMessage, sendMessage } from './turn';

/**
 * The run function receives the element that matched the selector, which may be an ancestor of the
 * one tapped. An entry without a when is open to taps at any time.
 */
interface TapTarget {
  at: string;
  run: (target: HTMLElement, event: Event) => void;
  when?: () => boolean;
}

/** Everything in the log that can be tapped. The first one that a tap lies in gets it, and no other. */
const tapTargets = {
  thinking: {
    at: '[data-think-toggle]',
    run({ dataset }) {
      toggleThinking(dataset.thinkToggle ?? '');
      inPlace(renderChat);
    },
  },
  older: { at: '[data-show-older]', run: showOlder },
  listen: { at: '[data-listen-msg]', run: ({ dataset }) => toggleListenReply(dataset.listenMsg ?? '') },
  menu: { at: '[data-msg-menu]', run: (button) => openMenuOf(button) },
  professionPrompt: { at: '[data-profession-prompt]', run: ({ dataset }) => compose(dataset.professionPrompt ?? '') },
  openConnection: { at: '[data-open-connection]', run: openConnectionCard },
  saveConnection: { at: '[data-save-connection]', run: saveConnectionCard },
  connect: { at: '[data-connect-url]', run: openConnectAction },
  retryCommand: { at: '[data-retry-cmd]', run: ({ dataset }) => askAgain(dataset.retryMsg, dataset.retryCmd) },
  select: {
    at: '[data-msg-id]',
    when: isSelecting,
    // Stands above pictures, videos and attachments, so that a tap on these selects their message
    // while selecting; the entries above it keep working. A tap that belongs to marking words is
    // still used up here and reaches no later entry. Asking isOfMarking also resets its flag, so
    // ask once per tap.
    run({ dataset }) {
      if (isOfMarking()) return;
      toggleSelectMsg(dataset.msgId ?? '');
      renderChat();
    },
  },
  picture: {
    at: '.m-attach img[src]',
    run: (picture) => openMediaViewer((picture as HTMLImageElement).src, (picture as HTMLImageElement).alt),
  },
  video: { at: '.m-attach video[src]', run: enlarge },
  retryAttachment: {
    at: '[data-retry-attach]',
    run: ({ dataset }) => retryAttachmentUpload(dataset.retryAttach ?? ''),
  },
  resend: { at: '[data-resend-msg]', run: ({ dataset }) => resendMessage(dataset.resendMsg ?? '') },
  skillBuild: {
    at: '[data-skill-build]',
    run: ({ dataset }) => requestSkillBuildForMessage(dataset.skillBuild ?? ''),
  },
  attachment: {
    at: '.attach-chip[data-attach-id]',
    run: ({ dataset }) => openAttachment(dataset.attachId ?? '', dataset.serverId ?? ''),
  },
} satisfies Record<string, TapTarget> as Record<string, TapTarget>;

export function onLogTap(event: Event): void {
  for (const { at, when, run } of Object.values(tapTargets)) {
    // A missing when yields undefined, which is not false, so the selector is tried. Outside
    // selection mode the select entry is passed over, and a tap on an image gets as far as the
    // picture entry.
    const target = when?.() !== false && (event.target as Element).closest<HTMLElement>(at);
    if (!target) continue;
    run(target, event);
    return;
  }
}

/** One that still waits goes itself, and no copy of it. */
function askAgain(id: string | undefined, text = ''): void {
  // The id may be missing or match no message. Then the text from the button is sent with no
  // question to refer to.
  const question = activeConversation()?.messages.find((message) => message.id === id);
  if (question?.status === 'waiting') resendMessage(question.id);
  else sendMessage(text, { again: question });
}

/** Goes on in the viewer, and not in both places. */
function enlarge(target: HTMLElement, event: Event): void {
  const video = target as HTMLVideoElement;
  event.preventDefault();
  video.pause();
  openMediaViewer(video.src, video.ariaLabel ?? '', 'video');
}

/** Puts a ready prompt below what the user is writing, as if they had typed it. An earlier one that nobody changed goes. */
function compose(prompt: string): void {
  const input = composerInput();
  const written = withoutPrompt(input.value.trimEnd());
  input.value = written ? `${written}\n${prompt}` : prompt;
  input.focus();
  input.scrollTop = input.scrollHeight;
  // Setting the value from code fires no input event, so listeners learn of the change through
  // this one.
  input.dispatchEvent(new Event('input', { bubbles: true }));
}

/**
 * Cuts a ready prompt off the end if it fills whole lines there. The line break put before both
 * sides ensures that: with the prompt "b", the texts "b" and "a\nb" match, but "ab" doesn't. The
 * prompts of the whole active conversation count, not just those of the message tapped.
 */
function withoutPrompt(written: string): string {
  const buttons = activeConversation()?.messages.flatMap(({ professionButtons = [] }) => professionButtons) ?? [];
  const earlier = buttons.find(({ prompt }) => `\n${written}`.endsWith(`\n${prompt}`));
  return earlier ? written.slice(0, -earlier.prompt.length).trimEnd() : written;
}
