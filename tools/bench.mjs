import { chromiumPath } from './chromium.mjs';
import { ensurePackages } from './setup.mjs';

/*
 * Measures the built page against a bare one with the same markup and style. Too slow for the tests, and a busy machine
 * disturbs it.
 */
await ensurePackages();
process.env.CHROMIUM_PATH = chromiumPath();
// Vite would otherwise list every import of the sources that has no file extension.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true';
const { build, runnerImport } = await import('vite');
await build({ logLevel: 'warn' });

/** @type {{ module: typeof import('../bench/bench') }} */
const { module } = await runnerImport('./bench/bench.ts');
process.exit((await module.bench()) ? 0 : 1);
