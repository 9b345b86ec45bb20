/*
 * Draws the card that empties the device and runs the wipe behind it. A tap goes through the gate,
 * then a confirmation that lists what will go, then the wipe of the state and of the library's
 * files, and ends in a fresh start. A no at either question leaves everything as it was.
 */
import { html, nothing, type TemplateResult } from 'lit-html';
import type { AppState } from '../../store/app-state';
import { libraryWipe } from '../../store/file-library';
import { state } from '../../store/live-state';
import { isGuest } from '../../store/roles';
import { wipeAll } from '../../store/wipes';
import { busy } from '../kit/busy';
import { confirmDialog } from '../kit/dialogs';
import { t } from '../kit/language';
import { pairs } from '../kit/pairs';
import { redrawScreen } from '../screens';
import { startAnew } from '../start-anew';
import type { TextKey } from '../strings';
import { changeProtection, requestWipeGate, wipePinCurrentMethod } from './wipe-gate';

/** What the user is told about before it goes. */
const COUNTED: [list: keyof AppState, label: TextKey][] = [
  ['conversations', 'chatsCount'],
  ['decisions', 'decisionsLog'],
  ['notebooks', 'notebooksCount'],
  ['tasks', 'myTasks'],
  ['appointments', 'appointments'],
  ['memory', 'memoryRoom'],
];

/**
 * Made once for the module, since wipeCard runs anew at each redraw and must meet the same two
 * runners.
 */
const changingPin = busy(redrawScreen);
const wiping = busy(redrawScreen);

/** Empties the device, behind the gate and one more question. */
export function wipeCard(): TemplateResult {
  const method = wipePinCurrentMethod();
  return html`<section class="card">
    <h2 class="room-sec">${t('wipeAll')}</h2>
    <p>${t('wipeAllSub')}</p>
    ${isGuest() ? nothing : html`<p>${t('wipeAllReturns')}</p>`}
    <p id="wipeMethod" class="meta">${method ? t('wipeGateMethodCurrent', { method }) : t('wipeGateMethodNone')}</p>
    <button id="wipePinChange" class="btn wide" @click=${() => changingPin.run(changeProtection)}>${t('wipePinChange')}</button>
    <button id="wipeAll" class="btn danger wide" @click=${() => wiping.run(wipeDevice)}>${t('wipeAll')}</button>
  </section>`;
}

async function wipeDevice(): Promise<void> {
  // Whole lists are counted, so conversations in the trash are included. The cast hides the
  // field's type: a name in COUNTED that is no list would show a wrong number or "undefined".
  const counts = COUNTED.map(([name, label]) => ({
    label: t(label),
    value: String((state[name] as unknown[]).length),
  }));
  // The gate has already told the user why not.
  if (!(await requestWipeGate())) return;
  // The session outlives the wipe, and brings back what the account has.
  const question = html`${t('wipeConfirm')} ${pairs(counts)} ${t(isGuest() ? 'wipeConfirmForGood' : 'wipeConfirmReturns')}`;
  if (!(await confirmDialog(t('wipeAll'), question, t('wipeAll'), 'danger'))) return;
  wipeAll();
  // Files that stay behind don't undo the wipe of the state; they only change the closing text to
  // wipedButFiles.
  const filesGone = await libraryWipe();
  startAnew('home', filesGone ? 'wiped' : 'wipedButFiles');
}
