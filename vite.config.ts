import { cpSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { defineConfig, type Plugin } from 'vite';
import { localParts } from './local/parts';
import { catalogFile } from './src/agent/skills/catalog-file';
import { firstRunSeed } from './src/store/state-fields';
import { OLDEST_WEB_VIEW, SHIPPED } from './src/support/shipped';

const { BEXARO_PLATFORM_ORIGIN, BEXARO_OWNER_EMAIL, LOCAL_DATA, LOCAL_ADMIN_EMAIL, LOCAL_ADMIN_PASSWORD } = process.env;
const { LOCAL_MODEL_URL, LOCAL_MODEL_KEY, LOCAL_MODEL_NAME } = process.env;

export default defineConfig({
  base: './',
  define: {
    // Of an address with a path, or a slash at its end, the origin alone.
    __PLATFORM_ORIGIN__: JSON.stringify(BEXARO_PLATFORM_ORIGIN ? new URL(BEXARO_PLATFORM_ORIGIN).origin : ''),
    __OWNER_EMAIL__: JSON.stringify(BEXARO_OWNER_EMAIL ?? ''),
  },
  // For the page from its sources, as for its tests: a file of a library that is first found on the way breaks the page
  // that asked for it. The icons are a thousand files, and come as one.
  optimizeDeps: { include: ['lucide'], exclude: ['lit-html'] },
  build: {
    outDir: 'dist/app',
    copyPublicDir: false,
    target: `chrome${OLDEST_WEB_VIEW}`,
    modulePreload: false,
    cssCodeSplit: false,
    // The page is one script, since it also opens from files, where a browser loads no parts of it later.
    chunkSizeWarningLimit: Number.POSITIVE_INFINITY,
    rolldownOptions: { output: { format: 'iife' } },
  },
  plugins: [
    seedInPage(),
    classicPage(),
    dataFolders(),
    skillsCatalog(),
    licences(),
    localParts({
      data: LOCAL_DATA ?? '.local/platform.json',
      admin:
        LOCAL_ADMIN_EMAIL && LOCAL_ADMIN_PASSWORD
          ? { email: LOCAL_ADMIN_EMAIL, password: LOCAL_ADMIN_PASSWORD }
          : undefined,
      model: LOCAL_MODEL_URL ? { url: LOCAL_MODEL_URL, key: LOCAL_MODEL_KEY, name: LOCAL_MODEL_NAME } : undefined,
    }),
  ],
});

/** Gives the page's own first script the state of a fresh device. */
function seedInPage(): Plugin {
  return {
    name: 'seed-in-page',
    transformIndexHtml: (page) =>
      // An escaped "<" keeps a text from closing the script.
      page.replace('/*first-run-seed*/null', () => JSON.stringify(firstRunSeed()).replaceAll('<', '\\u003c')),
  };
}

/** The phone's host app opens the page from files, where a browser refuses module scripts and cross-origin fetches. */
function classicPage(): Plugin {
  return {
    name: 'classic-page',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler: (page) => page.replaceAll('type="module" crossorigin', 'defer').replaceAll(' crossorigin', ''),
    },
  };
}

/** The data folders lie beside the page, as in the host app. */
function dataFolders(): Plugin {
  return {
    name: 'data-folders',
    apply: 'build',
    buildStart: () => rmSync('dist', { recursive: true, force: true }),
    closeBundle() {
      cpSync('public', 'dist', { recursive: true });
      for (const file of figureFiles()) cpSync(`public/avatar/${file}`, `dist/app/assets/${file}`);
      rmSync(`dist/${SKILLS}/kinds.json`);
      writeFileSync(`dist/${SKILLS}/catalog.json`, catalogText());
      // For a page opened from files, which may fetch none.
      writeFileSync(`dist/${SKILLS}/catalog.js`, `window.BexaroSkillsCatalog=${catalogText()}`);
    },
  };
}

const SKILLS = 'app/assets/skills';

/** A build writes the catalogue of skills; here it is made anew for each reader. */
function skillsCatalog(): Plugin {
  return {
    name: 'skills-catalog',
    apply: 'serve',
    configureServer({ middlewares }) {
      middlewares.use(`/${SKILLS}/catalog.json`, (_, response) => {
        response.setHeader('Content-Type', 'application/json');
        response.end(catalogText());
      });
    },
  };
}

function catalogText(): string {
  const table = readFileSync(`public/${SKILLS}/kinds.json`, 'utf8');
  return JSON.stringify(catalogFile(JSON.parse(table), Buffer.byteLength(table)));
}

/** The avatar's figure without a ground lies among the page's own files too. */
const figureFiles = () => readdirSync('public/avatar').filter((file) => file.startsWith('bexaro-'));

/** The licences of what others wrote and the page contains. A package that is in the page and not in the list fails the build. */
function licences(): Plugin {
  return {
    name: 'licences',
    apply: 'build',
    generateBundle() {
      const packages = [...this.getModuleIds()].map((id) => /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(id)?.[1]);
      const unnamed = new Set(packages.filter((name) => name && !SHIPPED.some((shipped) => shipped.name === name)));
      if (unnamed.size) this.error(`Name in src/support/shipped.ts what the page contains: ${[...unnamed].join(', ')}`);
    },
    closeBundle() {
      const texts = SHIPPED.map(
        ({ name }) => `${name}\n\n${readFileSync(`node_modules/${name}/LICENSE`, 'utf8').trim()}`,
      );
      writeFileSync('dist/app/LICENSES.txt', `${texts.join('\n\n\n')}\n`);
    },
  };
}
