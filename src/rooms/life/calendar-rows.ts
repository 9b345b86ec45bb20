import { html } from 'lit-html';
import type { DayGatherResult } from '../../platform/endpoints/daily-life';
import { t } from '../../shell/kit/language';
import { listRow, rowList } from '../../shell/kit/rows';
import { recordsOf } from '../../util/record';
import { textOf } from '../../util/text';
import { displayMoment } from '../../util/time';

/** What the linked calendar holds for a day, or that none is linked. */
export function calendarRows({ connected, items }: DayGatherResult['calendar']) {
  if (connected === false) return html`<p>${t('dayPlanCalOff')}</p>`;
  return rowList(recordsOf(items), ({ title, when }) =>
    listRow({ title: textOf(title), details: displayMoment(when) }),
  );
}
