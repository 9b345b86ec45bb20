import { expect, test } from 'vitest';
import type { Thing } from './reading/things';
import { together } from './testing/together';
import { understand } from './understand';

/** What the last of these messages asks for, as "deed: 2 كيلو بندورة, خبز"; with a question mark where it is only offered. */
function meaningOf(...said: string[]): string {
  const history = said.slice(0, -1).flatMap((content) => [
    { role: 'user' as const, content },
    { role: 'assistant' as const, content: 'تمام.' },
  ]);
  const meaning = understand({ command: said.at(-1) ?? '', lang: 'ar', history, instructions: '' });
  const { wishes = [], asks } = together(meaning);
  const meant = wishes.map(({ deed, given }) => {
    const { items = [] } = given as { items?: Thing[] };
    const things = items.map(({ name, qty, unit }) => [qty === 1 ? '' : qty, unit, name].filter(Boolean).join(' '));
    return [deed.name.replace('shopping_', ''), things.join(', ')].filter(Boolean).join(': ');
  });
  return meant.join(' | ') + (asks ? ' ?' : '');
}

test.each([
  ['ضيف حليب على القائمة', 'add: حليب'],
  ['ضيفي عالمشتريات كيلوين بندورة وربطة بقدونس وعلبة لبنة', 'add: 2 كيلو بندورة, ربطة بقدونس, علبة لبنة'],
  ['أضف إلى قائمة التسوق: بندورة ٣ كيلو، خيار، كيلو ونص جزر', 'add: 3 كيلو بندورة, خيار, 1.5 كيلو جزر'],
  ['ضيف نص كيلو قهوة وربع كيلو هيل ومحارم ورق على القائمة', 'add: 0.5 كيلو قهوة, 0.25 كيلو هيل, محارم ورق'],
  ['جيب لي معك خبز وحلاوة وعلبتين سردين', 'add: خبز, حلاوة, 2 علبة سردين'],
  ['ضيف ٤ حبات أفوكادو ونص بطيخة وكيلوين ونص جزر للقائمة', 'add: 4 حبات أفوكادو, نص بطيخة, 2.5 كيلو جزر'],
  ['ناقصنا حليب', 'add: حليب'],
  ['What’s on my list?', 'list'],
  ['pls put in the list diaper size 5 two pack, wet wipes and banana', 'add: 2 pack diaper size 5, wet wipes, banana'],
  ['we need milk and 12 eggs', 'add: milk, 12 eggs'],
  ['شيل الحليب من القائمة', 'remove: حليب'],
  ['milk and soap for clothes, put in list please', 'add: milk, soap for clothes'],
  ['حفاضات مقاس 4 عالقائمة', 'add: حفاضات مقاس 4'],
  ["I bought the tomatoes but couldn't find the eggs", 'bought: tomatoes'],
  ['جبت البسكوت والزبدة بس نسيت الحليب', 'bought: بسكوت, زبدة'],
  ['I bought the butter', 'bought: butter'],
  ['شيل كلشي للعيد من القائمة', 'remove: كلشي للعيد'],
  ['ضيف بليز ٣ علب حمص وليمون وبس على القائمة', 'add: 3 علب حمص, ليمون'],
  ['شو ناقصنا للبيت', 'list'],
  ['what we still need to buy? madam is asking', 'list'],
  ['بدنا معجون أسنان سجله مع الأغراض', 'add: معجون أسنان'],
  ['Could you put six bottles of water down on my shopping list?', 'add: 6 bottles water'],
  ['الرز جبته اشطبه من القائمة', 'bought: رز'],
  ["Cross off the eggs, they're in the fridge now.", 'bought: eggs'],
  ['ما بدنا رز شيليه من القائمة', 'remove: رز'],
  ['Are eggs on my list?', 'list'],
  ['Shopping list: milk, bread', 'add: milk, bread'],
  ['ضيف ليف والباقي بعدين على القائمة', 'add: ليف'],
  ['زيت زيتون', 'add: زيت زيتون'],
  ['add milk to the list tomorrow', 'add: milk'],
])('«%s» means %s', (said, meant) => {
  // Whether it is done at once or offered, is up to how sure the assistant is.
  expect(meaningOf(said).replace(' ?', '')).toBe(meant);
});

test.each([
  ['ماذا على قائمتي؟', 'خبز وحليب', 'add: خبز, حليب'],
  ['ضيف حليب على القائمة', 'وكمان طبق بيض والله نسيت', 'add: طبق بيض'],
  ['add milk to the list', 'and eggs also 1 tray', 'add: tray eggs'],
  ['ضيف حليب على القائمة', 'وكمان تعبانة', ''],
  ['add milk to the list', 'thanks', ''],
  ['thanks', 'هل الحليب على القائمة؟', 'list'],
])('after «%s», «%s» means "%s"', (before, said, meant) => {
  expect(meaningOf(before, said).replace(' ?', '')).toBe(meant);
});

test.each([
  'حط رول تواليت وخشب أبلكاش ولمبة 60 واط عالقائمة',
  'add to the list:\nAA batteries\n7up\n2 packs of nappies size 5',
  'can you add omega 3 and a can opener to my shopping list?',
  'جبت البندورة والبقدونس، اللبنة ما لقيت',
  'أضف حليب قليل الدسم وبدون لاكتوز وكريم وجه إلى القائمة',
  'علّم عالحليب إنه انشرى',
  'حط عالقائمة عقل جديد هههه',
  'add salt and vinegar crisps to the list',
  'ضيف معمول بالتمر والجوز على القائمة',
  'we need a holiday',
  'I bought everything except the milk',
  'جارتي بتحكيلي اشتري غسالة جديدة وأنا مش مقتنعة',
  'جبت البندورة والبقدونس واللبنة ما لقيت',
  "don't add milk to the list",
  'add Rana to the guest list',
  'Baby finish all her milk today, very good girl',
  'we need to talk',
  'Madam says buy milk, put it on the list',
  'My sister bought the bread',
  'I should have bought milk',
  'أخدت الولاد من المدرسة',
  'I bought a new dress',
  'جبت علامة كاملة بالامتحان',
  'كل اللي بالقائمة جبته إلا الرز',
])('«%s» changes no list at once', (said) => {
  expect(meaningOf(said)).toMatch(/^$|\?$/);
});
