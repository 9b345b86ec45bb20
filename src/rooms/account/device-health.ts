/*
 * Reads battery and memory, keeps the last reading and what became of its report in `shown`, and
 * draws them as a card together with the platform's alerts. A refresh goes in a fixed order: read
 * the device, show the reading, report it, then load the alerts. An account change or a newer
 * refresh may come in between, so news passes a check before it reaches `shown`. Drawing the card
 * starts no request, which lets the screen be redrawn at will.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html';
import type { DeviceAlert, DeviceHealthSnapshot } from '../../platform/endpoints/device';
import { listReply, remoteSource } from '../../shell/kit/account/remote-source';
import { busy } from '../../shell/kit/busy';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { pairs } from '../../shell/kit/pairs';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { accountMark, onAccountChange } from '../../store/account';
import { isGuest } from '../../store/roles';
import { latest } from '../../util/async';
import { recordsOf } from '../../util/record';
import { textOf } from '../../util/text';
import { displayMoment, nowIso } from '../../util/time';

/** What only some web views tell. */
interface Telling {
  /**
   * `level` is a fraction from 0 to 1, which `percent` turns into the shown figure.
   */
  getBattery?: () => Promise<{ level: number; charging: boolean }>;
  memory?: Partial<NonNullable<DeviceHealthSnapshot['memory']>>;
}

interface Shown {
  snapshot?: DeviceHealthSnapshot;
  /** When the snapshot was taken that the account has. */
  savedAt?: string;
  /** What became of the newest one. */
  outcome?: TextKey | undefined;
}

/**
 * News is merged in rather than put in its place, so `savedAt` survives a later report that fails.
 */
let shown: Shown = {};
onAccountChange(() => {
  shown = {};
});

const request = latest();
const refreshing = busy(redrawScreen);
const alerts = remoteSource(() => listReply(window.BexaroPlatform?.fetchDeviceAlerts(), 'alerts'), redrawScreen);
/**
 * One lasting element outside the template. Its `isConnected` tells whether the card is on the
 * page.
 */
const alertsArea = Object.assign(document.createElement('div'), { id: 'deviceHealthAlerts' });

/** Battery and memory now, what the account was last told of them, and what follows from it. */
export function deviceHealthCard(): TemplateResult {
  const { snapshot, savedAt, outcome } = shown;
  // The element outlives each drawing, so without a reply it has to be emptied or earlier rows
  // would stay.
  if (alerts.reply) drawDeviceAlerts(alertsArea, alerts.reply);
  else alertsArea.replaceChildren();
  return cardSection(
    { title: 'deviceHealthTitle' },
    html`${pairs([
      { label: t('deviceHealthBattery'), value: batteryText(snapshot), id: 'deviceHealthBattery' },
      { label: t('deviceHealthMemory'), value: memoryText(snapshot), id: 'deviceHealthMemory' },
      {
        label: t('deviceHealthLastSeen'),
        value: savedAt ? displayMoment(savedAt) : t('deviceHealthNever'),
        id: 'deviceHealthLast',
      },
    ])}
      <p class="meta">${t('deviceHealthTempUnavailable')}</p>
      <p class="meta">${t('deviceHealthNotMeasured')}</p>
      ${alertsArea}
      <p id="deviceHealthStatus" class="meta" role="status">${outcome ? t(outcome) : nothing}</p>
      <button
        id="deviceHealthRefresh"
        class="btn wide ${refreshing.isRunning() ? 'is-disabled' : ''}"
        aria-disabled=${String(refreshing.isRunning())}
        @click=${() => refreshing.run(refreshDeviceHealth)}
      >${t('deviceHealthRefresh')}</button>`,
  );
}

/** Never rejects. */
export async function readDeviceHealth(): Promise<DeviceHealthSnapshot> {
  // `performance.memory` is not standard. Where it is missing the snapshot says null instead of
  // zeros.
  const { memory } = performance as Telling;
  const snapshot: DeviceHealthSnapshot = {
    battery: null,
    memory: memory
      ? {
          usedJSHeapSize: numberOrNull(memory.usedJSHeapSize),
          totalJSHeapSize: numberOrNull(memory.totalJSHeapSize),
          jsHeapSizeLimit: numberOrNull(memory.jsHeapSizeLimit),
        }
      : null,
    online: navigator.onLine ?? null,
    at: nowIso(),
  };
  try {
    const battery = await (navigator as Telling).getBattery?.();
    // A level of 0 is finite and counts as a reading; a missing one or NaN leaves `battery` null.
    if (battery && Number.isFinite(battery.level))
      snapshot.battery = { level: battery.level, charging: battery.charging };
  } catch {
    // Without a reading none is shown.
  }
  return snapshot;
}

