import type { Review } from '../platform/endpoints/records';
import { t } from '../shell/kit/language';
import { rowButton } from '../shell/kit/rows';

/** A list of what was prepared for the user: refund requests, comparisons, messages to a seller. */
interface ReviewList<Entry> {
  change(record: Entry, fields: { status: `review_${Review}` }, does: 'review', decision: Review): void;
}

/** Notes the user's word on a record. Nothing is sent to a seller, bought or cancelled by it. */
export function review<Entry>(list: ReviewList<Entry>, record: Entry, decision: Review): void {
  list.change(record, { status: `review_${decision}` }, 'review', decision);
}

export function reviewButtons<Entry>(list: ReviewList<Entry>, record: Entry) {
  return [
    rowButton(t('savReviewApprove'), () => review(list, record, 'approved'), { look: 'main' }),
    rowButton(t('savReviewReject'), () => review(list, record, 'rejected')),
  ];
}
