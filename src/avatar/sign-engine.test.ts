/*
 * Drives the engine with the shipped maps and small altered ones, and sends ended events by hand
 * in place of real playback. The checks compare mainly the returned answers; the last test also
 * compares the order of events and the states told to the avatar.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import motionMap from '../../public/signs/motion-map.json';
import signMap from '../../public/signs/sign-map.json';
import { SignEngine } from './sign-engine';

let events: string[];
let signs: SignEngine;
const avatarUI = { setState: vi.fn() };

beforeEach(() => {
  events = [];
  // The mock is shared by the tests, so calls of an earlier one would count in the next.
  avatarUI.setState.mockClear();
  signs = new SignEngine({
    videoEl: Object.assign(document.createElement('video'), { muted: true }),
    signsBase: '/signs',
    motionBase: '/avatar/',
    avatarUI,
    onEvent: (type) => events.push(type),
  });
});

test('the maps as they ship: every phrase awaits its recording, and every motion has its clips', async () => {
  // One of the 44 entries is the playback test, which counts neither as recorded nor as missing: 0
  // + 43 leaves 1.
  expect(await signs.loadMap('/signs/sign-map.json')).toEqual({
    ok: true,
    errors: [],
    recorded: 0,
    missing: 43,
    total: 44,
  });
  expect(await signs.loadMotionMap(motionMap)).toEqual({ ok: true, errors: [], states: 12, clips: 17 });
  const { totalSigns, totalSpeech, mechanismTestCount } = signs.getSignStatusSummary();
  expect([totalSigns, totalSpeech, mechanismTestCount]).toEqual([37, 6, 1]);
  const place = document.createElement('div');
  signs.renderSignList(place);
  await vi.waitFor(() => expect(place.querySelectorAll('button:disabled')).toHaveLength(43));
});

/**
 * A shipped entry with some members replaced, so that a fault in the answer comes from the change
 * alone.
 */
const entry = (changes: object) => ({ ...signMap.entries[0], ...changes });

// Codes name an entry by its id, or by its place when the id is empty. An array in the place of an
// entry is no record either.
test.each([
  [[entry({ dialect: 'ar-EG' })], ['entry-greet-01-dialect-not-ar-JO']],
  [[entry({}), entry({})], ['duplicate-id:greet-01']],
  [[entry({ clip: undefined, reviewStatus: null })], ['entry-greet-01-bad-clip', 'entry-greet-01-bad-review-status']],
  [[entry({ clip: { light: 'a.mp4' } })], ['entry-greet-01-clip-incomplete']],
  [
    [[], entry({ id: '' })],
    ['entry-0-not-object', 'entry-1-no-id'],
  ],
])('a sign map with a fault is refused whole, and the last one stays', async (entries, errors) => {
  // The sound map goes in first, so the 44 entries found at the end prove that the refused map
  // replaced nothing.
  await signs.loadMap(signMap);
  expect(await signs.loadMap({ schemaVersion: 1, entries })).toMatchObject({ ok: false, errors, total: 0 });
  expect(signs.listSigns()).toHaveLength(44);
});

test('a map that can’t be had is an answer, not a failure', async () => {
  expect((await signs.loadMotionMap('/signs/none/map.json')).errors[0]).toMatch(/^map-load-failed:/);
  // Both faults come in one answer: the version is a text instead of the number 1, and states is
  // no array.
  expect((await signs.loadMotionMap({ schemaVersion: '1', states: {} })).errors).toEqual([
    'bad-schema-version',
    'states-not-array',
  ]);
});

// The first row shows what normalising does: spaces at the ends go, two become one, and the Latin
// question mark becomes the Arabic one. The last row asks for the playback test by its phrase,
// which must not find it.
test.each([
  [' كيف  حالك? ', undefined, { status: 'missing', phrase: 'كيف حالك؟' }],
  ['شكرا', undefined, { status: 'not-found' }],
  ['السلام عليكم', 'ar-EG', { status: 'refused', reason: 'dialect-not-available' }],
  [' ', undefined, { status: 'refused', reason: 'empty-text' }],
  ['اختبار آلية التشغيل (ليس إشارة)', undefined, { status: 'not-found' }],
])('the phrase "%s" is matched exactly or not at all', async (phrase, dialect, result) => {
  await signs.loadMap(signMap);
  expect(signs.signPhrase(phrase, dialect)).toMatchObject(result);
});

test('once he speaks, a phrase is looked for among the spoken ones', async () => {
  await signs.loadMap(signMap);
  expect(signs.startSpeaking()).toMatchObject({ status: 'no-speech-clip', reason: 'awaiting-speaker' });
  await signs.loadMotionMap(motionMap);
  expect(signs.startSpeaking()).toMatchObject({ status: 'speaking-loop', source: 'motion-map' });
  // startSpeaking has left the mode at speaking, so the greeting leads to speak-01 instead of to a
  // sign.
  expect(signs.playPhrase('السلام عليكم')).toMatchObject({ status: 'missing', id: 'speak-01' });
  expect(signs.lastStatus).toBe('«السلام عليكم» — لم تُسجَّل بعد (بانتظار متحدث حتى 7 شهر 12)');
});

test('a sign plays whole, leads back to idle once, and makes way for a motion', async () => {
  await signs.loadMap(signMap);
  await signs.loadMotionMap(motionMap);
  expect(signs.playSign('mechanism-test')).toMatchObject({ status: 'playing', mechanismTest: true });
  expect(signs.getState()).toBe('signing');
  signs.videoEl?.dispatchEvent(new Event('ended'));
  signs.videoEl?.dispatchEvent(new Event('ended'));
  expect([signs.getState(), avatarUI.setState.mock.calls]).toEqual(['idle', [['idle']]]);
  signs.playSign('mechanism-test');
  signs.setMotionState('working');
  signs.videoEl?.dispatchEvent(new Event('ended'));
  // The sign that made way for the motion reports no end, neither sign-ended nor sign-stopped.
  expect(events).toEqual(['sign-started', 'sign-ended', 'sign-started', 'motion-started']);
});
