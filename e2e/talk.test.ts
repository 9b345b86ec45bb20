/*
 * Speaks a synthesized sentence to the app and follows it to the composer, the translator and a
 * call. Before the tests the sentence and a stretch of silence are written to one sound file.
 * phoneWithPlatformSpeech then opens an app that has to upload what it hears. Uploads are counted
 * outside the page and opened microphone tracks are kept inside it, so that tests can compare what
 * was sent with what is still listening.
 */
import { writeFileSync } from 'node:fs';
import { setTimeout as pause } from 'node:timers/promises';
import type { BrowserContext, Page } from 'playwright';
import { beforeAll, test } from 'vitest';
import { synthesize } from '../local/platform/speech-synthesis';
import { expect, goTo, openApp, platformIs, SPOKEN, signedInPhone } from './app';

/** Somewhat more than four seconds, and then silence. */
const SENTENCE = 'ذكّرني بموعد طبيب الأسنان يوم الثلاثاء القادم';
const SILENCE = Buffer.alloc(22050 * 2 * 4);
/** The timer once that is said. It is looked at once a second, which may miss one. */
const SAID = /^00:(0[6-9]|[1-5]\d)$/;

beforeAll(async () => {
  const speech = await synthesize(SENTENCE);
  // A WAV header of 44 bytes states two sizes, which must grow with the silence or a reader stops
  // where the sentence ends. With 200,000 bytes of speech, 376,400 goes to offset 40 for the
  // sound, and 376,436 to offset 4 for what follows the first eight bytes.
  const size = speech.length - 44 + SILENCE.length;
  speech.writeUInt32LE(size + 36, 4);
  speech.writeUInt32LE(size, 40);
  writeFileSync(SPOKEN, Buffer.concat([speech, SILENCE]));
});

test('a spoken sentence reaches the composer whole over a slow platform, and the microphone is free again', async () => {
  const { app, uploads } = await phoneWithPlatformSpeech();
  // Three seconds lost at the beginning would leave less than the 4.0 s that the composer is
  // expected to report below.
  await app.route('**/api/speech/capabilities', async (route) => {
    await pause(3000);
    await route.continue();
  });
  await app.getByRole('textbox', { name: 'رسالة' }).fill('مهم:');
  await app.getByRole('button', { name: 'تحدث مع بكسارو' }).click();
  await app.getByRole('button', { name: 'أوافق — ابدأ' }).click();
  await expect(app.getByRole('timer')).toHaveText(SAID);
  await app.getByRole('button', { name: 'إيقاف التسجيل' }).click();
  // The typed word stays in front, and the pattern takes 4.0 to 5.9 seconds.
  await expect(app.getByRole('textbox', { name: 'رسالة' })).toHaveValue(
    /^مهم: local platform: [45]\.\d s of speech heard$/,
  );
  expect(uploads()).toBe(1);
  await expectFreeMicrophone(app);
});

test('Send waits for what is being said, and a recording whose answer got lost is sent again', async () => {
  const { app, uploads } = await phoneWithPlatformSpeech({ micConsent: true });
  const composer = app.getByRole('textbox', { name: 'رسالة' });
  // Just the first answer gets lost, so the retry below brings the text. Both requests count as
  // uploads.
  await platformIs('losing', { path: '/api/speech/transcribe', count: 1, heard: 'ذكّرني بالموعد' });
  await composer.fill('مهم:');
  await app.getByRole('button', { name: 'تحدث مع بكسارو' }).click();
  await expect(app.getByRole('timer')).toHaveText(SAID);
  // The recording still runs here. Sending at once would post the typed word without what was
  // said.
  await app.getByRole('button', { name: 'إرسال', exact: true }).click();
  const card = app.getByRole('dialog');
  await expect(card).toContainText('انقطع الاتصال بالمنصة');
  await card.getByRole('button', { name: 'أعد المحاولة' }).click();
  await expect(composer).toHaveValue('مهم: ذكّرني بالموعد');
  expect(uploads()).toBe(2);
  // The earlier tap on Send is not carried out after the retry; the text waits for a second tap.
  await expect(app.getByRole('log')).not.toContainText('مهم');
  await app.getByRole('button', { name: 'إرسال', exact: true }).click();
  await expect(app.getByRole('log')).toContainText('مهم: ذكّرني بالموعد');
});

