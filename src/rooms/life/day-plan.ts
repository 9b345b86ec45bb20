import { html, nothing } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import type { DayGatherResult } from '../../platform/endpoints/daily-life';
import { act, KnownFailure } from '../../shell/kit/account/act';
import { asWhole, isOfOpenPlace, noteRead } from '../../shell/kit/account/opening-reads';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { triedAgain } from '../../shell/kit/account/tried-again';
import { arrangedRows } from '../../shell/kit/arranged-rows';
import type { Left } from '../../shell/kit/arrangement';
import { busy } from '../../shell/kit/busy';
import { cardSection } from '../../shell/kit/card-section';
import { takeDraft, textAdder } from '../../shell/kit/draft-texts';
import { folding } from '../../shell/kit/folding';
import { t } from '../../shell/kit/language';
import { leftTyped } from '../../shell/kit/left-typed';
import { lookUp } from '../../shell/kit/look-up';
import { failureNote, loadingSign } from '../../shell/kit/remote-view';
import { dashed } from '../../shell/kit/row-texts';
import { deleteButton, listRow, rowList } from '../../shell/kit/rows';
import { redrawScreen } from '../../shell/screens';
import { accountMark } from '../../store/account';
import { keepTyped } from '../../store/kept-typed';
import { takeOut } from '../../util/list';
import { recordsOf } from '../../util/record';
import { textsOf } from '../../util/text';
import { ammanDay } from '../../util/time';
import { calendarRows } from './calendar-rows';
import { morningReminder } from './morning-reminder';

interface Item {
  text: string;
  /** The account doesn't have it yet, so no list that arrives may drop it. */
  isNew: boolean;
}

let items: Item[] = [];
/** The account's list as it was read or saved last, in its order. */
let known: Item[] = [];
/** What was taken out of it since the last save: a list that arrives must not bring it back. */
let removed: Item[] = [];
let saved: Promise<unknown> = Promise.resolve();
const saving = busy(redrawScreen);
/** A day may hold the same pill twice. */
const rows = arrangedRows<Item>(redrawScreen, { keyOf: (item) => item });
const leavesWith = keepTyped(
  'dayPlan',
  () => (items.some(({ isNew }) => isNew) ? items.filter(({ isNew }) => isNew) : undefined),
  (left = []) => {
    items = left;
    known = [];
    removed = [];
  },
);

const source = remoteSource(async () => {
  const day = ammanDay();
  const reply = await window.BexaroPlatform?.fetchDayPlan(day);
  return reply ? { day, texts: textsOf(reply.plan?.items) } : null;
}, redrawScreen);

const gathered = remoteSource(async () => {
  const reply = await window.BexaroPlatform?.gatherDayPlan(ammanDay());
  return reply?.gmail && reply.calendar ? reply : null;
}, redrawScreen);

/** Today's plan: written on the device, and saved as a whole. */
export const dayPlan = {
  load() {
    gathered.forget();
    void load();
  },
  view: () =>
    cardSection({ title: 'dayPlanTitle', sub: 'dayPlanSub' }, [
      html`<div id="dayPlanItemsList">
        ${listNote()}${rows.view(items, itemRow)}
      </div>`,
      writingView(),
      lookUp({ button: 'dayPlanGatherBtn', source: gathered, result: gatheredRows, failed: 'dayPlanGatherFailed' }),
      reminder.view(),
    ]),
};

const reminder = morningReminder({
  button: 'dayPlanMorningBtn',
  note: 'dayPlanMorningNote',
  saved: 'dayPlanMorningSaved',
  failed: 'dayPlanMorningFailed',
});

/** The item that was not added yet. */
const draft = leftTyped('dayPlanItem');
const writing = folding({ id: 'dayPlanForm', opener: 'dayPlanOpen', redraw: redrawScreen });

