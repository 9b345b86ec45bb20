import { html, nothing } from 'lit-html';
import type { AttendancePolicy } from '../../../platform/endpoints/attendance';
import { withSecondTry } from '../../../shell/kit/account/lost-answer';
import { typedOnNewest } from '../../../shell/kit/account/typed-on-newest';
import { cardSection } from '../../../shell/kit/card-section';
import { entryForm } from '../../../shell/kit/entry-form';
import { longField, looseAmount, typedTime, upTo } from '../../../shell/kit/form-fields';
import { t } from '../../../shell/kit/language';
import { mixedLines } from '../../../shell/kit/mixed-text';
import { facts } from '../../../shell/kit/row-texts';
import { filledIn } from '../../../util/record';
import { line } from './figures';
import type { RegisterSource } from './register';

const MOST_GRACE = 120;

/** The hours that the register is measured by. */
export function workPolicy(source: RegisterSource) {
  const fields = {
    workStart: typedTime('attPolicyStartPh', { wrong: 'attRecBadTime' }),
    workEnd: typedTime('attPolicyEndPh', { wrong: 'attRecBadTime' }),
    graceMinutes: looseAmount('attPolicyGracePh', { wrong: 'attRecBadTime', wants: upTo(MOST_GRACE) }),
    policyText: longField('attPolicyTextPh', { maxLength: 2000 }),
  };
  const form = entryForm(
    {
      fields,
      start: () => known(source.reply?.policy),
      check: ({ workStart, workEnd, graceMinutes }) => {
        if (!workStart) return { refused: 'workStart' };
        if (!workEnd) return { refused: 'workEnd' };
        if (workEnd <= workStart) return { refused: 'workEnd', wrong: 'attRecBadOut' };
        return isGrace(graceMinutes) ? undefined : { refused: 'graceMinutes' };
      },
      button: 'attPolicySaveBtn',
      opener: 'attPolicyOpen',
      icon: 'pen',
      async save(policy) {
        const shown = known(source.reply?.policy);
        const newest = () => known(source.reply?.policy);
        const whole = await typedOnNewest(policy, { fields, shown, source, newest, failed: 'attFailed' });
        return save(filledIn(whole) as AttendancePolicy);
      },
    },
    { texts: { saved: 'attPolicySaved', failed: 'attFailed' }, source, redraw: source.redraw },
  );

  /** The form then begins with what was saved, also while the register is still read anew. */
  function save(policy: AttendancePolicy): Promise<unknown> | undefined {
    const { reply } = source;
    const platform = window.BexaroPlatform;
    return (
      platform &&
      withSecondTry(() => platform.saveAttendancePolicy(policy)).then(() => {
        if (reply) reply.policy = policy;
        source.redraw();
      })
    );
  }

  return {
    view() {
      const policy = source.reply?.policy;
      const { workStart, workEnd, graceMinutes } = known(policy);
      return cardSection({ title: 'attPolicyTitle', ...(!policy && { sub: 'attPolicyDefault' }) }, [
        line(facts(`${workStart} — ${workEnd}`, `${t('attPolicyGracePh')}: ${graceMinutes}`)),
        policy?.policyText ? html`<div class="note">${mixedLines(policy.policyText)}</div>` : nothing,
        form.view(),
      ]);
    },
  };
}

/** The saved policy, or the usual one. */
function known(policy?: AttendancePolicy | null) {
  const { workStart, workEnd, graceMinutes = 15, policyText = '' } = policy ?? {};
  return {
    workStart: workStart || '08:00',
    workEnd: workEnd || '16:00',
    graceMinutes: String(graceMinutes),
    policyText,
  };
}

function isGrace(minutes: number | null): boolean {
  return minutes !== null && Number.isInteger(minutes) && minutes >= 0 && minutes <= MOST_GRACE;
}
