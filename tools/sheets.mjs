import { chromiumPath } from './chromium.mjs';
import { ensurePackages } from './setup.mjs';

/*
 * Draws every screen and room into .local/sheets/. A width, a text size and a height may follow:
 * `npm run sheets 320 150`, `npm run sheets 740 100 360`.
 */
await ensurePackages();
process.env.CHROMIUM_PATH = chromiumPath();
// Vite would otherwise list every import of the sources that has no file extension.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true';
const { runnerImport } = await import('vite');

/** @type {{ module: typeof import('../e2e/sheets') }} */
const { module } = await runnerImport('./e2e/sheets.ts');
const [width = 360, text = 100, height = 740] = process.argv.slice(2).map(Number);
await module.drawSheets(width, text, height);
