import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { openMediaViewer } from '../chat/attachments/media-viewer';
import '../style.css';
import { showScreen } from '../shell/screens';
import { noteAccountChange } from '../store/account';
import { showPage } from '../testing/page';
import { fakeSpeechHost } from './fake-speech-host';
import { speech } from './speech';

// A browser plays no sound before.
beforeAll(() => userEvent.click(document.body));
afterEach(() => {
  noteAccountChange();
  delete window.BexaroNative;
});

/** A film in the conversation that plays until somebody stops it. */
async function film(): Promise<HTMLVideoElement> {
  const video = document.createElement('video');
  video.srcObject = new MediaStreamAudioDestinationNode(new AudioContext()).stream;
  document.getElementById('homeScroll')?.append(video);
  await video.play();
  return video;
}

test.each([
  ['another screen opens', () => showScreen('library')],
  ['another one is shown large', () => openMediaViewer('none.mp4', 'none')],
  ['somebody listens', () => void window.BexaroVoice.listenOnce()],
  ['a text is read', () => speech.read('رد', () => {})],
  ['another film begins', film],
])('a film pauses when %s', async (_, happens) => {
  showPage();
  showScreen('home');
  fakeSpeechHost();
  const video = await film();
  await happens();
  await vi.waitFor(() => expect(video.paused).toBe(true), 3000);
});

test('a film ends the reading before it', async () => {
  showPage();
  fakeSpeechHost();
  const onEnd = vi.fn();
  speech.read('رد طويل', onEnd);
  await film();
  await vi.waitFor(() => expect(onEnd).toHaveBeenCalledWith('stopped'));
});
