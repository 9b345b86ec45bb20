/*
 * Draws two cards, one for the memory and one for the instructions, each with the time of its last
 * opening and last change. The times come from the account's reply where there is one, and from
 * this device's own state otherwise. Tapping a card writes an entry into the local log, tells the
 * account if the user is signed in, and opens the room that belongs to the card.
 */
import { html, nothing, type TemplateResult } from 'lit-html';
import type { IdentityAccessStatus, IdentityCard } from '../../../platform/endpoints/memory';
import { remoteSource, soundReply } from '../../../shell/kit/account/remote-source';
import { t } from '../../../shell/kit/language';
import { failureNote } from '../../../shell/kit/remote-view';
import { openRoom, type RoomId } from '../../../shell/rooms';
import { redrawScreen } from '../../../shell/screens';
import type { TextKey } from '../../../shell/strings';
import { state } from '../../../store/live-state';
import { owned, ownRecords } from '../../../store/owner';
import { save } from '../../../store/persistence';
import { isGuest } from '../../../store/roles';
import { momentOf, normalizeConvDate } from '../../../store/sync/sync-identity';
import { isFilled } from '../../../util/text';
import { displayDate, nowIso } from '../../../util/time';

/**
 * Both kinds share this limit, so many openings of one can push the last entry of the other out of
 * the log.
 */
const LOG_LENGTH = 50;

const CARDS = {
  memory: { title: 'identityMemoryTitle', sub: 'identityMemorySub', room: 'memory' },
  soul: { title: 'identitySoulTitle', sub: 'identitySoulSub', room: 'instructions' },
} as const satisfies Record<IdentityCard, { title: TextKey; sub: TextKey; room: RoomId }>;

/**
 * One reply holds the times of both cards, so a single load serves the two.
 */
const status = remoteSource<IdentityAccessStatus>(
  () => soundReply(window.BexaroPlatform?.fetchIdentityAccess()),
  redrawScreen,
);

/** What the assistant knows of its user, and how it is told to be: who opened either last, and when it changed. */
export const identityCards = {
  load: status.load,
  view: () => html`
    ${identityCard('memory')}${identityCard('soul')}
    <div id="identityError" role="status" ?hidden=${!status.told}>
      ${status.told ? failureNote(t('identityLoadFailed'), status) : nothing}
    </div>`,
};

function identityCard(kind: IdentityCard): TemplateResult {
  const { title, sub } = CARDS[kind];
  const { accessed, modified } = timesOf(kind);
  return html`<button id="identity-${kind}" class="card identity" @click=${() => open(kind)}>
    <b>${t(title)}</b>
    <span>${t(sub)}</span>
    <span class="meta">${t('identityRestricted')}</span>
    <span class="meta">${dated('identityLastAccess', accessed, 'identityNoAccess')}</span>
    <span class="meta">${dated('identityLastModified', modified, 'identityNoModified')}</span>
  </button>`;
}

/** The account knows what its other devices did; the instructions stand on this one alone. */
function timesOf(kind: IdentityCard): Record<'accessed' | 'modified', unknown> {
  // While there is no reply, or after a failure was told, `known` is `undefined` and the device's
  // own times stand in. Once there is a reply it decides alone: an empty `lastAccessAt` shows as
  // no access, even if the local log has an entry.
  const known = status.told ? undefined : status.reply?.[kind];
  const accessed = known ? known.lastAccessAt : lastAccessHere(kind);
  if (kind === 'soul') return { accessed, modified: state.instructionsUpdatedAt };
  return { accessed, modified: known ? known.lastModifiedAt : newestMemoryHere() };
}

function lastAccessHere(kind: IdentityCard): unknown {
  // New entries are added at the end, so the search runs from there and stops at the latest of
  // this kind.
  return ownRecords(state.identityAccessLog).findLast((entry) => entry.kind === kind)?.at;
}

function newestMemoryHere(): string | undefined {
  // The times are brought into one form and compared as moments, since texts in different forms
  // would not sort by time. `map` has made a new array, so sorting leaves the state's order alone.
  // With no items, `at(-1)` gives `undefined`, and the card says that there was no change.
  const times = ownRecords(state.memory).map(({ createdAt }) => normalizeConvDate(createdAt).value);
  return times.sort((one, other) => momentOf(one) - momentOf(other)).at(-1);
}

function dated(text: TextKey, time: unknown, none: TextKey): string {
  return isFilled(time) ? t(text, { date: displayDate(time) }) : t(none);
}

/**
 * The local entry is saved before the room opens, and the room does not wait for the account. If
 * the account cannot be told, the error is dropped.
 */
function open(kind: IdentityCard): void {
  const entry = owned({ kind, at: nowIso() });
  // Keeps the newest entries: with 50 in the log the new one makes 51, and the oldest falls out.
  // The array is replaced, not changed in place.
  state.identityAccessLog = [...state.identityAccessLog, entry].slice(-LOG_LENGTH);
  save();
  // The device knows it already.
  if (!isGuest()) window.BexaroPlatform?.logIdentityAccess(kind).catch(() => {});
  openRoom(CARDS[kind].room);
}
