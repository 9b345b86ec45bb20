/*
 * Gathers the centre's operations in one object and puts it on `window` as soon as the module is
 * loaded, so importing it is enough to publish it.
 */
import { renderCentre } from './centre';
import { getLog, logError } from './check-log';
import { testConnection } from './connection-test';
import { disconnect } from './disconnect';
import { live, refresh } from './live-state';
import { serviceState } from './service-state';
import { type IntegrationService, SERVICES } from './services';
import { saveTelegramConnection, startTelegramConnect } from './telegram';
import { showList } from './view';

/** The integrations centre as the shell, the host app and tools reach it. */
export const published = {
  SERVICES,
  refresh,
  // Bound to the live state, so callers pass only the service.
  serviceState: (service: IntegrationService) => serviceState(service, live),
  testConnection,
  disconnect,
  startTelegramConnect,
  saveTelegramConnection,
  renderCentre,
  showList,
  // Hands out the shared object itself; its getters give the current values even to callers who
  // keep it.
  getState: () => live,
  getLog,
  logError,
};

window.BexaroIntegrations = published;
