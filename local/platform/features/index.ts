import type { MeResponse } from '../../../src/platform/session';
import type { Feature } from '../feature';
import { createSwitches } from '../switches';
import { aboutFeatures } from './about';
import { accountViewFeatures } from './account-views';
import { activityFeatures } from './activity';
import { approvalFeatures } from './approvals';
import { assetFeatures } from './assets';
import { attendanceFeatures } from './attendance';
import { attendanceReportFeatures } from './attendance-reports';
import { automationFeatures } from './automations';
import { buttonFeatures } from './buttons';
import { connectionFeatures } from './connections';
import { dailyLifeFeatures } from './daily-life';
import { decisionFeatures } from './decisions';
import { designFeatures } from './designs';
import { deviceFeatures } from './device';
import { downloadFeatures } from './downloads';
import { expertFeatures } from './experts';
import { goalFeatures } from './goals';
import { googleFeatures } from './google';
import { historyFeatures } from './history';
import { householdFeatures } from './household';
import { householdBudgetFeatures } from './household-budget';
import { kidsFeatures } from './kids';
import { mailFeatures } from './mailbox';
import { marketPriceFeatures } from './market-prices';
import { memoryFeatures } from './memory';
import { modelProviderFeatures } from './model-providers';
import { modeFeatures } from './modes';
import { newsFeatures } from './news';
import { notebookFeatures } from './notebooks';
import { outfitFeatures } from './outfit';
import { playFeatures } from './play';
import { professionFeatures } from './profession';
import { profileFeatures } from './profile';
import { quietFeatures } from './quiet';
import { queueFeatures } from './request-queue';
import { savingsFeatures } from './savings';
import { shopFeatures } from './shop';
import { skillFeatures } from './skills';
import { socialLinkFeatures } from './social-links';
import { suggestionFeatures } from './suggestions';
import { taskFeatures } from './tasks';
import { travelFeatures } from './travel';
import { visibilityFeatures } from './visibility';

/**
 * What the platform keeps and computes for its accounts, one file for each family. `ai` is how its language model is set
 * up; the switches say what it knows of the world outside.
 */
export const features = (
  ai: MeResponse['ai'],
  { isWeatherKnown, documentedHosts, agentBrowser } = createSwitches(),
): Feature[] => [
  ...aboutFeatures,
  ...accountViewFeatures,
  ...activityFeatures(agentBrowser),
  ...approvalFeatures,
  ...assetFeatures,
  ...attendanceReportFeatures,
  ...attendanceFeatures,
  ...automationFeatures,
  ...buttonFeatures,
  ...connectionFeatures,
  ...dailyLifeFeatures,
  ...decisionFeatures,
  ...designFeatures,
  ...deviceFeatures,
  ...downloadFeatures(documentedHosts),
  ...expertFeatures,
  ...goalFeatures,
  ...googleFeatures,
  ...historyFeatures,
  ...householdBudgetFeatures,
  ...householdFeatures,
  ...kidsFeatures,
  ...mailFeatures,
  ...marketPriceFeatures,
  ...memoryFeatures,
  ...modelProviderFeatures(ai),
  ...modeFeatures,
  ...newsFeatures,
  ...notebookFeatures,
  ...outfitFeatures(isWeatherKnown),
  ...playFeatures,
  ...professionFeatures,
  ...profileFeatures(ai),
  ...quietFeatures,
  ...queueFeatures,
  ...savingsFeatures,
  ...shopFeatures,
  ...skillFeatures,
  ...socialLinkFeatures,
  ...suggestionFeatures,
  ...taskFeatures,
  ...travelFeatures,
  ...visibilityFeatures,
];
