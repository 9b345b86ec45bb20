import type { MorningSummary } from '../platform/endpoints/activity';
import { t } from '../shell/kit/language';
import type { TextKey } from '../shell/strings';
import { recordsOf } from '../util/record';
import { displayDate } from '../util/time';

type Item = MorningSummary['sections'][keyof MorningSummary['sections']] extends { items: (infer Each)[] } | undefined
  ? Each
  : never;

const LABELS = {
  received: 'summaryReceived',
  answered: 'summaryAnswered',
  talkedWith: 'summaryTalkedWith',
  todo: 'summaryTodo',
} as const satisfies Record<keyof MorningSummary['sections'], TextKey>;

interface SummarySection {
  title: string;
  /** Empty where the platform knows nothing. */
  items: Item[];
}

/** The parts of a day's summary in their order; a missing one is there, and empty. */
export function summarySections({ sections }: Pick<MorningSummary, 'sections'>): SummarySection[] {
  return Object.entries(LABELS).map(([name, label]) => {
    const { hasData, count, items } = sections?.[name as keyof typeof LABELS] ?? { hasData: false };
    return { title: `${t(label)} (${count ?? 0})`, items: hasData ? recordsOf(items) : [] };
  });
}

/** The summary as the assistant says it in the chat. */
export function formatMorningSummaryText(summary: MorningSummary): string {
  const lines = summarySections(summary).map(({ title, items }) => {
    const texts = items.map(({ text, title }) => text || title).filter(Boolean);
    return `${title}: ${items.length ? texts.join('؛ ') : t('summaryEmpty')}`;
  });
  return [`${t('summaryRoom')} — ${displayDate(summary.date)}`, ...lines].join('\n');
}
