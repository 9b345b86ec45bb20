import { execSync } from 'node:child_process';
import { statSync } from 'node:fs';

const root = new URL('../', import.meta.url);

/** Installs the packages of the lock file, unless they are there already. */
export function ensurePackages() {
  if (!isNewEnough()) stop(`Bexaro needs Node 20.19, 22.12 or a newer one. This is ${process.version}.`);
  if (changedAt('node_modules/.package-lock.json') >= changedAt('package-lock.json')) return;
  console.log('Installing the packages…');
  try {
    execSync('npm ci --no-audit --no-fund', { cwd: root, stdio: ['ignore', 'ignore', 'inherit'] });
  } catch {
    stop('The packages could not be installed. The first start needs a network.');
  }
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
