import { hasBrowserRecognition } from '../platform/speech/recognition';
import { webViewSpeech } from '../platform/speech/web-view';
import { knownServerCaps } from './platform-capabilities';

/** What can hear and speak on this device, as far as it is known without asking the platform. */
export function getProviders() {
  const host = window.BexaroNative;
  const capabilities = knownServerCaps();
  return {
    nativeStt: typeof host?.startListening === 'function',
    nativeTts: typeof host?.speakText === 'function',
    browserStt: hasBrowserRecognition(),
    webviewTts: webViewSpeech.available(),
    serverStt: capabilities?.server?.speechToText === true,
    serverTts: capabilities?.server?.textToSpeech === true,
    serverChecked: capabilities !== undefined,
  };
}

export function isReady(): boolean {
  const { nativeStt, nativeTts, browserStt, webviewTts } = getProviders();
  return nativeStt || nativeTts || browserStt || webviewTts;
}
