/*
 * Lists the stored quiz results in the order of the state, or a note when there are none.
 */
import { html } from 'lit-html';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { emptyNote, listRow, rowList } from '../../shell/kit/rows';
import type { LearningResult } from '../../store/app-state';
import { state } from '../../store/live-state';

export function resultsView() {
  const { results } = state.education;
  return html`
    <h2 class="room-sec">${t('eduResults')}</h2>
    ${results.length ? rowList(results, resultRow) : emptyNote(t('eduNoResults'))}`;
}

/**
 * A result without a topic goes by the general quiz title. `bdo` keeps `2/3` from being turned
 * round within Arabic text.
 */
function resultRow({ topic, score, total, at }: LearningResult) {
  return listRow({
    title: html`${mixedText(topic || t('eduQuizTitle'))} — <bdo dir="ltr">${score}/${total}</bdo>`,
    details: at,
  });
}
