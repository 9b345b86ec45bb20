/**
 * What the phone of somebody holds who has used the app for a while, in both languages and with names that are long.
 * Whoever adds a screen adds what fills it.
 */
export function usedPhone(ownerEmail: string) {
  // Gives each record its owner and an id from its place in the list: the first is r0, the second
  // r1. Ids therefore repeat from list to list, and a reference such as purchaseId or roomId means
  // a place in one particular list. The refund for r1 belongs to the shoes because they are the
  // second purchase. Add new records at the end; one put in front would shift the ids and silently
  // turn the references to other records. A record's own fields are spread last and would win over
  // both values.
  const owned = (records: object[]) => records.map((record, place) => ({ id: `r${place}`, ownerEmail, ...record }));
  // Records repeat facts of one another, which have to be changed together. The refund for the
  // fridge starts from 420, the price of purchase r0, and the sofa's draft offers 160 against a
  // listing of 180. Many lists set a full record beside one that lacks fields, so a screen meets
  // both. Dates come in several forms: full timestamps, plain days such as 2027-01-05, and day
  // first as in 28/12/2026. A new record should keep the form that its list already uses. The
  // active conversation is r0, so the first one must stay neither archived nor trashed.
  return {
    activeConversationId: 'r0',
    conversations: owned([
      {
        title: 'مواعيد الأسبوع القادم',
        createdAt: DAY,
        pinned: true,
        categoryId: 'r0',
        workspaceId: 'r0',
        messages: CONVERSATION,
      },
      { title: 'Draft offer for Ahmad', createdAt: DAY, visibility: 'public', messages: CONVERSATION },
      { title: 'قائمة مشتريات العيد من السوق المركزي مع أسعار الأسبوع الماضي', createdAt: DAY, messages: CONVERSATION },
      { title: 'رحلة العقبة', createdAt: DAY, archived: true, visibility: 'public', messages: CONVERSATION },
      { title: 'Old notes', createdAt: DAY, trashed: true, messages: CONVERSATION },
    ]),
    notebooks: owned([
      { title: 'وصفات أمي', createdAt: '28/12/2026', chatIds: ['r0'] },
      { title: 'Aqaba trip', createdAt: '28/12/2026', chatIds: [] },
    ]),
    workspaces: owned([{ name: 'المخبز', createdAt: DAY }]),
    categories: owned([{ name: 'العائلة', createdAt: DAY }]),
    tasks: owned([
      { title: 'دفع فاتورة الكهرباء', date: '2027-01-05', note: 'قبل الخميس', createdAt: DAY },
      { title: 'Call the school', done: true, doneAt: '2026-12-31', evidence: 'تكلمت مع الأستاذة رنا', createdAt: DAY },
    ]),
    appointments: owned([{ title: 'طبيب الأسنان', date: '2027-01-05', note: 'الساعة 17:00', createdAt: DAY }]),
    memory: owned([{ text: 'يفضّل الشاي بلا سكر', category: 'عادات', createdAt: DAY }]),
    instructions: 'نادِني باسمي الأول، واكتب الأسعار بالدينار.',
    instructionsUpdatedAt: DAY,
    decisions: owned([
      { title: 'إرسال تذكير إلى سامر', what: 'رسالة بريد إلى samer@example.com', status: 'pending', createdAt: DAY },
      { title: 'Order flour', what: '20 kg', status: 'approved', createdAt: DAY, decidedAt: DAY },
    ]),
    decisionCards: owned([
      { question: 'متى يناسبك التذكير بدواء الوالدة؟', options: ['صباحًا', 'ظهرًا', 'مساءً'], status: 'open' },
      { question: 'Which flour?', options: [], status: 'answered', note: 'Zero type', savedLocally: true },
    ]),
    savingsPurchases: owned([
      { name: 'ثلاجة Samsung', price: 420, market: 'السوق المركزي', purchasedAt: DAY, createdAt: DAY },
      { name: 'Nike Pegasus 41', price: 89.5, market: 'City Mall', createdAt: DAY },
    ]),
    savingsRefunds: owned([
      { purchaseId: 'r0', oldPrice: 420, newPrice: 379.5, currentMarket: 'Carrefour', createdAt: DAY },
      { purchaseId: 'r1', oldPrice: 89.5, newPrice: 75, currentMarket: 'وسط البلد', status: 'review_approved' },
    ]),
    savingsGoals: owned([
      { title: 'عمرة الوالدة', targetAmount: 1200, savedAmount: 450, createdAt: DAY },
      { title: 'MacBook', targetAmount: 900, savedAmount: 900, createdAt: DAY },
    ]),
    savingsExpenses: owned([
      { savingsGoalId: 'r0', category: 'مطاعم', amount: 35.5 },
      { savingsGoalId: 'r0', category: 'Netflix', amount: 7, note: 'مشترك مع سامر' },
    ]),
    savingsBills: owned([
      { provider: 'زين', planName: 'Max 50', monthlyAmount: 30, createdAt: DAY },
      { provider: 'شركة الكهرباء الأردنية', monthlyAmount: 42, createdAt: DAY },
    ]),
    savingsPlans: owned([{ billId: 'r0', provider: 'Orange', planName: 'Orange Fiber 100', monthlyAmount: 22.5 }]),
    savingsSubscriptions: owned([
      { name: 'Netflix', amount: 7, lastUsedAt: '01/09/2026', cancelInstructions: 'من الإعدادات ثم Cancel membership' },
      { name: 'نادي اللياقة', amount: 25, status: 'cancel_requested' },
    ]),
    savingsComparisons: owned([
      {
        title: 'غسالة للبيت',
        options: [
          { name: 'LG 8 kg', seller: 'Smart Buy', price: 299, rating: 4.5, ratingSource: 'موقع المتجر' },
          { name: 'توشيبا 7 كغ', seller: 'محلات الحسين', price: 245 },
        ],
      },
      { title: 'iPhone 15', status: 'review_approved' },
    ]),
    shopProfile: {
      sizes: ['L', '42', 'واسع'],
      colors: ['كحلي', 'Off-white'],
      styles: ['كاجوال'],
      budget: 150,
      notes: 'لا أحب الصوف',
    },
    shopOutfits: owned([
      { title: 'مقابلة Aramex', items: ['بدلة كحلي', 'قميص Zara'], occasion: 'عمل', season: 'الشتاء' },
      { title: 'Weekend', items: ['Jeans'], note: 'مع معطف إذا كان الجو باردًا' },
    ]),
    featureComparisons: owned([
      {
        title: 'هاتف لأمي',
        options: [
          { name: 'Galaxy A15', seller: 'Smart Buy', price: 129, specs: specs('الشاشة: 6.5 بوصة', 'RAM: 6 GB') },
          { name: 'Redmi 13C', price: 95.5, specs: specs('الشاشة: 6.74 بوصة', 'البطارية: 5000 mAh') },
          { name: 'نوكيا 2660', price: null, specs: specs('RAM: 128 MB') },
          { name: 'iPhone SE', price: 310, specs: specs('الشاشة: 4.7 بوصة', 'RAM: 4 GB') },
          { name: 'Honor X6b', price: 105, specs: specs('البطارية: 5200 mAh') },
        ],
      },
      { title: 'Air fryer' },
    ]),
    marketListings: owned([
      { title: 'كنبة زاوية IKEA', seller: 'أبو محمد', price: 180, status: 'negotiating' },
      { title: 'Bosch drill', seller: 'Omar K.' },
    ]),
    marketDrafts: owned([
      { listingId: 'r0', draftText: 'مرحبًا، هل السعر 160 مناسب إذا استلمت الكنبة اليوم؟' },
      { listingId: 'r0', draftText: 'Is it still available?', status: 'review_approved' },
    ]),
    pickups: owned([
      { listingId: 'r0', place: 'الدوار السابع، قرب Cozmo', pickupDate: '05/01/2027' },
      { listingId: 'r1', place: 'Sweifieh', status: 'confirmed_by_user' },
    ]),
    insurancePolicies: owned([
      { insurer: 'شركة الشرق العربي للتأمين', coverage: { third_party: true, theft: true }, price: 300 },
      { insurer: 'GIG Jordan', coverage: { third_party: true, theft: true }, price: 250, status: 'review_approved' },
      { insurer: 'AXA', coverage: { comprehensive: true }, price: 0, period: 'half_yearly' },
    ]),
    rooms: owned([{ name: 'غرفة الجلوس', widthM: 4, lengthM: 3.5 }, { name: 'Office' }]),
    roomItems: owned([
      { roomId: 'r0', name: 'كنبة', x: 5, y: 10, w: 40 },
      { roomId: 'r0', name: 'TV', x: 75, y: 45 },
    ]),
    travelFlights: owned([
      {
        flightNumber: 'RJ100',
        flightDate: '2027-01-08',
        origin: 'عمّان',
        destination: 'Dubai',
        statusText: 'تأخرت 40 دقيقة',
      },
      { flightNumber: 'TK 815', origin: 'إسطنبول' },
    ]),
    travelHotels: owned([
      {
        hotelName: 'فندق البتراء',
        location: 'وادي موسى',
        checkIn: '2027-01-08',
        checkOut: '2027-01-10',
        totalPrice: 145.5,
        currency: 'JOD',
        details: 'مع الإفطار، free cancellation',
      },
      { hotelName: 'Aqaba Bay Resort', totalPrice: 250, source: 'documented', status: 'review_approved' },
    ]),
    travelArtists: owned([
      { name: 'كاظم الساهر', onSale: true },
      { name: 'Omar Khairat', followed: false },
      { name: 'فيروز', onSale: true, seatInfo: 'Row B, 12', totalPrice: 60, reviewStatus: 'review_approved' },
    ]),
    travelPlaces: owned([{ name: 'متحف الأردن' }, { name: 'Rainbow Street' }, { name: 'سوق جارا', kind: 'event' }]),
    travelEvents: owned([
      { title: 'مهرجان جرش', eventDate: '2027-01-08', venue: 'South Theatre', totalPrice: 25 },
      { title: 'Book fair', eventDate: '2027-01-10', calendarChecked: 'manual', reviewStatus: 'review_rejected' },
    ]),
    customButtons: owned([{ name: 'أسعار اليوم', action: { kind: 'send', text: 'كم سعر البندورة اليوم؟' } }]),
    automations: owned([
      {
        action: 'morning_summary',
        time: '07:00',
        lastRunAt: DAY,
        lastRunStatus: 'ok',
        runs: [{ at: DAY, status: 'ok' }],
      },
      {
        action: 'chat_reminder',
        kind: 'once',
        runAt: '2027-01-05T06:00:00.000Z',
        note: 'اتصل بالمورّد على 079 123 4567 (order #12)',
      },
    ]),
    ideas: owned([
      { title: 'كشك قهوة أمام المخبز', desc: 'يوم الجمعة فقط، مع كعك بالسمسم', createdAt: '28/12/2026' },
      { title: 'Gift cards for regulars', desc: '', createdAt: '28/12/2026' },
    ]),
    brief: owned([
      {
        title: 'أسعار الطحين',
        text: 'ارتفعت 4% هذا الأسبوع',
        quote: 'الزيادة مؤقتة',
        liked: true,
        source: 'https://example.com/flour',
      },
      { title: 'Weather in Amman', text: 'مطر مساء الخميس', doText: 'ذكّرني بالمظلة يوم الخميس' },
    ]),
    spacePins: owned([{ kind: 'notebook', refId: '7', title: 'وصفات أمي', serverId: null }]),
    goals: owned([
      { title: 'المشي كل يوم', category: 'health', progress: 40, answers: { q1: '6000 خطوة', q2: 'الحر بعد الظهر' } },
      { title: 'Learn TypeScript', desc: 'ساعة كل مساء', category: 'productivity', answers: { q1: 'تطبيق صغير' } },
      { title: 'توفير 500 دينار للسفر', category: 'finance', progress: 100, done: true },
      { title: 'زيارة خالتي في إربد', category: 'relationships' },
      { title: 'قراءة كتاب في الشهر', category: 'interests', progress: 20 },
      { title: 'ترتيب المخزن', progress: 70 },
    ]),
  };
}

