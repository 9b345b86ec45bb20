import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { servePlatform } from '../../../test-server';

let folder: string;
let platform: Awaited<ReturnType<typeof servePlatform>>;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'platform-'));
  platform = await servePlatform({ data: join(folder, 'data.json') });
});

afterAll(async () => {
  platform.close();
  await rm(folder, { recursive: true });
});

/** All records of an account, each in a few words. */
async function recordsOf(cookie: string): Promise<string[]> {
  const read = async (path: string) => (await platform.get(path, cookie)).json();
  const hourOf = (at: string) => new Date(Date.parse(at) + 3 * 3_600_000).toISOString().slice(11, 16);
  const { automations } = await read('/api/automations');
  const { items } = await read('/api/vorla/household-shopping');
  const { expenses } = await read('/api/vorla/household-budget');
  const { bills } = await read('/api/vorla/household-bills');
  return [
    ...automations.map(({ note, time, runAt }: Record<string, string>) => `${note} ${time || hourOf(runAt ?? '')}`),
    ...items.map(({ name, qty, unit }: Record<string, string>) => [qty, unit, name].filter(Boolean).join(' ')),
    ...expenses.map(({ category, amount }: Record<string, string>) => `${category} ${amount}`),
    ...bills.map(({ name, amount, paid }: Record<string, string>) => `${name} ${amount}${paid ? ' paid' : ''}`),
  ].sort();
}

/** Whatever people say on the way, these records are left of it. */
test.each([
  [['Dentist Thursday at 3', 'remind me an hour before'], ['Dentist, at 3 pm 14:00']],
  [['Dentist Thursday at 3', 'remind me an hour before', 'it moved to 4'], ['Dentist, at 4 pm 15:00']],
  [['دفعت ١٥ دينار غاز', 'شكرا', 'لا ١٧'], ['غاز 17']],
  [['paid 12 for lunch', 'and 3 for coffee', 'no wait, coffee was 2.5', 'delete the lunch'], ['coffee 2.5']],
  [
    ['بدنا خبز وحليب', 'والبيض طبقين', 'شيل الحليب'],
    ['1 خبز', '2 طبق بيض'],
  ],
  [['add milk and eggs', 'actually no eggs'], ['1 milk']],
  [
    ['add bread and 2 kg meat to the list', 'also eggs, and make the meat 3 kg'],
    ['1 bread', '1 eggs', '3 kg meat'],
  ],
  // Who wants nothing else keeps what there is.
  [['paid 5 for lunch', 'no, nothing else', 'ok'], ['lunch 5']],
  [['remind me tomorrow to call mom', 'at 8', 'in the evening'], ['call mom 20:00']],
  [['remind me tomorrow at 9 am to call mom', 'nice weather', 'no, make it eleven'], ['call mom 11:00']],
  [
    ['ذكرني كل يوم الساعة 9 الصبح بالدوا', 'وكمان الساعة 8 المسا'],
    ['الدوا 09:00', 'الدوا 20:00'],
  ],
  [['ذكرني', 'اودي الولد عالنادي', 'بكرا', 'الساعة 4 العصر'], ['اودي الولد عالنادي 16:00']],
  [['فاتورة الكهربا 35', 'طلعت 37', 'دفعت الكهربا'], ['كهربا 37 paid']],
  // One record goes, and no other.
  [
    ['دفعت ١٢ دينار مواصلات و٣ قهوة و٧ غدا', 'احذف آخر وحدة'],
    ['قهوة 3', 'مواصلات 12'],
  ],
  [['remind me tomorrow at 10 am to call the plumber', 'cancel the plumber on Friday'], ['call the plumber 10:00']],
  [['ذكرني كل يوم الساعة ٦ الصبح أصلي الفجر', 'وقفها الجمعة'], ['أصلي الفجر 06:00']],
  [
    ['buy 2 kg chicken and rice', 'the chicken was 2.75 the kilo'],
    ['1 rice', '2 kg chicken'],
  ],
  [
    ['remind me Friday at 8 pm to call mum', 'and remind me to call dad an hour later'],
    ['call dad 21:00', 'call mum 20:00'],
  ],
  [['I have a flight on Saturday at 4', 'remind me 3 hours before', "it's in the morning"], ['flight, at 4 am 01:00']],
])('%j leaves %j', async (messages, records) => {
  const email = `${messages.join('').length}.${messages[0]?.length}@example.com`;
  const cookie = await platform.register({ name: 'Salma', businessName: 'Bakery', email, password: 'seven loaves' });
  for (const [place, command] of messages.entries()) {
    const message = { command, lang: 'en', conversationId: 'c1', messageId: `m${place}` };
    await (await platform.post('/api/vorla/assistant', message, cookie)).text();
  }
  expect(await recordsOf(cookie)).toEqual(records);
});
