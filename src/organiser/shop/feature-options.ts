import type { PlatformFeatureOption } from '../../platform/endpoints/shop';
import { type Came, cameOf, cameWhole } from '../../shell/kit/account/tried-again';
import { unlessGone } from '../../shell/kit/account/unless-gone';
import { accountMark } from '../../store/account';
import { save } from '../../store/persistence';
import { type FeatureComparison, type FeatureOption, featureOption } from '../../store/records/shop';
import { takeOut } from '../../util/list';
import { pick } from '../../util/record';
import { renderDockPanel } from '../dock';
import { comparisons } from './lists';

/** The products of a comparison. They are only ever added, here or on another phone. */

export function addOption(comparison: FeatureComparison, fields: Partial<FeatureOption>): void {
  const option = featureOption({ ...fields, comparisonId: comparison.id });
  comparison.options.push(option);
  void comparisons.change(comparison, {}, 'option', option.id);
}

/** Brings the comparisons, and then the options of each. Gives whether all came. */
export async function pullComparisons(): Promise<Came> {
  const sameAccount = accountMark();
  const isListed = await comparisons.pull();
  if (!isListed) return isListed;
  const came = await Promise.all(
    comparisons.records().map((comparison) => pullOptions(comparison, sameAccount).catch(cameOf)),
  );
  save();
  return cameWhole(came);
}

async function pullOptions(comparison: FeatureComparison, sameAccount: () => boolean): Promise<boolean> {
  if (comparison.serverId === null) return true;
  const { length } = comparison.options;
  const unsent = comparison.options.filter(({ serverId }) => serverId === null);
  const reply = await unlessGone(window.BexaroPlatform?.fetchFeatureComparisonDetail(comparison.serverId));
  if (!sameAccount()) return false;
  // The answer may or may not know of what was added meanwhile.
  if (comparison.options.length !== length) return pullOptions(comparison, sameAccount);
  if (Array.isArray(reply?.options)) takeOptions(comparison, reply.options, unsent);
  return true;
}

/** The account's options in its order, then those that it didn't have when it was asked. */
function takeOptions(comparison: FeatureComparison, rows: PlatformFeatureOption[], unsent: FeatureOption[]): void {
  const listed = rows.map((row) => {
    const fields = pick(row, 'name', 'seller', 'price', 'specs', 'createdAt');
    const option = featureOption({ ...fields, comparisonId: comparison.id, serverId: row.id });
    takeOut(
      unsent,
      // Its own answer has told its id since, or was lost.
      unsent.find(({ serverId }) => serverId === row.id) ??
        unsent.find((other) => other.serverId === null && saysTheSame(option, other)),
    );
    return option;
  });
  comparison.options = [...listed, ...unsent];
  renderDockPanel();
}

function saysTheSame(one: FeatureOption, other: FeatureOption): boolean {
  const [first, second] = [one, other].map((option) =>
    JSON.stringify(pick(option, 'name', 'seller', 'price', 'specs')),
  );
  return first === second;
}
