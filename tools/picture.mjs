import { chromiumPath } from './chromium.mjs';
import { ensurePackages } from './setup.mjs';

/* Draws the picture with which the README begins: two conversations and a room, as the app shows them now. */
await ensurePackages();
process.env.CHROMIUM_PATH = chromiumPath();
// Vite would otherwise list every import of the sources that has no file extension.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true';
const { runnerImport } = await import('vite');

/** @type {{ module: typeof import('../e2e/picture') }} */
const { module } = await runnerImport('./e2e/picture.ts');
await module.drawPicture('bexaro.jpg');
