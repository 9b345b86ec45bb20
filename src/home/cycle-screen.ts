/*
 * Draws the numbered list of the assistant's steps and opens the place that belongs to each. One
 * map holds the texts, the sign and the action of every step, so the list and a call by key share
 * the same entries. Its order is the order on the screen.
 */
import { html, nothing } from 'lit-html';
import { setDock } from '../organiser/dock';
import { type IconName, icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { listRow } from '../shell/kit/rows';
import { openRoom } from '../shell/rooms';
import { screens, showScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';

interface Step {
  /**
   * Texts are kept as keys and looked up while drawing, so the map, which is built once on load,
   * isn't tied to one language.
   */
  title: TextKey;
  sub: TextKey;
  icon: IconName;
  open: () => void;
}

/** What the assistant does of its own accord, in the order in which one thing leads to the next. */
export const cycleSteps = new Map<string, Step>([
  ['goals', { title: 'cycleStepGoals', sub: 'cycleStepGoalsSub', icon: 'goals', open: () => openPanel('goals') }],
  ['ideas', { title: 'cycleStepIdeas', sub: 'cycleStepIdeasSub', icon: 'ideas', open: () => openPanel('ideas') }],
  ['news', { title: 'cycleStepNews', sub: 'cycleStepNewsSub', icon: 'news', open: () => showScreen('news') }],
  ['run', { title: 'cycleStepRun', sub: 'cycleStepRunSub', icon: 'cycle', open: () => openRoom('automations') }],
  [
    'approvals',
    {
      title: 'cycleStepApprovals',
      sub: 'cycleStepApprovalsSub',
      icon: 'approvals',
      open: () => showScreen('approvals', { id: 'pending' }),
    },
  ],
  ['memory', { title: 'cycleStepMemory', sub: 'cycleStepMemorySub', icon: 'memory', open: () => openRoom('memory') }],
]);

// Numbers come from the position: index 0 is shown as 1 and, being falsy, gets no arrow before it.
// Six steps therefore have five arrows, which screen readers skip.
screens.cycle.content = () => html`
  <p class="meta note-box">${t('cycleSub')}</p>
  <ol id="cycleSteps">${[...cycleSteps].map(
    ([key, { title, sub, icon: sign, open }], place) => html`
      ${place ? html`<li class="cycle-arrow" aria-hidden="true">${icon('latest')}</li>` : nothing}
      <li data-step=${key}>${listRow({
        title: `${place + 1} — ${t(title)}`,
        details: t(sub),
        icon: sign,
        end: icon('forward', 'flip'),
        onTap: open,
      })}</li>`,
  )}</ol>`;

/**
 * The goals and ideas are sections of the home screen's dock, not screens, so two calls are needed
 * to reach them.
 */
function openPanel(section: 'goals' | 'ideas'): void {
  showScreen('home');
  setDock(section);
}
