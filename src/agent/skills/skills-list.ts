import { html, nothing } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { unlessMade } from '../../shell/kit/account/lost-answer';
import { anewFor } from '../../shell/kit/anew-for';
import { busy } from '../../shell/kit/busy';
import { emptyNote } from '../../shell/kit/rows';
import { accountMark } from '../../store/account';
import { all, type CatalogSkill } from './catalog';
import { drawInto } from './draw-into';
import { SKILL_STATUS_LABELS } from './factory-labels';
import { failureText } from './foundry-texts';
import { fetchLiveInstalled, liveStatus, requestInstall } from './live-skills';

type LiveStatus = (id: string) => string | null;

interface List {
  platform: unknown;
  liveStatus: LiveStatus;
  redraw: () => void;
  /** The skills that were asked for here. */
  asked: Set<string>;
  /** Why a request for a skill failed. */
  failures: Map<string, string>;
}

/** What a live status means for who looks for a skill; any other leaves what the definition says. */
const STATES = new Map<string | null, string>([
  ['activated', 'مثبتة حياً'],
  ['monitored', 'مثبتة حياً'],
  ['definition-only', 'تعريف فقط — غير مثبتة'],
  ...(['tested', 'pending_approval', 'draft', 'validation', 'proposed', 'approved'] as const).map(
    (status) => [status, SKILL_STATUS_LABELS[status]] as const,
  ),
]);

/** The list that was opened last. */
let list: List = { platform: undefined, liveStatus: () => null, redraw() {}, asked: new Set(), failures: new Map() };
const asking = busy(() => list.redraw());

/** Begins a list on which nothing was asked for yet, and gives what draws it. */
export function openList(platform: unknown, liveStatus: LiveStatus, redraw: () => void): () => unknown {
  const opened: List = { platform, liveStatus, redraw, asked: new Set(), failures: new Map() };
  list = opened;
  return () => anewFor(opened, content(opened));
}

/** Draws the whole catalogue into a region. */
export function renderList(
  region: HTMLElement | null | undefined,
  platform?: unknown,
  options?: { liveStatus?: LiveStatus } | null,
): void {
  if (!region) return;
  all();
  drawInto(region, (redraw) =>
    openList(platform ?? window.BexaroPlatform, options?.liveStatus ?? (() => null), redraw),
  );
}

function content(shown: List) {
  const skills = all();
  // Its texts are Arabic in both languages.
  return html`<div class="card skills" role=${skills.length ? 'list' : nothing} lang="ar" dir="rtl">
    ${skills.length ? skills.map((skill) => row(shown, skill)) : emptyNote('لا مهارات بالكتالوج')}
  </div>`;
}

function row({ liveStatus, asked, failures }: List, skill: CatalogSkill) {
  const { id, name, description, installStatus } = skill;
  const state = STATES.get(liveStatus(id)) ?? installStatus;
  const isAsking = asking.isRunning(id);
  const isAsked = asked.has(id);
  const failure = failures.get(id);
  // Of several hundred rows a redraw changes one or two, and each is a single template, which opens the list at once.
  return guard([id, state, isAsking, isAsked, failure], () => {
    const isOff = isAsking || isAsked;
    const label = isAsking ? 'جارٍ الإرسال…' : isAsked ? 'تم إرسال الطلب' : 'طلب تثبيت';
    return html`<div class="row list-row skill" role="listitem">
      <span class="grow lr-t">
        <b>${name}</b>
        <span class="meta sub">${description} — ${state}</span>
        <span class="status bad sub" role="alert">${failure}</span>
      </span>
      <span class="controls"><button
        class=${isOff ? 'btn small is-disabled' : 'btn small'}
        aria-disabled=${String(isOff)}
        aria-label="${label}: ${name}"
        @click=${isOff ? nothing : () => install(id)}
      >${label}</button></span>
    </div>`;
  });
}

/** Whether the account has been asked already. */
async function awaitsWord(id: string): Promise<boolean> {
  await fetchLiveInstalled(list.platform);
  return liveStatus(id) === 'pending_approval';
}

async function install(id: string): Promise<void> {
  const sameAccount = accountMark();
  list.failures.delete(id);
  await asking.run(async () => {
    try {
      await unlessMade(requestInstall(list.platform, id), () => awaitsWord(id));
      if (sameAccount()) list.asked.add(id);
    } catch (error) {
      if (sameAccount()) list.failures.set(id, failureText('', error, 'تعذّر إرسال الطلب'));
    }
  }, id);
}
