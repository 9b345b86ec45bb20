import type { BilingualText } from '../../../src/platform/endpoints/records';
import { oneSpelling, withoutArticle } from '../../../src/util/spelling';

/** What the platform knows about a profession. */
export interface Profession {
  key: string;
  /** How people write it. */
  names: string[];
  /** Requests to the assistant. */
  prompts: BilingualText[];
  ideas: BilingualText[];
  /** What is worth learning. */
  study: BilingualText[];
}

const CATALOGUE: Profession[] = [
  {
    key: 'baker',
    names: ['خباز', 'خبازة', 'صاحب مخبز', 'صاحبة مخبز', 'baker'],
    prompts: [
      text('bake-plan', 'رتّب لي خطة الخبز لصباح الغد', 'Plan tomorrow morning’s baking'),
      text('bake-offer', 'اكتب إعلانًا عن كعك العيد', 'Write a notice for the holiday biscuits'),
      text('bake-cost', 'احسب كلفة كيلو الخبز', 'Work out what a kilo of bread costs me'),
    ],
    ideas: [
      text('bake-subscription', 'اشتراك شهري بخبز الصباح للجيران', 'A monthly subscription to morning bread'),
      text('bake-evening', 'سلة المساء: ما بقي من اليوم بنصف السعر', 'An evening basket: what is left, at half price'),
    ],
    study: [
      text('bake-heat', 'ضبط حرارة الفرن لكل عجين', 'The oven’s heat for each dough'),
      text('bake-hygiene', 'سلامة الغذاء وتخزين الطحين', 'Food safety and keeping flour'),
    ],
  },
  {
    key: 'grocer',
    names: ['بقال', 'بقالة', 'صاحب بقالة', 'خضرجي', 'تاجر خضار', 'grocer', 'greengrocer'],
    prompts: [
      text('grocer-list', 'جهّز لي قائمة خضار لليوم', 'Prepare today’s vegetable list for me'),
      text('grocer-debts', 'اكتب تذكيرًا لطيفًا بحساب مفتوح', 'Write a friendly reminder of an open account'),
    ],
    ideas: [
      text('grocer-basket', 'سلة أسبوعية جاهزة بسعر ثابت', 'A ready weekly basket at a fixed price'),
      text('grocer-orders', 'طلبات مسبقة بالرسائل قبل المساء', 'Orders by message before the evening'),
    ],
    study: [text('grocer-fresh', 'حفظ الخضار طازجة في الصيف', 'Keeping vegetables fresh in summer')],
  },
  {
    key: 'teacher',
    names: ['معلم', 'معلمة', 'مدرس', 'مدرسة', 'أستاذ', 'teacher', 'tutor'],
    prompts: [
      text('teach-plan', 'حضّر لي خطة درس لأربعين دقيقة', 'Prepare a plan for a lesson of forty minutes'),
      text('teach-quiz', 'اكتب اختبارًا قصيرًا من خمسة أسئلة', 'Write a short test of five questions'),
      text('teach-parents', 'اكتب رسالة إلى ولي أمر طالب', 'Write a message to a pupil’s parents'),
    ],
    ideas: [
      text('teach-review', 'مراجعة أسبوعية قصيرة قبل الامتحانات', 'A short weekly review before the exams'),
      text('teach-bank', 'بنك أسئلة مرتب حسب الدروس', 'A collection of questions, lesson by lesson'),
    ],
    study: [text('teach-differences', 'مراعاة الفروق بين الطلاب', 'Teaching pupils who learn differently')],
  },
  {
    key: 'tailor',
    names: ['خياط', 'خياطة', 'tailor', 'seamstress'],
    prompts: [
      text('tailor-sizes', 'رتّب لي نموذج قياسات لزبون جديد', 'Lay out a form for a new client’s measurements'),
      text('tailor-ready', 'اكتب رسالة بأن الثوب جاهز', 'Write a message that the dress is ready'),
    ],
    ideas: [text('tailor-school', 'عرض على الزي المدرسي قبل أيلول', 'An offer on school uniforms before September')],
    study: [text('tailor-fabrics', 'اختيار القماش المناسب للموسم', 'Choosing the fabric for the season')],
  },
  {
    key: 'hairdresser',
    names: [
      ...['حلاق', 'حلاقة', 'مصفف شعر', 'مصففة شعر', 'كوافير', 'كوافيرة', 'صالون'],
      ...['hairdresser', 'barber', 'hair stylist', 'hairstylist', 'salon'],
    ],
    prompts: [
      text('hair-reminder', 'اكتب رسالة تذكير بموعد لزبونة', 'Write an appointment reminder for a client'),
      text('hair-prices', 'رتّب لي قائمة أسعار للصالون', 'Lay out a price list for my salon'),
    ],
    ideas: [
      text('hair-card', 'بطاقة ولاء: الزيارة السادسة بنصف السعر', 'A loyalty card: the sixth visit at half price'),
      text('hair-photos', 'صور قبل وبعد، بإذن الزبونة', 'Before and after pictures, with the client’s consent'),
    ],
    study: [
      text('hair-patch', 'اختبار الحساسية قبل الصبغ', 'The patch test before a dye'),
      text('hair-tones', 'درجات الألوان وقاعدة الشعر', 'Color levels and the base of the hair'),
      text('hair-tools', 'تعقيم الأدوات بين الزبائن', 'Sterilising tools between clients'),
    ],
  },
  {
    key: 'mobileRepair',
    names: [
      ...['فني صيانة خلويات', 'صيانة موبايلات', 'صيانة هواتف', 'تصليح خلويات', 'تصليح موبايلات', 'تصليح هواتف'],
      ...['تصليح تلفونات', 'تصليح جوالات'],
      ...['mobile repair', 'phone repair'],
    ],
    prompts: [
      text('phone-steps', 'اكتب خطوات فحص هاتف لا يشحن', 'Write the steps to check a phone that does not charge'),
      text('phone-receipt', 'جهّز وصل استلام جهاز للصيانة', 'Prepare a receipt for a device left for repair'),
    ],
    ideas: [text('phone-loan', 'هاتف بديل للزبون في أثناء الصيانة', 'A phone to lend while the repair takes')],
    study: [
      text('phone-battery', 'التعامل الآمن مع البطاريات المنتفخة', 'Handling swollen batteries safely'),
      text('phone-data', 'حفظ بيانات الزبون قبل الفك', 'Saving the client’s data before opening a device'),
    ],
  },
  {
    key: 'carRepair',
    names: ['ميكانيكي', 'فني صيانة سيارات', 'صيانة سيارات', 'تصليح سيارات', 'mechanic', 'car repair'],
    prompts: [
      text('car-checklist', 'اكتب قائمة فحص قبل السفر', 'Write a checklist for a car before a long trip'),
      text('car-quote', 'جهّز عرض سعر لتبديل الفرامل', 'Prepare a quote for new brakes'),
    ],
    ideas: [
      text('car-season', 'فحص مجاني قبل الشتاء لزبائنك الدائمين', 'A free check before winter for your regulars'),
    ],
    study: [
      text('car-codes', 'قراءة أعطال الحساسات', 'Reading sensor faults'),
      text('car-hybrid', 'السلامة في سيارات الهايبرد', 'Safety around hybrid cars'),
    ],
  },
  repair('technician', ['فني صيانة', 'فني', 'technician', 'maintenance technician'], {
    prompt: ['اكتب خطوات فحص جهاز لا يعمل', 'Write the steps to check a device that does not work'],
    study: ['قراءة المخططات الكهربائية', 'Reading circuit diagrams'],
  }),
  repair('electronicsRepair', ['فني صيانة إلكترونيات', 'صيانة إلكترونيات', 'تصليح إلكترونيات', 'electronics repair'], {
    prompt: ['اكتب خطوات فحص لوحة لا تصلها الكهرباء', 'Write the steps to check a board without power'],
    study: ['تفريغ المكثفات قبل اللمس', 'Discharging capacitors before touching them'],
  }),
  repair('washingRepair', ['فني صيانة غسالات', 'صيانة غسالات', 'تصليح غسالات', 'washing machine repair'], {
    prompt: ['اكتب أسباب غسالة لا تصرّف الماء', 'List why a washing machine may not drain'],
    study: ['فحص المضخة وصمام الماء', 'Checking the pump and the water valve'],
  }),
  repair('fridgeRepair', ['فني صيانة ثلاجات', 'صيانة ثلاجات', 'تصليح ثلاجات', 'fridge repair'], {
    prompt: ['اكتب أسباب ثلاجة لا تبرّد', 'List why a fridge may not cool'],
    study: ['التعامل الآمن مع غاز التبريد', 'Handling refrigerants safely'],
  }),
  repair('gasRepair', ['فني صيانة غازات', 'صيانة غازات', 'تصليح غازات', 'gas appliance repair'], {
    prompt: ['اكتب قائمة فحص لتسرّب الغاز', 'Write a checklist for gas leaks'],
    study: ['اختبار التسرّب بعد كل تصليح', 'Testing for leaks after every repair'],
  }),
  repair('acRepair', ['فني صيانة مكيفات', 'صيانة مكيفات', 'تصليح مكيفات', 'air conditioner repair', 'ac repair'], {
    prompt: ['اكتب خطوات تنظيف مكيف قبل الصيف', 'Write the steps to clean an air conditioner before summer'],
    study: ['قياس ضغط الغاز', 'Measuring the refrigerant’s pressure'],
  }),
];

