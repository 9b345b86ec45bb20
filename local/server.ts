import { join } from 'node:path';
import { preview } from 'vite';
import { localParts } from './parts';
import type { PlatformOptions } from './platform/service';

/**
 * Serves the built page with its local parts, for a test that wants a server of its own. Port 0 takes a free one.
 */
export async function startLocal({ port, ...options }: PlatformOptions & { port: number }) {
  const server = await preview({
    root: join(import.meta.dirname, '..'),
    configFile: false,
    logLevel: 'warn',
    preview: { port, strictPort: true, host: 'localhost' },
    plugins: [localParts(options)],
  });
  const url = server.resolvedUrls?.local[0];
  if (!url) throw new Error('The local server has no address');
  return { url: `${url}app/`, close: () => server.close() };
}
