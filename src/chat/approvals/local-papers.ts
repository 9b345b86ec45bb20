/*
 * Draws the approval papers kept on this device and carries out what the user does with them. A
 * waiting card's buttons either settle the paper, which records the decision, shows a toast and
 * redraws, or open the form that rewords it. The same form also writes new papers. Approving has
 * one step more: the paper's id is used to look up paused work that can go on.
 */
import { STEP_MAX_CHARS } from '../../platform/chat-turn';
import { longField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { recordForm } from '../../shell/kit/record-form';
import { toast } from '../../shell/kit/toast';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import type { ApprovalPaper } from '../../store/app-state';
import { decide, editDecision, newDecision } from '../../store/approval-papers';
import { displayDate } from '../../util/time';
import { paper } from '../cards/paper';
import { askingWork, offerToResume } from './asking-work';

/** A paper that the assistant filed on this device. Only one that waits can be decided. */
export function paperCard(filed: ApprovalPaper) {
  const awaits = filed.status === 'pending';
  return paper({
    title: [t('paperTitle'), filed.title],
    fields: [
      [t('paperWhat'), filed.what],
      [t('paperWhy'), filed.why],
      [t('paperRisk'), filed.risk],
    ],
    meta: ownSentence(historyOf(filed)),
    awaits,
    buttons: awaits
      ? [
          { label: t('approve'), run: () => approve(filed), look: 'main' },
          { label: t('reject'), run: () => reject(filed), look: 'danger' },
          { label: t('amend'), run: () => paperForm(filed), look: 'bare' },
        ]
      : [],
  });
}

function historyOf({ createdAt, status, decidedAt, edited }: ApprovalPaper): string {
  // Any status but the two decisions is worded as pending. An approved paper that was reworded
  // gives three parts: the creation date, "approved" with its date, and the edited mark.
  const word = t(status === 'approved' || status === 'rejected' ? status : 'pending');
  return [
    `${t('decidedOn')} ${displayDate(createdAt)}`,
    `${word} ${displayDate(decidedAt)}`.trim(),
    ...(edited ? [t('editedFlag')] : []),
  ].join(' — ');
}

function approve(filed: ApprovalPaper): void {
  settle(filed, 'approved', 'approvedToast');
  // The decision is recorded first, so work resumed from this offer comes after the approval.
  offerToResume(filed.id);
}

function reject(filed: ApprovalPaper): void {
  // Opening the form decides nothing; the paper is settled when the form hands over its note.
  const settleWith = ({ note }: { note: string }) => settle(filed, 'rejected', 'rejectedToast', note);
  recordForm('reject', { note: textField('rejectNotePh') }, settleWith, { about: filed.id });
}

function settle({ id }: ApprovalPaper, status: ApprovalPaper['status'], done: TextKey, note?: string): void {
  decide(id, status, note);
  toast(t(done));
  redrawScreen();
}

const fields = {
  title: textField('paperTitle', { required: true }),
  what: longField('paperWhat', { required: true, maxLength: STEP_MAX_CHARS }),
  why: longField('paperWhy'),
  risk: longField('paperRisk'),
};

/** Asks for a paper's wording: a new one's, or that of one which then asks for the user's word anew. */
export function paperForm(filed?: ApprovalPaper): void {
  // Without a paper there is no start, and the spread below adds neither a start nor an id.
  const start = filed && { title: filed.title, what: wordingOf(filed), why: filed.why, risk: filed.risk };
  recordForm(
    filed ? 'amend' : 'newPaper',
    fields,
    (wording) => {
      if (filed) editDecision(filed.id, wording);
      else newDecision(wording);
      toast(t(filed ? 'saved' : 'paperSaved'));
      redrawScreen();
    },
    { ...(filed && start && { start, about: filed.id }) },
  );
}

/** Once it was worded anew, the paper itself says all that is to be done. */
function wordingOf({ id, what, edited }: ApprovalPaper): string {
  // A paper never edited starts from the asking work's full wording, if there is one. An edited
  // paper, or a missing or empty wording, gives the paper's own text, so the user's changes aren't
  // overwritten by the first wording.
  return (!edited && askingWork.wording?.(id)) || what;
}
