/*
 * Shows what the assistant proposes on the home page, and passes on what must be told elsewhere.
 * The source reads the suggestions, read splits them into those shown and those deferred by quiet
 * mode, and taken then feeds the urgent alert and the digest. Drawing works from the reply held by
 * the source, which dismiss also edits in place. Dismissing and switching share one busy task;
 * reload is the way to a fresh read, for changes in what is waiting as well as for outside
 * callers.
 */
import { html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { cardStrip } from '../chat/cards/card-strip';
import { requestSend } from '../chat/composer';
import { drawHomeStrip, homeStrips } from '../chat/home-strips';
import type { ProactiveSuggestion } from '../platform/endpoints/suggestions';
import { act } from '../shell/kit/account/act';
import { unlessGone } from '../shell/kit/account/unless-gone';
import { busy } from '../shell/kit/busy';
import { t } from '../shell/kit/language';
import { mixedText, ownSentence } from '../shell/kit/mixed-text';
import { rowButton } from '../shell/kit/rows';
import { openRoom } from '../shell/rooms';
import { showScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { onWaitingChange } from '../shell/waiting-changes';
import { onAccountChange } from '../store/account';
import { isGuest } from '../store/roles';
import { isRecord, recordsOf } from '../util/record';
import { stripSource } from './strip-source';
import { suggestionCard } from './suggestion-card';
import { keyOf, proactiveSuggestionText } from './suggestion-texts';
import { showUrgentAlert } from './urgent-alert';

const ID = 'proactiveIdeas';

interface Proposed {
  isOff: boolean;
  shown: ProactiveSuggestion[];
  /** Those that quiet mode keeps for its digest. */
  deferred: ProactiveSuggestion[];
}

/** What the digest has got since the start. */
const handedOver = new Set<string>();
// Another account's suggestions may carry the same keys, and they must reach its own digest.
onAccountChange(() => handedOver.clear());

const task = busy(() => drawHomeStrip(ID));
/**
 * The subject is the same for every signed-in user, so drawing asks once for an account and again
 * only after a failure; for a guest it is undefined and nothing is asked.
 */
const source = stripSource({ id: ID, read, about: () => (isGuest() ? undefined : ''), taken });
onWaitingChange(reload);

/** What the assistant proposes from the account's own records. Nothing of it runs by itself. */
homeStrips[ID] = () => {
  if (isGuest() || !source.reply) return undefined;
  const { isOff, deferred } = source.reply;
  // Kinds without a text are dropped before anything is counted, so they neither show an empty
  // card nor keep the strip alive.
  const shown = source.reply.shown.filter(proactiveSuggestionText);
  // When switched off the strip still appears, since it holds the button that turns it on again.
  if (!isOff && shown.length === 0 && deferred.length === 0) return undefined;
  return cardStrip({
    id: ID,
    title: 'proTitle',
    isPlain: shown.length === 0,
    waiting: shown.filter(isUrgent).length,
    control: html`<button class="quiet" @click=${() => switchTo(false)}>${t('proToggleOff')}</button>`,
    cards: html`<div class="papers">
      ${
        isOff
          ? note(
              'proDisabled',
              rowButton(t('proToggleOn'), () => switchTo(true)),
            )
          : nothing
      }
      ${group('proIdeasTitle', shown.filter(isIdea))}
      ${group(
        'proSugTitle',
        shown.filter((suggestion) => !isIdea(suggestion)),
      )}
      ${deferred.length > 0 ? quietNote(deferred.length) : nothing}
    </div>`,
  });
};

/**
 * Returns null when there is no platform or the answer is no record. A rejected suggestions
 * request passes through to the source as a failure, whereas one for the quiet settings is caught.
 */
async function read(): Promise<Proposed | null> {
  const platform = window.BexaroPlatform;
  const reply = await platform?.fetchProactive();
  if (!platform || !isRecord(reply)) return null;
  if (reply.enabled === false) return { isOff: true, shown: [], deferred: [] };
  const suggestions: ProactiveSuggestion[] = recordsOf(reply.suggestions);
  // Without an answer about quiet mode nothing is kept from the user.
  const quiet = suggestions.length > 0 ? await platform.fetchQuietPrefs().catch(() => undefined) : undefined;
  // Urgent suggestions are shown even in quiet mode: with an idea, a due automation and a waiting
  // approval, the first two are deferred and the approval stays.
  const waits = (suggestion: ProactiveSuggestion) => quiet?.quietNow === true && !isUrgent(suggestion);
  return {
    isOff: false,
    shown: suggestions.filter((suggestion) => !waits(suggestion)),
    deferred: suggestions.filter(waits),
  };
}

/**
 * Runs after each successful read for the same account. The alert is called with an empty list
 * too, which lets the banner go once no approval is waiting.
 */
function taken({ shown, deferred }: Proposed): void {
  showUrgentAlert(shown.filter(isUrgent));
  for (const suggestion of deferred) {
    const title = proactiveSuggestionText(suggestion);
    if (!title || handedOver.has(keyOf(suggestion))) continue;
    // Marked before the request and without waiting for it, so that another read in the meantime
    // does not hand over the same suggestion again.
    handedOver.add(keyOf(suggestion));
    window.BexaroPlatform?.notifyQuiet({ kind: 'proactive', title, body: '', source: 'proactive' }).catch(() => {});
  }
}

async function reload(): Promise<void> {
  if (!isGuest()) await source.load();
}

function isUrgent({ kind }: ProactiveSuggestion): boolean {
  return kind === 'approvals-pending';
}

function isIdea({ kind }: ProactiveSuggestion): boolean {
  return kind === 'profession-idea';
}

/**
 * Returns nothing for an empty list, so that no heading stands alone.
 */
function group(title: TextKey, suggestions: ProactiveSuggestion[]) {
  if (suggestions.length === 0) return nothing;
  return html`<h3 class="meta">${t(title)}</h3>${repeat(suggestions, keyOf, card)}`;
}

function card(suggestion: ProactiveSuggestion) {
  const text = proactiveSuggestionText(suggestion);
  return suggestionCard({
    id: suggestion.id,
    name: text,
    text: isIdea(suggestion) ? mixedText(text) : ownSentence(text),
    wayOn: proactiveSuggestionAction(suggestion, text),
    dismiss: () => dismiss(suggestion),
    isLeaving: task.isRunning(suggestion),
    awaits: isUrgent(suggestion),
  });
}

function proactiveSuggestionAction({ action }: ProactiveSuggestion, text: string) {
  if (action?.type === 'chat') return rowButton(t('profIdeasTry'), () => requestSend(text), { look: 'main', of: text });
  if (action?.type !== 'open') return nothing;
  // Approvals are a screen of their own; every other target is taken as the name of a room.
  const { target } = action;
  return rowButton(
    t('proOpen'),
    () => (target === 'approvals' ? showScreen('approvals', { id: 'platform' }) : openRoom(target)),
    { look: 'main', of: text },
  );
}

/**
 * Asks the platform to forget the suggestion, then removes it from the held reply by id, without
 * another read.
 */
function dismiss(suggestion: ProactiveSuggestion): void {
  void act(task, {
    key: suggestion,
    send: () => unlessGone(window.BexaroPlatform?.dismissProactive(suggestion.id)),
    // The reminder itself is none of the ideas.
    done: suggestion.kind === 'automation-due' ? 'proReminderHidden' : 'profIdeasDismissed',
    failed: 'proLoadFailed',
    after: () => {
      if (source.reply) source.reply.shown = source.reply.shown.filter(({ id }) => id !== suggestion.id);
    },
    onAccount: {
      read: reload,
      // True only if a reply is there and lacks the id; without a reply it is false, so a failed
      // read proves nothing.
      wasMade: () => source.reply?.shown.every(({ id }) => id !== suggestion.id) === true,
    },
  });
}

/**
 * Reads anew afterwards, because the held reply has no suggestions while the feature is off.
 * Turning it on counts as made when isOff is false, turning it off when isOff is true.
 */
function switchTo(enabled: boolean): void {
  void act(task, {
    send: () => window.BexaroPlatform?.setProactiveEnabled(enabled),
    failed: 'proLoadFailed',
    after: reload,
    onAccount: { read: reload, wasMade: () => source.reply?.isOff === !enabled },
  });
}

function quietNote(deferred: number) {
  return note(
    'proQuietNote',
    rowButton(t('quietDigestTitle'), () => openRoom('privacy')),
    deferred,
  );
}

/**
 * The number fills the text's count; texts without one leave it at 0.
 */
function note(text: TextKey, button: unknown, n = 0) {
  return html`<div class="card"><p>${t(text, { n })}</p><div class="buttons start">${button}</div></div>`;
}

export const proactive = {
  reload,
  // Loaded is false before the first answer and again after a failed read, as the source then
  // withholds its reply.
  state: () => ({ loaded: source.reply !== undefined }),
};
window.BexaroProactive = proactive;
