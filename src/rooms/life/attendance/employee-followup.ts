/*
 * Looks up one employee's recent attendance on request and shows it under the form that asked. The
 * form passes the chosen id to read, read fetches the follow-up, and findings holds the result
 * until another look-up or forget.
 */
import type { AttendanceFollowup } from '../../../platform/endpoints/attendance';
import { soundReply } from '../../../shell/kit/account/remote-source';
import { cardSection } from '../../../shell/kit/card-section';
import { entryForm } from '../../../shell/kit/entry-form';
import { findings } from '../../../shell/kit/findings';
import { t } from '../../../shell/kit/language';
import { mixedText } from '../../../shell/kit/mixed-text';
import { emptyNote } from '../../../shell/kit/rows';
import { recordsOf } from '../../../util/record';
import { displayDate } from '../../../util/time';
import { warnings } from './analytics';
import { employeeField } from './employee-field';
import { compliance, count, figureLine, line } from './figures';
import type { RegisterSource } from './register';
import { withTimes } from './work-times';

/** One employee's last weeks. */
export function employeeFollowup(source: RegisterSource) {
  const { redraw } = source;
  const followup = findings(redraw);
  const form = entryForm(
    {
      // Built by a function, so the choices follow the employees in the current reply.
      fields: () => ({ employeeId: employeeField(source) }),
      keeps: ['employeeId'],
      button: 'attFollowTitle',
      opener: 'attFollowOpen',
      icon: 'search',
      save: ({ employeeId }) => followup.find(() => read(employeeId)),
    },
    { texts: { failed: 'attFailed' }, redraw },
  );
  // The room calls forget when the register is read again, since the figures may no longer hold.
  return {
    forget: followup.forget,
    view: () => cardSection({ title: 'attFollowTitle' }, [form.view(), followup.view()]),
  };
}

/**
 * Gives back a function that draws the result, not the lines themselves, or null when the reply
 * holds no follow-up.
 */
async function read(employeeId: number) {
  const followup = (await soundReply(window.BexaroPlatform?.fetchAttendanceFollowup(employeeId)))?.followup;
  return followup ? () => result(followup) : null;
}

function result({ employee, totals, recentRecords, warnings: warned }: AttendanceFollowup) {
  // The date is taken out and the remaining fields go to withTimes as the times of that day.
  const days = recordsOf(recentRecords).map(({ date, ...times }) =>
    line(withTimes(mixedText(displayDate(date)), times)),
  );
  const messages = warnings(warned);
  // Missing totals are shown as 0 by count. The empty note appears only when there are neither
  // days nor warnings.
  return [
    figureLine(
      employee?.name,
      count('attPresentLine', totals?.presentDays),
      count('attLateLine', totals?.lateDays),
      count('attAbsentLine', totals?.absentDays),
      compliance(totals?.compliance),
    ),
    days,
    messages,
    days.length || messages.length ? [] : emptyNote(t('attFollowEmpty')),
  ];
}
