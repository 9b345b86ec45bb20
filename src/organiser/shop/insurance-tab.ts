import { html, nothing } from 'lit-html';
import { amountField, checksField, choiceField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { recordForm } from '../../shell/kit/record-form';
import { dashed, facts } from '../../shell/kit/row-texts';
import { listRow, rowList } from '../../shell/kit/rows';
import { type InsurancePolicy, insurancePolicy } from '../../store/records/shop';
import { addButton, recordRows } from '../record-rows';
import { reviewButtons } from '../review';
import { hasPrice, SHP_COVERAGES, sameCoverage, shpCoverageLabel, shpCoverageSig } from './figures';
import { policies } from './lists';

const policyRows = recordRows(policies, 'shpPoliciesEmpty', policyRow);

/** Car insurance: only what covers the same is compared. */
export function renderShpInsurance() {
  const own = policies.records();
  return [
    html`<h3 class="part-title">${t('shpCompareTitle')}</h3>`,
    own.length ? rowList(sameCoverage(own), groupRow) : nothing,
    policyRows(own),
    addButton('shpAddPolicy', shpPolicyForm),
  ];
}

function groupRow({ signature, isCompared, cheapest }: ReturnType<typeof sameCoverage>[number]) {
  return listRow({
    title: shpCoverageLabel(signature) || t('shpCompareTitle'),
    details: !isCompared
      ? t('shpNoSameCoverage')
      : cheapest
        ? facts(html`${t('shpCheapestSame')}: ${mixedText(cheapest.insurer)} (${cheapest.price})`, termOf(cheapest))
        : t('shpNoYearlyPrice'),
  });
}

const PERIODS = { yearly: 'shpPeriodYearly', half_yearly: 'shpPeriodHalf', monthly: 'shpPeriodMonthly' } as const;
const termOf = ({ period }: InsurancePolicy) => period !== 'other' && t(PERIODS[period]);
const STATUS = { review_approved: 'shpPolicyApproved', review_rejected: 'shpPolicyRejected' } as const;

function policyRow(policy: InsurancePolicy) {
  const { insurer, coverage, price, status } = policy;
  const known = hasPrice(policy) ? String(price) : t('shpPriceNotMentioned');
  return listRow({
    title: dashed(insurer, known),
    details: [
      facts(shpCoverageLabel(shpCoverageSig(coverage)), termOf(policy)),
      status === 'draft' ? '' : t(STATUS[status]),
    ],
    controls:
      status === 'draft' &&
      reviewButtons(policies, policy, [insurer, known], { approved: 'shpApprovePolicy', rejected: 'shpRejectPolicy' }),
  });
}

function shpPolicyForm(): void {
  const fields = {
    shInsurer: textField('shpInsurerPh', { required: true, maxLength: insurancePolicy.limits.insurer }),
    shCoverage: checksField('shpCoveragePh', SHP_COVERAGES),
    shPrice: amountField('marketPriceLabel', { above: 0 }),
    shPeriod: choiceField('shpPeriodPh', PERIODS),
  };
  recordForm('shpAddPolicy', fields, ({ shInsurer, shCoverage, shPrice, shPeriod }) => {
    policies.add({ insurer: shInsurer, coverage: shCoverage, price: shPrice, period: shPeriod });
  });
}
