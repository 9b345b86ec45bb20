/*
 * Runs the platform's request handler on a real HTTP server and gives a test short calls for
 * talking to it. The requests go through one JSON sender, and a session travels as a plain cookie
 * string: registering resolves to it, and later calls take it as an argument.
 */
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { openPlatform, type PlatformOptions } from './service';

/** The platform on a free port, for a test. */
export async function servePlatform(options: PlatformOptions) {
  const answer = await openPlatform(options);
  const server = createServer((request, response) => answer(request, response, () => response.end()));
  // Port 0 lets the system choose, so the address can be read only once listening has begun.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const url = addressOf(server);

  const send = (method: string, path: string, cookie = '', body?: unknown) =>
    fetch(url + path, {
      method,
      headers: { 'Content-Type': 'application/json', Cookie: cookie },
      body: JSON.stringify(body),
    });
  const post = (path: string, body: unknown, cookie?: string) => send('POST', path, cookie, body);
  return {
    url,
    send,
    post,
    get: (path: string, cookie?: string) => send('GET', path, cookie),
    ask: (command: string, messageId: string, cookie: string, lang = 'en') =>
      post('/api/vorla/assistant', { command, messageId, lang }, cookie),
    register: async (account: object) => cookieOf(await post('/api/auth/register', account)),
    close() {
      server.close();
      // Ends the connections still in use, such as an event stream, which close() alone would wait
      // for.
      server.closeAllConnections();
    },
  };
}

export function addressOf(server: Server): string {
  return `http://localhost:${(server.address() as AddressInfo).port}`;
}

export function cookieOf(answer: Response): string {
  // Keeps the pair and drops its attributes: `sid=1; Path=/` gives `sid=1`, and no cookie gives an
  // empty text.
  return answer.headers.get('set-cookie')?.split(';')[0] ?? '';
}
