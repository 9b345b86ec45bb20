import type { TextKey } from '../../strings';
import { type FormFields, REFUSED, type Typed, type Values } from '../form-fields';
import { KnownFailure } from './act';
import type { RemoteSource } from './remote-source';

interface Newest<Fields extends FormFields> {
  fields: Fields;
  /** What the form showed before somebody wrote into it. */
  shown: Typed;
  source: Pick<RemoteSource<unknown>, 'load'>;
  /** What the form would show of the account's record now. */
  newest: () => Typed | undefined;
  failed: TextKey;
}

/**
 * For a form that saves a whole record, of which another phone may have changed a part since: what was written here is
 * laid on the record as the account has it now. Without that nothing is saved.
 */
export async function typedOnNewest<Fields extends FormFields>(
  values: Values<Fields>,
  { fields, shown, source, newest, failed }: Newest<Fields>,
): Promise<Values<Fields>> {
  if (!(await source.load())) throw new KnownFailure(failed);
  const texts = newest();
  // One that was deleted meanwhile is made anew.
  if (!texts) return values;
  const others = Object.entries(fields).flatMap(([name, { read }]) => {
    const isOwn = String(values[name] ?? '') !== (shown[name] ?? '').trim();
    const value = isOwn ? REFUSED : read((texts[name] ?? '').trim());
    return value === REFUSED ? [] : [[name, value]];
  });
  return { ...values, ...Object.fromEntries(others) };
}
