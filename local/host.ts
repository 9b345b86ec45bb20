import type { HostApp } from '../src/platform/host-app';
import type { HostAnswer, HostRequest } from '../src/platform/transport';
import { fromBase64, toBase64 } from '../src/util/base64';
import { isHarmlessInBrowser } from '../src/util/media-type';
import { watchForReturn } from './browser-return';
import { LOCAL_VOICES } from './platform/voices';
import { platformOrigin } from './platform-origin';
import { SAMPLE_APPS } from './sample-apps';
import { showSignIn } from './sign-in-dialog';
import { closeSpeechPanel, openSpeechPanel } from './speech-panel';

type Request = HostRequest & { timeoutMs: number };

/** The files that were just saved, by their addresses, and the type of each. */
const savedFiles = new Map<string, string>();

let hasUsageAccess = false;

const NO_ANSWER: HostAnswer = { status: 0, headers: {}, bodyText: '' };

/** Speaks with the voices of the local platform. */
const player = new Audio();

/**
 * The phone's host app, as far as a desktop browser can be one. It offers no secure storage, since the browser has none.
 * A browser has no apps to count either, so it makes some up, and grants usage access where a phone opens its settings.
 */
export const host = {
  http(url: string, options: string): string {
    return JSON.stringify(requestBlocking(url, JSON.parse(options)));
  },

  httpAsync(id: string, url: string, options: string): void {
    const answer = (result: HostAnswer) => {
      // Text, as from a phone's host app; only a stream has to go over as an object.
      window.BexaroPlatform?.__onHttpResult(id, result.stream ? result : JSON.stringify(result));
    };
    request(url, JSON.parse(options)).then(answer, () => answer(NO_ANSWER));
  },

  openUrl(url: string): void {
    window.open(url, '_blank', 'noopener');
  },

  startGoogleSignIn(): string {
    const opened = window.open(`${platformOrigin()}/api/auth/google?mobile=1`, '_blank');
    if (!opened) return '';
    opened.opener = null;
    watchForReturn();
    return 'external-browser';
  },

  noteOAuthSignInStarted: watchForReturn,
  showLogin: showSignIn,

  /** The browser takes the file over and saves it among its downloads. */
  saveFile(base64: string, name: string, type: string): string {
    try {
      const address = URL.createObjectURL(new Blob([fromBase64(base64)], { type }));
      Object.assign(document.createElement('a'), { href: address, download: name }).click();
      savedFiles.set(address, type);
      setTimeout(() => {
        URL.revokeObjectURL(address);
        savedFiles.delete(address);
      }, 60_000);
      return JSON.stringify({ ok: true, uri: address, name });
    } catch (error) {
      return JSON.stringify({ ok: false, error: String(error) });
    }
  },

  /** The browser is the viewer of what it may show; the rest lies among its downloads. */
  openFile(uri: string): void {
    if (isHarmlessInBrowser(savedFiles.get(uri) ?? '')) window.open(uri, '_blank', 'noopener');
  },

  /** Downloads the package like any file; the browser does so only from the page's own server, and refuses the rest. */
  downloadAndInstallApk(url: string): void {
    if (new URL(url).origin !== location.origin) throw new Error(`Packages come from ${location.origin} alone`);
    Object.assign(document.createElement('a'), { href: url, download: '' }).click();
  },

  /** A browser's bars follow the page's theme colour. */
  setSystemBarsLight(light: boolean): void {
    const known = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]');
    const colour =
      known ?? document.head.appendChild(Object.assign(document.createElement('meta'), { name: 'theme-color' }));
    colour.content = light ? '#ffffff' : '#000000';
  },

  printPage: () => window.print(),

  getInstalledApps: () =>
    JSON.stringify(hasUsageAccess ? { ok: true, apps: SAMPLE_APPS } : { ok: false, reason: 'usage_access_required' }),
  openUsageAccessSettings(): void {
    hasUsageAccess = true;
  },

  startListening(langTag: string, id: string): void {
    openSpeechPanel(langTag, (payload) => window.BexaroVoice.__onSttResult(id, JSON.stringify(payload)));
  },
  stopListening: closeSpeechPanel,

  speakText(text: string, voice: string, rate: number, pitch: number, id: string, volume: number): void {
    const done = (ok: boolean) => window.BexaroVoice.__onTtsDone(id, JSON.stringify({ ok }));
    const query = new URLSearchParams({ text, voice, rate: String(rate), pitch: String(pitch) });
    player.onended = () => done(true);
    player.onerror = () => done(false);
    player.volume = volume;
    player.src = `${platformOrigin()}/local/speech?${query}`;
    player.play().catch(() => done(false));
  },
  stopSpeaking: () => player.pause(),
  listVoices: () => JSON.stringify(LOCAL_VOICES),
} satisfies HostApp;

async function request(url: string, options: Request): Promise<HostAnswer> {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(new DOMException('timeout', 'TimeoutError')), options.timeoutMs);
  const response = await fetch(url, {
    method: options.method,
    headers: options.headers,
    body: bodyOf(options),
    credentials: new URL(url).origin === platformOrigin() ? 'include' : 'omit',
    signal: limit.signal,
  });
  const { status, body } = response;
  const headers = Object.fromEntries(response.headers);
  // A stream's time goes on running: the host bounds the whole answer, not only its head.
  if (options.stream && body && headers['content-type']?.includes('text/event-stream')) {
    return { status, headers, bodyText: '', stream: body };
  }
  const bytes = new Uint8Array(await response.arrayBuffer());
  clearTimeout(timer);
  return { status, headers, ...contentOf(bytes) };
}

function requestBlocking(url: string, options: Request): HostAnswer {
  const call = new XMLHttpRequest();
  call.open(options.method, url, false);
  for (const [name, value] of Object.entries(options.headers)) call.setRequestHeader(name, value);
  call.withCredentials = new URL(url).origin === platformOrigin();
  // A blocking request gives text only; this character set keeps each byte as one character.
  call.overrideMimeType('text/plain; charset=x-user-defined');
  try {
    call.send(bodyOf(options));
  } catch {
    return NO_ANSWER;
  }
  const lines = call.getAllResponseHeaders().trim().split('\r\n');
  const headers = Object.fromEntries(lines.map((line) => line.split(/: (.*)/s, 2)));
  return {
    status: call.status,
    headers,
    ...contentOf(Uint8Array.from(call.responseText, (char) => char.charCodeAt(0))),
  };
}

function bodyOf({ body, bodyBase64 }: Request): string | Uint8Array<ArrayBuffer> | null {
  return bodyBase64 ? fromBase64(bodyBase64) : (body ?? null);
}

function contentOf(bytes: Uint8Array) {
  return { bodyText: new TextDecoder().decode(bytes), bodyBase64: toBase64(bytes) };
}
