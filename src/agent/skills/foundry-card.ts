/*
 * Draws the card on which a user describes a skill, has it analysed locally, sends it to be built
 * and follows the requests. One module-wide card holds the texts that taps bring; the form, the
 * wishes and the tracked requests live in their own modules and are read afresh at each drawing.
 * Buttons that ask the platform go through tell, which blocks a second tap, clears the status,
 * runs the work and stores its outcome or failure as text. Opening a card replaces the former one,
 * and late outcomes land on whichever is open then.
 */
import { html, nothing, type TemplateResult } from 'lit-html';
import { skillOutcomeText } from '../../chat/skill-outcomes';
import type { AssistantRequest } from '../../platform/endpoints/approvals';
import { anewFor } from '../../shell/kit/anew-for';
import { type Busy, busy, busyButton } from '../../shell/kit/busy';
import { refuse, tooLong } from '../../shell/kit/field';
import { arabicLine, ownSentence } from '../../shell/kit/mixed-text';
import { emptyNote, listRow, rowButton, rowList } from '../../shell/kit/rows';
import { type TextKey, textIn } from '../../shell/strings';
import { accountMark } from '../../store/account';
import { asText } from '../../util/text';
import { analyseRequest } from './analysis';
import { drawInto } from './draw-into';
import {
  fetchFactorySkill,
  lastRequest,
  refreshTrackedRequests,
  requestCreation,
  requestFactoryInstall,
  type TrackedRefreshResult,
} from './factory';
import { analysisText, failureText, installText, liveState, notSentText, sentText, trackedText } from './foundry-texts';
import { DESCRIPTION_LENGTH, isTooShort } from './request-document';
import { requestForm, typedRequest, writtenRequest } from './request-form';
import { type FoundryRequest, getFoundryRequest, listFoundryRequests } from './tracked-requests';
import { isDecided, loadWishes, wishes } from './wishes';

type Told = string | TemplateResult;

/**
 * For analysis and status, undefined means that nothing was told yet. An empty status is
 * different: it leaves the line blank and keeps older outcomes from showing.
 */
interface Card {
  platform: unknown;
  text: (key: TextKey) => string;
  redraw: () => void;
  analysis?: string;
  /** What the last tap brought. */
  status?: Told;
  refreshed?: TrackedRefreshResult;
}

/** The card that was opened last. What is still on its way from one before is told here too. */
let card: Card = { platform: undefined, text: textIn, redraw() {} };
/**
 * Looks the card up at each call, so the busy states below, made once, redraw the card that is
 * open at that moment.
 */
const redraw = () => card.redraw();

/**
 * Sending is one task for the whole card, while refreshing and installing are run by skill key, so
 * one row's work doesn't block another's.
 */
const sending = busy(redraw);
const refreshing = busy(redraw);
const installing = busy(redraw);

/** Begins an empty card, asks what became of the requests, and gives what draws the card. */
export function openFoundry(platform: unknown, text: Card['text'], redrawPlace: () => void): () => unknown {
  const opened: Card = { platform, text, redraw: redrawPlace };
  card = opened;
  const sameAccount = accountMark();
  void refreshTrackedRequests(platform, (result) => {
    if (!sameAccount()) return;
    // The result goes to the card that asked for it, even if another was opened meanwhile; the
    // redraw is for the open one.
    opened.refreshed = result;
    redraw();
  });
  return () => anewFor(opened, content(opened));
}

/** Draws an empty card into a region. Texts that the caller doesn't bring are Arabic. */
export function renderFoundry(
  region: HTMLElement | null | undefined,
  platform?: unknown,
  texts: Record<string, string> = {},
): void {
  if (!region) return;
  // An empty text from the caller also falls back to the built-in one. The redraw given here
  // belongs to the region and hides the module's own.
  drawInto(region, (redraw) =>
    openFoundry(platform ?? window.BexaroPlatform, (key) => texts[key] || textIn(key), redraw),
  );
}

function content(shown: Card): TemplateResult {
  const { text, analysis } = shown;
  // What a tap on this card brought comes first. While a request is on its way the line stays
  // blank, and otherwise the last request is told, which may have come from the chat.
  const status = shown.status ?? (sending.isRunning() ? '' : lastOutcome());
  return html`<section class="card room-card">
    <h2 class="room-sec">${text('foundryTitle')}</h2>
    <p class="meta note-box">${text('foundryHint')}</p>
    ${requestForm(text)}
    <div id="fndAnalysis" class="note" role="status">
      ${analysis === undefined ? html`<p>${text('foundryAnalysisEmpty')}</p>` : arabicLine(analysis)}
    </div>
    <div id="fndStatus" class="note" role="status">
      ${status === undefined ? html`<p>${text('foundryNoSent')}</p>` : typeof status === 'string' ? arabicLine(status) : status}
    </div>
    <button id="fndAnalyse" class="btn wide" @click=${analyse}>${text('foundryAnalyse')}</button>
    ${busyButton(sending, {
      id: 'fndSend',
      label: text('foundrySend'),
      busyLabel: text('foundrySending'),
      onTap: send,
    })}
    <div id="fndTracked">${tracked(shown)}</div>
    ${refreshLine(shown)}
  </section>`;
}

