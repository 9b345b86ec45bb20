import type { AssistantReply } from '../../../src/platform/chat-turn';
import type { ApprovalRequest } from '../features/approvals';
import type { ExpertTask } from '../features/experts';
import type { Receipt } from './told';

export type Reply = Omit<AssistantReply, 'available' | 'receipts'> & { receipts?: Receipt[] };

/** What the assistant's rules give for one command. */
export interface Answer {
  /** The stages on the way to the reply; one "thinking" when left out. */
  stages?: ChatStage[];
  /** Without a reply the turn ends unanswered. */
  reply?: Reply;
  /** Makes the reply while the turn runs, where that takes its time. */
  compose?: () => Promise<Reply>;
  /** What the assistant would do once the user allows it. */
  asks?: ApprovalRequest[];
  /** What it would hand to an expert, once the user allows it. */
  appoints?: ExpertTask[];
  /** Ends the turn with this failure. */
  error?: string;
  /** Refuses the request itself with this status; no turn runs. */
  status?: number;
}

export type ChatStage = string | { stage?: string; status?: string; label?: string };
