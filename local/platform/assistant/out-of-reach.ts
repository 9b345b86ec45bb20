import type { Lang } from '../../../src/store/app-state';
import type { Asked } from '../feature';
import { whyNoMail } from '../features/mailbox';
import type { Answer } from './answer';
import { saying } from './demos';
import type { Question } from './question';
import type { Texts } from './told';

const NEEDS_ACCOUNT: Texts = {
  ar: 'لم يحدث شيء: البريد وتكليف الخبراء وبطاقات القرار تحتاج حساباً، فسجّل الدخول أولاً.',
  en: 'Nothing has happened: mail, appointed experts and decision cards need an account, so sign in first.',
};

/** What becomes of a task that nobody here can carry out. */
export function nothingDone(language: Lang): { error: string } {
  const why = {
    ar: 'لم يحدث شيء: هذا ليس مما يفعله المساعد المحلي، لكنه يذكّرك به. اكتب في المحادثة «ذكّرني غداً الساعة 9 صباحاً:» ثم المهمة.',
    en: 'Nothing has happened: the local assistant cannot do this for you, but it reminds you of it. Write “Remind me tomorrow at 9 am:” in the chat, and then the task.',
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
