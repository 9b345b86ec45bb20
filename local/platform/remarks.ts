import type { TurnMessage } from '../../src/platform/chat-turn';

/*
 * What stands before a question to a language model. The platform knows it of an account's; a guest's page has to send it
 * along among the messages.
 */

export const BRIEFLY = '(Your answer is read aloud in a call: two or three sentences are enough.)';
export const READ_ALOUD = `${BRIEFLY}\n(What the app carries out has to be written to it after the call.)`;

export function aboutMessage(quoted: string): string {
  return `(This is about the message «${quoted}»)`;
}

const ABOUT_MESSAGE = /^\(This is about the message «(.*)»\)$/s;

/** A guest's conversation before the question, and what their page says of that. */
export function withoutRemark(said: TurnMessage[]) {
  const { content = '' } = said.at(-1) ?? {};
  const isSpoken = content === READ_ALOUD;
  const [, quoted] = ABOUT_MESSAGE.exec(content) ?? [];
  return { history: isSpoken || quoted ? said.slice(0, -1) : said, isSpoken, quoted };
}
