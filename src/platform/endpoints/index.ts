import { account } from './account';
import { activity } from './activity';
import { approvals } from './approvals';
import { assistant } from './assistant';
import { automations } from './automations';
import { buttons } from './buttons';
import { connections } from './connections';
import { device } from './device';
import { experts } from './experts';
import { files } from './files';

/**
 * The platform's operations, one request each. Each row resolves with the reply, or null when it is empty, and rejects
 * when the platform refuses; a `Slow` write may take the platform as long as a read. A family stands in a file of its
 * own, with the types of what it reads and sends.
 */
export const endpoints = {
  ...account,
  ...activity,
  ...approvals,
  ...assistant,
  ...automations,
  ...buttons,
  ...connections,
  ...device,
  ...experts,
  ...files,
};
