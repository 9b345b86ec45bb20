import { html, render } from 'lit-html';
import { showBlockedCard } from '../shell/kit/dialogs';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { onRedraw } from '../shell/redraw';
import { currentRoom, openRoom } from '../shell/rooms';
import { currentScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { isNumber } from '../util/number';

interface SkillsCatalogSummary {
  /** How many skills are defined; few of them are installed. */
  count: number;
  /** Opens the workshop. */
  download: () => void;
}

interface Chip {
  title: TextKey;
  line: string;
  /** Without it the chip says why it can't work yet. */
  open?: () => void;
  hint?: string;
}

const CATALOG_FILE = 'bexaro_factory_skills.json';

let catalog: SkillsCatalogSummary | undefined;
/** How many services the guide tells of; it stands in for the catalogue until that has come. */
let services: number | undefined;
let guideAsked = false;
let guideFailed = false;

onRedraw(updateSkillsChip);

/** The catalogue has been loaded. */
export function setSkillsCatalog(summary: SkillsCatalogSummary): void {
  catalog = summary;
  updateSkillsChip();
  if (currentScreen === 'room' && currentRoom === 'workshop') openRoom('workshop');
}

function updateSkillsChip(): void {
  const { title, line, open, hint = '' } = chip();
  render(
    html`<button
      class="card entry ${open ? '' : 'is-disabled'}"
      title=${hint}
      aria-disabled=${String(!open)}
      @click=${open ?? explain}
    >${icon('workshop')}<span class="grow"><b>${t(title)}</b><span class="meta">${line}</span></span></button>`,
    byId('skillsChip'),
  );
}

function chip(): Chip {
  if (isNumber(catalog?.count)) {
    const line = `${catalog.count} — ${t('skillsCatalogCount')}`;
    return { title: 'skillsFileTitle', line, open: catalog.download, hint: CATALOG_FILE };
  }
  if (services !== undefined) {
    return { title: 'guide', line: t('guideServicesCount', { n: services }), open: () => openRoom('guide') };
  }
  void fetchGuideForChip();
  return { title: 'skillsFileTitle', line: t(guideFailed ? 'guideError' : 'guideLoading'), hint: CATALOG_FILE };
}

/** Once for each start. */
async function fetchGuideForChip(): Promise<void> {
  const fetchGuide = window.BexaroPlatform?.fetchGuide;
  if (guideAsked || !fetchGuide) return;
  guideAsked = true;
  const guide = await fetchGuide().catch(() => undefined);
  if (isNumber(guide?.total)) services = guide.total;
  else guideFailed = true;
  updateSkillsChip();
}

function explain(): void {
  showBlockedCard({
    why: t('blockedSkillsWhy'),
    when: t('blockedSkillsWhen'),
    alternatives: [{ label: t('blockedSkillsAlt'), run: () => openRoom('workshop') }],
  });
}
