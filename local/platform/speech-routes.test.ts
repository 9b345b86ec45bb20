import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { encodeWav } from '../../src/platform/speech/wav';
import { servePlatform } from './test-server';

const folder = mkdtempSync(join(tmpdir(), 'bexaro-'));
const platform = await servePlatform({ data: join(folder, 'platform.json') });
const salma = { name: 'Salma', email: 'salma@example.com', password: 'a good password', businessName: 'Bakery' };
const cookie = await platform.register(salma);

afterAll(() => {
  platform.close();
  rmSync(folder, { recursive: true });
});

/** A second of silence, half a second of a tone, and silence again. */
const tone = Float32Array.from({ length: 40_000 }, (_, place) =>
  place > 16_000 && place <= 24_000 ? Math.sin(place / 8) / 2 : 0,
);

async function transcribe(recording: Blob, query = '?consent=true&lang=ar') {
  const headers = { 'Content-Type': 'audio/wav', Cookie: cookie };
  const answer = await fetch(`${platform.url}/api/speech/transcribe${query}`, {
    method: 'POST',
    headers,
    body: recording,
  });
  return [answer.status, (await answer.json()).text];
}

test('only speech that may be heard, in the right format, becomes text', async () => {
  expect(await transcribe(encodeWav(tone, 16_000))).toEqual([200, 'local platform: 0.5 s of speech heard']);
  expect(await transcribe(encodeWav(new Float32Array(16_000), 16_000))).toEqual([200, '']);
  expect(await transcribe(encodeWav(tone, 16_000), '')).toEqual([403, undefined]);
  expect(await transcribe(encodeWav(tone, 44_100))).toEqual([415, undefined]);
  await platform.post('/local/switch', { hearing: 'off', speaking: 'off' });
  expect(await transcribe(encodeWav(tone, 16_000))).toEqual([503, undefined]);
  expect((await platform.post('/api/speech/synthesize', { text: 'مرحبا' }, cookie)).status).toBe(503);
});
