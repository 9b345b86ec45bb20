/*
 * Writes the request to the model and reads a quiz out of its reply. The reply may hold anything,
 * so questions are handed on only when all of them have the shape that drawing and grading rely
 * on. Both functions depend on their arguments alone.
 */
import { isNumber } from '../../util/number';
import { isRecord, parseJson } from '../../util/record';
import { isText } from '../../util/text';
import type { QuizQuestion } from './lesson';

/**
 * Further questions are cut off, not refused, though they are checked like the others.
 */
const LONGEST_QUIZ = 5;
/**
 * `beginner` has no entry, since `tutorPrompt` uses its word for any level not found here.
 */
const LEVEL_WORDS = new Map([
  ['advanced', 'متقدم'],
  ['intermediate', 'متوسط'],
]);

/** What the tutor is asked, in Arabic whatever the language of the page. */
export function tutorPrompt(topic: string, level: string, asQuiz: boolean): string {
  const about = `«${topic}» لمستوى ${LEVEL_WORDS.get(level) ?? 'مبتدئ'}`;
  return asQuiz
    ? `أنت معلّم. اكتب اختبارًا قصيرًا من ثلاثة أسئلة اختيار من متعدد عن ${about}. أجب بصيغة JSON فقط: مصفوفة من ثلاثة عناصر، في كل عنصر q نص السؤال، وchoices ثلاثة خيارات، وanswer رقم الخيار الصحيح: 0 أو 1 أو 2. مثال لعنصر واحد: [{"q":"نص السؤال","choices":["أ","ب","ج"],"answer":0}]. لا تكتب أي نص خارج JSON.`
    : `أنت معلّم صبور. اشرح ${about} في درس قصير ومرتّب، بهذا الترتيب: تعريف بسيط، ثم ثلاث نقاط رئيسية أو أربع، ثم مثال عملي واحد، ثم سؤال واحد للتفكير. اكتب بالعربية الفصحى المبسّطة، ولا تقل شيئًا عن نفسك.`;
}

/** The questions in the tutor's reply. One that nobody could answer refuses them all. */
export function parseQuizJson(text: unknown): QuizQuestion[] | null {
  // Matches from the first `[` to the last `]`, which drops words around the array. A text without
  // brackets leaves `list` undefined and ends in null.
  const [list] = (isText(text) && /\[[\s\S]*\]/.exec(text)) || [];
  const questions = list ? parseJson(list) : undefined;
  const isSound = Array.isArray(questions) && questions.length > 0 && questions.every(isQuestion);
  return isSound ? questions.slice(0, LONGEST_QUIZ) : null;
}

function isQuestion(value: unknown): value is QuizQuestion {
  if (!isRecord(value)) return false;
  const { q, choices, answer } = value;
  if (!isText(q) || !Array.isArray(choices) || choices.length < 2) return false;
  // With two choices the answers 0 and 1 pass, while 2, -1, 0.5 and the string '1' do not. Grading
  // could never count such a question as right.
  return isNumber(answer) && Number.isInteger(answer) && answer >= 0 && answer < choices.length;
}
