import { html, nothing, type TemplateResult } from 'lit-html';
import type { SignInMode } from '../../platform/browser-sign-in';
import type { OpenResult } from '../../platform/openers';
import type { Readiness } from '../../platform/readiness';
import { onAccountChange, sessionMark } from '../../store/account';
import { showBlockedCard } from '../kit/dialogs';
import { clientFailure } from '../kit/failure-text';
import { icon } from '../kit/icon';
import { t } from '../kit/language';
import { ownSentence } from '../kit/mixed-text';
import { toast } from '../kit/toast';
import { redrawScreen, screenMark } from '../screens';
import type { TextKey } from '../strings';
import { openRegisterCard } from './email-cards';
import { type Line, type PlatformClient, type RoadId, roads } from './road-table';
import { offersSignUp } from './sign-up-offer';

/** What the platform answered last, by road. */
const readiness = new Map<RoadId, Readiness>();
/** The taps that wait for an answer. One whose screen or session has gone waits no more. */
const waiting = new Map<RoadId, () => boolean>();
/** What became of the last tap, looked up anew at each drawing. */
const outcomes = new Map<Line, () => string>();
onAccountChange(() => outcomes.clear());

/** Learns which roads are open. For each opening of a screen that shows them; nothing on it waits for the answers. */
export function checkRoads(): void {
  outcomes.clear();
  const platform = window.BexaroPlatform;
  const isShown = screenMark();
  for (const id of platform ? roadIds() : []) {
    void askReadiness(id, platform as PlatformClient).then(() => {
      if (isShown()) redrawScreen();
    });
  }
}

interface RoadButton {
  label: TextKey;
  id?: string;
  mode?: SignInMode;
  /** Opens an account where there is none, so who is signed in does not see it. */
  signUp?: boolean;
  main?: boolean;
}

export function roadButton(road: RoadId, { label, id, mode = 'signin', signUp, main }: RoadButton): TemplateResult {
  const busy = isWaiting(road);
  // A closed road can still be tapped, and then explains itself.
  const off = busy || isClosed(road);
  return html`<button
    id=${id ?? nothing}
    class="btn wide ${main ? 'main' : ''} ${off ? 'is-disabled' : ''}"
    aria-disabled=${String(off)}
    data-google=${road === 'google' ? '1' : nothing}
    data-provider=${road === 'google' ? nothing : road}
    data-signup=${signUp ? '1' : nothing}
    ?hidden=${signUp && !offersSignUp()}
    @click=${() => takeRoad(road, mode)}
  >${icon(road)}${t(busy ? 'connConnecting' : label)}</button>`;
}

/** Whether the platform doesn't offer this road at all. */
export function isClosed(road: RoadId): boolean {
  return readiness.get(road) === 'unavailable';
}

/** The line below the buttons. While a button itself says what is under way, the line speaks to screen readers alone. */
export function roadStatus(line: Line, id: string): TemplateResult {
  const busy = roadIds(line).some(isWaiting);
  // Who is signed in has no Google button, and needs no word on how it stands.
  const hasButton = line !== 'google' || offersSignUp();
  const text = busy ? t('connConnecting') : (outcomes.get(line)?.() ?? (hasButton ? readinessText(line) : ''));
  // Google's button nearly always has something to say soon.
  const speaksSoon = line === 'google' && hasButton;
  const offersRecheck = speaksSoon && !busy && readiness.get('google') === 'unknown';
  return html`
    <p id=${id} class="meta ${busy || !text ? 'spoken' : ''} ${speaksSoon ? 'speaks-soon' : ''}" role="status">${text ? ownSentence(text) : nothing}</p>
    ${
      offersRecheck
        ? html`<button id="${id}Recheck" class="btn" @click=${() => retakeRoad('google', 'signin')}>${t('recheck')}</button>`
        : nothing
    }`;
}

/** Tells below the Google button how it goes on after a return from the browser; an empty text ends the matter. */
export function noteBrowserReturn(text: () => string): void {
  outcomes.delete('provider');
  outcomes.set('google', text);
  redrawScreen();
}

async function takeRoad(id: RoadId, mode: SignInMode): Promise<void> {
  if (isWaiting(id)) return;
  const platform = window.BexaroPlatform;
  if (!platform) {
    toast(t(roads[id].texts.missing));
    return;
  }
  const isShown = screenMark();
  const sameSession = sessionMark();
  const stillWaits = () => isShown() && sameSession();
  waiting.set(id, stillWaits);
  redrawScreen();
  const answer = await askReadiness(id, platform);
  // Whoever has gone on meanwhile, or signed in by another road, wants neither browser nor card.
  if (!stillWaits()) return;
  waiting.delete(id);
  if (answer === 'available') openBrowser(id, platform, mode);
  else explain(id, answer, mode);
  redrawScreen();
}

function retakeRoad(id: RoadId, mode: SignInMode): void {
  window.BexaroPlatform?.clearReadinessCache();
  void takeRoad(id, mode);
}

async function askReadiness(id: RoadId, platform: PlatformClient): Promise<Readiness> {
  const answer = await roads[id].isReady(platform);
  readiness.set(id, answer);
  return answer;
}

function openBrowser(id: RoadId, platform: PlatformClient, mode: SignInMode): void {
  const { line, open, texts } = roads[id];
  const { opened, message } = attempt(() => open(platform, mode));
  const outcome = () => (opened ? t(texts.opening) : clientFailure(message, texts.failed));
  outcomes.set(line, outcome);
  if (!opened && line === 'provider') toast(outcome());
}

function attempt(open: () => OpenResult): OpenResult {
  try {
    return open();
  } catch (error) {
    console.error(error);
    return { opened: false };
  }
}

function explain(id: RoadId, answer: Readiness, mode: SignInMode): void {
  const { line, ready, closed, texts } = roads[id];
  const state = ready[answer];
  if (state) outcomes.set(line, () => t(state));
  const card = closed[answer];
  if (!card) {
    toast(t(texts.failed));
    return;
  }
  const again = { label: t('recheck'), run: () => retakeRoad(id, mode) };
  const register = { label: t('registerByEmail'), run: openRegisterCard };
  showBlockedCard({
    why: t(card.why),
    ...(card.when && { when: t(card.when) }),
    alternatives: id === 'google' ? [again, register] : [register],
  });
}

function isWaiting(id: RoadId): boolean {
  return waiting.get(id)?.() ?? false;
}

function readinessText(line: Line): string {
  const texts = roadIds(line).map((id) => {
    const answer = readiness.get(id);
    return answer && roads[id].ready[answer];
  });
  const key = texts.findLast(Boolean);
  return key ? t(key) : '';
}

function roadIds(line?: Line): RoadId[] {
  return (Object.keys(roads) as RoadId[]).filter((id) => !line || roads[id].line === line);
}
