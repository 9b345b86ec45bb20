import {
  asking,
  askingPrices,
  everyEvening,
  proposing,
  ready,
  sameAs,
  taskToday,
} from '../../assistant/offered/prepared';
import { entry, type Profession } from './entry';

export const trades: Profession[] = [
  {
    key: 'baker',
    names: ['خباز', 'خبازة', 'فران', 'مخبز', 'فرن', 'معجنات', 'baker', 'bakery'],
    prompts: [
      entry(
        'bake-plan',
        'رتّب لي خطة الخبز لصباح الغد',
        'Plan tomorrow morning’s baking',
        asking(
          'كم تخبز من كل صنف؟ غيّر الكميات هنا، فأضعها مهمة لصباح الغد:',
          'How much of each? Change the amounts here, and I make it a task for tomorrow morning:',
          {
            offers: [
              proposing('أضف مهمة لغداً: خبز 40، كعك 20', 'Add a task for tomorrow: bread 40, biscuits 20'),
              proposing('ماذا عندي غداً؟', 'What do I have tomorrow?'),
            ],
          },
        ),
      ),
      entry(
        'bake-offer',
        'اكتب إعلانًا عن كعك العيد',
        'Write a notice for the holiday biscuits',
        ready(
          '«كعك العيد جاهز عند {business}. احجزوا حصتكم من الآن!»',
          '“Holiday biscuits are ready at {business}. Order yours now!”',
        ),
      ),
      entry(
        'bake-cost',
        'احسب كلفة كيلو الخبز',
        'Work out what a kilo of bread costs me',
        asking(
          'اجمع ثمن الطحين والغاز وأجرة العمل، واقسم على عدد الكيلوات. ضع أرقامك هنا، فأحسبها لك:',
          'Add up flour, gas and work, and divide by the kilos of bread. Put your own figures here, and I reckon it:',
          {
            offers: [
              proposing('كم (9 + 3 + 6) ÷ 20؟', 'How much is (9 + 3 + 6) ÷ 20?'),
              proposing('كم سعر الطحين؟', 'What is the price of flour?'),
            ],
          },
        ),
      ),
    ],
    ideas: [
      entry(
        'bake-subscription',
        'اشتراك شهري بخبز الصباح للجيران',
        'A monthly subscription to morning bread',
        ready(
          'ثلاث خطوات: اسأل خمسة جيران، حدّد السعر، جرّب أسبوعاً.',
          'Three steps: ask five neighbours, set the price, try one week.',
          { offers: [taskToday('اسأل خمسة جيران عن اشتراك الخبز', 'ask five neighbours about a bread subscription')] },
        ),
      ),
      entry(
        'bake-evening',
        'سلة المساء: ما بقي من اليوم بنصف السعر',
        'An evening basket: what is left, at half price',
        asking(
          'أذكّرك كل يوم قبل الإغلاق بساعة أن تجهّز سلة المساء. متى؟',
          'I can remind you every day, an hour before you close, to pack the basket. When?',
          {
            offers: ['5', '7', '9'].map((hour) => everyEvening(hour, 'جهّز سلة المساء', 'pack the evening basket')),
          },
        ),
      ),
    ],
    study: [
      entry(
        'bake-heat',
        'ضبط حرارة الفرن لكل عجين',
        'The oven’s heat for each dough',
        ready(
          'الخبز العربي: أعلى حرارة في فرنك. المعجنات: نحو 220 درجة. الكعك والبسكويت: 170 إلى 180. جرّب صينية واحدة أولاً، واكتب ما نجح.',
          'Flat bread: as hot as your oven gets. Pastries: about 220 °C. Biscuits and cakes: 170 to 180 °C. Try one tray first, and write down what worked.',
        ),
      ),
      entry(
        'bake-hygiene',
        'سلامة الغذاء وتخزين الطحين',
        'Food safety and keeping flour',
        ready(
          'الطحين في مكان بارد جاف، مرفوعاً عن الأرض، والأقدم أولاً. اغسل يديك، وافصل البيض والعجين النيء عمّا خُبز. ما فيه كريما يبقى في الثلاجة، تحت 5 درجات. والعجين النيء لا يؤكل.',
          'Keep flour cool and dry, off the floor, the oldest first. Wash your hands, and keep raw eggs and dough away from what is baked. What has cream in it stays in the fridge, below 5 °C. Nobody eats raw dough.',
        ),
      ),
    ],
  },
  {
    key: 'grocer',
    names: [
      ...['بقال', 'بقالة', 'دكان', 'دكانة', 'ماركت', 'سوبرماركت', 'خضرجي', 'خضري'],
      // Who grows them has another trade.
      ...['محل', 'بائع', 'بياع', 'تاجر'].flatMap((who) => [`${who} خضار`, `${who} خضرة`, `${who} فواكه`]),
      ...['grocer', 'greengrocer', 'grocery', 'supermarket', 'minimarket', 'vegetable shop', 'vegetable seller'],
    ],
    prompts: [
      entry(
        'grocer-list',
        'جهّز لي قائمة خضار لليوم',
        'Prepare today’s vegetable list for me',
        sameAs('ماذا على قائمتي؟', 'What is on my list?'),
      ),
      entry(
        'grocer-debts',
        'اكتب تذكيرًا لطيفًا بحساب مفتوح',
        'Write a friendly reminder of an open account',
        ready(
          '«مرحباً ____، حسابك عند {business} ____ دينار. متى ما ناسبك مرّ علينا، وشكراً لك.»',
          '“Hello ____, your account at {business} stands at ____ JD. Come by whenever it suits you. Thank you!”',
        ),
      ),
    ],
    ideas: [
      entry(
        'grocer-basket',
        'سلة أسبوعية جاهزة بسعر ثابت',
        'A ready weekly basket at a fixed price',
        askingPrices(
          'quote',
          'اكتب ما فيها مع الأسعار، مثل «بندورة 2، خيار 1.5»، وأجمعها لك.',
          'Write what is in it with the prices, such as “tomatoes 2, cucumbers 1.5”, and I add it up.',
        ),
      ),
      entry(
        'grocer-orders',
        'طلبات مسبقة بالرسائل قبل المساء',
        'Orders by message before the evening',
        ready(
          '«اطلبوا قبل الخامسة، وطلبكم جاهز صباحاً — {business}.»',
          '“Order before five, and it is ready in the morning — {business}.”',
          { offers: [everyEvening('5', 'اجمع طلبات الزبائن', 'collect the customers’ orders')] },
        ),
      ),
    ],
    study: [
      entry(
        'grocer-fresh',
        'حفظ الخضار طازجة في الصيف',
        'Keeping vegetables fresh in summer',
        ready(
          'الورقيات: في الظل، ورشّها بماء نظيف. البطاطا والبصل: في مكان جاف مظلم، كل منهما وحده. الموز والتفاح بعيداً عن غيرهما، لأنهما يُنضجانه. والأقدم دائماً في الأمام.',
          'Greens: in the shade, sprinkled with clean water. Potatoes and onions: dry and dark, each on its own. Bananas and apples away from the rest, which they ripen. The oldest always in front.',
        ),
      ),
    ],
  },
  {
    key: 'teacher',
    names: ['معلم', 'معلمة', 'مدرس', 'مدرسة', 'أستاذ', 'أستاذة', 'teacher', 'tutor'],
    prompts: [
      entry(
        'teach-plan',
        'حضّر لي خطة درس لأربعين دقيقة',
        'Prepare a plan for a lesson of forty minutes',
        ready(
          'درس: ____\n• 5 دقائق: تهيئة\n• 15 دقيقة: شرح\n• 10 دقائق: تمرين\n• 5 دقائق: أسئلة\n• 5 دقائق: خلاصة وواجب',
          'Lesson: ____\n• 5 minutes: opening\n• 15 minutes: explaining\n• 10 minutes: exercise\n• 5 minutes: questions\n• 5 minutes: summary and homework',
        ),
      ),
      entry(
        'teach-quiz',
        'اكتب اختبارًا قصيرًا من خمسة أسئلة',
        'Write a short test of five questions',
        asking('في أي عملية؟ الحساب وحده عندي.', 'In which of these? I know arithmetic only.', {
          offers: [
            proposing('اكتب خمسة أسئلة في الجمع', 'Write five questions in addition'),
            proposing('اكتب خمسة أسئلة في الطرح', 'Write five questions in subtraction'),
            proposing('اكتب خمسة أسئلة في الضرب', 'Write five questions in multiplication'),
            proposing('اكتب خمسة أسئلة في القسمة', 'Write five questions in division'),
          ],
        }),
      ),
      entry(
        'teach-parents',
        'اكتب رسالة إلى ولي أمر طالب',
        'Write a message to a pupil’s parents',
        ready(
          '«تحية طيبة، أودّ أن نتحدث عن ____ . هل يناسبكم يوم ____؟ مع الاحترام، {name}.»',
          '“Good day, I would like to talk with you about ____. Would ____ suit you? Kind regards, {name}.”',
        ),
      ),
    ],
    ideas: [
      entry(
        'teach-review',
        'مراجعة أسبوعية قصيرة قبل الامتحانات',
        'A short weekly review before the exams',
        ready(
          'خمسة أسئلة من دروس الأسبوع، عشر دقائق كل خميس.',
          'Five questions from the week, ten minutes each Thursday.',
          {
            offers: [taskToday('خمسة أسئلة لمراجعة الأسبوع', 'five questions for the weekly review')],
          },
        ),
      ),
      entry(
        'teach-bank',
        'بنك أسئلة مرتب حسب الدروس',
        'A collection of questions, lesson by lesson',
        ready('ابدأ بخمسة أسئلة من درس اليوم.', 'Begin with five questions from today’s lesson.', {
          offers: [taskToday('خمسة أسئلة من درس اليوم', 'five questions from today’s lesson')],
        }),
      ),
    ],
    study: [
      entry(
        'teach-differences',
        'مراعاة الفروق بين الطلاب',
        'Teaching pupils who learn differently',
        ready(
          'اشرح بالكلام وبالصورة وبالتجربة. أعطِ التمرين نفسه بثلاث درجات، ووقتاً أطول لمن يحتاجه. واسأل كل طالب مرة في الأسبوع: ما الذي يساعدك؟',
          'Explain in words, in pictures and by trying it. Give the same exercise in three degrees, and more time to whoever needs it. Ask each pupil once a week: what helps you?',
        ),
      ),
    ],
  },
  {
    key: 'tailor',
    names: ['خياط', 'خياطة', 'tailor', 'seamstress'],
    prompts: [
      entry(
        'tailor-sizes',
        'رتّب لي نموذج قياسات لزبون جديد',
        'Lay out a form for a new client’s measurements',
        ready(
          'الاسم: ____\nالهاتف: ____\nالصدر: ____\nالخصر: ____\nالأرداف: ____\nالكتف: ____\nالكم: ____\nالطول: ____\nموعد التسليم: ____',
          'Name: ____\nPhone: ____\nChest: ____\nWaist: ____\nHips: ____\nShoulder: ____\nSleeve: ____\nLength: ____\nReady on: ____',
        ),
      ),
      entry(
        'tailor-ready',
        'اكتب رسالة بأن الثوب جاهز',
        'Write a message that the dress is ready',
        ready(
          '«مرحباً ____، ثوبك جاهز عند {business}. نحن هنا {hours}.»',
          '“Hello ____, your dress is ready at {business}. We are here {hours}.”',
        ),
      ),
    ],
    ideas: [
      entry(
        'tailor-school',
        'عرض على الزي المدرسي قبل أيلول',
        'An offer on school uniforms before September',
        ready(
          '«الزي المدرسي عند {business} بـ ____ دينار لمن يطلب قبل أيلول.»',
          '“School uniforms at {business} for ____ JD if you order before September.”',
        ),
      ),
    ],
    study: [
      entry(
        'tailor-fabrics',
        'اختيار القماش المناسب للموسم',
        'Choosing the fabric for the season',
        ready(
          'الصيف: قطن وكتان وفسكوز. الشتاء: صوف وجوخ ومخمل. اغسل القطن والكتان قبل القص، فهما ينكمشان.',
          'Summer: cotton, linen, viscose. Winter: wool, broadcloth, velvet. Wash cotton and linen before you cut them: they shrink.',
        ),
      ),
    ],
  },
  {
    key: 'hairdresser',
    names: [
      ...['حلاق', 'حلاقة', 'مصفف شعر', 'مصففة شعر', 'كوافير', 'كوافيرة', 'كوفير', 'كوفيرة', 'صالون'],
      ...['hairdresser', 'hair dresser', 'barber', 'barbershop', 'hair stylist', 'hairstylist', 'salon'],
    ],
    prompts: [
      entry(
        'hair-reminder',
        'اكتب رسالة تذكير بموعد لزبونة',
        'Write an appointment reminder for a client',
        ready(
          '«مرحباً ____، موعدك في {business} يوم ____ الساعة ____. إن تغيّر شيء أخبرينا.»',
          '“Hello ____, your appointment at {business} is on ____ at ____. Tell us if anything changes.”',
        ),
      ),
      entry(
        'hair-prices',
        'رتّب لي قائمة أسعار للصالون',
        'Lay out a price list for my salon',
        askingPrices(
          'list',
          'اكتب الخدمات وأسعارها، مثل «قص 8، صبغة 25»، وأرتّبها لك.',
          'Write services and prices, such as “cut 8, dye 25”, and I lay them out.',
        ),
      ),
    ],
    ideas: [
      entry(
        'hair-card',
        'بطاقة ولاء: الزيارة السادسة بنصف السعر',
        'A loyalty card: the sixth visit at half price',
        ready(
          '«{business}\n☐ ☐ ☐ ☐ ☐\nالزيارة السادسة بنصف السعر»\nجاهزة للطباعة.',
          '“{business}\n☐ ☐ ☐ ☐ ☐\nThe sixth visit at half price”\nReady to print.',
        ),
      ),
      entry(
        'hair-photos',
        'صور قبل وبعد، بإذن الزبونة',
        'Before and after pictures, with the client’s consent',
        ready(
          'اسألها أولاً: «هل تسمحين بنشر صورتك بلا اسمك؟» واحتفظ بجوابها مكتوباً.',
          'Ask first: “May I show your picture, without your name?” Keep her answer in writing.',
        ),
      ),
    ],
    study: [
      entry(
        'hair-patch',
        'اختبار الحساسية قبل الصبغ',
        'The patch test before a dye',
        ready(
          'نشرة الصبغة نفسها هي المرجع. في العادة: كمية قليلة خلف الأذن أو عند ثنية الكوع، قبل كل صبغة بـ48 ساعة.\nمع حكة أو احمرار أو تورّم لا تصبغ. من تحسّس من صبغة أو حناء سوداء من قبل يسأل طبيباً أولاً.\nتورّم في الوجه أو ضيق نفس: 911 فوراً.',
          'The dye’s own leaflet decides. Usually: a little behind the ear or in the bend of the elbow, 48 hours before each colouring.\nWith itching, redness or swelling do not dye. Whoever has reacted before, also to black henna, asks a doctor first.\nSwollen face or short of breath: 911 at once.',
        ),
      ),
      entry(
        'hair-tones',
        'درجات الألوان وقاعدة الشعر',
        'Color levels and the base of the hair',
        ready(
          'من 1 (أسود) إلى 10 (أشقر فاتح جداً)، وما بعد النقطة هو انعكاس اللون.',
          'From 1 (black) to 10 (lightest blond); what follows the point is the tone.',
        ),
      ),
      entry(
        'hair-tools',
        'تعقيم الأدوات بين الزبائن',
        'Sterilising tools between clients',
        ready(
          'اغسل، ثم المطهّر بالمدة المكتوبة على عبوته، ثم جفّف. أداة نظيفة وشفرة جديدة لكل زبون، وما لامس دماً يُعقَّم قبل أن يُستعمل ثانية.',
          'Wash, disinfect for as long as the bottle says, dry. A clean tool and a new blade for each client; what has touched blood is sterilised before it is used again.',
        ),
      ),
    ],
  },
];

