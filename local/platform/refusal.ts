/** A refused request: the client gets the status and the text, in the language of the account. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
    /** Left out where the message already speaks the language of who asked. */
    readonly english = message,
  ) {
    super(message);
  }
}
