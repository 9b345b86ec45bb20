import { html, render } from 'lit-html';
import { cardSection } from '../shell/kit/card-section';
import { hostModule } from '../shell/kit/host-module';
import { t } from '../shell/kit/language';
import { emptyNote } from '../shell/kit/rows';
import { toggleRow } from '../shell/kit/setting-row';
import { rooms } from '../shell/rooms';
import { redrawScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { accountMark, onAccountChange } from '../store/account';
import { state } from '../store/live-state';

const NOTES = [
  'workshopNote',
  'workshopAuto',
  'workshopWhat',
  'workshopApproval',
  'workshopAutoPending',
  'factoryPolicy',
] as const satisfies TextKey[];

const FOUNDRY_TEXTS = [
  'foundryTitle',
  'foundryHint',
  'foundryDescLabel',
  'foundryDescPh',
  'foundryKindLabel',
  'foundryKindAny',
  'foundryInputs',
  'foundryInputsPh',
  'foundryOutputs',
  'foundryOutputsPh',
  'foundryTools',
  'foundryToolsPh',
  'foundryPerms',
  'foundryPermsPh',
  'foundryAnalyse',
  'foundrySend',
  'foundrySending',
  'foundryAnalysisEmpty',
  'foundryNoSent',
  'foundryNoTracked',
  'foundryRefresh',
  'foundryRefreshing',
  'foundryInstall',
  'workshopAutoRefreshed',
  'workshopAutoRefreshSkipped',
] as const satisfies TextKey[];

const TASK_SETTINGS = [
  ['stopAtApprovals', 'stopAtApprovalsSub'],
  ['notifyOnDone', 'notifyOnDoneSub'],
  ['runScheduledAlone', 'runScheduledAloneSub'],
] as const;

/** How many skills the account has installed, as far as that was read. */
let installed: number | undefined;
onAccountChange(() => {
  installed = undefined;
});

const foundry = hostModule({
  module: () => (window.BexaroSkills?.renderFoundry ? window.BexaroSkills : undefined),
  draw: (skills, place) =>
    drawOrSay(place, () => {
      const texts = Object.fromEntries(FOUNDRY_TEXTS.map((key) => [key, t(key)]));
      skills.renderFoundry?.(place, window.BexaroPlatform, texts);
    }),
  missing: 'skillsCatalogSoon',
});

const list = hostModule({
  module: () => (window.BexaroSkills?.renderList ? window.BexaroSkills : undefined),
  draw: (skills, place) =>
    drawOrSay(place, () => {
      const liveStatus = (key: string) => skills.liveStatus?.(key) ?? null;
      skills.renderList?.(place, window.BexaroPlatform, skills.liveFetched?.() ? { liveStatus } : undefined);
    }),
  missing: 'noSkills',
});

/** How skills are asked for and installed, which there are, and how tasks are to run. */
rooms.workshop.onOpen = () => {
  foundry.onOpen();
  list.onOpen();
  void countInstalled();
};
rooms.workshop.content = () => html`
  <div class="note stack">${NOTES.map((note) => html`<p>${t(note)}</p>`)}</div>
  <p class="note" id="workshopCounts">${counts()}</p>
  <div id="foundryArea">${foundry.content()}</div>
  <div id="skillsList">${list.content()}</div>
  ${cardSection(
    { title: 'taskSettings' },
    TASK_SETTINGS.map(([name, sub]) =>
      toggleRow(
        name,
        sub,
        () => state.settings[name],
        (on) => {
          state.settings[name] = on;
        },
      ),
    ),
  )}`;

function counts(): string {
  const live = installed === undefined ? t('foundryLiveNotFetched') : `${t('foundryLiveInstalled')}: ${installed}`;
  return `${t('foundryCounts')}: ${definitions()} — ${live}`;
}

/** The catalogue may be missing, or still on its way. */
function definitions(): number | string {
  try {
    return window.BexaroSkills?.all?.().length ?? '—';
  } catch {
    return '—';
  }
}

async function countInstalled(): Promise<void> {
  const sameAccount = accountMark();
  const live = await window.BexaroSkills?.fetchLiveInstalled?.(window.BexaroPlatform).catch(() => undefined);
  if (!live?.available || !sameAccount()) return;
  installed = live.installed.length;
  redrawScreen();
}

function drawOrSay(place: HTMLElement, draw: () => void): void {
  try {
    draw();
  } catch {
    render(emptyNote(t('noSkills')), place);
  }
}
