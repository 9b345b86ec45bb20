import { html, nothing } from 'lit-html';
import { optionalAmount, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { recordForm } from '../../shell/kit/record-form';
import { dashed, facts } from '../../shell/kit/row-texts';
import { emptyNote, listRow } from '../../shell/kit/rows';
import { type FeatureComparison, featureComparison, featureOption } from '../../store/records/shop';
import { addButton, recordRows } from '../record-rows';
import { specsField } from './fields';
import { shpBestPricedOption, shpSpecNames } from './figures';
import { addOption, comparisons } from './lists';
import { oneOpen } from './one-open';

const table = oneOpen('shpTabCompare');
const comparisonRows = recordRows(comparisons, 'shpCompareEmpty', comparisonRow);

/** Products beside each other, detail by detail. */
export function renderShpCompare() {
  return [comparisonRows(comparisons.records()), addButton('shpAddCompare', shpCompareForm)];
}

function comparisonRow(comparison: FeatureComparison) {
  return html`
    ${listRow({
      title: comparison.title,
      details: facts(String(comparison.options.length), bestPrice(comparison)),
      controls: table.button(comparison, comparison.title),
    })}
    ${table.isOpen(comparison) ? openComparison(comparison) : nothing}`;
}

function bestPrice(comparison: FeatureComparison) {
  if (comparison.options.length === 0) return t('shpOptionsEmpty');
  const best = shpBestPricedOption(comparison);
  return best
    ? html`${t('shpBestPrice')}: ${dashed(best.name, best.seller)} (${best.price})`
    : t('shpPriceNotMentioned');
}

function openComparison(comparison: FeatureComparison) {
  return html`<div class="opened">
    <p class="meta">${t('shpSpecsHint')}</p>
    ${comparison.options.length ? optionTable(comparison) : emptyNote(t('shpOptionsEmpty'))}
    ${addButton('shpAddOption', () => shpFeatureOptionForm(comparison))}
  </div>`;
}

/** It scrolls by itself, so the keyboard must reach it. */
function optionTable(comparison: FeatureComparison) {
  const { title, options } = comparison;
  const known = (value: string | number | null | undefined) =>
    value === null || value === undefined
      ? html`<td class="missing">${t('shpNotMentioned')}</td>`
      : html`<td>${mixedText(String(value))}</td>`;
  return html`<div class="spec-table" role="region" aria-label=${title} tabindex="0">
    <table>
      <thead>
        <tr>
          <th scope="col">${t('shpSpecCol')}</th>
          ${options.map(({ name, seller }) => html`<th scope="col">${mixedText(name)}${seller && html`<span class="meta">${mixedText(seller)}</span>`}</th>`)}
        </tr>
      </thead>
      <tbody>
        <tr>
          <th scope="row">${t('marketPriceLabel')}</th>
          ${options.map(({ price }) => known(price))}
        </tr>
        ${shpSpecNames(comparison).map(
          (spec) => html`<tr>
            <th scope="row">${mixedText(spec)}</th>
            ${options.map(({ specs }) => known(specs.find(({ name }) => name === spec)?.value))}
          </tr>`,
        )}
      </tbody>
    </table>
  </div>`;
}

function shpCompareForm(): void {
  recordForm(
    'shpAddCompare',
    { shTitle: textField('shpCompareTitlePh', { required: true, maxLength: featureComparison.limits.title }) },
    ({ shTitle }) => {
      table.open(comparisons.add({ title: shTitle }));
    },
  );
}

function shpFeatureOptionForm(comparison: FeatureComparison): void {
  const { limits } = featureOption;
  const fields = {
    shName: textField('shpOptionNamePh', { required: true, maxLength: limits.name }),
    shSeller: textField('shpSellerPh', { maxLength: limits.seller }),
    shPrice: optionalAmount('shpPricePh'),
    shSpecs: specsField,
  };
  recordForm(
    'shpAddOption',
    fields,
    ({ shName, shSeller, shPrice, shSpecs }) =>
      addOption(comparison, { name: shName, seller: shSeller, price: shPrice, specs: shSpecs }),
    { about: comparison.id },
  );
}
