/*
 * Shows a fixed Arabic biography with a photo and a silent looping video, and reads the biography
 * aloud on request. Drawing leaves the biography and the voice note empty; once the elements are
 * on the page, wire fills them, binds the two buttons and asks the platform for a text of its own.
 * Narration runs speech and video side by side, and stopping ends both. The same functions are
 * offered on the window, with the page as a parameter that defaults to the current document.
 */
import { html } from 'lit-html';
import { screens } from '../shell/screens';
import { quietly } from '../util/quietly';
import { speech } from '../voice/speech';

/** The about screen: who is behind the assistant, to read and to hear. It is Arabic in both languages of the app. */

const PHOTO = 'assets/bexaro-cutout.webp';
const VIDEO = 'assets/bexaro-making.webm';
const VOICE_TAG = 'صوت متصفح مؤقت — ليس صوت بكسارو';
const BIO =
  'المهندس صاحب فكرة بكسارو مهندس برمجيات ومدرّب ومؤلف، يعمل منذ أكثر من عشرين عاماً في بناء الأنظمة وإدارة المشاريع وتبسيط التقنية لأصحاب الأعمال الصغيرة والعائلات، وله كتب في تعلّم البرمجة وتنظيم العمل والذكاء الاصطناعي بلغة عربية سهلة. قدّم عشرات الدورات التدريبية في أكاديمية الدرب للتدريب ومركز السنبلة للمهارات ومعهد الجسر التقني وبيت الحرفة للريادة، ويؤمن بأن المساعد الجيد يسمع قبل أن يجيب، ويحفظ ما اؤتمن عليه، ولا يقول إنه أنجز شيئاً لم ينجزه.';

export const aboutEngineer = {
  BIO,
  VOICE_TAG,
  PHOTO,
  VIDEO_POSTER: PHOTO,
  VIDEO,
  wire,
  narrate,
  stopNarration,
};
window.BexaroAboutEngineer = aboutEngineer;

screens.about.content = () => html`
  <div class="about" lang="ar" dir="rtl">
    <img id="aboutPhoto" src=${PHOTO} alt="المهندس صاحب فكرة بكسارو" width="120" height="120">
    <video
      id="aboutVideo"
      src=${VIDEO}
      poster=${PHOTO}
      .muted=${true}
      loop
      playsinline
      controls
      preload="none"
      aria-label="مقطع مرجعي صامت للمهندس"
    ></video>
    <p id="aboutBio"></p>
    <div class="buttons start">
      <button id="aboutNarrateBtn" class="btn main">استمع للسيرة</button>
      <button id="aboutStopBtn" class="btn">إيقاف السرد</button>
    </div>
    <p id="aboutVoiceNote" class="meta" role="status"></p>
  </div>`;

// The screen's parts are on the page once it has been drawn.
screens.about.onOpen = () => queueMicrotask(() => wire());

/** Fills the screen and binds its buttons; the platform's own text takes the built-in one's place when it comes. */
function wire(page: Document = document): boolean {
  if (!page) return false;
  const bio = page.getElementById('aboutBio');
  // Another call to wire puts the built-in text back first, and the platform's reply then replaces
  // it again.
  if (bio && bio.textContent?.trim() !== BIO) bio.textContent = BIO;
  write(page, VOICE_TAG);
  bindOnce(page, 'aboutNarrateBtn', () => narrate(page));
  bindOnce(page, 'aboutStopBtn', () => stopNarration(page));
  quietly(() => {
    // Without a platform there is no promise to wait for, and a rejected request is swallowed; the
    // built-in text stays in both cases, as it does for an empty or non-string reply.
    const asked = window.BexaroPlatform?.fetchAboutEngineer();
    asked?.then(
      (reply) => {
        if (bio && typeof reply?.bio === 'string' && reply.bio) bio.textContent = reply.bio;
      },
      () => {},
    );
  });
  return true;
}

function bindOnce(page: Document, id: string, run: () => void): void {
  const button = page.getElementById(id);
  // The mark sits on the element itself: a button that is still there gets no second listener,
  // while a newly drawn one is bound afresh.
  if (!button || button.dataset.aboutWired) return;
  button.dataset.aboutWired = '1';
  button.addEventListener('click', run);
}

function narrate(page: Document = document): 'speaking' | 'tts-unavailable' {
  const sayUnavailable = () => write(page, `${VOICE_TAG} — النطق غير متوفر على هذا الجهاز`);
  if (!speech.available()) {
    sayUnavailable();
    return 'tts-unavailable';
  }
  speech.read(BIO, (how) => {
    if (how === 'failed') sayUnavailable();
    if (how !== 'spoken') video(page)?.pause();
  });
  // Browsers may refuse playback by rejecting this promise; the narration goes on without the
  // moving picture.
  video(page)
    ?.play()
    .catch(() => {});
  // Returned as soon as reading has been started, so a later failure shows in the voice note and
  // not in this value.
  return 'speaking';
}

function stopNarration(page: Document = document): 'stopped' {
  speech.stop();
  video(page)?.pause();
  return 'stopped';
}

function write(page: Document, text: string): void {
  const note = page.getElementById('aboutVoiceNote');
  if (note) note.textContent = text;
}

function video(page: Document): HTMLVideoElement | null {
  return page.querySelector<HTMLVideoElement>('#aboutVideo');
}
