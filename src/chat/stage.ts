import { t } from '../shell/kit/language';
import { onRedraw } from '../shell/redraw';
import { isRecord } from '../util/record';
import { isFilled, textOf } from '../util/text';

type StageKind = 'thinking' | 'executing' | 'done';

const DONE = ['done', 'complete', 'completed', 'finished'];
const THINKING = ['thinking', 'think', 'reasoning', 'planning'];
const CHAT_DONE_HIDE_MS = 4000;

let stage: { payload: unknown } | undefined;
let hiding: ReturnType<typeof setTimeout> | undefined;

/** Tells under the composer what the assistant is doing with the turn. */
export function setChatStage(payload: unknown): void {
  clearTimeout(hiding);
  stage = { payload };
  drawStage();
}

export function showChatDone(): void {
  setChatStage('done');
  hiding = setTimeout(hideChatNote, CHAT_DONE_HIDE_MS);
}

export function hideChatNote(): void {
  clearTimeout(hiding);
  stage = undefined;
  drawStage();
}

/** What the line says at the moment; empty while it says nothing. */
export function shownStage(): StageKind | '' {
  return stage ? normalizeChatStage(stage.payload).kind : '';
}

function drawStage(): void {
  const line = document.getElementById('engineNote');
  if (!line) return;
  line.hidden = !stage;
  if (!stage) return;
  const { kind, text } = normalizeChatStage(stage.payload);
  line.textContent = text;
  line.dataset.stage = kind;
}

onRedraw(drawStage);

/** The kind and the line of a stage: a code, or a record with a code and perhaps the platform's own label. */
export function normalizeChatStage(payload: unknown): { kind: StageKind; text: string } {
  const record = isRecord(payload) ? payload : {};
  const named = [record.stage, record.status, record.state, record.name].find(Boolean);
  const code = String(isFilled(payload) ? payload : (named ?? ''))
    .trim()
    .toLowerCase()
    .replace(/[\s-]+/g, '_');
  if (DONE.includes(code)) return { kind: 'done', text: t('chatDone') };
  if (THINKING.includes(code)) return { kind: 'thinking', text: t('chatThinking') };
  return { kind: 'executing', text: textOf(record.label).trim() || t('chatExecuting') };
}
