/*
 * Connects the activity log to the app's own screen and publishes it on `window` for use in any
 * element. Either way a log is created, drawn and loaded, and its redraw callback first checks
 * that it is still the current one for its place. A late reply to a replaced log therefore draws
 * nothing.
 */
import { html, render } from 'lit-html';
import { noteRead } from '../../shell/kit/account/opening-reads';
import { t } from '../../shell/kit/language';
import { redrawScreen, screens } from '../../shell/screens';
import { isGuest } from '../../store/roles';
import { type ActivityLogHost, activityLog } from './activity-log';
import { arabicDayLabel, dayBucket, formatDurationMs, formatTimeAr, groupItemsByDay, toArabicDigits } from './days';
import { cacheKey, loadCache, saveCache } from './saved-copy';

/** The log on its own screen; each opening has a new one. */
let shown: ReturnType<typeof openLog> | undefined;

screens.activityLog.onOpen = () => {
  // Set before the load, whose first redraw comes at once and is dropped for a log that is not
  // `shown`.
  shown = openLog();
  noteRead(shown.load);
  void shown.load();
};
screens.activityLog.content = () => html`<div id="activityLogRoot" class="stack">${shown?.view()}</div>`;

function openLog() {
  const log = activityLog(
    {
      t,
      isGuest: isGuest(),
      fetchLog: async (filter, tzOffsetMin) =>
        needed(await window.BexaroPlatform?.fetchActivityLog(filter, tzOffsetMin)),
      fetchItem: async (id) => (await window.BexaroPlatform?.fetchActivityLogItem(id)) ?? null,
    },
    () => log === shown && redrawScreen(),
  );
  return log;
}

function needed<Value>(value: Value | undefined): Value {
  // Without a client the optional call gives undefined; throwing makes the log treat it as a
  // failed load and use its saved copy.
  if (value === undefined) throw new Error('No platform client');
  return value;
}

/** The newest drawing of each place: what an older one still waits for draws nothing there. */
const drawings = new WeakMap<HTMLElement, object>();

export const published = {
  /** Draws the log into any place of the page. */
  render(root: HTMLElement, host: ActivityLogHost) {
    const log = activityLog(host, () => drawings.get(root) === log && render(log.view(), root));
    // Registered before the load, since the callback compares against this entry.
    drawings.set(root, log);
    // Drawn here as well because a guest's load returns without a redraw.
    render(log.view(), root);
    void log.load();
    return { refresh: log.load, setFilter: log.setFilter };
  },
  dayBucket,
  arabicDayLabel,
  groupItemsByDay,
  formatDurationMs,
  formatTimeAr,
  toArabicDigits,
  cacheKey,
  saveCache,
  loadCache,
};

window.BexaroActivityLog = published;
