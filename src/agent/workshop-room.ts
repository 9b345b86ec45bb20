/*
 * Draws the workshop room: explanatory notes, a line of counts, the foundry card, the folded
 * skills list and the task switches. Opening the room builds the renderers for foundry and list,
 * hands them redrawScreen, and starts loading the wishes without waiting for them. The content
 * function then calls whichever renderers are held, so opening has to come first for those two
 * areas to show anything.
 */
import { html, nothing } from 'lit-html';
import { cardSection } from '../shell/kit/card-section';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { emptyNote } from '../shell/kit/rows';
import { settingToggle } from '../shell/kit/setting-row';
import { rooms } from '../shell/rooms';
import { redrawScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { all } from './skills/catalog';
import { openFoundry } from './skills/foundry-card';
import { installedCount, liveFetched, liveStatus } from './skills/live-skills';
import { openList } from './skills/skills-list';
import { loadWishes } from './skills/wishes';

const NOTES = [
  'workshopWhat',
  'workshopAutoPending',
  'workshopAuto',
  'workshopApproval',
  'factoryPolicy',
  'workshopNote',
] as const satisfies TextKey[];

const TASK_SETTINGS = [
  ['stopAtApprovals', 'stopAtApprovalsSub'],
  ['notifyOnDone', 'notifyOnDoneSub'],
  ['runScheduledAlone', 'runScheduledAloneSub'],
] as const;

/**
 * Draws nothing until onOpen has put the real renderer here, so content needs no check of its own.
 */
let foundry = (): unknown => nothing;
let list = (): unknown => nothing;

/** How skills are asked for and installed, which there are, and how tasks are to run. */
rooms.workshop.onOpen = () => {
  foundry = openFoundry(window.BexaroPlatform, t, redrawScreen);
  list = openList(window.BexaroPlatform, liveStatus, redrawScreen);
  void loadWishes(window.BexaroPlatform);
};
rooms.workshop.content = () => {
  // Taken once for the whole drawing, so the counts and the list agree. Zero and undefined both
  // lead to the empty note, but the counts show 0 for the one and a dash for the other.
  const definitions = definitionsIfAny();
  return html`
  <div class="note note-box">${NOTES.map((note) => html`<p>${t(note)}</p>`)}</div>
  <p class="note" id="workshopCounts">${counts(definitions)}</p>
  <div id="foundryArea">${foundry()}</div>
  <div id="skillsList">
    ${
      definitions
        ? html`<details>
            <summary class="btn wide">${icon('down')}${t('skillsFileTitle')} (${definitions})</summary>
            ${list()}
          </details>`
        : emptyNote(t('noSkills'))
    }
  </div>
  ${cardSection(
    { title: 'taskSettings' },
    TASK_SETTINGS.map(([name, sub]) => settingToggle(name, sub)),
  )}`;
};

function counts(definitions: number | undefined): string {
  const live = liveFetched() ? `${t('foundryLiveInstalled')}: ${installedCount()}` : t('foundryLiveNotFetched');
  return `${t('foundryCounts')}: ${definitions ?? '—'} — ${live}`;
}

/** The catalogue may still be on its way. */
function definitionsIfAny(): number | undefined {
  // A throw from the catalogue ends here; without this, the notes and task switches would fail to
  // draw along with the list.
  try {
    return all().length;
  } catch {
    return undefined;
  }
}
