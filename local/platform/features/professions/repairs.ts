import { askingPrices, type Prepared, ready, taskToday } from '../../assistant/offered/prepared';
import { GAS_LEAK, SMELL_OF_GAS } from '../../assistant/safety';
import { entry, type Profession } from './entry';

const quote = askingPrices(
  'quote',
  'اكتب ثمن القطع والأجرة، مثل «القطع 35، الأجرة 15»، وأكتب العرض مع المجموع.',
  'Write parts and labour, such as “parts 35, labour 15”, and I write the offer with its total.',
);

export const repairs: Profession[] = [
  {
    key: 'mobileRepair',
    names: [
      ...repairing('خلويات', 'موبايلات', 'موبايل', 'هواتف', 'تلفونات', 'جوالات'),
      ...['خلويات', 'محل موبايلات', 'mobile repair', 'phone repair', 'phone technician'],
    ],
    prompts: [
      entry(
        'phone-steps',
        'اكتب خطوات فحص هاتف لا يشحن',
        'Write the steps to check a phone that does not charge',
        ready(
          '1. بطارية منتفخة أو ساخنة؟ لا تشحن ولا تضغط ولا تثقب، وأبعد الهاتف عمّا يشتعل.\n2. جرّب كابلاً وشاحناً آخرين.\n3. أطفئه ونظّف المدخل بعود خشب، لا بمعدن.\n4. أعد التشغيل.\n5. قِس تيار الشحن.',
          '1. Battery swollen or hot? Do not charge, press or pierce it, and keep it away from what burns.\n2. Try another cable and charger.\n3. Switch it off and clean the port with wood, not metal.\n4. Restart it.\n5. Measure the charging current.',
        ),
      ),
      entry(
        'phone-receipt',
        'جهّز وصل استلام جهاز للصيانة',
        'Prepare a receipt for a device left for repair',
        ready(
          '{business}\nالتاريخ: ____\nالجهاز: ____\nالعطل: ____\nالزبون: ____\nالهاتف: ____\nجاهز يوم: ____',
          '{business}\nDate: ____\nDevice: ____\nFault: ____\nClient: ____\nPhone: ____\nReady on: ____',
        ),
      ),
    ],
    ideas: [
      entry(
        'phone-loan',
        'هاتف بديل للزبون في أثناء الصيانة',
        'A phone to lend while the repair takes',
        ready(
          'ابدأ بهاتف قديم واحد ووصل إعارة، وامسحه بين زبون وآخر.',
          'Begin with one old phone and a slip to sign, and wipe it between clients.',
          { offers: [taskToday('جهّز هاتفاً للإعارة ووصلاً له', 'prepare a phone to lend and its slip')] },
        ),
      ),
    ],
    study: [
      entry(
        'phone-battery',
        'التعامل الآمن مع البطاريات المنتفخة',
        'Handling swollen batteries safely',
        ready(
          'أطفئ الجهاز، ولا تشحن البطارية ولا تضغطها ولا تثنها ولا تثقبها. ضعها وحدها، أو الجهاز كله إن لم تخرج بسهولة، في وعاء معدني فيه رمل جاف، بعيداً عمّا يشتعل، ثم سلّمها لمن يجمع البطاريات، لا للقمامة.\nدخان أو صفير أو حرارة: لا تستنشقه، ابتعد، واتصل بالطوارئ 911.',
          'Switch the device off, and do not charge, press, bend or pierce the battery. Put it alone, or the whole device where it does not come out easily, into a metal box with dry sand, away from what burns, and take it to a battery collection, never to the rubbish.\nSmoke, hissing or heat: do not breathe it in, get away, and call 911.',
        ),
      ),
      entry(
        'phone-data',
        'حفظ بيانات الزبون قبل الفك',
        'Saving the client’s data before opening a device',
        ready(
          'انسخها بإذن الزبون، وأمامه إن أمكن، إلى حسابه هو. لا تفتح صوره ولا رسائله. وإن رفض النسخ، فاكتب ذلك على الوصل.',
          'Copy it with the client’s consent, in front of them if you can, into their own account. Open no pictures or messages. If they want no copy, write that on the receipt.',
        ),
      ),
    ],
  },
  {
    key: 'carRepair',
    names: [
      ...['ميكانيكي', 'ميكانيك سيارات', 'كهربائي سيارات', 'كهربجي سيارات', 'كراج سيارات', 'صاحب كراج'],
      ...[...repairing('سيارات'), 'mechanic', 'car repair', 'auto repair'],
    ],
    prompts: [
      entry(
        'car-checklist',
        'اكتب قائمة فحص قبل السفر',
        'Write a checklist for a car before a long trip',
        ready(
          '☐ الإطارات والاحتياطي\n☐ الزيت\n☐ ماء التبريد، والمحرك بارد\n☐ الفرامل\n☐ الأضواء\n☐ المساحات\n☐ الأوراق: هل انتهت الرخصة؟',
          '☐ Tyres and spare\n☐ Oil\n☐ Coolant, with the engine cold\n☐ Brakes\n☐ Lights\n☐ Wipers\n☐ Papers: has the licence expired?',
        ),
      ),
      entry('car-quote', 'جهّز عرض سعر لتبديل الفرامل', 'Prepare a quote for new brakes', quote),
    ],
    ideas: [
      entry(
        'car-season',
        'فحص مجاني قبل الشتاء لزبائنك الدائمين',
        'A free check before winter for your regulars',
        ready(
          '«{business} يفحص سيارتك مجاناً قبل الشتاء. أي يوم يناسبك؟»',
          '“{business} checks your car for free before winter. Which day suits you?”',
        ),
      ),
    ],
    study: [
      entry(
        'car-codes',
        'قراءة أعطال الحساسات',
        'Reading sensor faults',
        ready(
          'اكتب الرمز قبل أن تمسحه. الرمز يسمّي الدائرة، لا القطعة التالفة: افحص الفيوز والسلك والقابس قبل أن تبدّل الحساس، ثم امسحه وجرّب السيارة.',
          'Write the code down before you clear it. It names the circuit, not the broken part: check fuse, cable and plug before you replace the sensor, then clear it and drive.',
        ),
      ),
      entry(
        'car-hybrid',
        'السلامة في سيارات الهايبرد',
        'Safety around hybrid cars',
        ready(
          'الكوابل البرتقالية جهدها قاتل، والعمل عليها لمن تدرّب عليه وحده. أطفئ السيارة وأبعد مفتاحها، وافصل البطارية الصغيرة، ثم قابس الأمان بقفازات عازلة. انتظر المدة التي يكتبها الصانع، وتأكّد بالمقياس أن الجهد صفر قبل أن تلمس.',
          'The orange cables can kill, and only those who are trained work on them. Switch the car off and keep its key away, disconnect the small battery, then the safety plug with insulating gloves. Wait as long as the maker says, and make sure with the meter that the voltage is zero before you touch anything.',
        ),
      ),
    ],
  },
  repair('technician', ['فني', ...repairing('أجهزة'), 'technician', 'appliance repair'], {
    prompt: [
      'اكتب خطوات فحص جهاز لا يعمل',
      'Write the steps to check a device that does not work',
      ready(
        '1. جرّب المقبس بجهاز آخر.\n2. افصل الجهاز عن الكهرباء قبل أي فحص.\n3. افحص السلك والفيوز والمفتاح بالمقياس.\n4. فرّغ المكثفات قبل أن تلمس الداخل: تبقى مشحونة بعد الفصل.',
        '1. Try the socket with another device.\n2. Unplug the device before you check anything.\n3. Check cable, fuse and switch with the meter.\n4. Discharge the capacitors before you touch the inside: they stay charged.',
      ),
    ],
    study: [
      'قراءة المخططات الكهربائية',
      'Reading circuit diagrams',
      ready(
        'ابدأ من مصدر الكهرباء واتبع الخط إلى الحمل: فيوز، مفتاح، ثم المحرك أو السخان. ما يُقاس بالمقاومة يُقاس والجهاز مفصول.',
        'Begin at the supply and follow the line to the load: fuse, switch, then motor or heater. Measure resistance only with the device unplugged.',
      ),
    ],
  }),
  repair('electronicsRepair', [...repairing('إلكترونيات', 'تلفزيونات'), 'electronics repair'], {
    prompt: [
      'اكتب خطوات فحص لوحة لا تصلها الكهرباء',
      'Write the steps to check a board without power',
      ready(
        '1. افصل الكهرباء، وفرّغ المكثفات بمقاومة، وتأكّد بالمقياس.\n2. افحص الفيوز، ثم ابحث عن قصر.\n3. وأخيراً بالكهرباء عبر محوّل عزل: جهد المدخل والمنظّم، بلا لمس اللوحة.',
        '1. Unplug it, discharge the capacitors through a resistor, and check with the meter.\n2. Check the fuse, then look for a short.\n3. Last, powered through an isolating transformer: input voltage and regulator, hands off the board.',
      ),
    ],
    study: [
      'تفريغ المكثفات قبل اللمس',
      'Discharging capacitors before touching them',
      ready(
        'افصل الكهرباء، وصِل طرفي المكثف بمقاومة قوية بأسلاك معزولة، لا بمفك. انتظر ثواني، وتأكّد بالمقياس أن الجهد صفر. قِس مرة ثانية قبل أن تلمس، فقد يعود إليه شيء من الشحنة.',
        'Unplug the device, and connect the capacitor’s ends through a strong resistor with insulated leads, never with a screwdriver. Wait some seconds, and make sure with the meter that the voltage is zero. Measure again before you touch it: some of the charge may come back.',
      ),
    ],
  }),
  repair('washingRepair', [...repairing('غسالات'), 'washing machine repair'], {
    prompt: [
      'اكتب أسباب غسالة لا تصرّف الماء',
      'List why a washing machine may not drain',
      ready(
        'افصل الكهرباء أولاً ودع الماء يبرد. ثم انظر:\n• فلتر مسدود\n• خرطوم مثني\n• مضخة عالقة\n• مصرف البيت مسدود',
        'Unplug it first, and let the water cool. Then look for:\n• a blocked filter\n• a bent hose\n• a stuck pump\n• a blocked drain in the house',
      ),
    ],
    study: [
      'فحص المضخة وصمام الماء',
      'Checking the pump and the water valve',
      ready(
        'افصل الكهرباء وأغلق الماء. المضخة: نظّف الفلتر، وتأكّد أن مروحتها تدور باليد. الصمام: نظّف مصفاته، وقِس مقاومة ملفّه وقابسه مفصول. دائرة مفتوحة تعني أنه تالف.',
        'Unplug the machine and close the water. Pump: clean the filter, and see that its wheel turns by hand. Valve: clean its sieve, and measure the coil with its plug off. An open circuit means that it is broken.',
      ),
    ],
  }),
  repair('fridgeRepair', [...repairing('ثلاجات'), 'fridge repair'], {
    prompt: [
      'اكتب أسباب ثلاجة لا تبرّد',
      'List why a fridge may not cool',
      ready(
        '• باب لا يُغلق\n• مكثف متّسخ\n• مروحة متوقفة\n• ثلج متراكم\n• غاز ناقص: لفني تبريد، فبعضه يشتعل',
        '• a door that does not close\n• a dirty condenser\n• a fan that has stopped\n• too much ice\n• too little refrigerant: for a refrigeration technician, since some of it burns',
      ),
    ],
    study: [
      'التعامل الآمن مع غاز التبريد',
      'Handling refrigerants safely',
      ready(
        'لفني تبريد مدرَّب وحده. اقرأ نوع الغاز على الجهاز: R600a وR290 يشتعلان، فلا لهب ولا شرر، ولا لحام قبل تفريغ الدائرة وغسلها بالنيتروجين. هوِّ المكان، فالغاز يخنق. البس نظارة وقفازات، فهو يجمّد الجلد. واسحبه إلى أسطوانة، ولا تُطلقه في الهواء.',
        'Only for trained refrigeration technicians. Read on the device which gas it holds: R600a and R290 burn, so no flame, no spark, and no soldering before the circuit is empty and flushed with nitrogen. Air the room, since the gas suffocates. Wear goggles and gloves, since it freezes the skin. Recover it into a cylinder, never into the air.',
      ),
    ],
  }),
  repair('gasRepair', [...repairing('غازات', 'غاز'), 'gas appliance repair'], {
    prompt: ['اكتب قائمة فحص لتسرّب الغاز', 'Write a checklist for gas leaks', { result: GAS_LEAK }],
    study: [
      'اختبار التسرّب بعد كل تصليح',
      'Testing for leaks after every repair',
      ready(
        `افتح المحبس، وضع رغوة صابون على كل وصلة فككتها، ولا لهب أبداً. فقاعات تكبر تعني تسرّباً: أغلق المحبس، وأصلح، ثم اختبر من جديد. لا تسلّم الجهاز قبل أن تنجح كل الوصلات.\n${SMELL_OF_GAS.ar}`,
        `Open the valve and put soapsuds on every joint that you have opened, never a flame. Growing bubbles mean a leak: close the valve, mend it, and test again. Hand the device over only when every joint is tight.\n${SMELL_OF_GAS.en}`,
      ),
    ],
  }),
  repair('acRepair', [...repairing('مكيفات'), 'تكييف', 'تبريد', 'air conditioner repair', 'ac repair'], {
    prompt: [
      'اكتب خطوات تنظيف مكيف قبل الصيف',
      'Write the steps to clean an air conditioner before summer',
      ready(
        '1. افصل الكهرباء من القاطع.\n2. اغسل الفلتر وجفّفه.\n3. نظّف المبخّر بفرشاة ناعمة.\n4. نظّف المصرف.\n5. ثم الوحدة الخارجية، إن وصلت إليها من مكان آمن.',
        '1. Cut the power at the breaker.\n2. Wash and dry the filter.\n3. Clean the coil with a soft brush.\n4. Clean the drain.\n5. Then the outdoor unit, if you can reach it safely.',
      ),
    ],
    study: [
      'قياس ضغط الغاز',
      'Measuring the refrigerant’s pressure',
      ready(
        'لفني تبريد مدرَّب، بنظارة وقفازات. شغّل المكيف ربع ساعة، ثم قارن الضغط بجدول نوع الغاز المكتوب على الجهاز. الضغط الناقص يعني تسرّباً: أصلحه قبل أن تعبّئ، ولا تخلط نوعين.',
        'For trained refrigeration technicians, with goggles and gloves. Let the air conditioner run for a quarter of an hour, then compare the pressure with the table of the gas that is named on it. Too little means a leak: mend it before you refill, and never mix two gases.',
      ),
    ],
  }),
];

