import { account } from './account';
import { activity } from './activity';
import { approvals } from './approvals';
import { assets } from './assets';
import { assistant } from './assistant';
import { attendance } from './attendance';
import { automations } from './automations';
import { buttons } from './buttons';
import { connections } from './connections';
import { dailyLife } from './daily-life';
import { designs } from './designs';
import { device } from './device';
import { experts } from './experts';
import { files } from './files';
import { goals } from './goals';
import { household } from './household';
import { mail } from './mail';
import { marketPrices } from './market-prices';
import { memory } from './memory';
import { modes } from './modes';
import { news } from './news';
import { notebooks } from './notebooks';
import { play } from './play';
import { profession } from './profession';
import { queue } from './queue';
import { quiet } from './quiet';
import { savings } from './savings';
import { shop } from './shop';
import { suggestions } from './suggestions';
import { tasks } from './tasks';
import { travel } from './travel';

/**
 * The platform's operations, one request each. Each row resolves with the reply, or null when it is empty, and rejects
 * when the platform refuses. A family stands in a file of its own, with the types of what it reads and sends.
 */
export const endpoints = {
  ...account,
  ...activity,
  ...approvals,
  ...assets,
  ...assistant,
  ...attendance,
  ...automations,
  ...buttons,
  ...connections,
  ...dailyLife,
  ...designs,
  ...device,
  ...experts,
  ...files,
  ...goals,
  ...household,
  ...mail,
  ...marketPrices,
  ...memory,
  ...modes,
  ...news,
  ...notebooks,
  ...play,
  ...profession,
  ...queue,
  ...quiet,
  ...savings,
  ...shop,
  ...suggestions,
  ...tasks,
  ...travel,
};
