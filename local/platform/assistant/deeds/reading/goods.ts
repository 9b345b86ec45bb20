import { withoutArticle } from '../../../../../src/util/spelling';
import { wordsOf } from './words';

/*
 * What people buy and pay for every day. Where a sentence says "list" or "paid", no thing needs to stand here; only where
 * it says neither do these words tell «وكمان بيض» from «وكمان تعبانة».
 */

/** As one walks through a market, and so a list is arranged. */
const AISLES = [
  `بندوره خيار بطاطا بصل ثوم جزر كوسا باذنجان زهره ملفوف فليفله فلفل ليمون بقدونس نعنع كزبره خس جرجير سبانخ ملوخيه باميه فاصوليا
  تفاح موز برتقال عنب بطيخ شمام فراوله رمان تمر خضره خضار فواكه افوكادو فجل شمندر ذره فطر زنجبيل كلمنتينا مندلينا خوخ دراق مشمش كيوي اناناس مانجا
  tomato cucumber potato onion garlic carrot zucchini eggplant cauliflower cabbage pepper lemon parsley mint lettuce spinach
  apple banana orange grape watermelon strawberry date vegetable veg veggies fruit avocado corn mushroom ginger coriander melon mango peach pear kiwi pineapple pea`,
  `خبز كعك كماج صمون توست bread toast bun pita bagel`,
  `حليب لبن لبنه جبنه جبن حلوم زبده قشطه بيض بيضات milk yoghurt yogurt labneh cheese feta butter cream egg`,
  `لحمه لحم جاج دجاج سمك كفته سردين تونا تونه مرتديلا نقانق meat chicken fish beef lamb sardine tuna sausage mince`,
  `رز ارز عدس برغل حمص فول طحين سكر ملح زيت زيتون سمنه خل شعيريه معكرونه باستا سباغيتي زعتر سماق هيل قرفه بهارات طحينيه حلاوه عسل مربى
  صلصه كاتشب مايونيز خميره شوربه قهوه بن شاي كاكاو نسكافيه عصير ماء مي ميه بيبسي كولا شيبس شوكولاته بسكوت بسكويت مكسرات جميد
  rice lentil bulgur chickpea bean flour sugar salt oil olive ghee vinegar pasta macaroni spaghetti zaatar cinnamon spice tahini honey jam sauce
  ketchup mayonnaise yeast soup coffee tea cocoa juice water cola crisp chip chocolate biscuit cookie nut cereal oat snack`,
  `صابون شامبو معجون اسنان محارم مناديل حفاضات حفاظات فوط كلور ديتول سائل جلي اسفنج ليف ليفه بطاريات شمع كبريت قداحه لمبه لمبات
  كياس زباله منظف مسحوق غسيل رول تواليت soap shampoo toothpaste toothbrush tissue napkin nappy diaper wipe bleach detergent sponge battery
  candle match lighter bulb foil toilet paper roll loo bin bag washing powder dish liquid`,
];

/** What is paid for, and doesn't stand on a list. */
const SERVICES = `تاكسي تكسي مواصلات باص سرفيس بنزين ديزل كاز غاز كهربا مي ميه ماء نت انترنت تلفون موبايل خلوي رصيد ايجار اجار اجره
  دوا ادويه صيدليه دكتور طبيب مستشفى حلاق صالون مدرسه روضه جامعه قسط رسوم كراج موقف مصف غسيل مطعم غدا عشا فطور شاورما فلافل
  قهوه اكل بقاله سوبرماركت سوق هديه ملابس اواعي كتب قرطاسيه صيانه تصليح ضريبه نادي جمعيه اشتراك مخالفه باركن تامين سفره
  مول كنافه حلويات بوظه كيك taxi transport bus fuel petrol gas diesel electricity water internet wifi phone mobile rent medicine pharmacy doctor dentist hospital
  haircut barber school tuition fee parking restaurant lunch dinner breakfast grocery gift clothes book repair tax gym laundry uber`;

/** What has several names, also in the other language: who writes «بيض» means the "eggs" on the list. */
const ALIKE = `بندوره tomato, خيار cucumber, بطاطا potato, بصل onion, ثوم garlic, جزر carrot, ليمون lemon, تفاح apple, موز banana, برتقال orange,
  خضار خضره vegetable veg veggies, فواكه fruit, خبز bread, حليب milk, لبن yoghurt yogurt, جبنه جبن cheese, زبده butter, بيض بيضات egg, لحمه لحم meat,
  جاج دجاج chicken, سمك fish, رز ارز rice, عدس lentil, طحين flour, سكر sugar, ملح salt, زيت oil, قهوه coffee, شاي tea, عصير juice,
  كهربا electricity, مي ميه مياه ماء water, نت انترنت internet wifi, تلفون موبايل خلوي phone mobile, غاز gas, بنزين petrol fuel, تكسي تاكسي taxi,
  ايجار اجار اجره rent, دوا ادويه medicine, صيدليه pharmacy, مدرسه school, غدا lunch, عشا dinner, فطور breakfast, صابون soap, شامبو shampoo,
  دكتور دكتوره طبيب طبيبه doctor dr, اسنان dentist dental, اجتماع meeting, امتحان exam, مقابله interview, رحله طياره flight,
  عرس wedding, ميلاد birthday, جواز passport`;
const first = new Map(
  ALIKE.split(',').flatMap((names) => {
    const [one = '', ...others] = wordsOf(names.trim()).map(({ plain }) => endless(plain));
    return others.map((other) => [other, one]);
  }),
);

const aisles = AISLES.map(stemsIn);
const services = stemsIn(SERVICES);

function stemsIn(text: string): Set<string> {
  return new Set(wordsOf(text).map(({ plain }) => endless(plain)));
}

function stemOf(plain: string): string {
  const stem = endless(plain);
  return first.get(stem) ?? stem;
}

/** What «البطاريات» and «بطارية», "tomatoes" and "tomato" have in common. «لبن» and «لبنة» are two things. */
function endless(plain: string): string {
  return /^[a-z]/.test(plain)
    ? plain.replace(/(?<=..)(?:ies|es|s|y|e)$/, '')
    : withoutArticle(plain)
        .replace(/ض/g, 'ظ')
        .replace(/(?<=..)(?:ات|اء|ا)$/u, 'ه');
}

function stemsOf(name: string): string[] {
  return wordsOf(name).map(({ plain }) => stemOf(plain));
}

export function isSameThing(one: string, other: string): boolean {
  return stemsOf(one).join(' ') === stemsOf(other).join(' ');
}

/** Whether "AA batteries" are among what "the batteries" may mean. */
export function isKindOf(name: string, sought: string): boolean {
  const stems = stemsOf(name);
  const parts = stemsOf(sought);
  return parts.length > 0 && parts.every((part) => stems.includes(part));
}

/** Whether this word alone says something to buy. */
export function isUsualGood(word: string): boolean {
  return aisleOf(word) < aisles.length;
}

/** The same for what is paid for. */
export function isUsualExpense(word: string): boolean {
  return isUsualGood(word) || [...stemsIn(word)].some((stem) => services.has(stem));
}

/** The place in the market of a thing; what is sold elsewhere comes last. */
export function aisleOf(name: string): number {
  const stems = [...stemsIn(name)];
  const place = aisles.findIndex((aisle) => stems.some((stem) => aisle.has(stem)));
  return place < 0 ? aisles.length : place;
}