/** The way to save stands there as long as something may be waiting for it. */
function writingView() {
  const isFolded = writing.isFolded(draft.text('dayPlanItemText') !== '');
  const isSaved = removed.every(({ isNew }) => isNew) && !items.some(({ isNew }) => isNew);
  return html`${isFolded ? writing.button() : nothing}
    <form id="dayPlanForm" ?hidden=${isFolded} @input=${draft.note} ${ref(writing.watch)} ${ref(draft.hold)}>
      ${textAdder({
        id: 'dayPlanItem',
        label: 'dayPlanItemsPh',
        addLabel: 'dayPlanAddItemBtn',
        add,
      })}
    </form>
    <button
      type="button"
      id="dayPlanSaveBtn"
      class="btn main primary ${saving.isRunning() ? 'is-disabled' : ''}"
      aria-disabled=${String(saving.isRunning())}
      ?hidden=${isFolded && isSaved}
      @click=${save}
    >${t('dayPlanSaveBtn')}</button>`;
}

/** A list that was read during a save may be the one before it. */
function load(): Promise<boolean> {
  noteRead(load);
  return asWhole(() => (saving.isRunning() ? saved.then(read) : read()));
}

const settle = triedAgain(() => isOfOpenPlace(load) && load());

/** Brings the account's list, and after it what was added here and not saved yet. */
async function read(): Promise<boolean> {
  const before = source.reply?.day;
  const isWhole = await source.load();
  settle(isWhole);
  const { day, texts } = source.reply ?? {};
  if (!isWhole || !texts) return false;
  // Yesterday's items stay there.
  if (day !== before) removed = [];
  // What was not known may have been added here, and its answer got lost.
  const here = [...known, ...items.filter(({ isNew }) => isNew)];
  known = texts.map((text) => {
    const item = here.find((item) => item.text === text);
    takeOut(here, item);
    return Object.assign(item ?? { text }, { isNew: false });
  });
  change([...known.filter((item) => !removed.includes(item)), ...here.filter(({ isNew }) => isNew)]);
  return true;
}

function add(text: string): void {
  draft.drop();
  change([...items, { text, isNew: true }]);
}

function itemRow(item: Item, left?: Left) {
  return listRow({ title: item.text, controls: deleteButton(item.text, () => remove(item)), left });
}

function remove(item: Item): void {
  rows.mayLeave(item, 'deleted');
  removed.push(item);
  change(items.filter((other) => other !== item));
}

function change(next: Item[]): void {
  items = next;
  redrawScreen();
}

function save(): void {
  if (saving.isRunning()) return;
  takeDraft('dayPlanItem').forEach(add);
  let sent: Item[] = [];
  let taken = 0;
  saved = act(saving, {
    send: async () => {
      const day = await dayOfList();
      sent = items;
      taken = removed.length;
      return window.BexaroPlatform?.saveDayPlan({ day, items: sent.map(({ text }) => text) });
    },
    done: 'dayPlanSaved',
    failed: 'dayPlanSaveFailed',
    after: () => {
      for (const item of sent) item.isNew = false;
      known = sent;
      removed = removed.slice(taken);
    },
    onAccount: {
      read,
      wasMade: () => JSON.stringify(source.reply?.texts) === JSON.stringify(sent.map(({ text }) => text)),
    },
  });
  leavesWith(saved);
}

/** Today, once its list has been read: saving replaces that, and another phone may just have added to it. */
async function dayOfList(): Promise<string> {
  const sameAccount = accountMark();
  if (!(await read()) || !sameAccount() || !source.reply) throw new KnownFailure('dayPlanSaveFailed');
  return source.reply.day;
}

function listNote() {
  if (source.told) return failureNote(t('dayPlanLoadFailed'), { ...source, load });
  if (items.length) return nothing;
  return source.reply ? html`<p class="meta sub">${t('dayPlanEmpty')}</p>` : loadingSign();
}

function gatheredRows({ gmail, calendar, tasks }: DayGatherResult) {
  return html`
    ${
      gmail.connected === false
        ? html`<p>${t('dayPlanGmailOff')}</p>`
        : rowList(recordsOf(gmail.items) as typeof gmail.items, ({ title, meta, needsReply }) =>
            listRow({
              title: title ?? '',
              details: dashed(meta, needsReply && t('dayPlanNeedsReply')),
            }),
          )
    }
    ${calendarRows(calendar)}
    ${rowList(textsOf(tasks), (title) => listRow({ title }))}`;
}
