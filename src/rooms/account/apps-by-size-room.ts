/*
 * Lists the installed apps by size, as told by the host app through `BexaroNative`. Opening or
 * refreshing clears `reading`, which brings up the loading sign, and the count starts after the
 * next frame. Its result is the list, a request for access or a problem, and a second draw shows
 * whichever it is.
 */
import { html, type TemplateResult } from 'lit-html';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { pairs } from '../../shell/kit/pairs';
import { loadingSign } from '../../shell/kit/remote-view';
import { emptyNote } from '../../shell/kit/rows';
import { rooms } from '../../shell/rooms';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { afterFrame } from '../../util/async';
import { type AnyRecord, isRecord, parseJson, recordsOf } from '../../util/record';
import { textOf } from '../../util/text';
import { localDay } from '../../util/time';

/** The apps as the host app has them, or why there are none. */
type Reading = { apps: AnyRecord[] } | { needsAccess: true } | { problem: TextKey };

/** Nothing while the host app counts. */
let reading: Reading | undefined;

/** The phone's apps, the largest first, with their last use. */
rooms.appsBySize.onOpen = renderAppsBySize;
rooms.appsBySize.content = () =>
  cardSection(
    { title: 'appsBySizeTitle', sub: 'appsBySizeSub' },
    html`${reading ? drawReading(reading) : loadingSign()}
      <button id="appsBySizeRefresh" class="btn wide" @click=${refresh}>${t('appsBySizeRefresh')}</button>`,
  );

function refresh(): void {
  // A count is already waiting to run, so a second tap adds no other.
  if (!reading) return;
  renderAppsBySize();
  // Puts the loading sign on screen before the count, which then draws once more by itself.
  redrawScreen();
}

/** The host app holds the page while it counts, so the room is on screen first. */
function renderAppsBySize(): void {
  // Has to be cleared before the frame is drawn, or the old list would stand there during the
  // count.
  reading = undefined;
  afterFrame(() => {
    reading = readApps();
    redrawScreen();
  });
}

function readApps(): Reading {
  const host = window.BexaroNative;
  if (!host?.getInstalledApps) return { problem: 'appsBySizeNoBridge' };
  // Covers both the host's call and the reading of its text. A throw, an unexpected shape and an
  // unknown reason all end in the same `appsBySizeUnavailable`.
  try {
    const result = parseJson(host.getInstalledApps());
    if (isRecord(result) && result.ok === true) return { apps: recordsOf(result.apps).sort(largestFirst) };
    // Told apart from other refusals because the user can do something about it: this case gets a
    // button to the system's settings.
    if (isRecord(result) && result.reason === 'usage_access_required') return { needsAccess: true };
  } catch (error) {
    console.error(error);
  }
  return { problem: 'appsBySizeUnavailable' };
}

function drawReading(read: Reading): TemplateResult {
  if ('problem' in read) return html`<p class="meta" role="status">${t(read.problem)}</p>`;
  if ('needsAccess' in read) {
    return html`<p class="note">${t('appsBySizePermissionNote')}</p>
      <button class="btn main wide" @click=${() => window.BexaroNative?.openUsageAccessSettings?.()}>
        ${t('appsBySizeGrantPermission')}
      </button>`;
  }
  // A successful count without apps is no problem and has a note of its own.
  if (read.apps.length === 0) return emptyNote(t('appsBySizeEmpty'));
  return pairs(
    read.apps.map((app) => ({
      label: textOf(app.name) || textOf(app.packageName),
      value: formatAppSize(app.sizeBytes),
      note: lastUse(app.lastUsedAt),
    })),
  );
}

/** An app whose size the system doesn't tell comes after all others. */
function largestFirst(one: AnyRecord, other: AnyRecord): number {
  // An unknown size counts as -1 and so sorts below even an app of 0 bytes. Apps of equal size,
  // the unknown ones included, follow by name.
  const size = ({ sizeBytes }: AnyRecord) => (typeof sizeBytes === 'number' ? sizeBytes : -1);
  return size(other) - size(one) || textOf(one.name).localeCompare(textOf(other.name));
}

/**
 * Must stay in falling order, because `find` takes the first unit that the size reaches.
 */
const UNITS = [
  ['GB', 1024 ** 3],
  ['MB', 1024 ** 2],
  ['KB', 1024],
] as const;

function formatAppSize(bytes: unknown): string {
  // Written as a negation so that `NaN` is caught as well as negative numbers.
  if (typeof bytes !== 'number' || !(bytes >= 0)) return t('appsBySizeSizeUnknown');
  // 1572864 bytes miss the GB line but reach MB, and 1572864 / 1048576 gives "1.5 MB". 500 bytes
  // reach no unit; the empty array then leaves `size` undefined and the result is "500 B".
  const [unit, size] = UNITS.find(([, least]) => bytes >= least) ?? [];
  return size ? `${(bytes / size).toFixed(1)} ${unit}` : `${Math.floor(bytes)} B`;
}

function lastUse(at: unknown): string {
  // Zero, a negative number or anything but a number means that no last use is known.
  const day = typeof at === 'number' && at > 0 ? localDay(at) : '';
  return day ? t('appsBySizeLastUsed', { d: day }) : t('appsBySizeLastUsedUnknown');
}
