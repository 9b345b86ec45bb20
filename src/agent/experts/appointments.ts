import { html, nothing } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import type { ExpertAppointment } from '../../platform/endpoints/experts';
import { act } from '../../shell/kit/account/act';
import { unlessMade } from '../../shell/kit/account/lost-answer';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { busy } from '../../shell/kit/busy';
import { cardSection } from '../../shell/kit/card-section';
import { isTechErrText, readableReason } from '../../shell/kit/failure-text';
import { type FormAnswer, formCard } from '../../shell/kit/form-card';
import { label } from '../../shell/kit/label';
import { t } from '../../shell/kit/language';
import { leftTyped } from '../../shell/kit/left-typed';
import { lookUp } from '../../shell/kit/look-up';
import { emptyNote, listRow, rowButton, rowList } from '../../shell/kit/rows';
import { signInNote } from '../../shell/kit/sign-in-door';
import type { TextKey } from '../../shell/strings';
import { isGuest } from '../../store/roles';
import { failureText } from '../ask-platform';
import { EXPERTS } from './roster';
import { redrawExperts } from './runs';

const STATUSES: Record<string, TextKey> = {
  pending: 'expAppointPending',
  approved: 'expAppointApproved',
  rejected: 'expAppointRejected',
  expired: 'expAppointExpired',
  cancelled: 'expAppointCancelled',
  failed: 'expAppointFailedStatus',
};

const cancelling = busy(redrawExperts);
const appointments = remoteSource(() => window.BexaroPlatform?.fetchExpertAppointments(), redrawExperts);

const form = formCard({
  ids: { form: 'expertAppoint', send: 'expertAppointSend', status: 'expertAppointStatus' },
  texts: { send: 'expAppointBtn', sending: 'intChecking' },
  fields: () => [
    {
      id: 'expertAppointExpert',
      name: 'expertId',
      label: t('expCardExpert'),
      options: EXPERTS.map(({ id, name }) => ({ value: id, label: name })),
    },
    { id: 'expertAppointTask', name: 'task', label: t('expAppointTaskPh'), type: 'long' },
  ],
  send(typed) {
    const sending = appoint(typed);
    written.leavesWith(sending);
    return sending;
  },
  redraw: redrawExperts,
});

const written = leftTyped('expertAppointment');

/** Since they were read, they may have been decided at the approvals desk. */
export function forgetAppointments(): void {
  appointments.forget();
  form.forget();
}

/** Gives an expert a task on the platform, which asks for an approval first. The app itself starts nothing. */
export function appointmentCard() {
  if (isGuest()) {
    return cardSection({ title: 'expAppointTitle' }, signInNote('expAppointGuest'));
  }
  return cardSection(
    { title: 'expAppointTitle' },
    html`<p class="meta">${t('expAppointHint')}</p>
      <div @input=${written.note} ${ref(written.hold)}>${form.view()}</div>
      <h3>${t('expAppointListTitle')}</h3>
      ${lookUp({
        button: 'expAppointListBtn',
        source: appointments,
        failed: 'expAppointLoadFailed',
        failsInPlace: true,
        result: ({ appointments: rows = [] }) => (rows.length ? rowList(rows, row) : emptyNote(t('expAppointEmpty'))),
      })}`,
  );
}

function row({ id, expertName, expertId, task, status, approvalId }: ExpertAppointment) {
  const cancel = () =>
    act(cancelling, {
      key: id,
      send: () => window.BexaroPlatform?.cancelExpertAppointment(id),
      done: 'expAppointCancelled',
      failed: 'expAppointCancelFailed',
      after: appointments.reload,
      onAccount: {
        read: appointments.reload,
        wasMade: () => appointments.reply !== undefined && statusNow() !== 'pending',
        now: () => {
          const now = statusNow();
          return now && now !== status ? t('changedBefore', { name: task, now: label(STATUSES, now) }) : undefined;
        },
      },
    });
  const statusNow = () => appointments.reply?.appointments.find((one) => one.id === id)?.status;
  const title = [expertName || expertId, task];
  return listRow({
    title,
    details: [label(STATUSES, status), approvalId && `#${approvalId}`].filter(Boolean).join(' '),
    controls:
      status === 'pending'
        ? rowButton(t('expAppointCancel'), () => void cancel(), { running: cancelling.isRunning(id), of: title })
        : nothing,
  });
}

async function appoint(typed: FormData): Promise<FormAnswer> {
  const task = String(typed.get('task')).trim();
  if (task.length < 3) return { ok: false, field: 'task', text: () => t('expAppointTaskEmpty') };
  const expertId = String(typed.get('expertId'));
  try {
    const reply = await appointOnce(expertId, task);
    emptyTask(task);
    void appointments.reload();
    const id = reply?.appointment?.approvalId;
    return { ok: true, text: () => [t('expAppointSent'), id && `#${id}`].filter(Boolean).join(' ') };
  } catch (error) {
    const why = failureText(error);
    const isPlain = /[\u0600-\u06ff]/.test(why) && !isTechErrText(why);
    return {
      ok: false,
      text: () => (isPlain ? `${t('expAppointFailed')} — ${readableReason(why)}` : t('expAppointFailed')),
    };
  }
}

/** The phone may have ended the app before the answer came: a task that waits for approval already says it all. */
async function appointOnce(expertId: string, task: string) {
  const waiting = async () => {
    const known = await window.BexaroPlatform?.fetchExpertAppointments();
    return known?.appointments.find(
      (one) => one.status === 'pending' && one.expertId === expertId && one.task === task,
    );
  };
  const appointment = await waiting();
  if (appointment) return { appointment };
  const request = window.BexaroPlatform?.createExpertAppointment(expertId, task);
  if (!request) throw new Error('No platform client');
  return unlessMade(request, async () => (await waiting()) !== undefined);
}

/** What was typed since then is another task. */
function emptyTask(sent: string): void {
  const area = document.getElementById('expertAppointTask') as HTMLTextAreaElement | null;
  if (area?.value.trim() === sent) area.value = '';
  if (written.text('task').trim() === sent) written.drop();
}
