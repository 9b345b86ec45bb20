import { createReadStream } from 'node:fs';
import { readFile } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { join } from 'node:path';
import { build, type Connect, type Plugin } from 'vite';
import { MINUTE_MS } from '../src/util/time';
import { openPlatform, type PlatformOptions } from './platform/service';

const OUTSIDE_SCRIPT = '/local/outside.js';

const files = new Map([
  // The platform's own page; it leads on to the app unless the studio is asked for.
  ['/', { type: 'text/html; charset=utf-8', file: 'platform/studio.html' }],
  ['/local/', { type: 'text/html; charset=utf-8', file: 'platform/switches.html' }],
  ['/local/return', { type: 'text/html; charset=utf-8', file: 'return.html' }],
  ['/local/clip.webm', { type: 'video/webm', file: 'platform/assistant/clip.webm' }],
]);

/**
 * Stands in for the parts outside the app while Vite serves it: the platform's endpoints, and the host app and the
 * model component in the page. Nothing of it gets into a build.
 */
export function localParts(options: PlatformOptions): Plugin {
  return {
    name: 'local-parts',
    apply: 'serve',
    config: (_, { isPreview }) => ({
      appType: 'mpa',
      base: '/',
      // What the page is made of, and nothing else of the project: the accounts' data may lie in it too.
      server: { fs: { allow: ['index.html', 'src', 'public', 'node_modules'] } },
      ...(isPreview && { build: { outDir: 'dist' } }),
    }),

    async configureServer({ middlewares, httpServer }) {
      waitForSlowUploads(httpServer);
      middlewares.use(await openPlatform(options));
      middlewares.use(serveParts(bundleOutside));
      middlewares.use((request, _, next) => {
        // The page itself lies in the project's root, and is served where a build puts it.
        if (isPage(request)) request.url = '/index.html';
        // A build copies the avatar's figure among the page's files; the logo lies there already.
        request.url = request.url?.replace(/^\/app\/assets\/(?=bexaro-(?!logo-))/, '/avatar/');
        next();
      });
    },
    transformIndexHtml: withOutside,

    async configurePreviewServer({ middlewares, httpServer, config }) {
      waitForSlowUploads(httpServer);
      const script = await bundleOutside();
      middlewares.use(await openPlatform(options));
      middlewares.use(serveParts(async () => script));
      middlewares.use(async (request, response, next) => {
        if (!isPage(request)) return next();
        const page = await readFile(join(config.root, 'dist/app/index.html'), 'utf8').catch(() => undefined);
        if (page) send(response, 'text/html; charset=utf-8', withOutside(page));
        else next();
      });
    },
  };
}

/** The app gives a large photo ten minutes, and Node's servers give every request five. */
function waitForSlowUploads(server: object | null): void {
  if (server) Object.assign(server, { requestTimeout: 11 * MINUTE_MS });
}

function serveParts(outside: () => Promise<string>): Connect.NextHandleFunction {
  return (request, response, next) => {
    const path = request.url?.split('?')[0] ?? '';
    const part = files.get(path);
    if (path === '/app') {
      response.writeHead(302, { Location: '/app/' }).end();
    } else if (path === OUTSIDE_SCRIPT) {
      outside().then((script) => send(response, 'text/javascript; charset=utf-8', script), next);
    } else if (part) {
      response.setHeader('Content-Type', part.type);
      createReadStream(join(import.meta.dirname, part.file)).pipe(response);
    } else {
      next();
    }
  };
}

function isPage(request: Connect.IncomingMessage): boolean {
  const path = request.url?.split('?')[0];
  return path === '/app/' || path === '/app/index.html';
}

function withOutside(page: string): string {
  return page.replace('</head>', () => `<script src="${OUTSIDE_SCRIPT}"></script></head>`);
}

function send(response: ServerResponse, type: string, text: string): void {
  response.setHeader('Content-Type', type);
  response.end(text);
}

/** The host app and the model component as one classic script, which runs before the page's own. */
async function bundleOutside(): Promise<string> {
  const built = await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      write: false,
      minify: false,
      lib: { entry: join(import.meta.dirname, 'outside.ts'), formats: ['iife'], name: 'outside' },
    },
  });
  const [bundle] = [built].flat();
  if (!bundle || !('output' in bundle)) throw new Error('The host app for the browser was not built');
  return bundle.output[0].code;
}
