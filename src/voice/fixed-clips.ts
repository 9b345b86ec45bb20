import { messageOf } from '../platform/platform-error';
import { attempt } from '../util/attempt';
import { type ReasonResult, unavailable } from '../util/reason';
import { setPhase } from './call';
import { session } from './session';

interface FixedClip {
  id: string;
  text: string | null;
  status: 'TEXT_NOT_DEFINED' | 'TEXT_READY' | 'SUSPENDED_SIGN_LANGUAGE';
  /** The recording; none ships so far. */
  file: string | null;
}

/** The sentences that will once be spoken by the assistant's own voice. */
const FIXED_CLIPS: FixedClip[] = [
  ...['speak-01', 'speak-02', 'speak-03', 'speak-04', 'speak-05', 'speak-loop'].map(
    (id): FixedClip => ({ id, text: null, status: 'TEXT_NOT_DEFINED', file: null }),
  ),
  { id: 'avatar-01', text: 'أنا بكسارو، مساعدك الشخصي، أهلاً وسهلاً بك.', status: 'TEXT_READY', file: null },
  { id: 'avatar-02', text: null, status: 'SUSPENDED_SIGN_LANGUAGE', file: null },
];

type PlayedClip = { available: true; via: 'fixed-clip'; id: string } | ReasonResult;

export function getFixedClips() {
  return FIXED_CLIPS.map(({ id, text, status, file }) => {
    const shipped = file !== null;
    return { id, text, status, shipped, available: shipped };
  });
}

/** Plays a recorded sentence. No other voice ever takes its place. */
export async function playFixedClip(id: string): Promise<PlayedClip> {
  const clip = FIXED_CLIPS.find((known) => known.id === id);
  if (!clip) return unavailable('UNKNOWN_CLIP', 'لا يوجد مقطع ثابت بهذا المعرف');
  if (clip.status === 'SUSPENDED_SIGN_LANGUAGE') {
    return unavailable(clip.status, 'الجملة الثانية موقوفة حتى تعمل لغة الإشارة');
  }
  const { file } = clip;
  if (!file) return unavailable('CLIP_NOT_SHIPPED', 'المقطع الثابت غير متوفر بعد — لم تُسجَّل المقاطع بعد (0/6)');
  if (session.muted || !session.speaker) return unavailable('SPEAKER_OFF', 'الصوت مطفأ');
  if (typeof Audio !== 'function') return unavailable('AUDIO_UNAVAILABLE', 'تشغيل الصوت غير متاح على هذا الجهاز');
  const broken = unavailable('CLIP_PLAY_ERROR', 'تعذّر تشغيل المقطع الثابت');
  const failed = (error: unknown) => ({ ...broken, message: messageOf(error) || broken.message });
  return attempt<PlayedClip>({ stopped: broken, failed }, ({ end, onEnd }) => {
    setPhase('speaking');
    onEnd(() => setPhase('idle'));
    const player = new Audio(file);
    player.onended = () => end({ available: true, via: 'fixed-clip', id });
    player.onerror = () => end(broken);
    player.play().catch(() => end(broken));
  });
}
