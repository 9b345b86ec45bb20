import type { IncomingMessage, ServerResponse } from 'node:http';
import { type Credentials, openAccounts } from './accounts';
import { appRoutes } from './app-routes';
import { assistantRoutes } from './assistant-routes';
import { Refusal } from './refusal';
import { resourceRoutes } from './resources';
import type { Reply, Route, StreamEvent } from './route';
import { SESSION_COOKIE, signInRoutes } from './sign-in';
import { openStore } from './store';
import { switchRoutes } from './switch-routes';
import { createSwitches } from './switches';
import { createTurns } from './turns';

export interface PlatformOptions {
  /** The file that holds the accounts and all their records. */
  data: string;
  admin?: Credentials;
}

/** Answers a request of the platform, or hands it on. */
export type Platform = (request: IncomingMessage, response: ServerResponse, next: () => void) => void;

const BODY_LIMIT = 1024 * 1024;

/** The online platform on the developer's own machine. */
export async function openPlatform({ data, admin }: PlatformOptions): Promise<Platform> {
  const store = openStore(data);
  const accounts = openAccounts(store);
  if (admin) await accounts.keepAdmin(admin);
  const turns = createTurns(store);
  const switches = createSwitches();
  const routes = new Map(
    [
      ...appRoutes,
      ...signInRoutes(accounts),
      ...assistantRoutes(turns),
      ...resourceRoutes(store),
      ...switchRoutes(switches, turns),
    ].map((route) => [`${route.method} ${route.path}`, route]),
  );

  async function answer(request: IncomingMessage, response: ServerResponse, path: string, route?: Route) {
    const fate = await switches.meet(path);
    if (fate === 'break') {
      request.destroy();
      return;
    }
    // Whoever gave up while the platform was slow or asleep gets nothing done any more.
    if (response.destroyed) return;
    try {
      if (typeof fate === 'object') throw new Refusal(fate.status, 'المنصة ترفض الآن كما طلبت');
      if (!route) throw new Refusal(404, 'هذا العنوان غير موجود على المنصة');
      await send(response, await route.handle(await callOf(request)), fate === 'cut');
    } catch (error) {
      if (response.destroyed) return;
      if (!(error instanceof Refusal)) console.error(`${request.method} ${path} failed:`, error);
      if (response.headersSent) {
        response.destroy();
        return;
      }
      const { status, message } = error instanceof Refusal ? error : new Refusal(500, 'حدث خطأ في المنصة');
      sendJson(response, status, { error: message });
    }
  }

  async function callOf(request: IncomingMessage) {
    const token = cookieOf(request, SESSION_COOKIE);
    return {
      body: request.method === 'GET' || request.method === 'DELETE' ? undefined : await readBody(request),
      query: new URLSearchParams(request.url?.split('?')[1]),
      origin: `http://${request.headers.host}`,
      token,
      account() {
        const account = accounts.ofSession(token);
        if (!account) throw new Refusal(401, 'سجّل الدخول أولًا');
        return account;
      },
    };
  }

  return (request, response, next) => {
    const path = request.url?.split('?')[0] ?? '';
    const route = routes.get(`${request.method} ${path}`);
    if (route || path.startsWith('/api/')) answer(request, response, path, route);
    else next();
  };
}

async function readBody(request: IncomingMessage): Promise<unknown> {
  if (!request.headers['content-type']?.startsWith('application/json')) throw new Refusal(415, 'المنصة تقبل JSON فقط');
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size <= BODY_LIMIT) chunks.push(chunk);
  }
  if (size > BODY_LIMIT) throw new Refusal(413, 'الطلب أكبر من المسموح');
  try {
    return JSON.parse(Buffer.concat(chunks).toString('utf8'));
  } catch {
    throw new Refusal(400, 'الطلب غير مفهوم');
  }
}

function cookieOf(request: IncomingMessage, name: string): string {
  const cookies = (request.headers.cookie ?? '').split(';').map((cookie) => cookie.trim());
  return cookies.find((cookie) => cookie.startsWith(`${name}=`))?.slice(name.length + 1) ?? '';
}

async function send(response: ServerResponse, { status = 200, body, cookie, events }: Reply, cut: boolean) {
  if (cookie) response.setHeader('Set-Cookie', cookie);
  if (events) await sendEvents(response, events, cut);
  else sendJson(response, status, body);
}

function sendJson(response: ServerResponse, status: number, body: unknown): void {
  response.writeHead(status, { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' });
  response.end(JSON.stringify(body));
}

async function sendEvents(response: ServerResponse, events: AsyncIterable<StreamEvent>, cut: boolean) {
  response.writeHead(200, { 'Content-Type': 'text/event-stream; charset=utf-8', 'Cache-Control': 'no-store' });
  response.flushHeaders();
  for await (const { name, data } of events) {
    if (response.destroyed) return;
    response.write(`event: ${name}\ndata: ${JSON.stringify(data)}\n\n`);
    if (cut) {
      response.destroy();
      return;
    }
  }
  response.end();
}
