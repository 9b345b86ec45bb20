/*
 * Shows requests to correct a record and lets the manager approve or reject them. One recordCard
 * holds the list and the form: rows are drawn from the register's adjustments, and a new request
 * passes the field rules and then check before it is sent. Names and employee choices come from
 * the shared register source.
 */
import type { AttendanceAdjustment } from '../../../platform/endpoints/attendance';
import { choiceField, dateField, textField, typedTime, type Values } from '../../../shell/kit/form-fields';
import { t } from '../../../shell/kit/language';
import { recordCard } from '../../../shell/kit/record-card';
import type { RowButton } from '../../../shell/kit/record-list';
import { facts } from '../../../shell/kit/row-texts';
import { filledIn } from '../../../util/record';
import { oneOf } from '../../../util/text';
import { deviceDay, displayDate, exactClockTime, isClockTime } from '../../../util/time';
import { employeeField } from './employee-field';
import { nameOf, type RegisterSource } from './register';
import { timesRefusal } from './work-times';

/**
 * The keys are the values that are sent and received, the values the texts shown for them.
 */
const KINDS = { check_in: 'attRecInPh', check_out: 'attRecOutPh', absence: 'attAnAbsent' } as const;
const STATUSES = { pending: 'attAdjPending', approved: 'attAdjTagApproved', rejected: 'attAdjTagRejected' } as const;
const kinds = Object.keys(KINDS) as AttendanceAdjustment['kind'][];
const statuses = Object.keys(STATUSES) as AttendanceAdjustment['status'][];

/** What was noted wrongly, and the manager's decision on it. The platform corrects the record. */
export const corrections = (source: RegisterSource) =>
  recordCard({
    title: 'attAdjTitle',
    id: 'attAdjustments',
    source,
    list: ({ adjustments }) => adjustments,
    // Approved and rejected requests both count as done, and they get no buttons either.
    isDone: ({ status }) => status !== 'pending',
    row: (request) => ({
      title: [nameOf(source.reply, request.employeeId), displayDate(request.date)],
      details: facts(
        t(KINDS[oneOf(request.kind, kinds, 'absence')]),
        request.reason,
        t(STATUSES[oneOf(request.status, statuses, 'pending')]),
        newTimes(request),
      ),
      buttons: request.status === 'pending' ? [decision(request, true), decision(request, false)] : [],
    }),
    form: {
      // A function, so that the employees to choose from follow the reply and are not fixed when
      // the card is made.
      fields: () => fields(source),
      start: () => ({ date: deviceDay() }),
      check,
      button: 'attAdjAddBtn',
      opener: 'attAdjOpen',
      // Empty fields are left out, so an absence without times is sent with neither of them.
      save: (request) => window.BexaroPlatform?.saveAttendanceAdjustment(filledIn(request)),
    },
    texts: { empty: 'attAdjEmpty', saved: 'attAdjSent', failed: 'attFailed', loadFailed: null },
  });

/** Often only one of the two was wrong. */
function newTimes({ newCheckIn, newCheckOut }: AttendanceAdjustment): string {
  // Two times give "08:00 — 16:00"; a single one stands without the dash.
  return [newCheckIn, newCheckOut].filter(Boolean).join(' — ');
}

/**
 * Both buttons of a row come from here; the status in sets must match what the sent decision leads
 * to.
 */
function decision({ id }: AttendanceAdjustment, approve: boolean): RowButton {
  return {
    label: approve ? 'attAdjApprove' : 'attAdjReject',
    done: approve ? 'attAdjApproved' : 'attAdjRejected',
    sets: { status: approve ? 'approved' : 'rejected' },
    send: () => window.BexaroPlatform?.decideAttendanceAdjustment(id, approve),
  };
}

function fields(source: RegisterSource) {
  // A missing reason is told before a wrong time.
  const anyText = { read: (typed: string) => exactClockTime(typed) ?? typed };
  // For the two times anyText is spread last and so replaces the reading of typedTime: 24:00
  // passes through as typed, and check refuses it afterwards.
  return {
    employeeId: employeeField(source),
    date: dateField('attRecDatePh', { required: true, wrong: 'attRecBadDate' }),
    kind: choiceField('assetsTypeLabel', KINDS),
    newCheckIn: { ...typedTime('attRecInPh', { wrong: 'attRecBadTime' }), ...anyText },
    newCheckOut: { ...typedTime('attRecOutPh', { wrong: 'attRecBadTime' }), ...anyText },
    reason: textField('attAdjReasonPh', { required: true, maxLength: 500, wide: true }),
  };
}

/**
 * Returns undefined when the request may be sent, otherwise the refused field. Malformed times are
 * caught first, so timesRefusal only gets clock times or empty ones.
 */
function check({ kind, newCheckIn, newCheckOut }: Values<ReturnType<typeof fields>>) {
  if (newCheckIn && !isClockTime(newCheckIn)) return { refused: 'newCheckIn' as const };
  if (newCheckOut && !isClockTime(newCheckOut)) return { refused: 'newCheckOut' as const };
  // An absence is complete without times; if one was typed, it is checked like the other kinds.
  if (kind === 'absence' && !newCheckIn && !newCheckOut) return undefined;
  const refusal = timesRefusal({ checkIn: newCheckIn, checkOut: newCheckOut });
  // timesRefusal speaks of checkIn and checkOut, so the name is changed to this form's field and
  // the rest of the refusal is kept.
  return (
    refusal && {
      ...refusal,
      refused: refusal.refused === 'checkIn' ? ('newCheckIn' as const) : ('newCheckOut' as const),
    }
  );
}
