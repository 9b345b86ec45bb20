import { buffer } from 'node:stream/consumers';
import { readFields, text } from './fields';
import { Refusal } from './refusal';
import type { Route } from './route';
import { secondsOfSpeech } from './speech-measure';
import { synthesize } from './speech-synthesis';
import type { Switches } from './switches';

const RECORDING_LIMIT = 12 * 1024 * 1024;

/** The local platform really speaks. It hears how long somebody spoke, but no words: those are set at /local/. */
export function speechRoutes(switches: Switches): Route[] {
  return [
    {
      method: 'GET',
      path: '/api/speech/capabilities',
      handle({ account }) {
        account();
        const { hears, speaks } = switches.speech();
        return { body: { ok: true, server: { speechToText: hears, textToSpeech: speaks }, engines: [] } };
      },
    },
    {
      method: 'POST',
      path: '/api/speech/transcribe',
      uploadLimit: RECORDING_LIMIT,
      async handle({ account, query, upload }) {
        account();
        const { hears, heard } = switches.speech();
        const recording = await buffer(upload.chunks);
        if (query.get('consent') !== 'true')
          throw new Refusal(403, 'يُحوَّل الصوت إلى نص بموافقتك فقط', 'Speech is turned into text only if you agree');
        if (!hears)
          throw new Refusal(
            503,
            'لا محرك لتحويل الصوت إلى نص على هذه المنصة',
            'This platform can’t turn speech into text',
          );
        const seconds = secondsOfSpeech(recording);
        const words = heard || `local platform: ${seconds.toFixed(1)} s of speech heard`;
        return { body: { ok: true, text: seconds ? words : '', language: query.get('lang') ?? 'ar' } };
      },
    },
    {
      method: 'POST',
      path: '/api/speech/synthesize',
      async handle({ account, body }) {
        account();
        if (!switches.speech().speaks)
          throw new Refusal(503, 'لا محرك للنطق على هذه المنصة', 'This platform can’t speak');
        const { text: spoken } = readFields(body, { text: text(8000) });
        return { file: { type: 'audio/wav', content: await synthesize(spoken) } };
      },
    },
    {
      // The voice of the device, for the host app's stand-in.
      method: 'GET',
      path: '/local/speech',
      async handle({ query }) {
        const [rate, pitch] = ['rate', 'pitch'].map((name) => Number(query.get(name)) || 1);
        const manner = { voice: query.get('voice') ?? '', rate, pitch };
        return { file: { type: 'audio/wav', content: await synthesize(query.get('text') ?? '', manner) } };
      },
    },
  ];
}
