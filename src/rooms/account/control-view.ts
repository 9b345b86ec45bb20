/*
 * Shows which rights the assistant has on the account, which requests wait or were decided, which
 * sign-in accounts are linked and what runs by standing consent. Two replies are read together:
 * the control view, without which there is nothing to draw, and the sign-in configuration, which
 * may be missing. `groups` turns them into rows of a label and a value, and `group` draws those
 * under a heading.
 */
import { html, nothing } from 'lit-html';
import type { ControlledRequest, ControlViewReply } from '../../platform/endpoints/account';
import type { AuthConfigResponse } from '../../platform/endpoints/connections';
import { soundReply } from '../../shell/kit/account/remote-source';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { remoteView } from '../../shell/kit/remote-view';
import { listRow, rowList, type Title } from '../../shell/kit/rows';
import { redrawScreen, showScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { isNumber } from '../../util/number';
import { recordsOf } from '../../util/record';

const STATUSES = new Map<string, TextKey>([
  ['pending', 'controlPending'],
  ['approved', 'controlApproved'],
  ['rejected', 'controlRejected'],
  ['expired', 'controlExpired'],
  ['executed', 'controlExecuted'],
  ['failed', 'controlFailed'],
]);
const PROVIDERS = ['google', 'facebook', 'github'] as const;
/**
 * Limits the recent requests only; waiting ones are all listed. With 2 waiting and 8 recent the
 * group has the count, 2 and 5 rows, 8 in all.
 */
const RECENT_SHOWN = 5;

interface Answers {
  view: ControlViewReply;
  /** Which ways to sign in the platform offers; null when it did not tell. */
  config: AuthConfigResponse | null;
}

const view = remoteView<Answers>({
  read: async () => {
    // Started before the other read is awaited, so the two run side by side. The `catch` is
    // attached at once: a failure here costs only the details on providers that are not linked,
    // not the whole card.
    const config = Promise.resolve(window.BexaroPlatform?.authConfig()).catch(() => null);
    const reply = await soundReply(window.BexaroPlatform?.fetchControlView());
    // An empty reply is passed on as it is, without waiting for the configuration.
    return reply && { view: reply, config: (await config) ?? null };
  },
  content: groups,
  guestNote: 'controlViewGuest',
  nearSignIn: true,
  failed: 'controlViewError',
  loading: 'controlViewLoading',
  redraw: redrawScreen,
});

/** What the assistant may do on the account, and where the user's consent stands. Nothing here changes anything. */
export const controlView = {
  load: view.load,
  view: () =>
    cardSection(
      { title: 'controlViewSection', sub: 'controlViewSub' },
      html`<div id="controlView" class="stack">${view.view()}</div>`,
    ),
};

type Row = [label: Title, value: string];

function groups({ view: { canWrite, canApprove, approvals, linkedAccounts, autoPrefs, neverAuto }, config }: Answers) {
  const waiting = recordsOf(approvals?.pending);
  const recent = recordsOf(approvals?.recent);
  // The platform's own count goes before the length of the list, which may hold fewer. A count of
  // 12 with 10 listed shows 12; without a count it shows 10.
  const pending = isNumber(approvals?.counts?.pending) ? approvals.counts.pending : waiting.length;
  const linked = recordsOf(linkedAccounts);
  // Falls back from the label to the action and then to an empty text, so an incomplete entry
  // still gives a row.
  const named = (list: unknown, value: TextKey): Row[] =>
    recordsOf(list).map(({ label, action }) => [String(label || action || ''), t(value)]);
  return html`
    ${
      pending > 0
        ? html`<div class="note warn way-on">
            <p>${t('controlPendingAlert', { n: pending })}</p>
            <button class="btn main" @click=${() => showScreen('approvals', { id: 'platform' })}>${t('approvals')}</button>
          </div>`
        : nothing
    }
    ${group('controlRole', [
      [t('controlWrite'), t(canWrite ? 'controlGranted' : 'controlNotGranted')],
      [t('controlDecideApprovals'), t(canApprove ? 'controlGranted' : 'controlNotGranted')],
    ])}
    ${group('controlApprovals', [
      [t('controlPendingCount'), String(pending)],
      ...[...waiting, ...recent.slice(0, RECENT_SHOWN)].map(requestRow),
    ])}
    ${group(
      'controlLinked',
      PROVIDERS.map((provider) => linkRow(provider, linked, config)),
    )}
    ${group('controlAuto', [...named(autoPrefs, 'apprApproveAlways'), ...named(neverAuto, 'controlNeverAuto')])}`;
}

/**
 * The heading stays even without rows, with a note that there are none.
 */
function group(title: TextKey, rows: Row[]) {
  return html`<section>
    <h3>${t(title)}</h3>
    ${
      rows.length > 0
        ? rowList(rows, ([title, details]) => listRow({ title, details }))
        : html`<p class="meta">${t('controlNone')}</p>`
    }
  </section>`;
}

function requestRow({ title, action, status }: ControlledRequest): Row {
  // A status that the table doesn't know is shown as the platform sent it, and a missing one as an
  // empty text.
  const label = STATUSES.get(status);
  return [title || action || '', label ? t(label) : (status ?? '')];
}

function linkRow(
  provider: (typeof PROVIDERS)[number],
  accounts: ControlViewReply['linkedAccounts'],
  config: AuthConfigResponse | null,
): Row {
  // If a provider is linked more than once, the last entry in the list is the one shown.
  const linked = accounts.findLast((account) => account.provider === provider);
  if (linked) {
    const who = linked.email || linked.name;
    return [[provider, who ?? ''], t(linked.isPrimary ? 'controlPrimary' : 'controlLinkedYes')];
  }
  // Google is answered before the configuration is looked at, so it never reads as unknown or not
  // enabled.
  if (provider === 'google') return [provider, t('controlNotLinked')];
  // No configuration means that nothing was learned, which is kept apart from a provider that the
  // platform has not enabled.
  if (!config) return [provider, t('controlUnknown')];
  return [provider, t(config[provider] ? 'controlEnabled' : 'controlNotEnabled')];
}
