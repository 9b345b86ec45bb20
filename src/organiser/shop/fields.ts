import { tooLong } from '../../shell/kit/field';
import { longField, textField } from '../../shell/kit/form-fields';
import { t, type Wording } from '../../shell/kit/language';
import type { TextKey } from '../../shell/strings';
import { productSpec, SPECS_KEPT } from '../../store/records/shop';
import { shpSplitList, typedSpecs } from './figures';

/** Several short texts with commas between them, of each of which the record keeps so much. */
export function listField(label: TextKey, maxLength: number) {
  const excess = (text: string) => firstOf(shpSplitList(text).map((entry) => tooLong(entry, maxLength)));
  return { ...textField(label), read: shpSplitList, excess };
}

/** What is known of a product, line by line. */
export const specsField = { ...longField('shpSpecsPh', { hint: 'shpSpecsHint' }), read: typedSpecs, excess };

function excess(text: string): Wording | undefined {
  const specs = typedSpecs(text);
  const { limits } = productSpec;
  const wrongs = specs.map(({ name, value }) => tooLong(name, limits.name) ?? tooLong(value ?? '', limits.value));
  const isTooMany = specs.length > SPECS_KEPT;
  return isTooMany ? () => t('shpTooManySpecs', { n: specs.length, m: SPECS_KEPT }) : firstOf(wrongs);
}

function firstOf(wrongs: (Wording | undefined)[]): Wording | undefined {
  return wrongs.find((wrong) => wrong !== undefined);
}
