import { randomUUID } from 'node:crypto';
import type { DecisionCard, Lang } from '../../../src/store/app-state';
import type { Answer, Reply } from './answer';
import { picture } from './picture';
import type { Texts } from './told';

/** A kind of reply that the user can ask for by name. */
export interface Demo {
  name: Texts;
  answer: (language: Lang, origin: string) => Answer;
}

const afterStages = saying({
  ar: 'رأيت مراحل هذا الرد تحت المحادثة.',
  en: 'You saw the stages of this reply below the chat.',
});

/** The task of the expert whom the assistant proposes. */
export const calmWeek: Demo = {
  name: { ar: 'خطة بسيطة لأسبوع هادئ', en: 'A simple plan for a calm week' },
  answer: saying({
    ar: 'هذه خطة بسيطة لأسبوع هادئ.\n\nصباحًا:\n• اشرب كوب ماء قبل القهوة.\n• اكتب أهم ثلاث مهام.\n• ابدأ بأصعبها.\n\nظهرًا:\n• امشِ عشر دقائق.\n• أجّل ما لا يلزم اليوم.\n\nمساءً:\n1. راجع ما أنجزته.\n2. حضّر ملابس الغد.\n3. ضع الهاتف بعيدًا قبل النوم بنصف ساعة.\n\nجرّبها ثلاثة أيام، ثم احذف ما لا يناسبك. الخطة التي تستمر أفضل من الخطة الكاملة.',
    en: 'Here is a simple plan for a calm week.\n\nIn the morning:\n• Drink a glass of water before your coffee.\n• Write down your three main tasks.\n• Start with the hardest one.\n\nAt noon:\n• Walk for ten minutes.\n• Put off what today does not need.\n\nIn the evening:\n1. Look at what you got done.\n2. Lay out tomorrow’s clothes.\n3. Put the phone away half an hour before bed.\n\nTry it for three days, then drop what does not suit you. A plan that lasts beats a perfect one.',
  }),
};