/** What the platform keeps for them, by the requests that bring it there. */
export const usedAccount: [method: 'POST' | 'PATCH', path: string, data: object][] = [
  [
    'PATCH',
    '/api/auth/profile',
    { professions: ['مصففة شعر', 'Baker'], birthDate: '1990-02-05', workHours: '8 صباحاً – 4 عصراً' },
  ],
  [
    'POST',
    '/api/vorla/user-assets',
    { action: 'add', name: 'رخصة السيارة', type: 'license', expiryDate: '2027-01-20' },
  ],
  [
    'POST',
    '/api/vorla/user-assets',
    { action: 'add', name: 'Passport Layan', type: 'passport', startDate: '2026-02-05' },
  ],
  ['POST', '/api/google/connect', { need: 'gmail.read,calendar.read' }],
  [
    'POST',
    '/api/vorla/assistant/controls/connections/meta',
    { fields: { appId: '12', appSecret: 'a secret', page: 'مخبز ليان' } },
  ],
  [
    'POST',
    '/api/vorla/news',
    {
      action: 'add',
      title: 'معرض الخبز في City Mall',
      summary: 'خصم 20% على أفران Bosch.\nالتسجيل مجاني.',
      url: 'https://example.com/معرض/2027?ref=app',
      deadlineAt: '2099-01-05T09:30:00.000Z',
    },
  ],
  ['POST', '/api/vorla/news', { action: 'add', title: 'Flour prices fall', deadlineAt: '2026-12-28T09:05:00.000Z' }],
  ['POST', '/api/vorla/modes', { action: 'addPlace', label: 'Costa Coffee عبدون', mode: 'work', consent: true }],
  [
    'POST',
    '/api/vorla/recipes',
    { action: 'add', name: 'شوربة عدس', ingredients: 'عدس، بصل، 2 tsp كمون', quick: true },
  ],
  ['POST', '/api/vorla/market-prices', { name: 'Nescafé Gold', price: 4.5, market: 'السوق المركزي', barcode: '6251' }],
  ['POST', '/api/vorla/play/podcasts', { action: 'createSeries', title: 'حكايات الجدة', topic: 'Kids' }],
  ['POST', '/api/vorla/play/games/result', { score: 12, hits: 12, misses: 3, durationMs: 30_000 }],
  ['POST', '/api/vorla/car-maintenance', { action: 'add', date: '2026-02-05', km: 82000, note: 'زيت 5W-30' }],
  ['POST', '/api/memory/items', { text: 'تسكن في إربد', category: 'personal' }],
  ['POST', '/api/memory/items', { text: 'تسكن في  إربد', category: 'personal' }],
  ['POST', '/api/memory/items', { text: 'Uses Excel لجداول المخبز', category: 'work' }],
  ['POST', '/api/memory/items/intro', { text: 'خاطبني بلطف', category: 'style' }],
  ['POST', '/api/automations', { action: 'chat_reminder', kind: 'recurring', time: '08:30', note: 'شرب الماء' }],
  ['POST', '/api/vorla/expert-appointments', { expertId: 'business', task: 'قارن أسعار الطحين في City Mall' }],
  ['PATCH', '/api/vorla/quiet', { enabled: true }],
  ['POST', '/api/vorla/quiet/notify', { kind: 'proactive', title: 'رتّب أسبوعك', source: 'proactive' }],
  [
    'POST',
    '/api/vorla/kids-appointments',
    { childName: 'ليان', title: 'Boxing training', date: '2027-01-05', time: '16:30', note: 'القفازات وماء' },
  ],
  [
    'POST',
    '/api/vorla/attendance/employees',
    { name: 'سامر الخطيب', department: 'المخبز', task: 'عجن وخبز', workplace: 'فرع جبل عمّان', job: 'خباز' },
  ],
  ['POST', '/api/vorla/attendance/employees', { name: 'Rana Haddad', department: 'Sales' }],
  [
    'POST',
    '/api/vorla/attendance/policy',
    { workStart: '08:00', workEnd: '16:00', graceMinutes: 10, policyText: 'الغياب يحتاج إذنًا من المدير.' },
  ],
  [
    'POST',
    '/api/vorla/designs',
    { title: 'إعلان العيد', format: '1080 × 1920', words: 'عيد مبارك', ground: '#0a6b5b', ink: '#ffffff' },
  ],
];

