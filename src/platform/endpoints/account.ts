import type { Label, TextDialectId } from '../../store/app-state';
import { type AnyRecord, parseJson } from '../../util/record';
import { asText, isText, textOf } from '../../util/text';
import { patch, read } from '../request';
import { type AccountProfile, me } from '../session';
import type { ApprovalPref } from './approvals';

/** The account itself: its profile, and what the platform knows and does about it. */
export const account = {
  saveProfile: (changes: ProfilePatch) => patch<AccountProfile>('/api/auth/profile', changes),
  saveProfession: (profession: string) => patch('/api/auth/profile', { profession: asText(profession) }),
  saveWorkspaces: (workspaces: Label[]) =>
    patch('/api/auth/profile', { workspaces: Array.isArray(workspaces) ? workspaces : [] }),
  saveWipeProtection: (enabled: boolean) => patch('/api/auth/profile', { wipeProtection: enabled === true }),
  saveDialect: (dialect: TextDialectId) => patch('/api/vorla/me/dialect', { dialect: asText(dialect) }),

  fetchDialect: async () => {
    const dialect = (await me())?.user?.dialect;
    return isText(dialect) ? dialect : null;
  },
  fetchWorkspaces: async (): Promise<Label[]> => {
    const workspaces = (await me())?.user?.workspaces;
    const list = Array.isArray(workspaces) ? workspaces : parseJson(textOf(workspaces));
    return Array.isArray(list) ? list : [];
  },

  fetchMyData: () => read<{ export?: AnyRecord }>('/api/vorla/my-data'),
  fetchControlView: () => read<ControlViewReply>('/api/vorla/control-view'),
  fetchHowIWork: () => read<HowIWorkReply>('/api/vorla/how-i-work'),
};

/** The fields that change; null clears one. */
export type ProfilePatch = { [Field in keyof AccountProfile]?: AccountProfile[Field] | null };

/** What the assistant may do on the account, and where the user's consent stands. */
export interface ControlViewReply {
  ok: boolean;
  canWrite: boolean;
  canApprove: boolean;
  approvals: {
    counts: { pending: number };
    pending: ControlledRequest[];
    recent: ControlledRequest[];
  };
  linkedAccounts: {
    provider: 'google' | 'facebook' | 'github';
    email: string;
    name: string;
    isPrimary: boolean;
  }[];
  autoPrefs: ApprovalPref[];
  neverAuto: ApprovalPref[];
}

export interface ControlledRequest {
  title: string;
  action: string;
  status: 'pending' | 'approved' | 'rejected' | 'expired' | 'executed' | 'failed';
}

/** How the user works, told from the account's own records. */
export interface HowIWorkReply {
  ok: boolean;
  /** False when the account holds too little to tell. */
  hasData: boolean;
  profession: string;
  automations: { label: string; action: string; time: string }[];
  memoryCount: number;
  chats: { total: number };
}
