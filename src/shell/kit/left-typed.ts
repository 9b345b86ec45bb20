import { keepTyped } from '../../store/kept-typed';
import { type Typed, typedIn } from './form-fields';

/** What stands in a form that a tap beside it closes: it is there again when the form opens anew, until it is dropped. */
export function leftTyped(form: string) {
  let typed: Typed = {};
  const leavesWith = keepTyped(
    form,
    () => (Object.keys(typed).length ? typed : undefined),
    (left = {}) => {
      typed = left;
    },
  );
  return {
    /** For the `input` events of the form. */
    note({ currentTarget }: Event): void {
      typed = typedIn(currentTarget as HTMLFormElement);
    },
    texts: () => typed,
    /** It was saved, or given up. */
    drop(): void {
      typed = {};
      leavesWith();
    },
  };
}