/** What suits a small business of any kind. */
export const SMALL_BUSINESS_IDEAS = [
  text('shop-hours', 'اكتب ساعات عملك على باب المحل وفي صفحتك', 'Put your opening hours on the door and on your page'),
  text('shop-regulars', 'اسأل خمسة زبائن دائمين عمّا ينقصك', 'Ask five regular customers what they miss'),
  text(
    'shop-evening',
    'راجع مبيعات اليوم قبل الإغلاق بعشر دقائق',
    'Look at the day’s sales ten minutes before closing',
  ),
];

/** By its words, wherever they stand in what people write; the longest name says most. */
export function knownProfession(written: string): Profession | undefined {
  const words = spaced(written);
  const lengthIn = ({ names }: Profession) =>
    Math.max(0, ...names.map((name) => (words.includes(spaced(name)) ? name.length : 0)));
  const [best] = CATALOGUE.toSorted((one, other) => lengthIn(other) - lengthIn(one));
  return best && lengthIn(best) > 0 ? best : undefined;
}

/** In one spelling, and without articles. */
function spaced(text: string): string {
  const words = oneSpelling(text).match(/[\p{L}\p{N}]+/gu) ?? [];
  return ` ${words.map(withoutArticle).join(' ')} `;
}

/** Where to begin with a profession that the catalogue doesn't know. */
export function draftStudy(profession: string): BilingualText[] {
  return [
    text('draft-1', `أساسيات العمل في مهنة «${profession}»`, `The basics of working as “${profession}”`),
    text('draft-2', 'السلامة في مكان العمل', 'Safety at work'),
    text('draft-3', 'التعامل مع الزبائن', 'Dealing with customers'),
  ];
}

function text(id: string, ar: string, en: string): BilingualText {
  return { id, ar, en };
}

/** A repair trade, with what is of use in each of them. */
function repair(
  key: string,
  names: string[],
  { prompt, study }: Record<'prompt' | 'study', [string, string]>,
): Profession {
  return {
    key,
    names,
    prompts: [
      text(`${key}-check`, ...prompt),
      text(`${key}-quote`, 'جهّز عرض سعر لتصليح', 'Prepare a quote for a repair'),
    ],
    ideas: [text(`${key}-yearly`, 'فحص سنوي لزبائنك الدائمين', 'A yearly check for your regulars')],
    study: [
      text(`${key}-know`, ...study),
      text(`${key}-power`, 'فصل الكهرباء قبل الفك', 'Cutting the power before opening a device'),
    ],
  };
}
