/*
 * Keeps the state of one activity log and turns it into lit-html templates; where they are drawn
 * is left to the caller. A load or a tap changes the state and calls `redraw`, which is the
 * caller's cue to draw `view()` again. Replies may come in any order, so a load checks after its
 * wait that it is still the newest and the account is the same. A good reply is saved under its
 * filter, and a failed load falls back on that copy.
 */
import { html, nothing } from 'lit-html';
import type {
  ActivityLog,
  ActivityLogDetail,
  ActivityLogFilter,
  ActivityLogItem,
} from '../../platform/endpoints/activity';
import { comesBack } from '../../shell/kit/account/opening-reads';
import { type IconName, icon } from '../../shell/kit/icon';
import { mixedText } from '../../shell/kit/mixed-text';
import { loadingSign } from '../../shell/kit/remote-view';
import { facts } from '../../shell/kit/row-texts';
import { emptyNote, rowList, wayOn } from '../../shell/kit/rows';
import { signInNote } from '../../shell/kit/sign-in-door';
import type { TextKey } from '../../shell/strings';
import { accountMark } from '../../store/account';
import { latest } from '../../util/async';
import { oneOf } from '../../util/text';
import { formatDurationMs, formatTimeAr, groupItemsByDay } from './days';
import { loadCache, saveCache } from './saved-copy';

/** What the log needs of the app around it. */
export interface ActivityLogHost {
  t: (key: TextKey) => string;
  isGuest: boolean;
  fetchLog: (filter: ActivityLogFilter, tzOffsetMin: number) => Promise<ActivityLog>;
  /**
   * Null stands for a task without details; it is shown like one whose groups are empty.
   */
  fetchItem: (id: string) => Promise<ActivityLogDetail | null>;
}

const FILTERS = {
  today: 'actLogFilterToday',
  yesterday: 'actLogFilterYesterday',
  twoDays: 'actLogFilterTwoDays',
  all: 'actLogFilterAll',
} as const satisfies Record<ActivityLogFilter, TextKey>;

const names = Object.keys(FILTERS) as ActivityLogFilter[];

/**
 * A status that is not a key here is drawn as PARTIAL.
 */
const STATUSES: Partial<Record<string, [sign: IconName, look: string, text: TextKey]>> = {
  done: ['done', 'good', 'actLogDone'],
  failed: ['failed', 'bad', 'actLogFailed'],
  pending: ['log', 'warn', 'actLogPending'],
  running: ['cycle', 'warn', 'actLogRunning'],
};
const PARTIAL = ['less', 'warn', 'actLogPartial'] as const;

