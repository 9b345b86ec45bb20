import type { MeResponse } from '../../../src/platform/session';
import type { Feature } from '../feature';
import { approvalFeatures } from './approvals';
import { automationFeatures } from './automations';
import { buttonFeatures } from './buttons';
import { decisionFeatures } from './decisions';
import { expertFeatures } from './experts';
import { historyFeatures } from './history';
import { profileFeatures } from './profile';
import { quietFeatures } from './quiet';

/** What the platform keeps and computes for its accounts, one file for each family of addresses. */
export const features = (ai: MeResponse['ai']): Feature[] => [
  ...approvalFeatures,
  ...automationFeatures,
  ...buttonFeatures,
  ...decisionFeatures,
  ...expertFeatures,
  ...historyFeatures,
  ...profileFeatures(ai),
  ...quietFeatures,
];
