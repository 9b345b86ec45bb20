import type { ActivityLogFilter, ActivityLogItem } from '../../platform/endpoints/activity';
import { storedText, storeText } from '../../store/own-texts';
import { currentOwnerEmail } from '../../store/owner';
import { isRecord, parseJson } from '../../util/record';

/** The last list of each filter stays on the device, and shows to nobody but its owner. */

export function cacheKey(filter: string): string {
  return `bexaro.actlog.cache.${filter}`;
}

export function saveCache(filter: ActivityLogFilter, items: ActivityLogItem[]): void {
  storeText(cacheKey(filter), JSON.stringify({ items, savedAt: Date.now(), ownerEmail: currentOwnerEmail() }));
}

export function loadCache(filter: ActivityLogFilter): ActivityLogItem[] | null {
  const saved = parseJson(storedText(cacheKey(filter)));
  return isRecord(saved) && saved.ownerEmail === currentOwnerEmail() && Array.isArray(saved.items) ? saved.items : null;
}