/** What the experts have done there; it stands beside the state. */
export function usedExperts(ownerEmail: string) {
  // Goes with the one step that is done. The reply has a line break, so whatever shows it has to
  // cope with more than one line, and model is null although the source says that a model
  // answered.
  const evidence = { reply: 'سعر العرض 4.5 دينار للعلبة.\nالهامش 30%', source: 'model', model: null };
  // Both runs hold this same array. A caller who adds a line to one log in memory adds it to the
  // other as well, unless the value was copied or serialized before.
  const log = [{ at: DAY, msg: 'بدأ التنفيذ' }];
  // The two runs show opposite ends. In the first, the states agree with each other: one step is
  // done and has evidence, the next has failed and has an error, and so the run has failed. The
  // second is completed with an empty list of steps, which a screen must bear without a first step
  // to show. The ids and the owner are written out, because the helper that adds them belongs to
  // usedPhone.
  return {
    runs: [
      {
        id: 'x1',
        ownerEmail,
        title: 'أرسل عرض السعر إلى samer@example.com قبل الخميس',
        status: 'failed',
        log,
        steps: [
          { id: 's1', expertId: 'business', title: 'تحليل الموقف التجاري', status: 'done', evidence },
          {
            id: 's2',
            expertId: 'business',
            title: 'تنفيذ الطلب',
            sensitive: true,
            status: 'failed',
            error: 'تعذّر الرد',
          },
        ],
      },
      { id: 'x2', ownerEmail, title: 'Compare flour prices', status: 'completed', log, steps: [] },
    ],
  };
}

