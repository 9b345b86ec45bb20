import { t } from '../../shell/kit/language';
import type { TextKey } from '../../shell/strings';
import { strList } from '../../store/records/fields';
import type { FeatureComparison, FeatureOption, InsurancePolicy } from '../../store/records/shop';
import { roundCents } from '../../util/number';

/** What the user's own notes say beside each other. No price and no detail is ever made up. */

/** The entries of a typed list. */
export const shpSplitList = strList(Number.POSITIVE_INFINITY);

/** One detail in each line, as "name: value". Who writes no value knows none. */
export function typedSpecs(text: string): FeatureOption['specs'] {
  return text.split('\n').flatMap((line) => {
    const [name = '', ...value] = line.split(':');
    return name.trim() ? [{ name: name.trim(), value: value.join(':').trim() || null }] : [];
  });
}

/** The names of all details, in the order in which they first appear. */
export function shpSpecNames({ options }: Pick<FeatureComparison, 'options'>): string[] {
  return [...new Set(options.flatMap(({ specs }) => specs.map(({ name }) => name)))];
}

export function shpBestPricedOption({ options }: Pick<FeatureComparison, 'options'>): FeatureOption | undefined {
  return lowest(
    options.filter(({ price }) => price !== null),
    ({ price }) => Number(price),
  );
}

type Coverage = InsurancePolicy['coverage'];

export const SHP_COVERAGES = {
  third_party: 'shpCovThirdParty',
  comprehensive: 'shpCovComprehensive',
  theft: 'shpCovTheft',
  fire: 'shpCovFire',
  roadside: 'shpCovRoadside',
  agency_repair: 'shpCovAgency',
} as const satisfies Record<keyof Coverage, TextKey>;

const COVERAGES = Object.keys(SHP_COVERAGES) as (keyof Coverage)[];

/** What a policy covers, as one text: two policies compare when theirs are the same. */
export function shpCoverageSig(coverage: Partial<Coverage> | undefined): string {
  return COVERAGES.filter((name) => coverage?.[name] === true).join(',');
}

export function shpCoverageLabel(signature: string): string {
  const covered = signature.split(',');
  return COVERAGES.filter((name) => covered.includes(name))
    .map((name) => t(SHP_COVERAGES[name]))
    .join(' + ');
}

/** The policies of the same coverage, with the one that costs least by the year, if that is known of any. */
export function sameCoverage(policies: InsurancePolicy[]) {
  const signatures = new Set(policies.map(({ coverage }) => shpCoverageSig(coverage)));
  return [...signatures].map((signature) => {
    const group = policies.filter(({ coverage }) => shpCoverageSig(coverage) === signature);
    return { signature, isCompared: group.length > 1, cheapest: lowest(group.filter(yearlyPrice), yearlyPrice) };
  });
}

/** Nobody insures for nothing: a policy that came without a price is kept with 0. */
export function hasPrice({ price }: Pick<InsurancePolicy, 'price'>): boolean {
  return price > 0;
}

/** How often a policy is paid for in a year; of any other term nobody knows. */
const TIMES_A_YEAR = { yearly: 1, half_yearly: 2, monthly: 12, other: 0 };

function yearlyPrice({ price, period }: InsurancePolicy): number {
  return roundCents(price * TIMES_A_YEAR[period]);
}

/** Of equal ones the first in the list. */
function lowest<Priced>(priced: Priced[], cost: (each: Priced) => number): Priced | undefined {
  return [...priced].sort((one, other) => cost(one) - cost(other))[0];
}
