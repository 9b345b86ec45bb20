import { ensurePackages } from './setup.mjs';

/**
 * `build` builds the page into dist/, `start` builds and serves it, `dev` serves the sources and reloads them at every
 * change. Both servers bring the local parts along, and listen where `PORT` and `HOST` say.
 */
const tasks = {
  build: () => vite.build({ logLevel: 'warn' }),
  async start() {
    await tasks.build();
    tell(await vite.preview({ preview: address }));
  },
  async dev() {
    const server = await vite.createServer({ server: address });
    tell(await server.listen());
  },
};

ensurePackages();
// Vite would otherwise list every import of the sources that has no file extension.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true';
const vite = await import('vite');

const port = Number(process.env.PORT || 5173);
const address = { port, host: process.env.HOST || 'localhost', strictPort: true };

const task = Object.entries(tasks).find(([name]) => name === process.argv[2])?.[1] ?? tasks.start;
await task().catch((error) => {
  const taken = error.message.includes('already in use');
  console.error(taken ? `Port ${port} is taken. Set PORT to another one.` : error);
  process.exit(1);
});

/** @param {{ resolvedUrls: import('vite').ResolvedServerUrls | null }} server */
function tell({ resolvedUrls }) {
  const [url] = [...(resolvedUrls?.local ?? []), ...(resolvedUrls?.network ?? [])];
  console.log(`Bexaro is running at ${url}app/`);
}
