/*
 * Ends a service's connection and then reads everything anew. The way to cut is settled first, so
 * a missing client, account or operation rejects before any request is sent and without a log
 * entry. A lost answer is resolved by comparing the state before with the state read afterwards.
 */
import { unlessGone } from '../../shell/kit/account/unless-gone';
import { t } from '../../shell/kit/language';
import { changed } from './change';
import { live, refresh, unavailable } from './live-state';
import { serviceState } from './service-state';
import type { IntegrationService } from './services';

/** Ends a connection on the platform. Rejects with what the user is to read. */
export async function disconnect(service: IntegrationService): Promise<{ ok: true }> {
  const cut = wayToCut(service);
  const before = serviceState(service, live);
  const isCut = () => {
    const { status, accountId } = serviceState(service, live);
    // Another account may take over: if 7 was cut and 8 now serves the service, it is still
    // connected, yet the cut was made. An unknown status does not count as proof.
    return status === 'not-connected' || (status === 'connected' && accountId !== before.accountId);
  };
  await changed(service.id, 'disconnect', unlessGone(cut()), isCut);
  await refresh();
  return { ok: true };
}

function wayToCut(service: IntegrationService): () => Promise<unknown> {
  const platform = window.BexaroPlatform;
  if (!platform) throw new Error('NO_PLATFORM');
  if (service.platform === 'google') {
    const { accountId } = serviceState(service, live);
    // Loose comparison catches null and undefined but lets an id of 0 through.
    if (accountId == null) throw new Error(t('intNoAccountToUnlink'));
    if (!platform.googleUnlink) throw new Error(unavailable('googleUnlink'));
    return () => platform.googleUnlink(accountId);
  }
  if (service.platform !== 'connections') throw new Error(t('intNoDisconnect'));
  if (!platform.removeConnection) throw new Error(unavailable('removeConnection'));
  return () => platform.removeConnection(service.provider);
}