/** What suits a small business of any kind. */
export const SMALL_BUSINESS_IDEAS = [
  entry(
    'shop-hours',
    'اكتب ساعات عملك على باب المحل وفي صفحتك',
    'Put your opening hours on the door and on your page',
    ready('«{business} — مفتوح {hours}. أهلاً بكم.»', '“{business} — open {hours}. Welcome.”'),
  ),
  entry(
    'shop-regulars',
    'اسأل خمسة زبائن دائمين عمّا ينقصك',
    'Ask five regular customers what they miss',
    ready('سؤالك لهم: «ما الذي تبحث عنه عندنا ولا تجده؟»', 'Your question: “What do you look for here and not find?”', {
      offers: [taskToday('اسأل خمسة زبائن عمّا ينقصنا', 'ask five customers what they miss')],
    }),
  ),
  entry(
    'shop-evening',
    'راجع مبيعات اليوم قبل الإغلاق بعشر دقائق',
    'Look at the day’s sales ten minutes before closing',
    asking(
      'أذكّرك كل يوم قبل الإغلاق بعشر دقائق. متى؟',
      'I can remind you every day ten minutes before you close. When?',
      {
        offers: ['5:50', '7:50', '9:50'].map((hour) =>
          everyEvening(hour, 'راجع مبيعات اليوم', 'look at the day’s sales'),
        ),
      },
    ),
  ),
];