/** What the assistant has done for an account, day by day, with the commands inside each task. */
export function activityLog({ t, isGuest, fetchLog, fetchItem }: ActivityLogHost, redraw: () => void) {
  // The browser counts minutes behind UTC, so the sign is turned: a clock three hours east reports
  // -180 and gives 180 here.
  const tzOffsetMin = -new Date().getTimezoneOffset();
  const request = latest();
  let filter: ActivityLogFilter = 'all';
  let items: ActivityLogItem[] = [];
  // A failed load can still have items, namely those of the saved copy.
  let state: 'loading' | 'loaded' | 'failed' = 'loading';
  /** The open tasks; one without commands yet is still being read. */
  let open = new Map<string, ActivityLogDetail | undefined>();

  async function load(): Promise<void> {
    if (isGuest) return;
    // Both checks and the filter are taken before the wait, since a tap or a change of account
    // during it alters what the reply belongs to.
    const isNewest = request();
    const sameAccount = accountMark();
    const asked = filter;
    // Who comes back goes on reading until there is something newer.
    const staysOnView = comesBack() && state === 'loaded';
    if (!staysOnView) state = 'loading';
    redraw();
    const reply = await fetchLog(asked, tzOffsetMin).catch(() => undefined);
    // Whatever comes later belongs to no list that is shown.
    if (!isNewest() || !sameAccount()) return;
    // A failed refresh leaves the list on view as it was, without a failure note.
    if (staysOnView && !reply) return;
    // A new map, not a cleared one: a detail still being read keeps writing into the old map and
    // cannot reach the new list.
    if (!staysOnView) open = new Map();
    state = reply ? 'loaded' : 'failed';
    // A reply whose items are no array counts as an empty list. Without a reply the saved copy of
    // the same filter is used, if there is one.
    items = reply ? (Array.isArray(reply.items) ? reply.items : []) : (loadCache(asked) ?? []);
    // Saved only after a reply, so a failure never overwrites the last good copy.
    if (reply) saveCache(asked, items);
    redraw();
  }

  function setFilter(next: unknown): void {
    // Callers outside may pass anything; an unknown name leaves the filter as it is.
    const known = oneOf(next, names, undefined);
    if (!known || isGuest) return;
    filter = known;
    void load();
  }

  async function toggle(id: string): Promise<void> {
    // `delete` returns true only if the task was open, so one call both tests and closes it.
    if (open.delete(id)) {
      redraw();
      return;
    }
    // `set` returns the map itself, which ties this reading to the list it began in even if a load
    // replaces `open` meanwhile.
    const tasks = open.set(id, undefined);
    redraw();
    // A failure and a missing task both become a detail without groups, so the row stays open with
    // a note in it.
    const detail = (await fetchItem(id).catch(() => null)) ?? { groups: [] };
    // The task was closed during the wait; setting it now would open it again.
    if (!tasks.has(id)) return;
    tasks.set(id, detail);
    redraw();
  }

  function view() {
    if (isGuest) return signInNote('actLogGuest');
    return html`
      <div class="chips">${names.map(
        (name) => html`<button
          class="chip ${name === filter ? 'active' : ''}"
          aria-pressed=${String(name === filter)}
          @click=${() => setFilter(name)}
        >${t(FILTERS[name])}</button>`,
      )}</div>
      ${state === 'loading' ? html`<p class="meta">${t('actLogLoading')}</p>${loadingSign()}` : list()}`;
  }

  function list() {
    // The retry page is only for a failure with nothing saved. With a copy the list is drawn
    // below, between a note and a retry button.
    if (state === 'failed' && !items.length) return wayOn(t('actLogLoadFailed'), t('actLogRetry'), load);
    if (!items.length) return emptyNote(t('actLogEmpty'));
    return html`
      ${state === 'failed' ? html`<p class="note">${t('actLogCached')}</p>` : nothing}
      ${groupItemsByDay(items, undefined, tzOffsetMin).map(
        ({ label, items }) => html`<h2>${mixedText(label)}</h2>${rowList(items, task)}`,
      )}
      ${state === 'failed' ? html`<button class="btn" @click=${load}>${t('actLogRetry')}</button>` : nothing}`;
  }

  function task({ id, title, description, status, source, createdAt, durationMs }: ActivityLogItem) {
    const [sign, look, text] = STATUSES[status] ?? PARTIAL;
    // The platform as source comes first; otherwise a title with the Arabic or English word for
    // search decides, in upper or lower case.
    const kind = source === 'platform' ? 'platform' : /بحث|search/i.test(title) ? 'search' : 'chat';
    const details = [
      formatTimeAr(createdAt),
      durationMs ? formatDurationMs(durationMs) : '',
      t(text),
      source === 'platform' && t('actLogSourcePlatform'),
    ];
    const isOpen = open.has(id);
    return html`<button class="row list-row" aria-expanded=${String(isOpen)} @click=${() => toggle(id)}>
        <span class="act-kind" data-kind=${kind}>${icon(KIND_ICONS[kind])}</span>
        <span class="grow lr-t">
          <b>${mixedText(title)}</b>
          ${description ? html`<span class="meta sub">${mixedText(description)}</span>` : nothing}
          <span class="meta sub">${facts(...details)}</span>
        </span>
        ${icon(sign, `status ${look}`)}
      </button>
      ${isOpen ? html`<div class="act-commands">${commands(open.get(id))}</div>` : nothing}`;
  }

  function commands(detail: ActivityLogDetail | undefined) {
    // A task still being read has no detail yet and gets this note as well.
    if (!detail?.groups?.length) return html`<p class="meta">${t('actLogNoCommands')}</p>`;
    // Two keys have translated headings; any other group shows its own label, or its key when the
    // label is empty.
    return detail.groups.map(
      ({ key, label, commands = [] }) => html`
        <h3>${key === 'MAIN' ? t('actLogGroupMain') : key === 'SUBAGENT' ? t('actLogGroupSub') : mixedText(label || key)}</h3>
        ${commands.map(
          ({ ok, label, detail, duration, durationMs }) => html`<div class="act-command">
            ${icon(ok ? 'done' : 'failed', ok ? 'done' : 'failed')}
            <span class="grow"><b>${mixedText(label)}</b>${detail ? html`<span class="meta">${mixedText(detail)}</span>` : nothing}</span>
            <span class="meta">${duration || formatDurationMs(durationMs)}</span>
          </div>`,
        )}`,
    );
  }

  return { view, load, setFilter };
}

/**
 * Read only when a row is drawn, by which time the module has run to its end.
 */
const KIND_ICONS = { platform: 'doneByPlatform', search: 'search', chat: 'answered' } satisfies Record<
  string,
  IconName
>;
