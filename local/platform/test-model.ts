import { createServer } from 'node:http';
import { json } from 'node:stream/consumers';
import { addressOf } from './test-server';

/** One message as a server with the chat-completions interface gets it. */
interface Message {
  role: string;
  content: string | { type: string; text?: string; image_url?: { url: string } }[];
}

/** What the model answers: its words, or the server's own status and text. */
type Answer = string | { status?: number; body: string };

/** A language model's server, for a test that says what it answers. */
export async function serveModel(answer: (question: string, messages: Message[]) => Answer | Promise<Answer>) {
  const asked: { authorization?: string; messages: Message[] }[] = [];
  const server = createServer(async (request, response) => {
    const { messages } = (await json(request)) as { messages: Message[] };
    asked.push({ authorization: request.headers.authorization, messages });
    const given = await answer(wordsOf(messages.at(-1)), messages);
    const { status = 200, body } =
      typeof given === 'string' ? { body: JSON.stringify({ choices: [{ message: { content: given } }] }) } : given;
    response.writeHead(status).end(body);
  });
  await new Promise<void>((resolve) => server.listen(0, 'localhost', resolve));
  return {
    url: `${addressOf(server)}/v1`,
    /** What it was asked, oldest first. */
    asked,
    close: () => server.close(),
  };
}

export function wordsOf(message?: Message): string {
  const { content = '' } = message ?? {};
  return typeof content === 'string' ? content : content.map(({ text = '' }) => text).join('');
}
