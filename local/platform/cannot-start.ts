/** Why the server can't start, in words for whoever starts it. */
export class CannotStart extends Error {
  override name = 'CannotStart';
}
