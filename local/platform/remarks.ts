/*
 * What stands before a question to a language model. The platform knows it of an account's; a guest's page has to send it
 * along among the messages.
 */

export const BRIEFLY = '(Your answer is read aloud in a call: two or three sentences are enough.)';
export const READ_ALOUD = `${BRIEFLY}\n(What the app carries out has to be written to it after the call.)`;

export function aboutMessage(quoted: string): string {
  return `(This is about the message «${quoted}»)`;
}
