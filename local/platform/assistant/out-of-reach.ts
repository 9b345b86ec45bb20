import type { Lang } from '../../../src/store/app-state';
import { ammanDay } from '../../../src/util/time';
import { dayAfter } from '../days';
import type { Asked } from '../feature';
import { whyNoMail } from '../features/mailbox';
import type { Answer } from './answer';
import { saying } from './demos';
import type { Question } from './question';

type Texts = Record<Lang, string>;

const NEEDS_ACCOUNT: Texts = {
  ar: 'لم يحدث شيء: البريد وتكليف الخبراء وبطاقات القرار تحتاج حساباً، فسجّل الدخول أولاً.',
  en: 'Nothing has happened: mail, appointed experts and decision cards need an account, so sign in first.',
};

/** What becomes of a task that nobody here can carry out. */
export function nothingDone(language: Lang): { error: string } {
  const moment = `${dayAfter(ammanDay(), 1)} 09:00`;
  const why = {
    ar: `لم يحدث شيء: المساعد المحلي لا ينفّذ مهمة كهذه، لكنه يذكّرك بها إن كتبت في المحادثة «تذكير مرة واحدة:» ثم المهمة ثم اليوم والساعة، مثل ${moment}.`,
    en: `Nothing has happened: the local assistant cannot do this for you, but it reminds you of it if you write “remind once:” in the chat, then the task, the day and the time, such as ${moment}.`,
  };
  return { error: why[language] };
}

/** What only an account has: a guest is told so, and asked for nothing. */
export function forGuest(answer: Answer, question: Question): Answer {
  const { asks, appoints, reply } = answer;
  return asks || appoints || reply?.decisionCards ? missing(NEEDS_ACCOUNT, question) : answer;
}

/** Nobody signs a mail that can't be sent. */
export function withMailbox(answer: Answer, asked: Pick<Asked, 'mine'>, question: Question): Answer {
  const isMail = ({ action }: { action: string }) => action === 'gmail.send';
  const why = answer.asks?.some(isMail) && whyNoMail(asked);
  if (!why) return answer;
  const connections = [{ name: 'google', title: 'Google', need: 'gmail.send' }];
  const others = answer.asks?.filter((request) => !isMail(request));
  return { ...missing(why, question, { connections }), ...(!question.isTask && { asks: others }) };
}

function missing(texts: Texts, { lang, isTask }: Question, more = {}): Answer {
  return isTask ? { error: texts[lang] } : saying(texts, () => more)(lang, '');
}
