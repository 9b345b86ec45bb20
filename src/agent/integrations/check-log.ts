/*
 * Keeps the failures of each service on the device, flat in memory and grouped by service in
 * storage. `logError` puts a new entry in front and trims that service's share, and `getLog` reads
 * back only what belongs to the current account.
 */
import { deviceList } from '../../store/device-list';
import { owned } from '../../store/owner';
import { defineBareRecord } from '../../store/records/define';
import { text } from '../../store/records/fields';
import { isRecord, recordsOf } from '../../util/record';
import { nowIso } from '../../util/time';

/** How many failures are kept of each service. */
const MAX_LOG = 20;

const anyText = text(Number.POSITIVE_INFINITY);
const logEntry = defineBareRecord({ service: anyText, at: anyText, action: anyText, message: anyText });
type LogEntry = ReturnType<typeof logEntry>;

/** What went wrong with the services on this device, the newest first; stored as a list for each service. */
const log = deviceList('bexaro.vorla.integrations.v1', logEntry, {
  // The service's name is the key in storage, so it is put back into each entry; `write` takes it
  // out again.
  read: (stored) =>
    Object.entries(isRecord(stored) ? stored : {}).flatMap(([service, entries]) =>
      recordsOf(entries).map((entry) => Object.assign(entry, { service })),
    ),
  write: (entries) => {
    const services = [...new Set(entries.map(({ service }) => service))];
    return Object.fromEntries(
      services.map((name) => [
        name,
        entries.filter(({ service }) => service === name).map(({ service: _, ...entry }) => entry),
      ]),
    );
  },
});

export function getLog(serviceId: string): LogEntry[] {
  return log.own().filter(({ service }) => service === serviceId);
}

export function logError(service: string, action: string, message: string): void {
  const entry = owned(logEntry({ service, at: nowIso(), action, message }));
  // The limit holds for one service at a time: with 20 entries kept, a new one drops that
  // service's oldest, while the others follow untouched.
  log.replace((all) => {
    const [same, others] = [all.filter((one) => one.service === service), all.filter((one) => one.service !== service)];
    return [entry, ...same].slice(0, MAX_LOG).concat(others);
  });
}