function lastOutcome(): string | undefined {
  if (!lastRequest) return undefined;
  if ('error' in lastRequest) return notSentText(lastRequest.error);
  // Once the approval is decided, the sentence that it still waits for a decision would be wrong,
  // so the line is left blank.
  return isDecided(lastRequest.reply?.approvalId) ? '' : sentText(lastRequest.reply);
}

function tracked({ text }: Card) {
  const requests = listFoundryRequests();
  const asked = wishes();
  if (!requests.length && !asked.length) return emptyNote(text('foundryNoTracked'));
  return [rowList(asked, wishRow), rowList(requests, requestRow, ({ key }) => key)];

  // The install button appears only at status "tested". Both buttons show their running state for
  // this key alone.
  function requestRow(request: FoundryRequest) {
    const { key, status } = request;
    const isRefreshing = refreshing.isRunning(key);
    const isInstalling = installing.isRunning(key);
    return listRow({
      title: key,
      details: arabicLine(trackedText(request)),
      controls: [
        rowButton(text(isRefreshing ? 'foundryRefreshing' : 'foundryRefresh'), () => refresh(request), {
          running: isRefreshing,
          of: key,
        }),
        status === 'tested'
          ? rowButton(text(isInstalling ? 'foundrySending' : 'foundryInstall'), () => install(request), {
              look: 'main',
              running: isInstalling,
              of: key,
            })
          : nothing,
      ],
    });
  }

  function wishRow({ id, title, summary, status }: AssistantRequest) {
    return listRow({ title: summary || title || `#${id}`, details: `${text(skillOutcomeText(status))} #${id}` });
  }
}

function refreshLine({ text, refreshed }: Card) {
  // With nothing to follow there is no line at all. Until the first result arrives the paragraph
  // stands empty.
  if (refreshed?.reason === 'no-tracked-requests') return nothing;
  return html`<p id="fndAutoRefresh" class="meta">${refreshed ? ownSentence(refreshText(text, refreshed)) : nothing}</p>`;
}

/**
 * With 2 updated, 1 failed and 3 in total, the numbers replace their placeholders. A placeholder
 * is filled once, so a text that repeats one keeps the second as it is.
 */
function refreshText(text: Card['text'], { skipped, reason, updated, total, failed }: TrackedRefreshResult): string {
  if (skipped) {
    const why = reason === 'no-platform' ? 'لا اتصال بالمنصة' : String(reason);
    return text('workshopAutoRefreshSkipped').replace('{reason}', why);
  }
  return text('workshopAutoRefreshed')
    .replace('{updated}', String(updated))
    .replace('{total}', String(total))
    .replace('{failed}', String(failed));
}

function analyse(): void {
  const { description, kindHint } = typedRequest();
  try {
    card.analysis = analysisText(analyseRequest(description, kindHint));
  } catch (error) {
    card.analysis = failureText('تعذّر التحليل:', error);
  }
  // The analysis is drawn even for a description that is too short or too long; the field is
  // pointed out after that.
  redraw();
  leadToWrong(description);
}

function send(): void {
  // Read once at the tap, so what is typed during the wait doesn't change what is sent.
  const request = typedRequest();
  const ask = async (platform: unknown) => {
    const sent = requestCreation(platform, request);
    writtenRequest.leavesWith(sent);
    const reply = await sent;
    // The draft is dropped only if it still reads as it was sent. Someone who went on typing keeps
    // the new text.
    if (writtenRequest.text('description') === request.description) writtenRequest.drop();
    // Not waited for, so the outcome is told without the delay of loading the wishes.
    void loadWishes(platform);
    return sentText(reply);
  };
  void tell(ask, notSentText, sending).then(() => leadToWrong(request.description));
}

function leadToWrong(description: unknown): void {
  // The length is measured on the trimmed text, so spaces at the ends don't count against the
  // limit.
  const wrong = isTooShort(description) ? 'foundryDescShort' : tooLong(asText(description).trim(), DESCRIPTION_LENGTH);
  if (wrong) refuse('fndDesc', wrong, redraw);
}

function refresh({ key }: FoundryRequest): void {
  void tell(
    async (platform) => {
      // The fetch must come first: it writes the news into the tracked record, which the next line
      // reads for the state and the test results.
      const reply = await fetchFactorySkill(platform, key);
      return liveState(key, reply, getFoundryRequest(key));
    },
    (error) => failureText('تعذّر تحديث الحالة:', error),
    refreshing,
    key,
  );
}

function install({ key }: FoundryRequest): void {
  void tell(
    async (platform) => installText(await requestFactoryInstall(platform, key)),
    (error) => failureText('تعذّر طلب التثبيت:', error),
    installing,
    key,
  );
}

/** Does once at a time what a button asks for, and tells its outcome to who tapped. */
async function tell(
  work: (platform: unknown) => Promise<Told>,
  failed: (error: unknown) => string,
  task: Busy,
  key?: string,
): Promise<void> {
  // A second tap on the same task and key ends here, before the account is marked or the status
  // touched.
  if (task.isRunning(key)) return;
  const sameAccount = accountMark();
  card.status = '';
  await task.run(async () => {
    // A rejection becomes its failure text here, so both ways end in something to show. After a
    // change of account it is dropped.
    const told = await work(card.platform).catch(failed);
    if (sameAccount()) card.status = told;
  }, key);
}
