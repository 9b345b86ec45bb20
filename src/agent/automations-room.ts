import { html, nothing } from 'lit-html';
import { act, causeKnown, KnownFailure } from '../shell/kit/account/act';
import { arrangedRows } from '../shell/kit/arranged-rows';
import type { Left } from '../shell/kit/arrangement';
import { busy } from '../shell/kit/busy';
import { byAmman } from '../shell/kit/by-amman';
import { confirmDialog } from '../shell/kit/dialogs';
import { entryForm } from '../shell/kit/entry-form';
import { readableReason } from '../shell/kit/failure-text';
import { choiceField, patternField, textField } from '../shell/kit/form-fields';
import { t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import { emptyList, failureNote } from '../shell/kit/remote-view';
import { dashed } from '../shell/kit/row-texts';
import { deleteButton, listRow, rowButton } from '../shell/kit/rows';
import { toast } from '../shell/kit/toast';
import { rooms } from '../shell/rooms';
import { redrawScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import type { Automation, AutomationRun } from '../store/app-state';
import { AUTOMATION_TIME_RE, automationNextRunAt, automationRunStatus } from '../store/automation-schedule';
import { isGuest } from '../store/roles';
import { NOTE_LENGTH } from '../store/stored/automations';
import { isText } from '../util/text';
import { ammanClock, ammanDay, ammanMoment, displayAmmanMoment } from '../util/time';
import {
  AUTOMATION_ACTION_KEYS,
  automationCreatedText,
  automationDisplayName,
  automationLabel,
} from './automation-texts';
import { addAutomation, automations, deleteAutomation, isResting, isToCome, moveToAccount, rowOf } from './automations';

const RUNS_SHOWN = 3;

const STATUSES = {
  due: 'automationRunDue',
  done: 'automationRunDone',
  missed: 'automationRunMissed',
  pending: 'automationRunPending',
} as const satisfies Record<string, TextKey>;

const deleting = busy(redrawScreen);
const moving = busy(redrawScreen);
const list = arrangedRows<Automation>(redrawScreen, { isOver: hasRun, isRead: automations.isKnown, keyOf: rowOf });

/** What the app does by itself, with how it went the last times. */
rooms.automations.onOpen = automations.pullOnce;
rooms.automations.content = () => {
  const entries = automations.entries();
  return html`
    <p class="note">${t('automationsIntro')} ${t('automationServerAsleep')}</p>
    ${isGuest() ? html`<p class="note">${t('automationsGuestNote')}</p>` : nothing}
    <div id="automationsList" class="stack">${list.view(entries, row, emptyList(automations, t('automationEmpty'), 'automationLoadFailed'))}</div>
    ${
      entries.length && automations.hasFailed()
        ? failureNote(t('automationLoadFailed'), { load: automations.pull, redraw: redrawScreen })
        : nothing
    }
    <section class="card" @change=${redrawScreen}>${form.view()}</section>`;
};

function row(automation: Automation, left?: Left) {
  const { id, action, kind, note, runs, lastRunAt, lastRunStatus, lastRunDetail } = automation;
  const name = automationDisplayName(automation);
  const latest = runs.slice(-RUNS_SHOWN).reverse();
  const rests = isResting(automation);
  const running = deleting.isRunning(id) || moving.isRunning(id);
  return listRow({
    icon: kind === 'once' ? 'reminder' : 'appointments',
    title: name,
    details: [
      dashed(automationLabel(action), note),
      t(rests ? 'automationRests' : STATUSES[automationRunStatus(automation)]),
      rests || isOver(automation) ? '' : `${t('automationNextRun')}: ${nextRun(automation)}`,
      html`${t('automationLastRun')}: ${lastRunStatus ? outcome(lastRunStatus) : t('automationNeverRan')}${
        lastRunAt ? html` (${mixedText(byAmman(displayAmmanMoment(lastRunAt)))})` : nothing
      }${lastRunDetail ? html` — ${mixedText(readableReason(lastRunDetail))}` : nothing}`,
      runs.length ? html`${t('automationRunLog')}: ${latest.map(runText)}` : '',
    ],
    controls: [
      rests && isToCome(automation)
        ? rowButton(t('automationMove'), () => void move(automation), { running, of: name })
        : nothing,
      deleteButton(name, () => void askToDelete(automation), running),
    ],
    isLeaving: deleting.isRunning(id),
    left,
  });
}

/** What was to run once, and did before today. */
function hasRun(automation: Automation): boolean {
  const { kind, runAt } = automation;
  return kind === 'once' && automationRunStatus(automation) === 'done' && ammanDay(Date.parse(runAt)) < ammanDay();
}

/** What was to run once has no next time any more. */
function isOver({ kind, runAt }: Automation): boolean {
  return kind === 'once' && Date.parse(runAt) <= Date.now();
}

function nextRun(automation: Automation): string {
  if (automation.kind === 'once') return byAmman(displayAmmanMoment(automation.runAt));
  return byAmman(ammanDateLabel(automationNextRunAt(automation))) || '—';
}

/** A moment of today or tomorrow, as the clocks in Amman will show it. */
export function ammanDateLabel(at: unknown): string {
  const [day, time] = ammanClock(at).split(' ');
  return time ? `${t(day === ammanDay() ? 'automationToday' : 'automationTomorrow')} ${time}` : '';
}

function runText({ at, status, detail }: AutomationRun, place: number) {
  const why = detail ? html` (${mixedText(readableReason(detail))})` : nothing;
  return html`${place > 0 ? ' · ' : ''}${mixedText(displayAmmanMoment(at))} — ${outcome(status)}${why}`;
}

function outcome(status: AutomationRun['status']): string {
  return t(status === 'ok' ? 'automationLastOk' : 'automationLastFailed');
}

async function askToDelete(automation: Automation): Promise<void> {
  if (!(await confirmDialog(t('confirmTitle'), t('automationDeleteConfirm'), t('del'), 'danger'))) return;
  list.mayLeave(automation, 'deleted');
  await act(deleting, {
    key: automation.id,
    send: () => causeKnown(deleteAutomation(automation)),
    done: 'automationDeleted',
    failed: 'automationDeleteFailed',
  });
}

function move(automation: Automation): Promise<boolean> {
  return act(moving, {
    key: automation.id,
    send: () => moveToAccount(automation),
    done: 'automationMoved',
    failed: 'automationCreateFailed',
  });
}

const CHOOSERS = {
  action: choiceField(() => `${t('automationActionReminder')} / ${t('automations')}`, AUTOMATION_ACTION_KEYS),
  kind: choiceField('automationKindLabel', { recurring: 'automationKindRecurring', once: 'automationKindOnce' }),
};
const TIME = patternField('automationTimeLabel', AUTOMATION_TIME_RE, { type: 'time', wrong: 'automationBadTime' });
const MOMENT = {
  ...patternField('automationRunAtLabel', /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}/, {
    type: 'moment',
    wrong: 'automationOnceWanted',
  }),
  wide: true,
};
const NOTE = textField('automationNoteLabel', {
  required: true,
  maxLength: NOTE_LENGTH,
  wrong: 'automationNoteRequired',
});

const form = entryForm(
  {
    button: 'automationCreate',
    fields: fieldsFor,
    start: () => ({ time: '07:00' }),
    check: ({ runAt }) => {
      if (!runAt) return undefined;
      const at = momentOf(runAt);
      if (!at) return { refused: 'runAt' };
      return Date.parse(at) > Date.now() ? undefined : { refused: 'runAt', wrong: 'automationOncePast' };
    },
    keeps: ['action', 'kind', 'time', 'runAt'],
    async save({ action, kind, time = '', runAt = '', note = '' }) {
      const made = await addAutomation({ action, kind, time, runAt: momentOf(runAt) ?? '', note });
      if (isText(made)) throw new KnownFailure(made);
      toast(automationCreatedText(made));
    },
  },
  { texts: { failed: 'automationCreateFailed' }, redraw: redrawScreen },
);

/** The choosers, and what they call for. */
function fieldsFor(): typeof CHOOSERS & { time?: typeof TIME; runAt?: typeof MOMENT; note?: typeof NOTE } {
  return {
    ...CHOOSERS,
    ...(chosen('kind') === 'once' ? { runAt: MOMENT } : { time: TIME }),
    ...(chosen('action') === 'chat_reminder' && { note: NOTE }),
  };
}

function chosen(name: keyof typeof CHOOSERS): string | undefined {
  const chooser = document.querySelector<HTMLSelectElement>(`#automationCreateForm select[name=${name}]`);
  return chooser?.value;
}

/** The fields hold what the clocks in Amman show, wherever the device is. */
function momentOf(typed: string): string | undefined {
  return ammanMoment(typed.slice(0, 10), typed.slice(11, 16));
}