/**
 * The one moment at which nearly everything was made. It is fixed, so the data is the same on
 * whatever day it is used. Other dates are set against it by hand: the finished task is three days
 * later, the dentist eight. Moving it means moving them. The functions above may use it because
 * they run after the module has loaded. The list usedAccount is built while loading, before this
 * line, so naming DAY there would throw; that is why the same moment is written out in it.
 */
const DAY = '2026-12-28T09:05:00.000Z';

/**
 * Turns lines into the name and value pairs of a compared product. The phones repeat the names in
 * the same spelling but none has every one: the first has a screen and RAM, the second a screen
 * and a battery, the third RAM alone. A table of them therefore has gaps to fill.
 */
function specs(...lines: string[]) {
  // Splits at a colon followed by a space, so 'RAM: 6 GB' becomes the name RAM and the value 6 GB.
  // Only the first two parts are kept: a second such colon would cut the value short, and a line
  // without one would have an undefined value.
  return lines.map((line) => line.split(': ')).map(([name, value]) => ({ name, value }));
}

/**
 * All five conversations of usedPhone hold this same array, so the message ids are unique within a
 * conversation but not across them. The four messages also share one time: their order rests on
 * their places here, and sorting by time alone cannot tell them apart. The first two carry
 * attachments, one uploaded and one failed, and repeat the attachment's name as their text. The
 * link has a size of 0. The answer names the dentist on Tuesday at 17:00, which agrees with the
 * appointment on 2027-01-05. This has to stand below DAY, which it reads while the module loads.
 */
