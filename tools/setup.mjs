import { execSync } from 'node:child_process';
import { statSync } from 'node:fs';

const root = new URL('../', import.meta.url);

/** Installs the packages of the lock file, unless they are there already. */
export function ensurePackages() {
  if (changedAt('node_modules/.package-lock.json') >= changedAt('package-lock.json')) return;
  console.log('Installing the packages…');
  execSync('npm ci --no-audit --no-fund', { cwd: root, stdio: ['ignore', 'ignore', 'inherit'] });
}

/** @param {string} file */
function changedAt(file) {
  return statSync(new URL(file, root), { throwIfNoEntry: false })?.mtimeMs ?? 0;
}
