/*
 * Offers habits that the platform has noticed, to be kept as memory cards or dismissed. The reply
 * itself is not changed by either choice: the title goes into `settled`, and the list filters
 * those titles out when it is next built. Loading empties that set and asks the platform again.
 */
import { html } from 'lit-html';
import type { HabitSuggestion } from '../../../platform/endpoints/memory';
import { listReply } from '../../../shell/kit/account/remote-source';
import { cardSection } from '../../../shell/kit/card-section';
import { t } from '../../../shell/kit/language';
import { recordList } from '../../../shell/kit/record-list';
import { remoteView } from '../../../shell/kit/remote-view';
import { redrawScreen } from '../../../shell/screens';
import { recordsOf } from '../../../util/record';
import { rememberOnce } from './account-memory';

/** The platform's own words in front of a habit. */
const HABIT_PREFIX = 'عادتي اليومية: ';

/** The titles of what was kept or dismissed since the room was opened. */
const settled = new Set<string>();

/**
 * Stands before `list`, which takes `suggestions.source` while the module is evaluated. The way
 * back, from `content` to `list`, is followed later, at drawing. The written return type `unknown`
 * keeps the two from needing each other's inferred type.
 */
const suggestions = remoteView({
  read: () => listReply(window.BexaroPlatform?.fetchHabitSuggestions(), 'suggestions'),
  content: (): unknown => list.view(),
  failed: 'memHabitFailed',
  redraw: redrawScreen,
});

/** What the user does again and again, to be remembered where they want it. */
export const habits = {
  // The set is emptied first, so a dismissed habit comes back at the next opening if the platform
  // still suggests it.
  load() {
    settled.clear();
    return suggestions.load();
  },
  view: () =>
    cardSection(
      { title: 'memHabitTitle', sub: 'memHabitSub' },
      html`<div id="memoryHabits">${suggestions.view()}</div>`,
    ),
};

const list = recordList({
  id: 'memHabitList',
  source: suggestions.source,
  list: (reply) =>
    recordsOf(reply.suggestions)
      .filter(({ title }) => !settled.has(title))
      // Its title is its identity.
      .map((habit) => ({ ...habit, id: habit.title })),
  // Dismissing makes no call to the platform; it adds the title to `settled` and nothing more.
  row: (habit: HabitSuggestion & { id?: unknown }) => ({
    title: habit.title,
    details: foundIn(habit),
    buttons: [
      { label: 'memHabitSave', look: 'main', send: () => keep(habit), done: 'memHabitSaved' },
      { label: 'memDupDismiss', send: async () => settled.add(habit.title), returns: null },
    ],
  }),
  texts: { empty: 'memHabitNone', failed: 'memHabitFailed', loadFailed: null },
});

async function keep({ title }: HabitSuggestion): Promise<void> {
  // `rememberOnce` compares whole texts, so the prefix belongs to the comparison: the title
  // 'المشي' is looked for, and saved, as 'عادتي اليومية: المشي'.
  const card = HABIT_PREFIX + title;
  await rememberOnce(card, () => window.BexaroPlatform?.saveMemoryItem(card, 'tasks'));
  // Reached after success alone. When saving throws, the title stays out of `settled` and the
  // habit can be tried again.
  settled.add(title);
}

/**
 * An automation shows its time, and without one the label stands alone with no dot. Other sources
 * show a number of days: `days` 4 gives 4, and absent days give 0.
 */
function foundIn({ source, time, days }: HabitSuggestion): string {
  if (source !== 'automation') return t('memHabitDays', { n: days ?? 0 });
  return [t('memHabitAuto'), time].filter(Boolean).join(' · ');
}
