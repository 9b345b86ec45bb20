/** What the phone's host app offers the page. An older host may lack any of it, so each call asks first. */
export interface HostApp {
  /** Answers with the text of a `HostAnswer`, and holds the page until then. */
  http?(url: string, request: string): string;
  /** Returns at once and answers later, once, through `__onHttpResult` of `BexaroPlatform` with the same id. */
  httpAsync?(id: string, url: string, request: string): void;
  openUrl?(url: string): void;
  /** Opens the platform's Google sign-in; "custom-tab" or "external-browser" tell that a browser has opened. */
  startGoogleSignIn?(): string;
  noteOAuthSignInStarted?(): void;
  showLogin?(): void;
  secureStore?(key: string, value: string): void;
  secureGet?(key: string): Stored | Promise<Stored>;
  secureDelete?(key: string): void;
  /**
   * Saves into the device's downloads; the answer is a JSON text whose `ok` tells the outcome, and whose `uri` names the
   * file to `openFile`.
   */
  saveFile?(base64: string, name: string, mime: string): string;
  /** Shows a saved file in the device's viewer for its kind. */
  openFile?(uri: string): void;
  setSystemBarsLight?(light: boolean): void;
  printPage?(): void;
  /** Downloads in the background, then asks the user to install. */
  downloadAndInstallApk?(url: string): void;
  openAppSettings?(): void;
  /** Starts one recognition, and answers through `__onSttResult` of `BexaroVoice` with the same id. */
  startListening?(langTag: string, id: string): void;
  stopListening?(): void;
  /** Speaks one text, and answers through `__onTtsDone` of `BexaroVoice` with the same id. */
  speakText?(text: string, voiceName: string, rate: number, pitch: number, id: string, volume: number): void;
  stopSpeaking?(): void;
  /** The device's voices, as a list or its JSON text. */
  listVoices?(): unknown;
  /**
   * The apps on the phone, as a JSON text. Holds the page until all are counted, and needs the system's usage access.
   */
  getInstalledApps?(): string;
  /** Opens the system's page on which the user grants usage access. */
  openUsageAccessSettings?(): void;
}

type Stored = string | null | undefined;

type Transport = HostApp & Required<Pick<HostApp, 'http'>>;

/** For whoever builds the host app. */
export const BUILD_NOTES = {
  allowBackup: false,
  debuggable: false,
  tokensIn: "the device's hardware-backed key store, never plain preferences or files",
  network: "HTTPS only, to the platform's endpoint",
  nativeTransport:
    'the HTTP client keeps its own cookie jar and sends the session cookie itself, without an Origin header: ' +
    "the platform refuses requests from the web view's own client",
  packageDecisionPending: true,
};

/** The host app, for every call to it from here. One without `http` counts as absent. */
export function nativeBridge(): Transport | undefined {
  const host = window.BexaroNative;
  return offersHttp(host) ? host : undefined;
}

export function hasNativeTransport(): boolean {
  return nativeBridge() !== undefined;
}

function offersHttp(host: HostApp | undefined): host is Transport {
  return typeof host?.http === 'function';
}
