import { ensurePackages } from './setup.mjs';

/* Shows how well the assistant hears what people want from it, and which of its examples contradict each other. */
await ensurePackages();
// Vite would otherwise list every import of the sources that has no file extension.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true';
const { runnerImport } = await import('vite');

/** @type {{ module: typeof import('../bench/hearing') }} */
const { module } = await runnerImport('./bench/hearing.ts');
module.showHearing();
