import type { TextTable } from './text';

/** Custom buttons. */
export const buttons = {
  myButtons: { ar: 'أزراري', en: 'My buttons' },
  myButtonsSub: { ar: 'أزرار صنعها لك بكسارو بطلبك', en: 'Buttons that Bexaro made at your request' },
  myButtonsIntro: {
    ar: 'اطلب من بكسارو في المحادثة: «أضف زر: الاسم — الإجراء»، فيضيف لك الزر هنا. اضغط أي زر لينفّذ إجراءه فوراً، واحذف من هنا ما لم تعد تحتاجه.',
    en: 'Ask Bexaro in chat: “Add button: name — action”, and he will build the button for you here. Tap any button to run its action immediately, and delete what you no longer need from here.',
  },
  myButtonsEmpty: { ar: 'لا أزرار بعد — اطلب أول زر من بكسارو في المحادثة.', en: 'No custom buttons yet — ask Bexaro in chat for your first button.' },
  myButtonsGuestNote: { ar: 'أنت الآن ضيف — أزرارك محفوظة على هذا الجهاز فقط.', en: 'You are a guest right now — your buttons are stored on this device only.' },
  myButtonsLoadFailed: { ar: 'تعذّر تحميل أزرارك من حسابك — تحقق من الاتصال وأعد المحاولة', en: 'Could not load your buttons from the platform — check your connection and try again' },
  myButtonsSaveFailed: { ar: 'تعذّر حفظ الزر على حسابك — تحقق من الاتصال وأعد المحاولة', en: 'Could not save the button to your account — check your connection and try again' },
  myButtonsDeleteFailed: { ar: 'تعذّر حذف الزر — تحقق من الاتصال وأعد المحاولة', en: 'Could not delete the button — check your connection and try again' },
  myButtonsDeleted: { ar: 'تم حذف الزر', en: 'Button deleted' },
  btnAddedStart: { ar: 'أضفت زر «', en: 'Added the button “' },
  btnAddedEnd: { ar: '» — تجده فوق صندوق الكتابة وفي غرفة «أزراري».', en: '” — you will find it above the message box and in the “My buttons” room.' },
  btnNameExists: { ar: 'عندك زر بهذا الاسم — اختر اسماً آخر.', en: 'A button with this name already exists — choose another name.' },
  btnUsage: { ar: 'اطلب بهذه الصيغة: «أضف زر: الاسم — الإجراء»، والإجراء واحد من: فتح غرفة موجودة، أو إرسال نص جاهز في الشات، أو فتح الدليل.', en: 'Ask in this form: “Add button: name — action”. The action must be one of: opening an existing room, sending a ready text in chat, or opening the guide.' },
  btnActionUnknown: {
    ar: 'هذا الإجراء غير متاح بعد — الأزرار تنفّذ واحداً من هذه فقط: فتح غرفة موجودة، أو إرسال نص جاهز في المحادثة، أو فتح الدليل. لم يُضف أي زر؛ اطلب واحداً من هذه الإجراءات.',
    en: 'This action is not available yet — buttons only do: opening an existing room, sending a ready text in chat, or opening the guide. No button was created; ask for one of these actions.',
  },
  btnActionRoom: { ar: 'يفتح غرفة', en: 'Opens the room' },
  btnActionSend: { ar: 'يرسل في المحادثة', en: 'Sends in chat' },
  btnActionGuide: { ar: 'يفتح الدليل', en: 'Opens the guide' },
  btnDeleteConfirm: { ar: 'سيُحذف هذا الزر نهائياً من أزرارك.', en: 'This button will be permanently deleted from your buttons.' },
} satisfies TextTable;
