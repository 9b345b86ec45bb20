/**
 * What the phone of somebody holds who has used the app for a while, in both languages and with names that are long.
 * Whoever adds a screen adds what fills it.
 */
export function usedPhone(ownerEmail: string) {
  const owned = (records: object[]) => records.map((record, place) => ({ id: `r${place}`, ownerEmail, ...record }));
  return {
    activeConversationId: 'r0',
    conversations: owned([
      { title: 'مواعيد الأسبوع القادم', createdAt: DAY, pinned: true, messages: CONVERSATION },
      { title: 'Draft offer for Ahmad', createdAt: DAY, messages: CONVERSATION },
      { title: 'قائمة مشتريات العيد من السوق المركزي مع أسعار الأسبوع الماضي', createdAt: DAY, messages: CONVERSATION },
      { title: 'رحلة العقبة', createdAt: DAY, archived: true, messages: CONVERSATION },
      { title: 'Old notes', createdAt: DAY, trashed: true, messages: CONVERSATION },
    ]),
    notebooks: owned([
      { title: 'وصفات أمي', createdAt: DAY, chatIds: ['r0'] },
      { title: 'Aqaba trip', createdAt: DAY, chatIds: [] },
    ]),
    workspaces: owned([{ name: 'المخبز', createdAt: DAY }]),
    categories: owned([{ name: 'العائلة', createdAt: DAY }]),
    tasks: owned([
      { title: 'دفع فاتورة الكهرباء', date: '05/01/2027', note: 'قبل الخميس', createdAt: DAY },
      { title: 'Call the school', done: true, createdAt: DAY },
    ]),
    appointments: owned([{ title: 'طبيب الأسنان', date: '05/01/2027', time: '17:00', createdAt: DAY }]),
    memory: owned([{ text: 'يفضّل الشاي بلا سكر', category: 'عادات', createdAt: DAY }]),
    decisions: owned([
      { title: 'إرسال تذكير إلى سامر', what: 'رسالة بريد إلى samer@example.com', status: 'pending', createdAt: DAY },
      { title: 'Order flour', what: '20 kg', status: 'approved', createdAt: DAY, decidedAt: DAY },
    ]),
    decisionCards: owned([
      { question: 'متى يناسبك التذكير بدواء الوالدة؟', options: ['صباحًا', 'ظهرًا', 'مساءً'], status: 'open' },
      { question: 'Which flour?', options: [], status: 'answered', note: 'Zero type', savedLocally: true },
    ]),
    customButtons: owned([{ name: 'أسعار اليوم', action: { kind: 'send', text: 'كم سعر البندورة اليوم؟' } }]),
    goals: owned([{ title: 'المشي كل يوم', category: 'health', progress: 40 }]),
  };
}

const DAY = '2026-12-28T09:05:00.000Z';

const CONVERSATION = [
  { id: 'm0', role: 'user', text: 'رتّب لي مواعيد الأسبوع القادم، وذكّر سامر باجتماع Zoom الساعة 10:30', createdAt: DAY },
  {
    id: 'm1',
    role: 'bexaro',
    text: 'أبشر، هذا أسبوعك:\n- الأحد 10:30 — اجتماع Zoom مع سامر\n- الثلاثاء 17:00 — طبيب الأسنان',
    createdAt: DAY,
  },
];
