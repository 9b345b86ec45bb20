import type { AppCommand } from './app-commands';

/** What people can ask the assistant in their own words, each with a sentence that can be sent as it stands. */
export const REQUESTS: AppCommand[] = [
  {
    title: { ar: 'التذكير', en: 'Reminders' },
    summary: {
      ar: 'مرة واحدة أو كل يوم، باليوم والساعة كما تقولهما.',
      en: 'Once or every day, with day and hour as you say them.',
    },
    example: { ar: 'ذكّرني غداً الساعة 9 صباحاً: اتصل بالمورّد', en: 'Remind me tomorrow at 9 am: call the supplier' },
  },
  {
    title: { ar: 'قائمة التسوق', en: 'Shopping list' },
    summary: {
      ar: 'أضف إليها، واسأل عمّا بقي، وقل ما اشتريت.',
      en: 'Add to it, ask what is left, and say what you bought.',
    },
    example: { ar: 'أضف حليب وخبز إلى قائمة التسوق', en: 'Add milk and bread to the shopping list' },
  },
  {
    title: { ar: 'المصاريف', en: 'Expenses' },
    summary: { ar: 'سجّل ما دفعته، واسأل كم صرفت.', en: 'Note what you paid, and ask what you have spent.' },
    example: { ar: 'سجّل مصروفاً 3.5 دينار: خضرة', en: 'Note an expense of 3.5 JD: vegetables' },
  },
  {
    title: { ar: 'الفواتير', en: 'Bills' },
    summary: {
      ar: 'أحفظ المبلغ وآخر موعد، وأقول لك ما بقي.',
      en: 'I keep amount and due day, and tell you what is left.',
    },
    example: { ar: 'ما فواتيري؟', en: 'What are my bills?' },
  },
  {
    title: { ar: 'الأسعار', en: 'Prices' },
    summary: { ar: 'من دفتر أسعارك أنت، لا من السوق.', en: 'From your own price book, not from the market.' },
    example: { ar: 'كم سعر البندورة؟', en: 'What is the price of tomatoes?' },
  },
  {
    title: { ar: 'المهام ويومك', en: 'Tasks and your day' },
    summary: { ar: 'أضف مهمة ليومها، واسأل عمّا عندك.', en: 'Add a task to its day, and ask what you have.' },
    example: { ar: 'ماذا عندي غداً؟', en: 'What do I have tomorrow?' },
  },
  {
    title: { ar: 'ما أعرفه عنك', en: 'What I know of you' },
    summary: { ar: 'قل «تذكّر» ثم ما تريد أن يبقى.', en: 'Say “remember”, and then what shall stay.' },
    example: { ar: 'ماذا تعرف عني؟', en: 'What do you know about me?' },
  },
  {
    title: { ar: 'الحساب', en: 'Reckoning' },
    summary: { ar: 'أرقام ونسب وأيام.', en: 'Figures, percentages and days.' },
    example: { ar: 'كم 15% من 240؟', en: 'How much is 15% of 240?' },
  },
];
