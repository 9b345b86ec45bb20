import type { EmailDashboard } from '../../../../src/platform/endpoints/mail';
import type { Question } from '../question';
import type { Told } from '../told';
import { ready, sameAs } from './prepared';

const vegetables = sameAs('ماذا على قائمتي؟', 'What is on my list?');

const announcement = ready(
  '«عرض اليوم عند {business}: ____ بـ ____ دينار فقط. أهلاً بكم!»',
  '“Today at {business}: ____ for only ____ JD. Welcome!”',
  {
    words: {
      ar: 'ما الصنف، وكم سعره؟ اكتبهما، مثل «كعك 2»، فأضعهما مكان الفراغ.',
      en: 'What is it, and at what price? Write it, such as “biscuits 2”, and I fill it in.',
    },
    withPrices: 'announcement',
  },
);

/** What the first screen proposes, and the quick starts behind "More". */
export const firstScreen = {
  sug1: vegetables,
  tryExample: vegetables,
  startListSub: vegetables,
  startApprovalSub: ready(
    '«مرحباً ____، سعر ____ عندنا ____ دينار. أهلاً بك في {business}.»\nاملأ الفراغ، وأرسلها أنت متى شئت.',
    '“Hello ____, ____ costs ____ JD with us. You are welcome at {business}.”\nFill in the blanks, and send it yourself when you like.',
  ),
  sug2: announcement,
  sug4: unreadMail,
  startAskPriceSub: sameAs('كم سعر البندورة؟', 'What is the price of tomatoes?'),
};

async function unreadMail({ hands, isTask }: Question): Promise<Told> {
  if (!hands)
    return {
      words: { ar: 'سجّل الدخول واربط بريدك، فأنظر فيه.', en: 'Sign in and link your mailbox, and I look into it.' },
    };
  const { linked, unread } = await hands.read<EmailDashboard>('/api/vorla/email-dashboard');
  if (!linked)
    return {
      words: { ar: 'لا بريد مربوط بعد. اربطه من هنا.', en: 'No mailbox is linked yet. Link it here.' },
      more: isTask ? {} : { connections: [{ name: 'google', title: 'Google', need: 'gmail.read' }] },
    };
  const rows = (unread?.items ?? []).map(({ title, meta }) => `• ${meta}: ${title}`);
  if (!rows.length) return { result: { ar: 'لا رسائل غير مقروءة.', en: 'There is no unread email.' } };
  return {
    result: { ar: `رسائلك غير المقروءة:\n${rows.join('\n')}`, en: `Your unread emails:\n${rows.join('\n')}` },
  };
}
