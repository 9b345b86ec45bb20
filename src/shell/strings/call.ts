import type { TextTable } from './text';

/** Microphone, dictation and call. */
export const call = {
  micRecording: { ar: 'يستمع إليك…', en: 'Listening…' },
  micProcessing: { ar: 'جارٍ تحويل الكلام إلى نص…', en: 'Converting speech to text…' },
  micError: { ar: 'تعذّر التعرّف على الكلام', en: 'Could not recognise the speech' },
  micStop: { ar: 'إيقاف التسجيل', en: 'Stop recording' },
  recTimerLabel: { ar: 'مدة التسجيل', en: 'Recording duration' },
  recLevelUnavailable: { ar: 'مستوى الصوت غير متاح على هذا الجهاز — المؤشر للشكل فقط', en: 'Audio level is unavailable on this device — visual indicator only' },
  mic: { ar: 'تحدث مع بكسارو', en: 'Talk to Bexaro' },
  micSoon: { ar: 'التحدث مع بكسارو غير متاح بعد', en: 'Talking to Bexaro is not available yet' },
  call: { ar: 'مكالمة', en: 'Call' },
  callSoon: { ar: 'المكالمات غير متاحة بعد', en: 'Calls are not available yet' },
  callMute: { ar: 'كتم', en: 'Mute' },
  callSpeaker: { ar: 'السماعة', en: 'Speaker' },
  callEnd: { ar: 'إنهاء', en: 'End' },
  callToText: { ar: 'اكتب', en: 'Type' },
  callMinimize: { ar: 'إغلاق', en: 'Close' },
  callPreview: { ar: 'لا مكالمة جارية الآن — أغلق هذه الشاشة واكتب لبكسارو في المحادثة.', en: 'No call is running — close this screen and write to Bexaro in the chat.' },
  callPreviewStatus: { ar: 'الصوت غير متاح على هذا الجهاز الآن', en: 'Voice is not available on this device right now' },
  sttPartialOnly: { ar: 'وصل نص أولي فقط بلا نتيجة نهائية — راجعه في صندوق الكتابة قبل الإرسال', en: 'Only a voice preview arrived, with no final result — review the text in the box before sending' },
  callNoVoiceWhy: { ar: 'لا يوجد مسار صوتي متاح على هذا الجهاز الآن، فلم تبدأ المكالمة.', en: 'No voice path is available on this device right now, so the call did not start.' },
  micConsentTitle: { ar: 'إذن الميكروفون', en: 'Microphone permission' },
  micConsentBody: {
    ar: 'يستخدم بكسارو الميكروفون ليسمعك أثناء المكالمة أو الإملاء فقط. إذا لم يستطع جهازك التعرّف على كلامك، يُسجَّل صوتك ويُرسل إلى المنصة لتحويله إلى نص، ولا يُحفظ على جهازك. يمكنك التوقف في أي وقت.',
    en: 'Bexaro uses the microphone only to listen to you during a call or dictation. If your device cannot recognise your speech, your voice is recorded and sent to the platform to be turned into text, and is not saved on your device. You can stop at any time.',
  },
  micConsentAgree: { ar: 'أوافق — ابدأ', en: 'I agree — start' },
  micConsentDeclined: { ar: 'لم نبدأ — بقي الميكروفون مغلقاً.', en: 'Not started — the microphone was not opened.' },
  micRealNote: { ar: 'الميكروفون يحوّل كلامك إلى نص في صندوق الكتابة — تراجعه أنت ثم ترسله.', en: 'The microphone turns your speech into text in the message box — you review it, then send it.' },
  callCC: { ar: 'النص', en: 'Captions' },
  sttInserted: { ar: 'تحوّل كلامك إلى نص — راجعه ثم أرسله', en: 'Speech turned into text — review it, then send' },
} satisfies TextTable;
