import { Refusal } from './refusal';
import type { Route } from './route';

const RECORDING_LIMIT = 12 * 1024 * 1024;

/** The local platform neither hears nor speaks, and says so; the app then uses what the device has. */
export const speechRoutes: Route[] = [
  {
    method: 'GET',
    path: '/api/speech/capabilities',
    handle({ account }) {
      account();
      return { body: { ok: true, server: { speechToText: false, textToSpeech: false }, engines: [] } };
    },
  },
  {
    method: 'POST',
    path: '/api/speech/transcribe',
    uploadLimit: RECORDING_LIMIT,
    handle({ account, query }) {
      account();
      if (query.get('consent') !== 'true') throw new Refusal(403, 'يُحوَّل الصوت إلى نص بموافقتك فقط');
      throw new Refusal(503, 'لا محرك لتحويل الصوت إلى نص على هذه المنصة');
    },
  },
  {
    method: 'POST',
    path: '/api/speech/synthesize',
    handle({ account }) {
      account();
      throw new Refusal(503, 'لا محرك للنطق على هذه المنصة');
    },
  },
];
