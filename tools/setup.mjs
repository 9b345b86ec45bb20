import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { lstatSync, statSync, unlinkSync } from 'node:fs';
import { createInterface } from 'node:readline';

const root = new URL('../', import.meta.url);
const SILENCE_MS = 5000;

/** Installs the packages of the lock file, unless they are there already. */
export async function ensurePackages() {
  if (!isNewEnough()) stop(`Bexaro needs Node 20.19, 22.12 or a newer one. This is ${process.version}.`);
  if (changedAt('node_modules/.package-lock.json') >= changedAt('package-lock.json')) return;
  console.log('Installing the packages. Up to 85 MB have to be loaded…');
  if (!(await install())) stop('The packages could not be installed. The first start needs a network.');
}

/** Also an interrupted npm is waited for: it would still be deleting its packages below the next start. */
async function install() {
  const packages = new URL('node_modules', root);
  // npm would first empty the folder that a link leads to.
  if (lstatSync(packages, { throwIfNoEntry: false })?.isSymbolicLink()) unlinkSync(packages);
  const npm = spawn('npm ci --no-audit --no-fund --no-color --loglevel=http', {
    cwd: root,
    shell: true,
    stdio: ['ignore', 'ignore', 'pipe'],
  });
  const ended = once(npm, 'close');
  const silence = setTimeout(() => console.log('No network answers yet. npm goes on trying…'), SILENCE_MS);
  let interrupted = false;
  // Ctrl+C reaches npm by itself. The first one lets it clear up, the second one ends it.
  const interrupt = () => {
    clearTimeout(silence);
    if (!interrupted) console.log('Waiting until npm has cleared up. Ctrl+C again ends it at once.');
    interrupted = true;
  };
  process.on('SIGINT', interrupt);
  for await (const line of createInterface(npm.stderr)) {
    if (/^npm http fetch GET \d/.test(line)) clearTimeout(silence);
    if (!line.startsWith('npm http')) console.error(line);
  }
  clearTimeout(silence);
  const [code] = await ended;
  process.off('SIGINT', interrupt);
  if (interrupted) process.exit(130);
  return code === 0;
}

/** As far as the tools that build the page run there. */
function isNewEnough() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  return major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19);
}

/**
 * Ends with one sentence, where a trace would only hide it.
 * @param {string} why
 * @returns {never}
 */
export function stop(why) {
  console.error(why);
  process.exit(1);
}

/** @param {string} file */
function changedAt(file) {
  return statSync(new URL(file, root), { throwIfNoEntry: false })?.mtimeMs ?? 0;
}
