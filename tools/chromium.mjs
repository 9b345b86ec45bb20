import { execFileSync } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/**
 * The browser of the tests: `CHROMIUM_PATH`, else one on the path, else Debian's package when this is root on Debian.
 * @returns {string}
 */
export function chromiumPath() {
  const set = process.env.CHROMIUM_PATH;
  if (set) return set;
  return onPath() ?? installed() ?? fail();
}

function onPath() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return folders.flatMap((folder) => NAMES.map((name) => join(folder, name))).find(isProgram);
}

/** @param {string} file */
function isProgram(file) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

function installed() {
  if (process.getuid?.() !== 0 || !existsSync('/etc/debian_version')) return undefined;
  console.log('Installing Chromium for the tests…');
  aptGet('update');
  aptGet('install', '-y', '--no-install-recommends', 'chromium');
  return onPath();
}

/** @param {string[]} words */
function aptGet(...words) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  execFileSync('apt-get', words, { stdio: ['ignore', 'ignore', 'inherit'], env });
}

/** @returns {never} */
function fail() {
  console.error('The tests need Chromium: install it, or set CHROMIUM_PATH to its program.');
  process.exit(1);
}
