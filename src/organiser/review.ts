import type { Review } from '../platform/endpoints/records';
import { t } from '../shell/kit/language';
import { rowButton, type Title } from '../shell/kit/rows';
import type { TextKey } from '../shell/strings';

/** A list of what waits for the user's word: refund requests, comparisons, messages to a seller, policies. */
interface ReviewList<Entry> {
  change(record: Entry, fields: { status: `review_${Review}` }, does: 'review', decision: Review): void;
}

/** Notes the user's word on a record. Nothing is sent to a seller, bought or cancelled by it. */
export function review<Entry>(list: ReviewList<Entry>, record: Entry, decision: Review): void {
  list.change(record, { status: `review_${decision}` }, 'review', decision);
}

const LABELS: Record<Review, TextKey> = { approved: 'savReviewApprove', rejected: 'savReviewReject' };

export function reviewButtons<Entry>(
  list: ReviewList<Entry>,
  record: Entry,
  of: Title,
  { approved, rejected } = LABELS,
) {
  return [
    rowButton(t(approved), () => review(list, record, 'approved'), { look: 'main', of }),
    rowButton(t(rejected), () => review(list, record, 'rejected'), { of }),
  ];
}
