import { asText } from '../../util/text';
import { all, kindsSummary } from './catalog';
import { isForbidden } from './forbidden-kinds';
import { installedSkills, liveFetched } from './live-skills';
import { checkedDescription } from './request-document';

/** What the device itself finds close to a wish. Nothing is asked of the platform for it. */
export function analyseRequest(request: unknown, kindHint?: unknown) {
  const description = checkedDescription(request, kindHint);
  const words = wordsOf(description);
  const isClose = (...texts: string[]) => hits(words, texts) > 0;

  const nearestKinds = kindsSummary()
    .filter((summary) => !isForbidden(summary))
    .map((summary) => ({ ...summary, score: hits(words, [summary.kind, summary.exampleName]) }))
    .filter(({ score }) => score > 0)
    .sort((one, other) => other.score - one.score)
    .slice(0, 3);
  const catalogMatches = all()
    .filter((skill) => isClose(skill.name, skill.description, skill.kind))
    .slice(0, 5)
    .map(({ id, name, kind }) => ({ id, name, kind }));
  const liveInstalledMatch =
    installedSkills()
      ?.filter((skill) => isClose(skill.name, skill.description, skill.kind))
      .map(({ key, name, status }) => ({ key, name, status })) ?? null;

  const missing = [
    catalogMatches.length === 0 && 'لا مهارة في الكتالوج تطابق هذا الوصف',
    liveInstalledMatch?.length === 0 && 'لا مهارة مثبتة حياً تغطي هذا الطلب',
    !liveInstalledMatch && 'الحالة الحية لم تُجلب بعد — تحقق من المنصة قبل البناء',
    nearestKinds.length === 0 && 'لا نوع قريب واضح — حدّد نوع المهارة يدوياً',
  ].filter((line) => line !== false);

  return {
    analysisKind: 'local-only' as const,
    description,
    kindHint: asText(kindHint) || null,
    nearestKinds,
    catalogMatches,
    liveInstalledMatch,
    liveFetched: liveFetched(),
    missing,
  };
}

function wordsOf(text: string): string[] {
  const words = text.toLowerCase().split(/[^a-z0-9\u0600-\u06ff]+/);
  return [...new Set(words.filter((word) => word.length >= 2))];
}

/** How many of the words stand in the texts. */
function hits(words: string[], texts: string[]): number {
  const text = texts.join(' ').toLowerCase();
  return words.filter((word) => text.includes(word)).length;
}
