import type { IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { type Credentials, openAccounts } from './accounts';
import { appRoutes } from './app-routes';
import { letExpertsWork } from './appointed-work';
import { createAssistant } from './assistant/assistant';
import { createHands } from './assistant/deeds/hands';
import { whatIsLearned } from './assistant/deeds/hearing/learned';
import { checkModel, type ModelSettings, modelState } from './assistant/language-model/language-model';
import { assistantRoutes } from './assistant-routes';
import { claim } from './claim';
import { isFromHere, ownHosts } from './connection';
import { featureRoute } from './feature';
import { features } from './features';
import { approvals, endBrokenOff } from './features/approvals';
import { consentRoute } from './features/google';
import { isModelEnabled } from './features/model-providers';
import { fileRoutes } from './files';
import { guideRoute } from './guide-route';
import { readerOf } from './language-of';
import { lateAnswerRoute } from './late-answers';
import { readyAccountRoute } from './ready-accounts';
import { accountRecords } from './records';
import { Refusal } from './refusal';
import { readChunks, readJson } from './request-body';
import type { Call, Reply, StreamEvent } from './route';
import { createRouter, type Found } from './router';
import { renewedByUse, SESSION_COOKIE, signInRoutes } from './sign-in';
import { speechRoutes } from './speech-routes';
import { openStore } from './store';
import { switchRoutes } from './switch-routes';
import { createSwitches, type Fate } from './switches';
import { syncRoutes } from './sync/sync-routes';
import { createTurns } from './turns';

export interface PlatformOptions {
  /** The file that holds the accounts and all their records. */
  data: string;
  admin?: Credentials;
  /** Answers what the assistant's own rules don't know. */
  model?: ModelSettings;
}

/** Answers a request of the platform, or hands it on. */
export type Platform = (request: IncomingMessage, response: ServerResponse, next: () => void) => void;

/** The online platform on the developer's own machine. */
export async function openPlatform({ data, admin, model }: PlatformOptions): Promise<Platform> {
  if (model) checkModel(model);
  await claim(data);
  const store = openStore(data);
  const accounts = openAccounts(store);
  if (admin) await accounts.keep({ ...admin, name: 'Admin', businessName: 'Bexaro', role: 'admin' });
  const turns = createTurns(store);
  // Nobody should wait for it at their first message.
  whatIsLearned();
  const assistant = createAssistant(() => (isModelEnabled(store) ? model : undefined));
  letExpertsWork(assistant);
  endBrokenOff(accountRecords(store, '').everybodys(approvals));
  const uploads = `${data}.files`;
  const switches = createSwitches();
  const all = features(modelState(model), switches);
  const find = createRouter([
    ...appRoutes(switches),
    guideRoute(store),
    ...speechRoutes(switches),
    consentRoute,
    ...signInRoutes(accounts),
    ...assistantRoutes({ assistant, handsOf: createHands(store, all), turns, store, folder: uploads }),
    ...syncRoutes(store),
    ...all.map((feature) => renewedByUse(accounts, featureRoute(store, feature))),
    ...fileRoutes(store, uploads),
    ...switchRoutes(switches, turns),
    lateAnswerRoute(store),
    readyAccountRoute(store, accounts),
  ]);

  async function answer(request: IncomingMessage, response: ServerResponse, path: string, found?: Found) {
    const fate = await switches.meet(path);
    if (fate === 'break') {
      response.destroy();
      return;
    }
    // Whoever gave up while the platform was slow or asleep gets nothing done any more.
    if (response.destroyed) return;
    const reply = await replyTo(request, path, fate, found);
    if (response.destroyed) return;
    if (fate === 'lose') {
      // A browser sends a request again by itself when not even the head of an answer came.
      response.writeHead(200, { 'Content-Length': 2 });
      response.write(' ', () => response.destroy());
      return;
    }
    await send(response, reply, fate === 'cut').catch((error) => {
      console.error(`The answer to ${request.method} ${path} broke off:`, error);
      response.destroy();
    });
  }

  async function replyTo(request: IncomingMessage, path: string, fate: Fate, found?: Found): Promise<Reply> {
    try {
      if (typeof fate === 'object')
        throw new Refusal(fate.status, 'المنصة ترفض الآن كما طلبت', 'The platform refuses for now, as you asked it to');
      if (!found) throw new Refusal(404, 'هذا العنوان غير موجود على المنصة', 'The platform has no such address');
      if (found.route.onlyHere && !isFromHere(request.socket)) throw new Refusal(403, 'Only for this machine');
      return await found.route.handle(await callOf(request, found));
    } catch (error) {
      const isRefused = error instanceof Refusal;
      if (!isRefused && !request.destroyed) console.error(`${request.method} ${path} failed:`, error);
      const { status, message, english } = isRefused
        ? error
        : new Refusal(500, 'حدث خطأ في المنصة', 'The platform had a fault');
      const language = readerOf(store, accounts.ofSession(cookieOf(request, SESSION_COOKIE)));
      return { status, body: { error: language === 'en' ? english : message } };
    }
  }

  async function callOf(request: IncomingMessage, { route, params }: Found): Promise<Call> {
    const token = cookieOf(request, SESSION_COOKIE);
    const visitor = accounts.ofSession(token);
    const { uploadLimit } = route;
    return {
      param(name) {
        const value = params.get(name);
        if (value === undefined) throw new Error(`${route.path} has no part ":${name}"`);
        return value;
      },
      body: uploadLimit === undefined ? await readJson(request) : undefined,
      upload: { type: request.headers['content-type'] ?? '', chunks: readChunks(request, uploadLimit ?? 0) },
      query: new URLSearchParams(request.url?.split('?')[1]),
      origin: `http://${request.headers.host}`,
      ownHosts: ownHosts(request.socket),
      token,
      visitor,
      account() {
        if (!visitor) throw new Refusal(401, 'سجّل الدخول أولًا', 'Sign in first');
        return visitor;
      },
    };
  }

  return (request, response, next) => {
    const path = request.url?.split('?')[0] ?? '';
    const found = find(request.method ?? '', path);
    if (found || path.startsWith('/api/')) answer(request, response, path, found);
    else next();
  };
}

function cookieOf(request: IncomingMessage, name: string): string {
  const cookies = (request.headers.cookie ?? '').split(';').map((cookie) => cookie.trim());
  return cookies.find((cookie) => cookie.startsWith(`${name}=`))?.slice(name.length + 1) ?? '';
}

async function send(response: ServerResponse, { status = 200, body, cookie, events, file, page }: Reply, cut: boolean) {
  if (cookie) response.setHeader('Set-Cookie', cookie);
  if (events) await sendEvents(response, events, cut);
  else if (file) await sendFile(response, file);
  else if (page !== undefined) response.setHeader('Content-Type', 'text/html; charset=utf-8').end(page);
  else sendJson(response, status, body);
}

function sendJson(response: ServerResponse, status: number, body: unknown): void {
  response.writeHead(status, {
    'Content-Type': 'application/json; charset=utf-8',
    'Cache-Control': 'no-store',
    // By the clock that the platform goes by, which a test may move.
    Date: new Date().toUTCString(),
  });
  response.end(JSON.stringify(body));
}

/** As a download: a file from outside must not run as a page of the platform. */
async function sendFile(response: ServerResponse, { type, content }: NonNullable<Reply['file']>) {
  response.writeHead(200, {
    'Content-Type': type,
    'Content-Disposition': 'attachment',
    'X-Content-Type-Options': 'nosniff',
    'Cache-Control': 'no-store',
  });
  await pipeline(Buffer.isBuffer(content) ? Readable.from([content]) : content, response);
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
