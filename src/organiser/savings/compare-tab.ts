import { html } from 'lit-html';
import { amountField, optionalAmount, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { recordForm } from '../../shell/kit/record-form';
import { dashed, facts } from '../../shell/kit/row-texts';
import { listRow, rowButton } from '../../shell/kit/rows';
import {
  type SavingsComparison,
  type SavingsOption,
  savingsComparison,
  savingsOption,
} from '../../store/records/savings';
import { addButton, partRows, recordRows } from '../record-rows';
import { reviewButtons } from '../review';
import { savBestOption } from './figures';
import { addOption, comparisons } from './lists';

const comparisonRows = recordRows(comparisons, 'savCompareEmpty', comparisonRow);
const optionRows = partRows(3, optionRow);

/** What is compared before something is bought. */
export function renderSavCompare() {
  return [comparisonRows(comparisons.records()), addButton('savAddCompare', savCompareForm)];
}

function comparisonRow(comparison: SavingsComparison) {
  const { id, title, status, options } = comparison;
  return html`
    ${listRow({
      title,
      details: [bestOf(comparison), status === 'draft' ? '' : t(STATUS[status])],
      controls: [
        rowButton(t('savAddOption'), () => savOptionForm(comparison), { of: title }),
        status === 'draft' ? reviewButtons(comparisons, comparison, title) : [],
      ],
    })}
    ${optionRows(options, id, title)}`;
}

const STATUS = { review_approved: 'savReviewApproved', review_rejected: 'savReviewRejected' } as const;

function bestOf(comparison: SavingsComparison) {
  const best = savBestOption(comparison);
  if (!best) return t('savNoRatings');
  const { total, bestPrice, bestRating } = best;
  return facts(
    `${t('savTotal')}: ${total}`,
    html`${t('savBestPrice')}: ${dashed(bestPrice.name, bestPrice.seller)} (${bestPrice.price})`,
    bestRating
      ? html`${t('savBestRating')}: ${dashed(bestRating.name, bestRating.seller)} (${bestRating.rating})`
      : t('savNoRatings'),
  );
}

function optionRow({ name, price, seller, rating, ratingSource }: SavingsOption) {
  const rated = ratingSource ? html`${rating} (${mixedText(ratingSource)})` : String(rating);
  return listRow({
    title: [name, String(price)],
    details: [facts(seller, rating === null ? t('savNoRatings') : rated)],
    look: 'part-row',
  });
}

function savCompareForm(): void {
  recordForm(
    'savAddCompare',
    { svTitle: textField('savCompareTitlePh', { required: true, maxLength: savingsComparison.limits.title }) },
    ({ svTitle }) => {
      comparisons.add({ title: svTitle });
    },
  );
}

function savOptionForm(comparison: SavingsComparison): void {
  const { limits } = savingsOption;
  const fields = {
    svName: textField('savOptionNamePh', { required: true, maxLength: limits.name }),
    svSeller: textField('savSellerPh', { maxLength: limits.seller }),
    svPrice: amountField('savPricePh', { above: 0 }),
    svRating: optionalAmount('savRatingPh', { most: 5 }),
    svRatingSrc: textField('savRatingSourcePh', { maxLength: limits.ratingSource }),
  };
  recordForm(
    'savAddOption',
    fields,
    ({ svName, svSeller, svPrice, svRating, svRatingSrc }) => {
      const entered = { name: svName, seller: svSeller, price: svPrice, rating: svRating, ratingSource: svRatingSrc };
      addOption(comparison, entered);
    },
    { about: comparison.id },
  );
}
