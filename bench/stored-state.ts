/*
 * Builds the stored state that the benchmark writes to the browser's storage before the app opens.
 * It holds a long conversation, which is the active one, and an empty one to switch from. The
 * messages follow from their place alone, so each run measures the same texts, ids and times.
 */
import type { ChatMessage } from '../src/store/app-state';

/**
 * The benchmark finds the drawer's entries by these titles, so neither may be contained in the
 * other.
 */
export const LONG_CHAT = 'Five thousand';
export const EMPTY_CHAT = 'Nothing yet';

/** The state of a guest who has written and read 5,000 messages: two million characters. */
export function storedState(): string {
  // The last place is 4999, an odd one, so the conversation ends with an answer.
  const messages = Array.from({ length: 5000 }, (_, place) => message(place));
  return JSON.stringify({
    version: 3,
    seenLogin: true,
    tourSeenLocal: true,
    activeConversationId: 'long',
    conversations: [
      { id: 'long', title: LONG_CHAT, ownerEmail: '', messages },
      { id: 'empty', title: EMPTY_CHAT, ownerEmail: '', messages: [] },
    ],
  });
}

/** Question and answer by turns, now in one language and now in the other; every twentieth answer is a long one. */
function message(place: number): Partial<ChatMessage> {
  const at = Date.UTC(2026, 0, 1) + place * 60_000;
  // Two places share an exchange: 38 and 39 both give 19, and 19 % 6 = 1 is the second one. Place
  // 39 takes its answer, and as 39 % 40 = 39, repeats it six times.
  const exchange = EXCHANGES[Math.floor(place / 2) % EXCHANGES.length] ?? [];
  const text = exchange[place % 2] ?? '';
  return {
    id: `id-${place.toString(36).padStart(8, '0')}-message`,
    role: place % 2 ? 'bexaro' : 'user',
    text: place % 40 === 39 ? Array(6).fill(text).join('\n\n') : text,
    ts: '01/01/2026',
    clientId: `00000000-0000-4000-8000-${String(place).padStart(12, '0')}`,
    createdAt: new Date(at).toISOString(),
    at,
    ...(place % 2 === 0 && { status: 'sent' }),
  };
}

/**
 * The question has to stand first in each pair, since even places are the user's.
 */
const EXCHANGES = [
  [
    'ذكّرني غدًا بدفع فاتورة الكهرباء',
    'سأذكّرك غدًا في التاسعة صباحًا بدفع فاتورة الكهرباء. قيمتها هذا الشهر أقل من الشهر الماضي، وآخر يوم للدفع هو الخميس.',
  ],
  ['شكرًا', 'على الرحب والسعة!'],
  [
    'What can I cook tonight with lentils, rice and two onions?',
    'Mujaddara: boil the lentils until they are nearly soft, add the rice and let both finish together. Fry the onions slowly until they are dark brown, and put them on top. Yoghurt and a small salad go well with it. It takes about forty minutes.',
  ],
  ['كم بقي على رحلة العقبة؟', 'بقي اثنا عشر يومًا. الحافلة تنطلق من عمّان في السابعة صباحًا، والفندق محجوز لليلتين.'],
  ['Cancel the dentist on Sunday', 'Done. The next free appointment is on Wednesday at 16:30. Shall I take it?'],
  [
    'رتّب لي يومي',
    'عندك موعد مع الطبيب في العاشرة، ثم اجتماع فريق العمل في الواحدة بعد الظهر. بينهما وقت يكفي لشراء حاجات البيت: الخبز والحليب والفاكهة. وفي المساء درس الرياضيات مع ليان، فاترك له ساعة هادئة.',
  ],
] as const;
