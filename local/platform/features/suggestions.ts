/*
 * Builds the cards that an account is offered unasked: pending approvals, automations still to run
 * today, memory answers that wait, and an idea for the profession. The cards are not stored: each
 * request works them out anew from the records and then drops those whose id the account has
 * dismissed. An id must therefore come out the same on the next request, or a dismissal wouldn't
 * hold. Whether the tour was seen is kept in a record apart from these.
 */
import type { ProactiveReply, ProactiveSuggestion } from '../../../src/platform/endpoints/suggestions';
import type { Automation } from '../../../src/store/app-state';
import { automationIsDue, automationNextRunAt } from '../../../src/store/automation-schedule';
import { ammanClock, ammanDay } from '../../../src/util/time';
import { type Asked, type Feature, get, patch, post } from '../feature';
import { flag, needed, readFields, trimmed } from '../fields';
import { single } from '../records';
import { deskOf } from './approvals';
import { automations, titleOf } from './automations';
import { waitingAnswers } from './memory';
import { hideIdea, openIdeas } from './profession';
import { knownProfession } from './profession-catalogue';
import { professionOf } from './profile';

const preferences = single('proactive', () => ({ enabled: true, dismissed: [] as string[] }));
const tour = single('tour', () => ({ seen: false }));

/** What the assistant proposes by itself, from what the account's records say; and the tour of a first start. */
export const suggestionFeatures: Feature[] = [
  get<ProactiveReply>('/api/vorla/proactive', (asked) => {
    const { enabled, dismissed } = asked.my(preferences);
    // Switching the cards off leaves the dismissed ids in place, so none of those cards return
    // when they are switched on again.
    const suggestions = enabled ? suggestionsFor(asked).filter(({ id }) => !dismissed.includes(id)) : [];
    return { enabled, suggestions };
  }),
  post('/api/vorla/proactive/dismiss', (asked) => {
    const { my, body } = asked;
    const { suggestionId } = readFields(body, { suggestionId: needed(trimmed(200)) });
    hideIdea(asked, suggestionId);
    // The Set keeps an id only once, even when two devices dismiss the same card.
    my(preferences).dismissed = [...new Set([...my(preferences).dismissed, suggestionId])];
    return {};
  }),
  patch('/api/vorla/proactive/prefs', ({ my, body }) =>
    Object.assign(my(preferences), readFields(body, { enabled: flag })),
  ),

  get<{ seen: boolean }>('/api/vorla/tour', ({ my }) => my(tour)),
  post<{ seen: boolean }>('/api/vorla/tour/seen', ({ my }) => Object.assign(my(tour), { seen: true })),
];

function suggestionsFor(asked: Asked): ProactiveSuggestion[] {
  const { mine } = asked;
  // What is to be remembered counts among the cards.
  const waiting = deskOf(asked).filter(({ status, action }) => status === 'pending' && action !== 'memory.save');
  const pendingCards = waitingAnswers(asked);
  // Only the first idea from the catalogue is handed over, and an empty list when the profession
  // isn't in it.
  const ideas = openIdeas(asked, knownProfession(professionOf(asked))?.ideas.slice(0, 1) ?? []);
  // The order here is the order in the reply.
  return [
    ...waiting.map(({ id, title }) => ({
      id: `approval-${id}`,
      kind: 'approvals-pending' as const,
      title,
      action: open('approvals'),
    })),
    ...mine(automations)
      .all()
      .filter(runsToday)
      .map((automation) => ({
        // Who is rid of today's hears of tomorrow's.
        id: `automation-${automation.id}-${ammanDay()}`,
        kind: 'automation-due' as const,
        title: titleOf(asked, automation),
        time: automation.time || ammanClock(automation.runAt).slice(-5),
        action: open('automations'),
      })),
    ...(pendingCards.length
      ? [{ id: 'memory-pending', kind: 'memory-pending' as const, count: pendingCards.length, action: open('memory') }]
      : []),
    ...ideas.map((text) => ({
      id: text.id,
      kind: 'profession-idea' as const,
      text,
      action: { type: 'chat' as const },
    })),
  ];
}

/** Still to come today in Amman, or overdue. */
function runsToday(automation: Automation): boolean {
  // Null means that no run lies ahead, so there is no card.
  const next = automationNextRunAt(automation);
  // An overdue run may have been set for yesterday. The comparison with today's day would miss it,
  // so being due is asked separately.
  return next !== null && (automationIsDue(automation) || ammanClock(next).startsWith(ammanDay()));
}

function open(target: string) {
  return { type: 'open' as const, target };
}
