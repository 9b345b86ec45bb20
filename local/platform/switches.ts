import { setTimeout as pause } from 'node:timers/promises';
import type { BrowserStatus } from '../../src/platform/endpoints/assistant';
import { oneOf, readFields, text, wholeNumber } from './fields';

const MODES = ['normal', 'asleep', 'offline', 'slow', 'refusing', 'cut', 'losing'] as const;

/** How the platform behaves at the moment, so that failures can be tried. */
export interface Behaviour {
  /**
   * asleep: the first request wakes the platform, and nothing is answered until it is up;
   * offline: connections break; slow: every answer is late; refusing: every answer is `status`;
   * cut: the assistant's stream breaks off after its first event; losing: the work is done and its answer lost.
   */
  mode: (typeof MODES)[number];
  status: number;
  /** How long waking up takes, or how late a slow answer is. */
  seconds: number;
  /** How many more requests are hit before everything is normal again. */
  count?: number;
  /** Only requests whose path begins so are hit. */
  path: string;
}

const SESSION_NAME = 'مقارنة الأسعار — example.com';

const RELEASES = ['none', 'optional', 'unpublished', 'mandatory', 'mandatory unpublished'] as const;
/** Which newer version of the app there is; an unpublished one has no package yet. */
export type Release = (typeof RELEASES)[number];

/** What the platform hears and says. */
export interface Speech {
  hears: boolean;
  speaks: boolean;
  /** The words that any speech is turned into; without them, the platform says how much it has heard. */
  heard: string;
}

export interface Switches {
  read(): Behaviour;
  release(): Release;
  speech(): Speech;
  isWeatherKnown(): boolean;
  /** The browser in which the assistant works, for every account. */
  agentBrowser(): Omit<BrowserStatus, 'ok'>;
  /** From where the platform may download, beside itself. */
  documentedHosts(): string[];
  set(body: unknown): void;
  /** What befalls this request: the waiting is done when the promise resolves. */
  meet(path: string): Promise<Fate>;
}

export type Fate = 'answer' | 'break' | 'cut' | 'lose' | { status: number };

export function createSwitches(): Switches {
  let now: Behaviour = behaviour({});
  let awake: Promise<void> | undefined;
  let release = releaseOf({});
  let speech = speechOf({});
  let weather = weatherIn({});
  let hosts = hostsIn({});
  let browser = { active: false, lastActivityAt: '', lastSessionName: '' };

  return {
    read: () => now,
    release: () => release,
    speech: () => speech,
    isWeatherKnown: () => weather === 'known',
    agentBrowser: () => browser,
    documentedHosts: () => hosts,
    set(body) {
      now = behaviour(body);
      release = releaseOf(body);
      speech = speechOf(body);
      weather = weatherIn(body);
      hosts = hostsIn(body);
      browser = browserAfter(browser, body);
      awake = undefined;
    },
    async meet(path) {
      const { mode, status, seconds } = now;
      if (mode === 'normal' || !path.startsWith(now.path)) return 'answer';
      if (mode === 'asleep') {
        awake ??= wake(now);
        await awake;
        return 'answer';
      }
      if (now.count !== undefined && --now.count === 0) now = behaviour({});
      if (mode === 'slow') await pause(seconds * 1000);
      if (mode === 'offline') return 'break';
      if (mode === 'cut') return 'cut';
      if (mode === 'losing') return 'lose';
      return mode === 'refusing' ? { status } : 'answer';
    },
  };

  async function wake(sleeping: Behaviour): Promise<void> {
    await pause(sleeping.seconds * 1000);
    if (now === sleeping) now = behaviour({});
  }
}

function behaviour(body: unknown): Behaviour {
  const { seconds, status, path, ...fields } = readFields(body, {
    mode: oneOf(MODES, 'normal'),
    status: wholeNumber(400, 599),
    seconds: wholeNumber(0, 600),
    count: wholeNumber(1, 1000),
    path: text(200),
  });
  return {
    ...fields,
    status: status ?? 500,
    seconds: seconds ?? (fields.mode === 'slow' ? 3 : 20),
    path: path.startsWith('/api/') ? path : fields.mode === 'cut' ? '/api/vorla/assistant' : '/api/',
  };
}

function speechOf(body: unknown): Speech {
  const { hearing, speaking, heard } = readFields(body, {
    hearing: oneOf(['on', 'off'], 'on'),
    speaking: oneOf(['on', 'off'], 'on'),
    heard: text(500),
  });
  return { hears: hearing === 'on', speaks: speaking === 'on', heard };
}

function releaseOf(body: unknown): Release {
  return readFields(body, { release: oneOf(RELEASES, 'none') }).release;
}

function weatherIn(body: unknown): 'known' | 'unknown' {
  return readFields(body, { weather: oneOf(['known', 'unknown'], 'known') }).weather;
}

/** A session counts as active work when it is started, and once more when it is ended. */
function browserAfter(before: Omit<BrowserStatus, 'ok'>, body: unknown): Omit<BrowserStatus, 'ok'> {
  const active = readFields(body, { browser: oneOf(['ended', 'active'], 'ended') }).browser === 'active';
  if (active === before.active) return before;
  return { active, lastActivityAt: new Date().toISOString(), lastSessionName: active ? SESSION_NAME : '' };
}

function hostsIn(body: unknown): string[] {
  return readFields(body, { sources: text(500) })
    .sources.split(/[\s,]+/)
    .filter(Boolean);
}