type Answered = [ar: string, en: string, answer: Prepared];

/** How people say that they repair something. */
function repairing(...things: string[]): string[] {
  const ways = ['فني صيانة', 'فني', 'صيانة', 'تصليح', 'مصلح'];
  return things.flatMap((thing) => ways.map((way) => `${way} ${thing}`));
}

/** A repair trade, with what is of use in each of them. */
function repair(key: string, names: string[], { prompt, study }: Record<'prompt' | 'study', Answered>): Profession {
  return {
    key,
    names,
    prompts: [
      entry(`${key}-check`, ...prompt),
      entry(`${key}-quote`, 'جهّز عرض سعر لتصليح', 'Prepare a quote for a repair', quote),
    ],
    ideas: [
      entry(
        `${key}-yearly`,
        'فحص سنوي لزبائنك الدائمين',
        'A yearly check for your regulars',
        ready(
          '«{business} يذكّرك بالفحص السنوي لجهازك. أي يوم يناسبك؟»',
          '“{business} reminds you of the yearly check. Which day suits you?”',
        ),
      ),
    ],
    study: [
      entry(`${key}-know`, ...study),
      entry(
        `${key}-power`,
        'فصل الكهرباء قبل الفك',
        'Cutting the power before opening a device',
        ready(
          'اسحب القابس أو افصل القاطع، واترك عليه ورقة حتى لا يعيده أحد. تأكّد بالمقياس أن لا جهد قبل أن تلمس، وفرّغ المكثفات: تبقى مشحونة بعد الفصل.',
          'Pull the plug or cut the breaker, and leave a note on it so that nobody switches it on. Make sure with the meter that there is no voltage before you touch anything, and discharge the capacitors: they stay charged.',
        ),
      ),
    ],
  };
}
