/*
 * Gathers what the skills modules offer in one object and hangs it on the window. Importing this
 * module is enough to do so. The entries are the very functions and tables of those modules, with
 * no checks or copies added here, so renaming one changes what callers on the page find.
 */
import { analyseRequest } from './analysis';
import { all, byKind, catalogMeta, kindsSummary, loadCatalog, search } from './catalog';
import {
  FACTORY_BASE,
  fetchFactoryProviders,
  fetchFactorySkill,
  fetchPendingCount,
  refreshTrackedRequests,
  requestCreation,
  requestFactoryInstall,
} from './factory';
import { describeFactoryError } from './factory-error';
import { FACTORY_STAGE_LABELS, SKILL_STATUS_LABELS, skillStatusLabel, stageLabel } from './factory-labels';
import { FORBIDDEN_KINDS, isForbidden } from './forbidden-kinds';
import { renderFoundry } from './foundry-card';
import {
  fetchLiveInstalled,
  installedCount,
  isLiveInstalled,
  liveFetched,
  liveStatus,
  requestInstall,
} from './live-skills';
import { buildSpec } from './request-document';
import { renderList } from './skills-list';
import { getFoundryRequest, listFoundryRequests, removeFoundryRequest } from './tracked-requests';

/** The skills as the chat, the host app and tools reach them. */
export const published = {
  FORBIDDEN_KINDS,
  loadCatalog,
  all,
  search,
  byKind,
  kindsSummary,
  fetchLiveInstalled,
  installedCount,
  isLiveInstalled,
  liveStatus,
  liveFetched,
  requestInstall,
  isForbidden,
  renderList,
  FACTORY_BASE,
  FACTORY_STAGE_LABELS,
  SKILL_STATUS_LABELS,
  stageLabel,
  skillStatusLabel,
  describeFactoryError,
  analyseRequest,
  buildSpec,
  requestCreation,
  fetchFactorySkill,
  fetchFactoryProviders,
  fetchPendingCount,
  requestFactoryInstall,
  listFoundryRequests,
  getFoundryRequest,
  removeFoundryRequest,
  refreshTrackedRequests,
  renderFoundry,
  // A getter, so the catalog is asked at each read. A plain property would keep what catalogMeta
  // gave when this module was loaded.
  get meta() {
    return catalogMeta();
  },
};

window.BexaroSkills = published;
