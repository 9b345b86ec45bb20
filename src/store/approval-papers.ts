import { uid } from '../util/id';
import { pushFront } from '../util/list';
import { isRecord } from '../util/record';
import { asText } from '../util/text';
import { todayNum } from '../util/time';
import type { ApprovalPaper } from './app-state';
import { noteAudit } from './audit';
import { state } from './live-state';
import { owned, ownRecords } from './owner';
import { save } from './persistence';

/** Files a paper that asks for the user's word, first on the approvals desk. */
export function newDecision(paper: unknown): ApprovalPaper {
  const filed: ApprovalPaper = owned({
    id: uid(),
    ...wordingOf(paper),
    status: 'pending',
    createdAt: todayNum(),
    decidedAt: '',
    edited: false,
  });
  pushFront(state.decisions, filed);
  noteAudit('ورقة موافقة جديدة', filed.title);
  save();
  return filed;
}

/** The papers that wait for the user's word. */
export function pendingPapers(): ApprovalPaper[] {
  return ownRecords(state.decisions).filter(({ status }) => status === 'pending');
}

/** Writes the user's word on a paper; a note of an earlier decision stays until another one replaces it. */
export function decide(id: unknown, status: unknown, note?: unknown): ApprovalPaper | null {
  const decision = { status: asText(status), decidedAt: todayNum(), ...(note ? { decisionNote: asText(note) } : {}) };
  return changePaper(id, decision, status === 'approved' ? 'وافق على ورقة' : 'رفض ورقة');
}

/** New wording asks for the user's word anew. */
export function editDecision(id: unknown, paper: unknown): ApprovalPaper | null {
  return changePaper(id, { ...wordingOf(paper), status: 'pending', edited: true, decidedAt: '' }, 'عدّل ورقة موافقة');
}

function changePaper(id: unknown, change: Partial<ApprovalPaper>, action: string): ApprovalPaper | null {
  const paper = state.decisions.find((filed) => filed.id === id);
  if (!paper) return null;
  Object.assign(paper, change);
  noteAudit(action, paper.title);
  save();
  return paper;
}

function wordingOf(paper: unknown): Pick<ApprovalPaper, 'title' | 'what' | 'why' | 'risk'> {
  const { title, what, why, risk } = isRecord(paper) ? paper : {};
  return { title: asText(title), what: asText(what), why: asText(why), risk: asText(risk) };
}
