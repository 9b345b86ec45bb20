import { execFileSync } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import { homedir } from 'node:os';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/**
 * Where macOS and Windows install programs, which puts none of them on the path.
 * @type {Partial<Record<NodeJS.Platform, { folders: (string | undefined)[], programs: string[] }>>}
 */
const INSTALLED = {
  darwin: {
    folders: ['/Applications', join(homedir(), 'Applications')],
    programs: ['Google Chrome.app/Contents/MacOS/Google Chrome', 'Chromium.app/Contents/MacOS/Chromium'],
  },
  win32: {
    folders: [process.env.PROGRAMFILES, process.env['PROGRAMFILES(X86)'], process.env.LOCALAPPDATA],
    programs: ['Google/Chrome/Application/chrome.exe', 'Chromium/Application/chrome.exe'],
  },
};

/**
 * The browser of the tests: `CHROMIUM_PATH`, else an installed one, else Debian's package when this is root on Debian.
 * @returns {string}
 */
export function chromiumPath() {
  const set = process.env.CHROMIUM_PATH;
  if (set) return set;
  return onPath() ?? amongPrograms() ?? fromDebian() ?? fail();
}

function onPath() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return folders.flatMap((folder) => NAMES.map((name) => join(folder, name))).find(isProgram);
}

function amongPrograms() {
  const { folders, programs } = INSTALLED[process.platform] ?? { folders: [], programs: [] };
  return folders.flatMap((folder) => (folder ? programs.map((name) => join(folder, name)) : [])).find(isProgram);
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

function fromDebian() {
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