test('what is said to the translator comes there, though the next microphone follows at once', async () => {
  const { app, uploads } = await phoneWithPlatformSpeech({ micConsent: true });
  await platformIs('normal', { heard: 'صباح الخير' });
  await app.locator('#dock [data-dock=more]').click();
  await app.getByRole('button', { name: 'ترجمة' }).first().click();
  await app.getByRole('button', { name: 'تحدث مع بكسارو' }).last().click();
  await expect.poll(() => openTracks(app)).toBe(1);
  await app.waitForTimeout(1000);
  await app.getByRole('button', { name: 'تحدث مع بكسارو' }).first().click();
  await expect(app.getByLabel('اكتب النص المراد ترجمته')).toHaveValue('صباح الخير');
  // A last digit from 1 to 9 shows that the second recording has run for at least a second, so
  // that leaving has something to upload.
  await expect(app.getByRole('timer')).toHaveText(/00:\d[1-9]/);
  // Its microphone closes with its place.
  await goTo(app, 'المكتبة');
  await expectFreeMicrophone(app);
  await expect.poll(uploads).toBe(2);
});

test('a call over the platform hears when the speaker has finished, answers, and sends nothing after a hang-up', async () => {
  const { app, uploads } = await phoneWithPlatformSpeech();
  await platformIs('normal', { heard: 'مساعدة' });
  await app.getByRole('button', { name: 'القائمة' }).click();
  await app.getByRole('button', { name: 'مكالمة', exact: true }).last().click();
  await app.getByRole('button', { name: 'أوافق — ابدأ' }).click();
  const call = app.getByRole('dialog', { name: 'بكسارو فورلا' });
  // Nobody taps a stop button: the silence after the sentence has to end the turn.
  await expect(call).toContainText('يستمع إليك…');
  await expect(call).toContainText('أذكّرك، وأكتب قائمة التسوق');
  expect(uploads()).toBe(1);
  await call.getByRole('button', { name: 'السماعة' }).click();
  await expect(call).toContainText('يستمع إليك…');
  await expect.poll(() => openTracks(app)).toBeGreaterThan(0);
  await app.waitForTimeout(1000);
  await call.getByRole('button', { name: 'إنهاء' }).click();
  await expect(call).toBeHidden();
  await expectFreeMicrophone(app);
  // That nothing is sent cannot be polled for, so a late upload gets three seconds to show itself.
  await app.waitForTimeout(3000);
  expect(uploads()).toBe(1);
});

test('a muted call hears nothing', async () => {
  const { app, uploads } = await phoneWithPlatformSpeech({ micConsent: true });
  await app.evaluate(() => window.BexaroBridge.openCall());
  const mute = app.getByRole('button', { name: 'كتم' });
  await expect.poll(() => openTracks(app)).toBeGreaterThan(0);
  await app.waitForTimeout(1000);
  await mute.click();
  // A track that is merely disabled stays live, so this passes only if muting really ends the
  // tracks.
  await expectFreeMicrophone(app);
  await app.waitForTimeout(5000);
  expect(uploads()).toBe(0);
});

/** Neither the phone nor its web view understands speech, so that the platform has to. */
async function phoneWithPlatformSpeech(settings: object = {}) {
  const { phone } = await signedInPhone();
  // Init scripts run in pages that load afterwards, so this has to come before openApp.
  await phone.addInitScript(countMicrophones);
  const app = await openApp(phone);
  await app.clock.resume();
  // This changes the loaded page alone and has to happen before the first tap. Without micConsent
  // among the settings, a test has to tap the consent button itself.
  await app.evaluate((given) => {
    Object.assign(window.BexaroStore.state.settings, given);
    for (const name of ['SpeechRecognition', 'webkitSpeechRecognition']) Reflect.deleteProperty(window, name);
    delete window.BexaroNative?.startListening;
  }, settings);
  return { app, uploads: countUploads(phone) };
}

function countUploads(phone: BrowserContext): () => number {
  let count = 0;
  phone.on('request', (request) => {
    if (request.url().includes('/api/speech/transcribe')) count++;
  });
  return () => count;
}

/** Keeps every track that the page has opened. */
function countMicrophones(): void {
  const tracks: MediaStreamTrack[] = [];
  // The page and openTracks share this one array; a reload begins a new one.
  Object.assign(window, { tracks });
  const devices = navigator.mediaDevices;
  // A tab is an empty page first, which may not listen.
  if (!devices) return;
  // Called without its own object, the browser's function would throw.
  const open = devices.getUserMedia.bind(devices);
  devices.getUserMedia = async (wanted) => {
    const stream = await open(wanted);
    tracks.push(...stream.getTracks());
    return stream;
  };
}

function openTracks(app: Page): Promise<number> {
  return app.evaluate(() => {
    const { tracks } = window as unknown as { tracks: MediaStreamTrack[] };
    return tracks.filter(({ readyState }) => readyState === 'live').length;
  });
}

async function expectFreeMicrophone(app: Page): Promise<void> {
  await expect.poll(() => openTracks(app)).toBe(0);
}
