import { mkdirSync, readdirSync } from 'node:fs';
import { ensurePackages, stop } from './setup.mjs';

/**
 * `build` builds the page into dist/, `start` builds and serves it, `dev` serves the sources and reloads them at every
 * change. Both servers bring the local parts along, and listen where `PORT` and `HOST` say.
 */
const tasks = {
  async build() {
    await buildPage();
    if (!platform) console.log(WITHOUT_ORIGIN);
  },
  async start() {
    // It takes the port and the data file first: one that can't start must not take the page from the one that runs.
    mkdirSync('dist', { recursive: true });
    const server = await vite.preview({ preview: address });
    await buildPage();
    tell(server);
  },
  async dev() {
    const server = await vite.createServer({ server: address, customLogger: quietLogger(), plugins: [withExamples()] });
    tell(await server.listen());
  },
};

const WITHOUT_ORIGIN =
  'Opened from its files, as in the host app, this page reaches no platform: BEXARO_PLATFORM_ORIGIN names one for the build.';

await ensurePackages();
// Vite would otherwise list every import of the sources that has no file extension.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true';
const vite = await import('vite');

const { PORT, HOST, BEXARO_PLATFORM_ORIGIN: platform, LOCAL_MODEL_URL: model } = process.env;
const address = { port: Number(PORT || 5173), host: HOST || 'localhost', strictPort: true };
const { port, host } = address;
if (!Number.isInteger(port) || port < 0 || port > 65535) stop(`PORT is no number up to 65535: ${PORT}`);
if (platform && !(/^https?:/.test(platform) && URL.canParse(platform))) {
  stop(`BEXARO_PLATFORM_ORIGIN is no address: ${platform}. It begins with https:// or http://`);
}

const task = Object.entries(tasks).find(([name]) => name === process.argv[2])?.[1] ?? tasks.start;
await task().catch((error) => {
  if (error.message.includes('already in use')) stop(`Port ${port} is taken. Set PORT to another one.`);
  if (['listen', 'getaddrinfo'].includes(error.syscall)) {
    stop(`No server can listen at ${host}:${port} (${error.code}). Set HOST or PORT to another one.`);
  }
  stop(error.name === 'CannotStart' ? error.message : error);
});

function buildPage() {
  return vite.build({ logLevel: 'warn' });
}

/**
 * The assistant learns from its examples when the server starts, so a change of them starts it anew.
 * @returns {import('vite').Plugin}
 */
function withExamples() {
  const folder = 'local/platform/assistant/deeds/hearing/examples';
  return {
    name: 'with-examples',
    configResolved({ root, configFileDependencies }) {
      for (const name of readdirSync(folder))
        configFileDependencies.push(vite.normalizePath(`${root}/${folder}/${name}`));
    },
  };
}

/** The script holds copies of some data files that the page also reads at run time, and that is meant. */
function quietLogger() {
  const logger = vite.createLogger();
  const { warn } = logger;
  logger.warn = (text, options) => {
    if (!text.includes('Assets in public directory cannot be imported')) warn(text, options);
  };
  return logger;
}

/** @param {{ resolvedUrls: import('vite').ResolvedServerUrls | null }} server */
function tell({ resolvedUrls }) {
  const [url, ...others] = [...(resolvedUrls?.local ?? []), ...(resolvedUrls?.network ?? [])];
  console.log(`Bexaro is running at ${url}app/`);
  for (const other of others) console.log(`On a phone in the same network: ${other}app/`);
  if (model) console.log(`What the assistant is asked goes to the language model at ${new URL(model).host}`);
}
