import { isGuest } from '../../store/roles';

/** A pull from the account that runs at most once in the page's life. A guest's first call uses it up without asking. */
export function once(pull: () => void): () => void {
  let called = false;
  return () => {
    if (called) return;
    called = true;
    if (!isGuest()) pull();
  };
}
