import type { TextTable } from './text';

/** Avatar. */
export const avatar = {
  avatarTapHint: { ar: 'اضغط لتفتح المكالمة، واضغط مطوّلاً لتغيّر الحجم', en: 'Tap to open a call, press and hold to change the size' },
  avatarSmall: { ar: 'صغير', en: 'Small' },
  avatarHalf: { ar: 'نصف الشاشة', en: 'Half screen' },
  avatarFull: { ar: 'ملء الشاشة', en: 'Full screen' },
  avatarIdle: { ar: 'جاهز', en: 'Ready' },
  avatarWaiting: { ar: 'بانتظارك', en: 'Waiting for you' },
  avatarListening: { ar: 'يستمع إليك…', en: 'Listening…' },
  avatarWorking: { ar: 'يعمل على طلبك…', en: 'Working…' },
  avatarThinking: { ar: 'يفكّر…', en: 'Thinking…' },
  avatarHurried: { ar: 'مستعجل…', en: 'In a hurry…' },
  avatarSpeaking: { ar: 'يتحدث…', en: 'Speaking…' },
  avatarWaking: { ar: 'يصحو…', en: 'Waking up…' },
  avatarMilestone: { ar: 'إنجاز جديد', en: 'A new milestone' },
  avatarNoClips: { ar: 'مقاطع الأفاتار غير متوفرة بعد على هذا الجهاز', en: 'Avatar clips are not available on this device yet' },
  avatarNote: { ar: 'فيديو بكسارو مسجّل مسبقاً ولا يتحرك مع الصوت — اضغط على صورته لتفتح المكالمة، واضغط مطوّلاً لتغيّر حجمها.', en: 'Bexaro’s video is pre-recorded and does not move with speech — tap his picture to open a call, or press and hold to change its size.' },
  avatarDragHint: { ar: 'اسحب شاشة بكسارو إلى أي مكان — تبقى حيث تتركها', en: 'Drag Bexaro’s screen anywhere — it stays where you leave it' },
  avatarSettings: { ar: 'إعدادات الأفاتار', en: 'Avatar settings' },
} satisfies TextTable;
