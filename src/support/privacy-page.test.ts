import { expect, test } from 'vitest';
import { requests } from '../testing/platform-requests';
import { PAGES } from './pages';

/*
 * The privacy page has to name whatever is sent or stored. Who adds something finds here which words of the page cover
 * it, or writes them.
 */

const sources = import.meta.glob<string>(['/src/**/*.ts', '!/src/**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
});

const STORED: [keys: RegExp, words: string][] = [
  [/^vorla\.v2(\.mark|\.bak|\.corrupt)?$/, 'Your conversations, notebooks, tasks'],
  [/^vorla\.v2\.wipe-/, 'a digital fingerprint of the wipe PIN'],
  [/^(library\.|vorla-v2$)/, 'The files of your library'],
  [/^vorla-v2-copy$/, 'A backup copy of all this'],
  [/^vorla-v2-fetched$/, 'copies of your account’s pictures'],
  [/^vorla\.(draft|typed)\./, 'what you have begun to write'],
  [/^vorla\.support\./, 'support tickets'],
  [/^vorla\.(experts\.v1|foundry)/, 'the experts’ tasks and your skill requests'],
  [/^vorla\.integrations\./, 'a log of faults of connected services'],
  [/^vorla\.activity/, 'a copy of your account’s activity log'],
  [/^avatar\.settings\./, 'the settings of voice and character'],
  [
    /^(signOutOwed|browserSignInStarted|automation-turns|queue-begun|half-allowed|announced-papers|vorla\.(professionReminder|introSnooze|modesPlaceForm|experts\.consent))\./,
    'small marks',
  ],
];

const SENT: [paths: RegExp, words: string][] = [
  [/^auth\/profile|^vorla\/me\/dialect/, 'what you write in your profile'],
  [/^auth\/(config|me)/, 'how one signs in'],
  [/^approvals|^assistant\/requests|^vorla\/decisions/, 'Your approvals, decisions, buttons'],
  [/^buttons|^automations|^vorla\/(request-queue|morning-summary)/, 'automations with their results'],
  [/^connections|^google|^vorla\/(providers|social-links|email-)/, 'The services that you connect'],
  [/^device/, 'The state of battery, memory and connection'],
  [/^memory|^tasks|^vorla\/(user-tasks|goals|notebooks|space-pins|designs)/, 'tasks, goals, notebooks, memory'],
  [/^vorla\/(activity-log|identity-access)/, 'when you opened the cards of memory and instructions'],
  [/^vorla\/(experts?-|work-log|control-view|how-i-work|my-data|guide|about-engineer)/, 'What you ask to have fetched'],
  [/^vorla\/(app|browser-status|download-sources)/, 'The app’s version'],
  [/^vorla\/(assistant|conversations)/, 'Your whole conversations'],
  [/^vorla\/(files|public-review)/, 'Conversations and files that you make “public”'],
  [/^vorla\/(quiet|proactive|tour)/, 'quiet mode with the notices that it puts off'],
  [/^vorla\/(modes|news)/, 'The places that you name'],
  [/^vorla\/(downloads|market-prices|avatar-outfit)/, 'links, prices, new skills'],
  [
    /^vorla\/(batch1|attendance|car-maintenance|hair-tools|health-habits|house|kids-|play|profession-|recipes|savings|small-business|travel|user-assets)/,
    'What you record in the rooms',
  ],
];

test('each key under which the device keeps something is covered by the privacy page', () => {
  const keys = Object.values(sources).flatMap((code) =>
    [...code.matchAll(/(?:'bexaro\.|objectStore\('bexaro-)([\w.-]+)'/g)].map(([, key]) => key),
  );
  expect(uncovered(STORED, keys)).toEqual([]);
});

test('so is each request that is made for somebody', () => {
  const paths = [...requests.matchAll(/ \/api\/([^ ?]+)/g)].map(([, path]) => path);
  expect(uncovered(SENT, paths)).toEqual([]);
});

function uncovered(table: [RegExp, string][], names: (string | undefined)[]): string[] {
  const known = table.filter(([, words]) => PAGES.privacy.en.includes(words));
  return [...new Set(names)].flatMap((name) => (name && !known.some(([names]) => names.test(name)) ? [name] : []));
}
