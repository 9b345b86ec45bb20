import { html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { askChips } from '../../chat/ask';
import type { ProfessionStudy, StudyProgress } from '../../platform/endpoints/profession';
import type { BilingualText } from '../../platform/endpoints/records';
import { act, KnownFailure } from '../../shell/kit/account/act';
import { remoteSource, soundReply } from '../../shell/kit/account/remote-source';
import { anewFor } from '../../shell/kit/anew-for';
import { bilingual } from '../../shell/kit/bilingual';
import { busy } from '../../shell/kit/busy';
import { cardSection } from '../../shell/kit/card-section';
import { field, refuseAloud, tooLong } from '../../shell/kit/field';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { answerView } from '../../shell/kit/remote-view';
import { emptyNote, listRow, rowList } from '../../shell/kit/rows';
import { redrawScreen } from '../../shell/screens';
import { state } from '../../store/live-state';
import { isGuest } from '../../store/roles';
import { isRecord, recordsOf } from '../../util/record';
import { hairdresserTools, reloadHairdresserTools } from './hairdresser-tools';
import { isRepairTrade, reloadTechnicianTools, technicianTools } from './technician-tools';

const ITEM_LENGTH = 200;
const NOTES_LENGTH = 500;

const source = remoteSource(() => soundReply(window.BexaroPlatform?.fetchProfessionStudy()), redrawScreen);
const prompts = remoteSource(() => window.BexaroPlatform?.fetchProfessionActions(), redrawScreen);
const task = busy(redrawScreen);
/** The draft as it was last saved here; the reply holds it as it was before. */
let saved: { of: ProfessionStudy; draft: string } | undefined;

/** What the platform has put together about the user's profession, and how far they have come with it. */
export const professionStudy = {
  async load(): Promise<void> {
    if (!hasProfession()) return;
    reloadHairdresserTools();
    reloadTechnicianTools();
    if ((await source.load()) && source.reply?.status === 'catalog') await prompts.load();
  },
  view: () => cardSection({ title: 'studyTitle' }, html`<div id="professionStudyBox" class="stack">${content()}</div>`),
};

function hasProfession(): boolean {
  return !isGuest() && state.profession.trim() !== '';
}

function content() {
  if (!hasProfession()) return emptyNote(t('studyNoProfession'));
  // The account may have told the profession only after the room was opened.
  if (source.isNew) void professionStudy.load();
  const { reply, told, redraw } = source;
  return answerView(
    { reply, told, load: professionStudy.load, redraw },
    { failed: 'studyLoadFailed', loading: 'accountLoading' },
    study,
  );
}

function study(reply: ProfessionStudy) {
  const items = recordsOf(reply.items).filter(bilingual);
  const isDraft = reply.status === 'draft';
  return html`
    ${statusNote(reply)}
    ${isDraft || reply.status === 'reviewed' ? draftForm(reply, items) : rowList(items, (item) => listRow({ title: bilingual(item) }))}
    ${reply.matched === 'hairdresser' ? hairdresserTools(items) : nothing}
    ${isRepairTrade(reply.matched) ? technicianTools(reply.matched, reply.profession) : nothing}
    ${learningPath(reply, items)}
    ${reply.status === 'catalog' ? askChips(recordsOf(prompts.reply?.prompts).map(bilingual)) : nothing}
    ${isDraft ? html`<button id="studyReviewBtn" class=${look('btn wide')} aria-disabled=${String(task.isRunning())} @click=${() => review(reply)}>${t('studyReviewBtn')}</button>` : nothing}`;
}

function look(classes: string): string {
  return task.isRunning() ? `${classes} is-disabled` : classes;
}

function statusNote({ status }: ProfessionStudy) {
  if (status === 'draft') return html`<p class="note"><b>${t('studyDraftTag')}</b><br>${t('studyDraftNote')}</p>`;
  return html`<p class="note">${t(status === 'reviewed' ? 'studyReviewedNote' : 'studyCatalogNote')}</p>`;
}

function draftForm(reply: ProfessionStudy, items: BilingualText[]) {
  const submit = (event: Event) => {
    event.preventDefault();
    if (isDraftTooLong()) return;
    void act(task, {
      send: () => saveDraft(reply),
      done: 'studySaved',
      failed: 'studySaveFailed',
      after: takeCorrected,
      onAccount: {
        read: professionStudy.load,
        wasMade: () => source.reply !== undefined && isSaved(source.reply),
      },
    });
  };
  const form = html`<form id="studyDraft" class="form" @submit=${submit}>
    <div class="field">${repeat(
      items,
      ({ id }) => id,
      (item) =>
        field({ id: `studyItem${item.id}`, name: 'item', label: bilingual(item), quiet: true, start: bilingual(item) }),
    )}</div>
    ${field({
      id: 'studyNotes',
      name: 'notes',
      label: t('studyTitle'),
      type: 'long',
      placeholder: t('studyNotesPh'),
      start: reply.notes ?? '',
    })}
    <button id="studySave" class=${look('btn main wide')} aria-disabled=${String(task.isRunning())}>${t('studySave')}</button>
  </form>`;
  // What was typed for one profession is none of the next.
  return anewFor(reply.profession, form);
}

/** What the platform has put there is taken at any length. */
function isDraftTooLong(): boolean {
  const inputs = document.querySelectorAll<HTMLInputElement>('#studyDraft [name]');
  for (const { id, name, value, defaultValue } of inputs) {
    const wrong = value !== defaultValue && tooLong(value, name === 'notes' ? NOTES_LENGTH : ITEM_LENGTH);
    if (!wrong) continue;
    refuseAloud(id, wrong, redrawScreen);
    return true;
  }
  return false;
}

/** What stands in the fields; an emptied item leaves the draft. */
function typedDraft() {
  const form = new FormData(document.getElementById('studyDraft') as HTMLFormElement);
  const items = form.getAll('item').map((text) => String(text).trim());
  return { notes: String(form.get('notes') ?? ''), items: items.filter(Boolean) };
}

async function saveDraft(of: ProfessionStudy): Promise<void> {
  const draft = typedDraft();
  const request = window.BexaroPlatform?.saveProfessionStudy(draft);
  if (!request) throw new KnownFailure('studySaveFailed');
  await request;
  saved = { of, draft: JSON.stringify(draft) };
}

/** Corrected items are new ones to the account, which the learning path ticks off. Who types on keeps the old ones. */
async function takeCorrected(): Promise<void> {
  const reply = await soundReply(window.BexaroPlatform?.fetchProfessionStudy()).catch(() => null);
  const isLeft = !document.getElementById('studyDraft');
  if (reply && (isLeft || JSON.stringify(typedDraft()) === saved?.draft)) source.take(reply);
}

function isSaved(reply: ProfessionStudy): boolean {
  const items = recordsOf(reply.items).map((item) => bilingual(item).trim());
  const before = { notes: reply.notes ?? '', items: items.filter(Boolean) };
  return JSON.stringify(typedDraft()) === (saved?.of === reply ? saved.draft : JSON.stringify(before));
}

/** Only what the account has can count as reviewed, so corrections go there first. */
function review(reply: ProfessionStudy): void {
  if (isDraftTooLong()) return;
  void act(task, {
    send: async () => {
      if (!isSaved(reply)) {
        await saveDraft(reply).catch(() => {
          throw new KnownFailure('studySaveFailed');
        });
      }
      return window.BexaroPlatform?.reviewProfessionStudy();
    },
    done: 'studyReviewed',
    failed: 'studyReviewFailed',
    after: professionStudy.load,
    onAccount: { read: professionStudy.load, wasMade: () => source.reply?.status === 'reviewed' },
  });
}

function learningPath(reply: ProfessionStudy, items: BilingualText[]) {
  const progress = progressOf(reply);
  const { doneCount: n, total } = progress;
  const tick = (item: BilingualText, done: boolean) =>
    act(task, {
      key: item.id,
      send: async () => {
        const next = await soundReply(window.BexaroPlatform?.setStudyProgress(item.id, done));
        if (!next) throw new KnownFailure('studyProgressFailed');
        reply.progress = { done: next.done ?? [], doneCount: next.doneCount ?? 0, total: next.total ?? total };
      },
      done: 'studyProgressSaved',
      failed: 'studyProgressFailed',
      onAccount: {
        read: professionStudy.load,
        wasMade: () => source.reply !== undefined && progressOf(source.reply).done.includes(item.id) === done,
      },
    });
  return html`<h3>${t('studyLearnTitle')}</h3>
    <p id="studyProgress" class="meta">${t('studyLearnProgress', { n, total })}</p>
    <div class="chips">${items.map((item) => {
      const isDone = progress.done.includes(item.id);
      return html`<button
        class="chip ${task.isRunning(item.id) ? 'is-disabled' : ''}"
        aria-pressed=${String(isDone)}
        @click=${() => tick(item, !isDone)}
      >${icon(isDone ? 'done' : 'open')}${mixedText(bilingual(item))}</button>`;
    })}</div>`;
}

function progressOf({ progress, items }: ProfessionStudy): StudyProgress {
  return isRecord(progress)
    ? { ...progress, done: progress.done ?? [] }
    : { done: [], doneCount: 0, total: recordsOf(items).length };
}
