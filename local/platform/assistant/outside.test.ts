import { expect, test } from 'vitest';
import { aboutOutside } from './outside';

async function answerTo(command: string) {
  const lang = /[ء-ي]/.test(command) ? 'ar' : 'en';
  return aboutOutside({ command, lang, history: [], instructions: '' })?.compose?.();
}

test.each([
  [/^الاتصال/, ['اتصل بابني محمد قله يمر علي', 'رنيلي على بنتي هبة', 'لو سمحت دق لأبو محمود']],
  [/^I have no way to call/, ['Can you ring Basel and tell him the truck is delayed', 'call my sister please']],
  [/^تحويل المال/, ['ابعث 50 دينار لأختي', 'حوّل مصاري لأمي']],
  [/^I have no way to send money/, ['can you send 50 jd to my sister in Cebu']],
  [/^الطقس/, ['في شتا بكرا؟ بدي انشر', 'كيف الجو بالكرك هالليله بدو ينزل ثلج ولا لا', 'شو الطقس']],
  [/^نتائج المباريات/, ['مين غلب مبارح بالطابه', 'كم نتيجة المباراة؟']],
  [/^الأخبار/, ['اقرا لي الاخبار']],
  [/^Exchange rates/, ['how much is 100 JD in peso today']],
  [/^Flights/, ['cheapest flight amman to manila in april how much']],
  [/^Roads/, ['Is the road to Mafraq open? Heard there was flooding']],
  [/^لا أعرف غير وصفاتك/, ['شو نطبخ اليوم؟', 'كيف بعملوا المنسف بالجميد خطوة خطوة']],
  [/^Translating/, ['translate good morning to French']],
])('%s is said of what needs the world outside', async (words, asked) => {
  for (const command of asked)
    expect([command, (await answerTo(command))?.reply]).toEqual([command, expect.stringMatching(words)]);
});

test('what somebody else should do can be one’s own reminder', async () => {
  const { professionButtons = [] } = (await answerTo('Could you call Basel, please?')) ?? {};
  expect(professionButtons).toMatchObject([
    { prompt: expect.stringMatching(/^Remind me tomorrow.* at 9 am: call Basel$/) },
  ]);
});

test.each(['الجو حلو اليوم', 'Call me by my first name', 'جارتي بتحكيلي اشتري غسالة جديدة', 'the game was fun'])(
  '"%s" asks for nothing outside',
  async (command) => expect(await answerTo(command)).toBeUndefined(),
);
