/*
 * Keeps the pins of this device in `state.spacePins`, tells the account about changes, and merges
 * both lists for display. A toggle changes and saves the local list first and sends afterwards, so
 * the views need not wait for the network. An unpin waits for a create still under way, since it
 * needs the id which that brings. A `serverId` of null means that no answer has yet given the pin
 * an id.
 */
import { withSecondTry } from '../shell/kit/account/lost-answer';
import { remoteSource } from '../shell/kit/account/remote-source';
import { unlessGone } from '../shell/kit/account/unless-gone';
import { t } from '../shell/kit/language';
import { toastNote, toastSaved } from '../shell/kit/toast';
import { currentScreen, redrawScreen } from '../shell/screens';
import { accountMark } from '../store/account';
import type { SpacePin } from '../store/app-state';
import { state } from '../store/live-state';
import { owned, ownRecords } from '../store/owner';
import { save } from '../store/persistence';
import { isGuest } from '../store/roles';
import { pushFront, takeOut } from '../util/list';
import { recordsOf } from '../util/record';
import { textOf } from '../util/text';
import { dockSection, renderDockPanel } from './dock';

/** What the account has pinned, from any device. */
export const accountPins = remoteSource(() => (isGuest() ? undefined : readPins()), refreshSpaceViews);

/** The pins that are on their way to the account. */
const sending = new Map<SpacePin, Promise<void>>();

export function spacePinKey(kind: string, refId: unknown): string {
  // The template turns the id into text, so the number 5 and the text "5" give the same key, such
  // as `file|5`.
  return `${kind}|${refId}`;
}

export function localPinFor(kind: string, refId: unknown): SpacePin | undefined {
  const key = spacePinKey(kind, refId);
  return ownRecords(state.spacePins).find((pin) => spacePinKey(pin.kind, pin.refId) === key);
}

/** The account's pins, and after them those that only this device has. */
export function allPins(): SpacePin[] {
  // A guest sees local pins alone, even if an account's reply is still held.
  const rows = isGuest() ? [] : recordsOf(accountPins.reply?.pins);
  const pins = new Map<string, SpacePin>();
  for (const { id, kind, refId, title } of rows as unknown as (SpacePin & { id: number })[])
    pins.set(spacePinKey(kind, refId), { kind, refId: String(refId), title: textOf(title), serverId: id });
  // The account's rows are in the map already, so a thing pinned in both places appears once, with
  // the account's title and id.
  for (const pin of ownRecords(state.spacePins)) {
    const key = spacePinKey(pin.kind, pin.refId);
    if (!pins.has(key)) pins.set(key, pin);
  }
  return [...pins.values()];
}

export function toggleSpacePin(kind: SpacePin['kind'], refId: unknown, title: string): void {
  const pinned = localPinFor(kind, refId);
  if (pinned) {
    void unpinSpacePin(pinned);
    return;
  }
  const pin: SpacePin = owned({ kind, refId: String(refId), title, serverId: null });
  pushFront(state.spacePins, pin);
  save();
  toastSaved('spacePinned');
  // `send` catches a failed request itself, so an unpin waiting for this promise goes on either
  // way. The map is keyed by the pin object, not by its key text.
  if (!isGuest())
    sending.set(
      pin,
      send(pin).finally(() => sending.delete(pin)),
    );
  refreshSpaceViews();
}

export async function unpinSpacePin({ kind, refId, ...pin }: SpacePin): Promise<void> {
  const sameAccount = accountMark();
  const local = localPinFor(kind, refId);
  takeOut(state.spacePins, local);
  save();
  refreshSpaceViews();
  // The account may only be about to have it.
  if (local) await sending.get(local);
  // The wait may have outlasted the account; the delete must not go to another one.
  if (!sameAccount()) return;
  const listed = allPins().find((other) => spacePinKey(other.kind, other.refId) === spacePinKey(kind, refId));
  // The passed id was read before the wait. If it was null and `send` has since written 7 into the
  // local pin, 7 is deleted. The account's list helps where no local pin has an id.
  const serverId = pin.serverId ?? local?.serverId ?? listed?.serverId ?? null;
  try {
    if (serverId !== null && !isGuest()) {
      await withSecondTry(async () => unlessGone(window.BexaroPlatform?.deleteSpacePin(serverId)));
    }
  } catch {
    if (sameAccount()) toastNote(t('goalSyncFailed'));
    return;
  }
  if (!sameAccount()) return;
  toastSaved('spaceUnpinned');
  // `allPins` reads the last reply, which still lists the deleted pin until it is loaded again.
  if (!isGuest()) await accountPins.load();
}

/** Draws again what shows pins. */
function refreshSpaceViews(): void {
  if (dockSection === 'files') renderDockPanel();
  if (currentScreen === 'library') redrawScreen();
}

/** What another device has unpinned since is no pin here either. */
async function readPins() {
  const sameAccount = accountMark();
  // Gathered before the request: a pin that gets its id during the reading may be absent from the
  // reply without having been unpinned.
  const known = ownRecords(state.spacePins).filter(({ serverId }) => serverId !== null);
  const reply = (await window.BexaroPlatform?.fetchSpacePins()) ?? null;
  // Without a list of pins nothing can be concluded, so no local pin is removed.
  if (!sameAccount() || !Array.isArray(reply?.pins)) return reply;
  const listed = new Set<unknown>(recordsOf(reply.pins).map(({ id }) => id));
  const gone = known.filter(({ serverId }) => !listed.has(serverId));
  for (const pin of gone) takeOut(state.spacePins, pin);
  if (gone.length > 0) save();
  return reply;
}

async function send(pin: SpacePin): Promise<void> {
  const sameAccount = accountMark();
  try {
    // The account keeps one pin of a thing, however often it is asked to.
    const reply = await withSecondTry(async () => window.BexaroPlatform?.createSpacePin(pin));
    if (reply?.pin) pin.serverId = reply.pin.id;
    save();
    // The new reply puts the pin among the account's rows.
    if (sameAccount()) void accountPins.load();
  } catch {
    if (sameAccount()) toastNote(t('spacePinFailed'));
  }
}
