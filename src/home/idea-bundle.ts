/*
 * Turns an idea into a notebook and a daily summary, and shows the outcome in a sheet. A tap on
 * start queues a try behind earlier ones for the same idea; the try looks for each part on the
 * platform and creates what is missing. The account is marked at the tap and compared again after
 * the waits, so that a change of account stops the work and hides its result.
 */
import { html, nothing, render } from 'lit-html';
import { thenAutomations } from '../agent/automations';
import { copyNotebook } from '../organiser/notebooks/notebooks';
import type { ProfessionIdea } from '../platform/endpoints/profession';
import { withSecondTry } from '../shell/kit/account/lost-answer';
import { type Dialog, openDialog } from '../shell/kit/dialog';
import { safeErrMsg } from '../shell/kit/failure-text';
import { t } from '../shell/kit/language';
import { ownSentence } from '../shell/kit/mixed-text';
import { toast } from '../shell/kit/toast';
import { accountMark } from '../store/account';
import { recordsOf } from '../util/record';
import { cut } from '../util/text';

/** In Amman, every day. */
const IDEA_BUNDLE_TIME = '09:00';
const TITLE_LENGTH = 80;

let sheet: Dialog | undefined;
/** The last try for each idea. */
const underWay = new WeakMap<ProfessionIdea, Promise<void>>();

/** Tells what one tap makes of an idea: a notebook, and a summary each morning. */
export function openIdeaBundleSheet(idea: ProfessionIdea, text: string): void {
  // At most one sheet is open: `sheet` holds it, and a new one replaces it.
  closeIdeaBundleSheet();
  const place = document.createElement('div');
  place.className = 'stack idea-bundle';
  const opened = openDialog({
    title: t('ideaBundleTitle'),
    content: () => place,
    // An older sheet that reports its closing late must not clear the reference to a newer one.
    onClose: () => {
      if (sheet === opened) sheet = undefined;
    },
  });
  sheet = opened;
  draw(opened.element, idea, text);
}

function closeIdeaBundleSheet(): void {
  sheet?.close();
}

/**
 * Redraws the whole content for each state. Without options it shows no result and an active start
 * button.
 */
function draw(overlay: HTMLElement, idea: ProfessionIdea, text: string, { result = '', isOff = false } = {}): void {
  const place = overlay.querySelector<HTMLElement>('.idea-bundle');
  if (!place) return;
  render(
    html`<p>${ownSentence(t('profIdeaPromise', { text }))}</p>
      <p>${ownSentence(t('ideaBundleNotebook', { title: ideaBundleNotebookTitle(text) }))}</p>
      <p>${ownSentence(t('ideaBundleAutomation'))}</p>
      <p class="note" role="status" ?hidden=${!result}>${result ? ownSentence(result) : nothing}</p>
      <div class="buttons">
        <button
          class="btn main ${isOff ? 'is-disabled' : ''}"
          ?disabled=${isOff}
          @click=${() => startIdeaBundle(idea, text, overlay)}
        >${t('ideaBundleStart')}</button>
        <button class="btn" @click=${closeIdeaBundleSheet}>${t('ideaBundleClose')}</button>
      </div>`,
    place,
  );
}

/**
 * The shortened title is also the key by which the notebook is found again, so the sheet and the
 * search must both take it from here. Ideas that shorten to the same title share one notebook.
 */
function ideaBundleNotebookTitle(text: string): string {
  return cut(text, TITLE_LENGTH);
}

/** One try after the other for each idea: the sheet can be closed and opened again before the first has ended. */
function startIdeaBundle(idea: ProfessionIdea, text: string, overlay: HTMLElement): Promise<void> {
  // Taken before the wait for an earlier try; taken later, it could mark an account that didn't
  // tap.
  const sameAccount = accountMark();
  draw(overlay, idea, text, { isOff: true });
  // A try turns failed requests into a result instead of rejecting, so the next one in the queue
  // still runs.
  const earlier = underWay.get(idea) ?? Promise.resolve();
  const making = earlier.then(() => makeBundle(idea, text, overlay, sameAccount));
  underWay.set(idea, making);
  return making;
}

/** Makes what the account doesn't have yet of the bundle: the answer to an earlier try may have been lost. */
async function makeBundle(
  idea: ProfessionIdea,
  text: string,
  overlay: HTMLElement,
  sameAccount: () => boolean,
): Promise<void> {
  try {
    // Search and creation are repeated together, so a second try finds a notebook whose creation
    // succeeded unnoticed.
    const notebook = await withSecondTry(() => notebookNamed(ideaBundleNotebookTitle(text), sameAccount));
    if (!sameAccount()) return;
    copyNotebook(notebook);
    // From here the notebook exists. A failure of the summary is therefore kept as a value and
    // told as a partial result, rather than falling into the catch below, which reports that the
    // whole bundle failed.
    const failure = await withSecondTry(() => addSummary(sameAccount)).then(
      () => undefined,
      (error) => ({ reason: safeErrMsg(error, 'ideaBundleAutomation') }),
    );
    if (!sameAccount()) return;
    const names = { notebook: notebook.title };
    const result = failure ? t('ideaBundlePartial', { ...names, ...failure }) : t('ideaBundleDone', names);
    draw(overlay, idea, text, { result, isOff: true });
    toast(result);
  } catch (error) {
    if (!sameAccount()) return;
    // Leaves `isOff` out, so the button works again after a full failure.
    draw(overlay, idea, text, { result: t('ideaBundleFailed', { reason: safeErrMsg(error, 'profIdeasLoadFailed') }) });
  }
}

async function notebookNamed(title: string, sameAccount: () => boolean) {
  const platform = window.BexaroPlatform;
  const known = recordsOf((await platform?.fetchNotebooks())?.notebooks).find((notebook) => notebook.title === title);
  if (known) return known;
  // The account may have changed during the fetch; creating now would put the notebook into the
  // wrong one. The empty error leads to the catch, which stays silent if the account is another.
  if (!platform || !sameAccount()) throw new Error();
  const made = (await platform.createNotebookOnPlatform(title, []))?.notebook;
  if (!made) throw new Error();
  return made;
}

/** One summary each morning is enough, whatever it was made for. */
async function addSummary(sameAccount: () => boolean): Promise<void> {
  const platform = window.BexaroPlatform;
  if (!platform) throw new Error();
  // Action and time must both match: a morning summary at 08:00 doesn't count, and one at 09:00 is
  // added beside it.
  const isThere = recordsOf(await platform.fetchAutomations()).some(
    ({ action, time }) => action === 'morning_summary' && time === IDEA_BUNDLE_TIME,
  );
  // After a change of account this ends without an error, and the caller's own check then stops
  // before any result is shown.
  if (!isThere && sameAccount()) await thenAutomations(platform.createAutomation('morning_summary', IDEA_BUNDLE_TIME));
}

export const ideaBundle = {
  open: openIdeaBundleSheet,
  close: closeIdeaBundleSheet,
  start: startIdeaBundle,
  notebookTitle: ideaBundleNotebookTitle,
  time: IDEA_BUNDLE_TIME,
};
window.BexaroIdeaBundle = ideaBundle;