const CONVERSATION = [
  {
    id: 'a0',
    role: 'user',
    text: 'عرض الأسعار Q4 2026 – final (v3).pdf',
    createdAt: DAY,
    status: 'uploaded',
    attach: { name: 'عرض الأسعار Q4 2026 – final (v3).pdf', type: 'application/pdf', size: 48200, pendingUid: 'p0' },
  },
  {
    id: 'a1',
    role: 'user',
    text: 'https://example.com/menu',
    createdAt: DAY,
    status: 'failed',
    attach: { name: 'https://example.com/menu', type: 'text/uri-list', size: 0, pendingUid: 'p1' },
  },
  { id: 'm0', role: 'user', text: 'رتّب لي مواعيد الأسبوع القادم، وذكّر سامر باجتماع Zoom الساعة 10:30', createdAt: DAY },
  {
    id: 'm1',
    role: 'bexaro',
    text: 'أبشر، هذا أسبوعك:\n- الأحد 10:30 — اجتماع Zoom مع سامر\n- الثلاثاء 17:00 — طبيب الأسنان',
    createdAt: DAY,
  },
];

/** What was written to support there; it stands beside the state too. */
export function usedTickets(ownerEmail: string) {
  // Eight days and 35 minutes before DAY. Messages, history and both tickets share it, so their
  // order comes from the lists and not from the times. The references carry the same day as
  // 20261220, also inside a message and the history notes; a new date has to be written there too.
  const at = '2026-12-20T08:30:00.000Z';
  // What both tickets have in common. It is spread in first, so a field that a ticket sets itself
  // would win. Only the first ticket adds attachments, history and the unread mark; the second
  // goes without them.
  const ticket = { ownerEmail, category: 'technical', createdAt: at, updatedAt: at };
  // Opens both tickets. The second takes a copy with sent set to false, because its delivery has
  // failed, and this one stays as it is. Message ids are therefore unique within a ticket only.
  const first = { id: 'm1', from: 'user', text: 'بعد دقيقة من المكالمة يختفي الصوت.\nVersion 2.0.19', at, sent: true };
  // The counter agrees with the number at the end of the last reference, 0002, so a third ticket
  // has to raise it to 3. The first title contains markup that belongs to the text: a screen must
  // show the b tags as they were typed, not in bold. In the same ticket the last message is
  // unsent, and the last history entry says so. In the second, the failed delivery, its error and
  // the unsent message belong together. Change such groups as a whole, or a ticket contradicts
  // itself.
  return {
    seq: 2,
    tickets: [
      {
        ...ticket,
        id: 't1',
        ref: 'KQ-20261220-0001',
        title: 'Call with <b>Samer</b> breaks off — المكالمة تنقطع',
        status: 'waiting-on-user',
        delivery: 'confirmed',
        unread: true,
        attachments: [{ id: 'a1', libraryId: 'f1', name: 'لقطة شاشة 2/3.png', size: 48000, type: 'image/png' }],
        messages: [
          first,
          { id: 'm2', from: 'platform', text: 'وصلت رسالتك عن التذكرة KQ-20261220-0001.', at, sent: true },
          { id: 'm3', from: 'user', text: 'ما زال ينقطع', at, sent: false },
        ],
        history: [
          { at, actor: 'user', action: 'created', note: 'KQ-20261220-0001' },
          { at, actor: 'user', action: 'sent-to-platform', note: 'KQ-20261220-0001' },
          { at, actor: 'user', action: 'reply-not-sent', note: 'send-error' },
        ],
      },
      {
        ...ticket,
        id: 't2',
        ref: 'KQ-20261220-0002',
        title: 'اقتراح: ألوان أهدأ',
        status: 'open',
        delivery: 'failed',
        deliveryError: 'تعذّر الرد',
        messages: [{ ...first, sent: false }],
      },
    ],
  };
}
