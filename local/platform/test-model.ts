import { createServer } from 'node:http';
import { json } from 'node:stream/consumers';
import { addressOf } from './test-server';

/** One message as a server with the chat-completions interface gets it. */
interface Message {
  role: string;
  content: string | { type: string; text?: string; image_url?: { url: string } }[];
}

/** What the model answers: its words, the tools that it calls, or the server's own status and text. */
type Answer = string | { calls: [name: string, given: object][] } | { status?: number; body: string };

/** A language model's server, for a test that says what it answers. */
export async function serveModel(
  answer: (question: string, messages: Message[], tools?: object[]) => Answer | Promise<Answer>,
) {
  const asked: { authorization?: string; messages: Message[]; tools?: object[] }[] = [];
  const server = createServer(async (request, response) => {
    const { messages, tools } = (await json(request)) as { messages: Message[]; tools?: object[] };
    asked.push({ authorization: request.headers.authorization, messages, tools });
    const given = await answer(wordsOf(messages.at(-1)), messages, tools);
    const { status = 200, body } = typeof given === 'object' && 'body' in given ? given : { body: completion(given) };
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

function completion(given: Exclude<Answer, { body: string }>): string {
  const message =
    typeof given === 'string'
      ? { content: given }
      : {
          content: null,
          tool_calls: given.calls.map(([name, values], place) => ({
            id: `call-${place}`,
            type: 'function',
            function: { name, arguments: JSON.stringify(values) },
          })),
        };
  return JSON.stringify({ choices: [{ message }] });
}

export function wordsOf(message?: Message): string {
  const { content = '' } = message ?? {};
  return typeof content === 'string' ? content : content.map(({ text = '' }) => text).join('');
}
