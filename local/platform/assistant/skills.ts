import type { Lang } from '../../../src/store/app-state';
import { anySpelling } from '../../../src/util/spelling';
import type { Answer } from './answer';
import { saying } from './demos';
import type { Question } from './question';

const RESULTS: Record<string, Record<Lang, string>> = {
  words: { ar: 'الكلمات', en: 'Words' },
  characters: { ar: 'الأحرف', en: 'Characters' },
  sentences: { ar: 'الجمل', en: 'Sentences' },
  rows: { ar: 'الأسطر', en: 'Rows' },
  revenue: { ar: 'المجموع', en: 'Total' },
  average: { ar: 'المتوسط', en: 'Average' },
};

/** What a skill is to work on stands behind a colon, on the next line or in quotation marks. */
const GIVEN = /^([^:\n«"“]*)[:\n«"“]+(.*?)[»"”]?$/s;

/** Runs the skill that a message names, or whose work it asks for. Where a language model answers, it has to be named. */
export function useSkill({ command, lang, skills = [] }: Question, origin: string, isAlone = true): Answer | undefined {
  const [, request = command, given = ''] = GIVEN.exec(command) ?? [];
  const text = given.trim();
  const isAbout = (isAlone && text !== '') || /مهار|skill/i.test(request);
  const skill =
    skills.find(({ name }) => anySpelling(name).test(command)) ??
    skills.find(({ asks }) => isAbout && asks.test(request));
  if (!skill) return undefined;
  const { name, run } = skill;
  const results = (language: Lang) =>
    Object.entries(run(text)).map(([result, n]) => `- ${RESULTS[result]?.[language] ?? result}: ${n}`);
  const answer = text
    ? {
        ar: `شغّلت مهارتك «${name}»:\n${results('ar').join('\n')}`,
        en: `I ran your skill “${name}”:\n${results('en').join('\n')}`,
      }
    : {
        ar: `مهارتك «${name}» جاهزة. اكتب اسمها، ثم نقطتين (:)، ثم النص.`,
        en: `Your skill “${name}” is ready. Write its name, a colon, and then the text.`,
      };
  return saying(answer)(lang, origin);
}
