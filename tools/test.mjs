import { execFile } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';
import { chromiumPath } from './chromium.mjs';
import { ensurePackages } from './setup.mjs';

/*
 * Every check of the project. The quick ones run first, side by side; when all of them hold, the tests follow. The last
 * line counts what passed and what failed.
 */
const checks = [
  { name: 'Format and lint', words: ['node_modules/@biomejs/biome/bin/biome', 'ci', '--diagnostic-level=error', '.'] },
  { name: 'Types', words: ['node_modules/typescript/bin/tsc', '--noEmit'] },
  { name: 'Build', words: ['tools/run.mjs', 'build'] },
];

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
await ensurePackages();
process.env.CHROMIUM_PATH = chromiumPath();

const broken = (await Promise.all(checks.map(isBroken))).filter(Boolean).length;
const { passed, failed } = broken ? { passed: 0, failed: broken } : await runTests();
console.log(`${passed} passed, ${failed} failed`);
process.exit(failed ? 1 : 0);

/** @param {typeof checks[number]} check */
async function isBroken({ name, words }) {
  try {
    await promisify(execFile)(process.execPath, words);
    return false;
  } catch (error) {
    const { stdout, stderr } = /** @type {{ stdout: string, stderr: string }} */ (error);
    console.error(`${name} failed:\n${stdout}${stderr}`);
    return true;
  }
}

async function runTests() {
  const { startVitest } = await import('vitest/node');
  const { state } = await startVitest('test', [], { run: true });
  const tests = state.getTestModules().flatMap((file) => [...file.children.allTests()]);
  const passed = tests.filter((test) => test.result().state === 'passed').length;
  const failed = tests.filter((test) => test.result().state === 'failed').length;
  // A test file that can't be loaded holds no test that could fail.
  return { passed, failed: failed || (process.exitCode ? 1 : 0) };
}