/** Reads how the device is doing, tells the account, and asks what follows from it. Never rejects. */
export async function refreshDeviceHealth(): Promise<DeviceHealthSnapshot> {
  // Both marks are taken before the first await. Taken later, they would vouch for whatever
  // refresh or account had come in the meantime.
  const isNewest = request();
  const sameAccount = accountMark();
  const snapshot = await readDeviceHealth();
  // The account changed during the reading, so nothing is shown, sent or asked. The caller still
  // gets the snapshot.
  if (!sameAccount()) return snapshot;
  // A refresh overtaken by a newer one still sends its report but no longer touches the card.
  const show = (news: Shown) => {
    if (!isNewest() || !sameAccount()) return;
    Object.assign(shown, news);
    redrawScreen();
  };
  // `Object.assign` copies undefined as well, so the earlier status text is cleared while
  // `savedAt` stands.
  show({ snapshot, outcome: undefined });
  const sending = isGuest() || isEmpty(snapshot) ? undefined : window.BexaroPlatform?.reportDeviceHealth(snapshot);
  // A refused report ends here as a status text, so the alerts are still asked for afterwards.
  await sending?.then(
    () => show({ savedAt: snapshot.at, outcome: 'deviceHealthSaved' }),
    () => show({ outcome: 'deviceHealthSaveFailed' }),
  );
  // Checked again because the account may have changed while the report was under way.
  if (sameAccount()) await refreshDeviceAlerts();
  return snapshot;
}

/** Asks only while the alerts have a place on the page. */
export async function refreshDeviceAlerts(): Promise<void> {
  if (!isGuest() && alertsArea.isConnected) await alerts.load();
}

/**
 * Renders into a fresh element and moves the nodes over. Rendering straight into `area` would
 * leave lit-html's markers there, and emptying the area from outside would break the next render.
 * A low battery at level 0.149 reads "15%" followed by the advice; other kinds go by their own
 * text.
 */
export function drawDeviceAlerts(area: Element, reply: { alerts: DeviceAlert[] }): void {
  const active = recordsOf(reply?.alerts);
  const place = document.createElement('div');
  render(
    pairs([
      { label: t('deviceAlertsTitle'), value: active.length > 0 ? String(active.length) : t('deviceAlertsNone') },
      ...active.map(({ kind, level }) => ({
        label: kind === 'low-battery' ? t('deviceAlertLowBattery') : textOf(kind),
        value: [typeof level === 'number' && percent(level), kind === 'low-battery' && t('deviceAlertLowBatteryAction')]
          .filter(Boolean)
          .join(' · '),
      })),
    ]),
    place,
  );
  area.replaceChildren(...place.childNodes);
}

/** The platform refuses a snapshot that tells nothing. */
function isEmpty({ battery, memory }: DeviceHealthSnapshot): boolean {
  // `online` and `at` are filled in regardless, so they do not count as telling something.
  return !battery && !memory;
}

function batteryText(snapshot?: DeviceHealthSnapshot): string {
  if (!snapshot?.battery) return t('deviceHealthBatteryUnknown');
  const { level, charging } = snapshot.battery;
  return `${percent(level)} · ${t(charging ? 'deviceHealthCharging' : 'deviceHealthNotCharging')}`;
}

function memoryText(snapshot?: DeviceHealthSnapshot): string {
  // The type check lets a use of 0 through as "0.0 MB", where a plain truth test would call it
  // unknown.
  const used = snapshot?.memory?.usedJSHeapSize;
  return typeof used === 'number' ? inMegabytes(used) : t('deviceHealthMemoryUnknown');
}

function percent(level: number): string {
  // 0.456 gives 45.6 and so "46%".
  return `${Math.round(level * 100)}%`;
}

export function inMegabytes(bytes: number): string {
  // Counts 1,048,576 bytes to the megabyte: 1,572,864 bytes read "1.5 MB".
  return `${(bytes / 1024 ** 2).toFixed(1)} MB`;
}

function numberOrNull(value: unknown): number | null {
  return typeof value === 'number' ? value : null;
}
