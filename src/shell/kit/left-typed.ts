import { keepTyped } from '../../store/kept-typed';
import { type Typed, typedIn, typeInto } from './form-fields';

/**
 * What stands in a form that is gone once it closes: it is there again when the form opens anew, until it is dropped. What
 * holds more than texts goes through `keepTyped`.
 */
export function leftTyped(name: string) {
  let typed: Typed = {};
  let place: Element | undefined;
  const leavesWith = keepTyped(
    name,
    () => (Object.values(typed).some(Boolean) ? typed : undefined),
    (left = {}) => {
      typed = left;
      form()?.reset();
      putBack();
    },
  );

  function form(): HTMLFormElement | null | undefined {
    return place instanceof HTMLFormElement ? place : place?.querySelector('form');
  }

  function putBack(): void {
    const drawn = form();
    if (drawn) typeInto(drawn, typed);
  }

  return {
    /** For the `input` events of the form, or of what it stands in. */
    note({ target }: Event): void {
      typed = typedIn((target as HTMLInputElement).form as HTMLFormElement);
    },
    /** For the `ref` of the same. */
    hold(drawn?: Element): void {
      place = drawn;
      // The fields are drawn after their form.
      queueMicrotask(putBack);
    },
    text: (field: string) => typed[field] ?? '',
    /** Takes each save that is under way. */
    leavesWith,
    /** It was saved or sent, or given up. */
    drop(): void {
      typed = {};
      leavesWith();
    },
  };
}
