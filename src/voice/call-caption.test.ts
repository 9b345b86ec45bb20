import { beforeEach, expect, test } from 'vitest';
import { byId } from '../shell/kit/page';
import { showPage } from '../testing/page';
import { followVoice, showCaption } from './call-caption';
import { splitSpeechSentences } from './speech-text';

/** The voice reads neither signs nor addresses, and the same word begins several sentences. */
const LINES = [
  '**الحجز** على الرقم +962 6 461 1221 ([الموقع](https://food.example)).',
  '• الحجز مجاني.',
  '• الحجز في المطعم #نفسه يوم 2027-01-05.',
  'وفي آخر الكلام جملة طويلة لا ينتهي السطر الذي قبلها إلا معها.',
];

beforeEach(() => {
  showPage();
  byId('callScreen').style.cssText = 'position: fixed; inset: 0';
  byId('callLive').style.cssText = 'inline-size: 90px; block-size: 60px; overflow: auto; margin: 0';
  showCaption(LINES.join('\n'));
});

function topLine(): string | null | undefined {
  const { left, right, top } = byId('callLive').getBoundingClientRect();
  const lines = document.elementsFromPoint((left + right) / 2, top + 2);
  return lines.find((element) => element.parentElement === byId('callLive'))?.textContent;
}

test('a long caption moves on with the voice', () => {
  const seen = splitSpeechSentences(LINES.join('\n')).map((sentence) => {
    followVoice(sentence);
    return topLine();
  });
  expect(seen).toEqual(LINES);
});

test('who scrolls by hand is left there until the next text', () => {
  byId('callLive').scrollTop = 30;
  followVoice('الحجز مجاني.');
  expect(byId('callLive').scrollTop).toBe(30);
  showCaption('قصير');
  expect(byId('callLive').scrollTop).toBe(0);
});
