import { asText } from '../../util/text';
import type { TextKey } from '../strings';
import { t } from './language';

/** The text of a value that the app knows, such as a status; of any other one the fallback, or the value as it came. */
export function label(texts: Readonly<Record<string, TextKey>>, value: unknown, fallback?: TextKey): string {
  const name = asText(value);
  const key = Object.hasOwn(texts, name) ? texts[name] : fallback;
  return key ? t(key) : name;
}