export const demos: Demo[] = [
  {
    name: { ar: 'مراحل', en: 'stages' },
    answer: (language, origin) => ({
      stages: [
        'thinking',
        { stage: 'search', label: pick(language, 'أبحث في ملاحظاتك…', 'Searching your notes…') },
        { status: 'working' },
        'done',
      ],
      ...afterStages(language, origin),
    }),
  },
  {
    name: { ar: 'رد طويل', en: 'long answer' },
    answer: calmWeek.answer,
  },
  {
    name: { ar: 'صورة', en: 'picture' },
    answer: saying(
      {
        ar: 'هذه صورة من النموذج. لا تُحفظ مع المحادثة.',
        en: 'This is a picture from the model. The chat does not keep it.',
      },
      () => ({ media: { kind: 'image', source: 'model', dataUrl: picture('sunrise') } }),
    ),
  },
  {
    name: { ar: 'رسم', en: 'drawing' },
    answer: saying(
      { ar: 'هذا رسم تجريدي، ويبقى مع المحادثة.', en: 'This is an abstract drawing. It stays with the chat.' },
      () => ({
        media: { kind: 'image', source: 'artwork', dataUrl: picture('shapes') },
      }),
    ),
  },
  {
    name: { ar: 'فيديو', en: 'video' },
    answer: saying({ ar: 'هذا مقطع قصير.', en: 'This is a short clip.' }, (_, origin) => ({
      media: { kind: 'video', source: 'model', url: `${origin}/local/clip.webm`, seconds: 3 },
    })),
  },
  {
    name: { ar: 'ورقة موافقة', en: 'approval' },
    answer: saying(
      { ar: 'جهّزت ورقة تنتظر قرارك.', en: 'I prepared a paper that awaits your decision.' },
      (language) => ({
        approval: {
          title: pick(language, 'ورقة للتجربة', 'A trial paper'),
          what: pick(language, 'لا يُرسَل شيء، ويُسجَّل قرارك وحده.', 'Nothing is sent: only your decision is noted.'),
          why: pick(language, 'لترى كيف تطلب الأوراق موافقتك.', 'To show you how papers ask for your approval.'),
          risk: pick(language, 'لا شيء.', 'Nothing.'),
        },
      }),
    ),
  },
  {
    name: { ar: 'طلب تنفيذ', en: 'request to act' },
    answer: (language, origin) => ({
      ...saying({
        ar: 'أحتاج موافقتك قبل إرسال البريد. الطلب في ديوان الموافقات.',
        en: 'I need your approval before I send this email. The request is in the Approval Diwan.',
      })(language, origin),
      asks: [
        {
          action: 'gmail.send',
          title: pick(language, 'إرسال عرض السعر إلى سلمى', 'Send the price offer to Salma'),
          summary: pick(language, 'بريد قصير مع عرض السعر المرفق.', 'A short mail with the price offer attached.'),
        },
        {
          action: 'memory.save',
          title: pick(language, 'حفظ بطاقة في الذاكرة', 'Save a card in the memory'),
          summary: pick(language, 'سلمى تنتظر عرض السعر قبل الخميس', 'Salma expects the price offer before Thursday'),
          subject: { category: 'work' },
        },
      ],
    }),
  },
  {
    name: { ar: 'خبير', en: 'expert' },
    answer: (language, origin) => ({
      ...saying({
        ar: 'هذه مهمة لخبير البحث. يبدأ بها بعد موافقتك.',
        en: 'This is a task for the research expert, who begins once you approve.',
      })(language, origin),
      appoints: [
        {
          expertId: 'research',
          task: calmWeek.name[language],
        },
      ],
    }),
  },
  {
    name: { ar: 'بطاقات قرار', en: 'decisions' },
    answer: saying({ ar: 'عندي سؤالان لك.', en: 'I have two questions for you.' }, (language) => ({
      decisionCards: [
        decision(
          pick(language, 'متى يناسبك التذكير؟', 'When should I remind you?'),
          pick(language, ['صباحًا', 'ظهرًا', 'مساءً'], ['In the morning', 'At noon', 'In the evening']),
        ),
        decision(pick(language, 'ماذا أضيف إلى قائمة التسوق؟', 'What should I add to the shopping list?'), []),
      ],
    })),
  },
  {
    name: { ar: 'خطوات التفكير', en: 'thinking steps' },
    answer: saying({ ar: 'افتح «التفكير» لترى خطواتي.', en: 'Open “Thinking” to see my steps.' }, (language) => ({
      thinking: {
        activityId: randomUUID(),
        steps: [
          { label: pick(language, 'قرأت طلبك', 'Read your request'), status: 'done' },
          { label: pick(language, 'بحثت في التقويم', 'Searched the calendar'), status: 'failed' },
          { label: pick(language, 'كتبت الرد من ملاحظاتك', 'Wrote the reply from your notes'), status: 'done' },
        ],
      },
    })),
  },
  {
    name: { ar: 'ذاكرة', en: 'memory' },
    answer: saying({ ar: 'تذكّرت أنك تفضّل الشاي.', en: 'I remembered that you prefer tea.' }, (language) => ({
      memoryUsed: [
        { text: pick(language, 'يفضّل الشاي', 'Prefers tea') },
        { text: pick(language, 'يستيقظ في السادسة', 'Gets up at six') },
      ],
    })),
  },
  {
    name: { ar: 'ترجمة', en: 'translation' },
    answer: saying({ ar: 'Bonjour, comment allez-vous ?', en: 'Bonjour, comment allez-vous ?' }, (language) => ({
      translation: { targetLang: 'fr', targetName: pick(language, 'الفرنسية', 'French') },
    })),
  },
  {
    name: { ar: 'انتقال', en: 'navigate' },
    answer: saying({ ar: 'فتحت لك غرفة الذاكرة.', en: 'I opened the memory room for you.' }, () => ({
      actions: [{ type: 'navigate', route: 'memory' }],
    })),
  },
  {
    name: { ar: 'قسم الويب', en: 'web section' },
    answer: saying({ ar: 'هذا القسم على موقع المنصة.', en: 'That section lives on the platform’s site.' }, () => ({
      actions: [{ type: 'navigate', route: 'invoices' }],
    })),
  },
  {
    name: { ar: 'صفحة المنصة', en: 'platform page' },
    answer: saying(
      { ar: 'هذه صفحة من المنصة في المتصفح.', en: 'Here is a page of the platform in the browser.' },
      () => ({
        actions: [{ type: 'open', url: '/local/' }],
      }),
    ),
  },
  {
    name: { ar: 'موقع آخر', en: 'another site' },
    answer: saying({ ar: 'وجدت لك هذه الصفحة في موقع آخر.', en: 'I found you this page on another site.' }, () => ({
      actions: [{ type: 'open', url: 'https://example.com/recipes' }],
    })),
  },
  {
    name: { ar: 'إغلاق النافذة', en: 'close window' },
    answer: saying({ ar: 'طلبت إغلاق النافذة المفتوحة.', en: 'I asked for the open window to close.' }, () => ({
      actions: [{ type: 'close-modal' }],
    })),
  },
  {
    name: { ar: 'تصدير', en: 'export' },
    answer: saying({ ar: 'جهّزت لك ملفًا للحفظ.', en: 'I prepared a file for you to save.' }, (language) => ({
      actions: [{ type: 'export' }],
      download: pick(
        language,
        '# قائمة السفر\n\n- جواز السفر\n- الشاحن\n',
        '# Packing list\n\n- Passport\n- Charger\n',
      ),
    })),
  },
  {
    name: { ar: 'أزرار المهنة', en: 'profession buttons' },
    answer: saying({ ar: 'اختر ما تبدأ به.', en: 'Choose where to start.' }, (language) => ({
      professionButtons: [
        {
          key: 'offer',
          label: pick(language, 'عرض سعر', 'Price offer'),
          prompt: pick(language, 'اكتب عرض سعر لعميل جديد', 'Write a price offer for a new customer'),
        },
        {
          key: 'thanks',
          label: pick(language, 'رسالة شكر', 'Thank-you note'),
          prompt: pick(language, 'اكتب رسالة شكر قصيرة لعميل', 'Write a short thank-you note to a customer'),
        },
      ],
    })),
  },
  {
    name: { ar: 'فحص ذاتي', en: 'self check' },
    answer: saying({ ar: 'هذه نتيجة الفحص.', en: 'Here is what the check found.' }, (language) => ({
      selfCheck: [
        { label: pick(language, 'المحادثة', 'Chat'), ok: true },
        { label: pick(language, 'البريد', 'Mail'), ok: false, detail: pick(language, 'غير مربوط', 'Not connected') },
      ],
    })),
  },
  {
    name: { ar: 'ربط الحسابات', en: 'connections' },
    answer: saying({ ar: 'اربط ما تحتاجه من هنا.', en: 'Connect what you need from here.' }, (language) => ({
      connections: [
        { name: 'google', title: 'Google', need: 'calendar.read' },
        { name: 'telegram', title: 'Telegram', need: '' },
        { name: 'meta', title: pick(language, 'Facebook وInstagram', 'Facebook and Instagram'), need: '' },
      ],
    })),
  },
  {
    name: { ar: 'رابط ربط', en: 'connect link' },
    answer: saying({
      ar: 'أحتاج إذنك لقراءة المواعيد.\n/api/google/connect?need=calendar.read',
      en: 'I need your permission to read the calendar.\n/api/google/connect?need=calendar.read',
    }),
  },
  {
    name: { ar: 'قل لا أستطيع', en: 'say you cannot' },
    answer: saying({
      ar: 'لا أستطيع حجز الطاولة بعد. ليست عندي أداة لذلك.',
      en: 'I cannot book the table yet: I have no tool for it.\n(لا أستطيع)',
    }),
  },
  {
    name: { ar: 'فشل القراءة', en: 'failed reading' },
    answer: saying({
      ar: 'لم يكتمل قراءة البريد الآن. أعد المحاولة بعد قليل.',
      en: 'Reading Gmail did not complete just now. Try again shortly.',
    }),
  },
  {
    name: { ar: 'فشل الحصة', en: 'failed quota' },
    answer: saying({
      ar: 'المزوّد رفض الطلب مؤقتًا لتجاوز الحصة.',
      en: 'The provider temporarily refused the request because the quota is used up.',
    }),
  },
  {
    name: { ar: 'فشل المهلة', en: 'failed time limit' },
    answer: saying({
      ar: 'استغرق الإجراء وقتًا أطول من المهلة.',
      en: 'The action took longer than the allowed time.',
    }),
  },
  {
    name: { ar: 'فشل الأداة', en: 'failed tool' },
    answer: saying({
      ar: 'هذه الأداة معطّلة من بوابة الأدوات.',
      en: 'This tool is disabled in the tool gateway.',
    }),
  },
  {
    name: { ar: 'فشل الدور', en: 'failed role' },
    answer: saying({ ar: 'هذا الطلب يحتاج صلاحية تعديل كاملة.', en: 'This request needs full edit permission.' }),
  },
  {
    name: { ar: 'فشل الصلاحية', en: 'failed permission' },
    answer: saying({ ar: 'حسابك المربوط لا يمنح المواعيد.', en: 'Your linked account does not grant Calendar.' }),
  },
  {
    name: { ar: 'خطأ أثناء الرد', en: 'broken answer' },
    answer: (language) => ({ error: pick(language, 'توقّف المساعد قبل أن يكمل.', 'The assistant stopped halfway.') }),
  },
  { name: { ar: 'بلا رد', en: 'no answer' }, answer: () => ({}) },
  ...[401, 403, 500].map((status) => ({
    name: { ar: `رفض ${status}`, en: `refuse ${status}` },
    answer: () => ({ status }),
  })),
];

/** What one writes to see a kind of reply, also where a language model answers everything else. */
export function sentenceFor({ name }: Demo, language: Lang): string {
  return `${pick(language, 'أرني', 'show me')} ${name[language]}`;
}

/** A reply from the texts, with what else it carries. */
export function saying(
  texts: Texts,
  more: (language: Lang, origin: string) => Partial<Reply> = () => ({}),
): Demo['answer'] {
  return (language, origin) => ({
    reply: { reply: texts[language], source: 'local', model: 'rules', ...more(language, origin) },
  });
}

function pick<Value>(language: Lang, arabic: Value, english: Value): Value {
  return language === 'ar' ? arabic : english;
}

function decision(question: string, options: string[]): DecisionCard {
  const unanswered = { choice: '', note: '', answeredAt: '', savedLocally: false };
  return { id: randomUUID(), question, options, status: 'open', createdAt: new Date().toISOString(), ...unanswered };
}
