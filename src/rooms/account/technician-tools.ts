/*
 * Builds the technician's part of the account room: a line about the trade, a button that asks
 * about it in the chat, and a panel with files, web search and limited downloads. Opening the
 * panel loads the files and the downloads. The web search has no results of its own here; it sends
 * a sentence to the conversation and uses that sentence to know whether it is still being asked.
 */
import { html } from 'lit-html';
import { ask, askButton, isAsked } from '../../chat/ask';
import { busyButton } from '../../shell/kit/busy';
import { field, refuseAloud, tooLong } from '../../shell/kit/field';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { limitedDownloads } from './limited-downloads';
import { openingPanel } from './opening-panel';
import { technicianFiles } from './technician-files';

const QUERY_LENGTH = 160;

/** The repair trades of the catalogue, with the name of each specialty. */
const REPAIR_KEYS = {
  technician: 'techSpec_technician',
  mobileRepair: 'techSpec_mobileRepair',
  electronicsRepair: 'techSpec_electronicsRepair',
  washingRepair: 'techSpec_washingRepair',
  fridgeRepair: 'techSpec_fridgeRepair',
  gasRepair: 'techSpec_gasRepair',
  acRepair: 'techSpec_acRepair',
  carRepair: 'techSpec_carRepair',
} as const satisfies Record<string, TextKey>;
type RepairTrade = keyof typeof REPAIR_KEYS;

/**
 * Narrows the type for technicianTools, which looks the trade up without a fallback. Object.hasOwn
 * keeps out inherited names: 'toString' is no trade, though REPAIR_KEYS has it by inheritance.
 */
export function isRepairTrade(matched: string | null): matched is RepairTrade {
  return matched !== null && Object.hasOwn(REPAIR_KEYS, matched);
}

/** A technician's way to ask about the trade, and the tools: files, the web, and downloads. */
export function technicianTools(trade: RepairTrade, profession = '') {
  const specialty = t(REPAIR_KEYS[trade]);
  return html`
    <p class="note">${ownSentence(t('techProfLine', { profession, specialty }))}</p>
    ${askButton(t('techAskProf'), `${specialty}: ${profession}`, 'techAskProf')}
    ${tools.button()}${tools.panel(() => [technicianFiles.view(), webSearch(), limitedDownloads.view()])}`;
}

/**
 * The two loads run side by side, and neither waits for or stops the other.
 */
const tools = openingPanel('techTitle', () => {
  void technicianFiles.load();
  void limitedDownloads.load();
});

/**
 * The whole sentence last sent, not just the query, because isAsked is given the same text that
 * ask got.
 */
let search = '';

/** Reads anew what stands open. */
export const reloadTechnicianTools = tools.load;

/** The answer comes in the conversation. */
function webSearch() {
  const submit = (event: SubmitEvent) => {
    event.preventDefault();
    // Trimming first makes a query of spaces count as empty.
    const query = String(new FormData(event.currentTarget as HTMLFormElement).get('query')).trim();
    // Holds the key of the complaint, or something falsy when the query may go: an empty query has
    // its own text, and the length is measured against 160.
    const wrong = query ? tooLong(query, QUERY_LENGTH) : 'techWebSearchEmpty';
    if (wrong) refuseAloud('techWebQuery', wrong, redrawScreen);
    // A refused query leaves search untouched, and a second submit while the last sentence is
    // being asked is dropped.
    if (wrong || isAsked(search)) return;
    // Set before asking, so that the button's isRunning looks for the new sentence.
    search = `ابحث بالإنترنت عن ${query}`;
    void ask(search);
  };
  return html`<form class="form" @submit=${submit}>
    ${field({ id: 'techWebQuery', name: 'query', label: t('techWebSearch'), placeholder: t('techWebSearchPh') })}
    ${busyButton({ isRunning: () => isAsked(search) }, { id: 'techWebSearchBtn', label: t('techWebSearchBtn'), busyLabel: t('techWebSearchBtn') })}
  </form>`;
}
