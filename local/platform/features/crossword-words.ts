import type { ListedWord } from './crossword';

/** What every account's list begins with, so that there is a puzzle on the first day. */
export const STARTER_WORDS: ListedWord[] = [
  { word: 'قمر', definition: 'يدور حول الأرض ويضيء ليلها' },
  { word: 'قلم', definition: 'نكتب به' },
  { word: 'مطر', definition: 'ماء ينزل من الغيوم' },
  { word: 'رمان', definition: 'فاكهة حمراء كثيرة الحب' },
  { word: 'نهر', definition: 'ماء عذب يجري إلى البحر' },
  { word: 'كتاب', definition: 'أوراق مجموعة بين غلافين للقراءة' },
  { word: 'بيت', definition: 'مسكن العائلة' },
  { word: 'ليمون', definition: 'ثمر أصفر حامض' },
  { word: 'نور', definition: 'عكس الظلام' },
  { word: 'مدرسة', definition: 'فيها الصفوف والطلاب' },
  { word: 'زيتون', definition: 'يُعصر منه زيت الطعام' },
  { word: 'جبل', definition: 'أعلى من التل' },
  { word: 'سفينة', definition: 'مركب كبير يعبر البحار' },
  { word: 'صديق', definition: 'تجده وقت الضيق' },
  { word: 'ساعة', definition: 'ستون دقيقة' },
  { word: 'خبز', definition: 'يخرج من الفرن' },
  { word: 'نحلة', definition: 'حشرة تصنع العسل' },
  { word: 'مفتاح', definition: 'يفتح القفل' },
  { word: 'ربيع', definition: 'الفصل الذي يلي الشتاء' },
  { word: 'سمك', definition: 'يعيش في الماء ويتنفس بالخياشيم' },
  { word: 'وردة', definition: 'زهرة لها شوك ورائحة طيبة' },
  { word: 'طبيب', definition: 'يعالج المرضى' },
];
