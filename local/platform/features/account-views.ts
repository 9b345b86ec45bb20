import type { ControlledRequest, ControlViewReply, HowIWorkReply } from '../../../src/platform/endpoints/account';
import { type Feature, get } from '../feature';
import { type Approval, approvalPreferences, deskOf, named, neverAutomatic, sorted } from './approvals';
import { automations, titleOf } from './automations';
import { professionOf } from './profile';

const REQUESTS_SHOWN = 5;

/** What the account holds, what the assistant may do on it, and how its user works. */
export const accountViewFeatures: Feature[] = [
  get<{ export: unknown }>('/api/vorla/my-data', ({ account: { name, email, role }, everything }) => ({
    export: { account: { name, email, role }, ...everything() },
  })),
  get<ControlViewReply>('/api/vorla/control-view', (asked) => {
    const { my, account } = asked;
    const { pending, decided } = sorted(deskOf(asked));
    const { provider } = account;
    return {
      canWrite: !account.readOnly,
      canApprove: !account.readOnly,
      approvals: {
        counts: { pending: pending.length },
        pending: pending.map(controlled),
        recent: decided.slice(0, REQUESTS_SHOWN).map(controlled),
      },
      linkedAccounts: provider ? [{ provider, email: account.email, name: account.name, isPrimary: true }] : [],
      autoPrefs: named(asked, my(approvalPreferences).always),
      neverAuto: named(asked, neverAutomatic),
    };
  }),
  get<HowIWorkReply>('/api/vorla/how-i-work', (asked) => {
    const profession = professionOf(asked);
    const daily = asked.mine(automations).all();
    const memoryCount = asked.shared.all('memory').length;
    const total = asked.shared.all('message').length;
    return {
      hasData: Boolean(profession || daily.length || memoryCount || total),
      profession,
      automations: daily.map((one) => ({ label: titleOf(asked, one), action: one.action, time: one.time })),
      memoryCount,
      chats: { total },
    };
  }),
];

function controlled({ title, action, status }: Approval): ControlledRequest {
  const shown = { executing: 'approved', cancelled: 'rejected' } as const;
  return { title, action, status: status === 'executing' || status === 'cancelled' ? shown[status] : status };
}
