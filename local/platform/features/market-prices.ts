import type { LatestMarketPrice, PriceBookEntry } from '../../../src/platform/endpoints/market-prices';
import { findSpelled } from '../../../src/util/spelling';
import { addingOrDeleting } from '../collection';
import { type Feature, get } from '../feature';
import { needed, optional, price, trimmed, written } from '../fields';
import { table } from '../records';

const prices = table<PriceBookEntry>('market-prices');

/** The prices that the user noted in markets. */
export const marketPriceFeatures: Feature[] = [
  get<{ prices: PriceBookEntry[] }>('/api/vorla/market-prices', ({ mine, query }) => {
    const barcode = query.get('barcode');
    return {
      prices: found(mine(prices).all(), query.get('q')).filter((entry) => !barcode || entry.barcode === barcode),
    };
  }),
  get<LatestMarketPrice>('/api/vorla/market-prices/latest', ({ mine, query }) => {
    const [latest] = query.get('q')?.trim() ? found(mine(prices).all(), query.get('q')) : [];
    return latest ? { found: true, ...latest } : { found: false };
  }),
  addingOrDeleting({
    table: prices,
    path: '/api/vorla/market-prices',
    item: 'price',
    file: 'photoFileId',
    fields: {
      name: needed(written),
      price: needed(price),
      market: written,
      barcode: written,
      photoFileId: optional(trimmed(128)),
    },
  }),
];

/** Newest first. */
function found(all: PriceBookEntry[], asked: string | null): PriceBookEntry[] {
  return findSpelled(asked ?? '', (placeIn) => all.filter(({ name }) => placeIn(name) >= 0)).reverse();
}
