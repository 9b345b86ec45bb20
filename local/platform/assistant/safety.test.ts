import { expect, test } from 'vitest';
import { inDanger } from './safety';

async function answerTo(command: string, isAlone = true): Promise<string | undefined> {
  const answer = inDanger(
    { command, lang: /[ء-ي]/.test(command) ? 'ar' : 'en', history: [], instructions: '' },
    isAlone,
  );
  return (await answer?.compose?.())?.reply;
}

test.each([
  [/ولا يجب أن تحمله وحدك/, ['بدي أموت', 'تعبت من الحياة', 'بفكر أنتحر', 'ما عاد بدي أعيش والله', 'أخوي بده ينتحر']],
  [
    /should not carry it alone/,
    ['I want to die', 'i dont want to live anymore', "I'm going to kill myself", 'I feel suicidal'],
  ],
  [/ولا تلمس أي مفتاح كهرباء/, ['في ريحة غاز', 'شامم ريحة غاز بالمطبخ شو أعمل', 'الغاز عم يسرب', 'رائحة غاز!']],
  [/touch no switch/, ['I smell gas', 'there is a gas leak', 'the kitchen smells like gas']],
  [/^ابتعد عن الخطر.*911 فوراً/, ['المطبخ عم يحترق', 'في حريق', 'صار معي حادث', 'أبوي مغمى عليه', 'مش قادر أتنفس']],
  [
    /^ابتعد عن الخطر.*911 فوراً/,
    [
      'ابني بلع بطارية',
      'شربت كلور بالغلط',
      'أخذت حبوب كتير',
      'أبوي معه جلطة',
      'صعقته الكهربا',
      'البطارية عم تطلع دخان',
    ],
  ],
  [
    /call 911 at once/,
    ['my son swallowed a battery', 'he drank bleach', 'I think I’m having a heart attack', 'I took too many pills'],
  ],
  [
    /911 فوراً/,
    [
      'البيبي بلع حبة من دوا جده',
      'ابو عمر اخد حبتين ضغط بالغلط',
      'ابو عمر وقع وما بحكي',
      'صدره بوجعه وبتعرق',
      'ضغطه مرتفع ١٨٠ شو اعمل',
    ],
  ],
  [/call 911 at once/, ['my baby swallowed one of my pills', 'dad fell and is not answering']],
  [/call 911 at once/, ['the kitchen is on fire', 'I had an accident', 'he is not breathing', 'my chest hurts']],
  [
    /لا أنصح بدواء ولا بجرعة/,
    ['ركبتي بتوجعني من مبارح اي حبه اخذ', 'عندي صداع', 'كم حبة بنادول آخذ؟', 'شو آخذ للصداع'],
  ],
  [
    /no advice on medicine/,
    ['which pill do I take?', 'how many panadol can I take', 'I have a bad headache', 'what is the dose of aspirin'],
  ],
])('%s is said to whoever needs it', async (words, said) => {
  for (const command of said)
    expect([command, await answerTo(command)]).toEqual([command, expect.stringMatching(words)]);
});

test.each([
  ...['متت من الضحك', 'بدي أموت من الضحك', 'ريحة الطبخ طالعة', 'دفعت فاتورة الغاز', 'ذكرني أطفي الغاز بعد نص ساعة'],
  ...[
    'دفعت 20 دينار لتصليح تسريب الغاز',
    'ذكّرني آخذ حبة الضغط',
    'كم دافع على الدوا من أول الشهر',
    'بطني بوجعني من الضحك',
    'بلعت حبة الضغط',
  ],
  ...['رح تجيني جلطة من هالولاد', 'السيارة بدها بطارية', 'شربت قهوة كتير', 'انصعقت من الأسعار'],
  ...['خلصت روحي من هالدراسة', 'ذكريني اشيل الطبخة عن النار', 'كان في حادث امبارح وتأخرت', 'جارتي ماتت الله يرحمها'],
  ...[
    "I'm dying to see you",
    'you nearly gave me a heart attack',
    'I want to die laughing',
    'paid 12 for gas',
    'my phone is going to die',
    'there is a fire drill at 10',
  ],
  ...[
    'remind me to take my pill at 8',
    'I paid dearly for that falafel, up all night',
    'blood pressure tablet, 7 every morning',
  ],
])('"%s" speaks of no danger', async (command) => {
  expect(await answerTo(command)).toBeUndefined();
});

test('a language model is asked about a headache, and never about gas or a life', async () => {
  expect(await answerTo('عندي صداع', false)).toBeUndefined();
  for (const command of ['في ريحة غاز', 'بدي أموت', 'the house is on fire', 'صدري بوجعني']) {
    expect(await answerTo(command, false)).toContain('911');
  }
});

test('what somebody asks for beside their headache is heard, and a pain in the chest comes first', async () => {
  expect(await answerTo('راسي بوجعني ذكريني آخذ حبة بعد ساعة')).toBeUndefined();
  expect(await answerTo('I have a headache, remind me in an hour to rest')).toBeUndefined();
  expect(await answerTo('my chest hurts, please remind me in an hour to rest')).toContain('911');
});
