import { html } from 'lit-html';
import type { DeferredNotification } from '../../../platform/endpoints/quiet';
import { act, KnownFailure } from '../../../shell/kit/account/act';
import { listReply, remoteSource } from '../../../shell/kit/account/remote-source';
import { unlessGone } from '../../../shell/kit/account/unless-gone';
import { busy } from '../../../shell/kit/busy';
import { cardSection } from '../../../shell/kit/card-section';
import { infoModal } from '../../../shell/kit/dialogs';
import { field } from '../../../shell/kit/field';
import { t } from '../../../shell/kit/language';
import { mixedLines } from '../../../shell/kit/mixed-text';
import { recordList } from '../../../shell/kit/record-list';
import { facts } from '../../../shell/kit/row-texts';
import { digestLine, loadQuiet, quietMode, quietToggle } from '../../../shell/quiet-mode';
import { redrawScreen } from '../../../shell/screens';
import { onAccountChange } from '../../../store/account';
import { isGuest } from '../../../store/roles';
import { clockTime, deviceDay } from '../../../util/time';

const deferred = remoteSource(
  () => listReply(window.BexaroPlatform?.fetchDeferredNotifications(), 'deferred'),
  redrawScreen,
);
const toggle = quietToggle({ id: 'quietToggle', end: chosenEnd, reload: load });
const changing = busy(redrawScreen);
/** The end that somebody has chosen, until the account has it. */
let chosen: string | undefined;

/** Quiet until a chosen time, and what was put off meanwhile. */
export const quietSection = {
  load,
  view: () =>
    cardSection(
      { title: 'quietTitle', sub: 'quietSub', notes: ['quietUrgentNote'] },
      html`
        ${toggle()}
        <div @change=${choose}>
          ${field({ id: 'quietUntil', name: 'until', label: t('quietUntil'), type: 'moment', shown: storedEnd() })}
        </div>
        ${digestLine()}
        <h3>${t('quietDeferredTitle')}</h3>
        ${isGuest() ? '' : list.view()}`,
    ),
};

onAccountChange(() => {
  chosen = undefined;
  const input = endField();
  if (input) input.value = '';
});

async function load(): Promise<void> {
  if (!isGuest()) await Promise.all([loadQuiet(), deferred.load()]);
}

const list = recordList({
  id: 'quietDeferred',
  source: deferred,
  list: (reply) => reply.deferred,
  row: ({ id, title, kind, body }: DeferredNotification) => ({
    title,
    details: facts(kind, body),
    buttons: [
      {
        label: 'quietShowNow',
        send() {
          // The account gives it out without its text, and then lists it no more.
          infoModal(title, body && mixedLines(body));
          return unlessGone(window.BexaroPlatform?.deliverDeferredNotification(id));
        },
      },
    ],
  }),
  reload: load,
  texts: { failed: 'quietLoadFailed', loadFailed: null },
});

/** While quiet mode is on, the field holds the end that the account has. Any other text there is the user's. */
function storedEnd(): string | undefined {
  const { enabled, until } = quietMode.reply ?? {};
  if (!enabled || until === undefined) return undefined;
  const at = Date.parse(until ?? '');
  const stored = Number.isNaN(at) ? '' : `${deviceDay(at)}T${clockTime(at)}`;
  if (chosen === stored) chosen = undefined;
  return chosen === undefined ? stored : undefined;
}

function choose({ target }: Event): void {
  const { value, validity } = target as HTMLInputElement;
  // Half of a time is none yet.
  if (validity.badInput) return;
  chosen = value;
  void sendEnd();
}

/** Who chooses an end while quiet mode is on means it too. */
async function sendEnd(): Promise<void> {
  const next = chosen;
  if (next === undefined || !quietMode.reply?.enabled || changing.isRunning()) return;
  const isTaken = await act(changing, {
    send: () => window.BexaroPlatform?.saveQuietPrefs({ enabled: true, until: null, ...endAt(next) }),
    done: 'quietSaved',
    failed: 'quietLoadFailed',
    after: load,
    onAccount: { read: load, wasMade: () => storedEnd() !== undefined },
  });
  if (chosen !== next) await sendEnd();
  else if (!isTaken) {
    chosen = undefined;
    redrawScreen();
  }
}

function chosenEnd(): { until?: string } {
  const end = endField()?.value ?? '';
  // The one of last time, which nobody has chosen anew.
  return chosen === undefined && hasPassed(end) ? {} : endAt(end);
}

/** The field shows the phone's own clock; the account keeps the moment. */
function endAt(value: string): { until?: string } {
  if (hasPassed(value)) throw new KnownFailure('quietUntilPast');
  return value ? { until: new Date(value).toISOString() } : {};
}

function hasPassed(value: string): boolean {
  return Date.parse(value) <= Date.now();
}

function endField(): HTMLInputElement | null {
  return document.querySelector('#quietUntil');
}
