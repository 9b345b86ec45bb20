/*
 * Reads, saves and deletes noted prices; saving and deleting post to the same address.
 */
import { asText } from '../../util/text';
import { given, path } from '../path';
import { read, slowPost } from '../request';

/** The prices that the user noted in markets. */
export const marketPrices = {
  // Without a search both values are undefined when they reach `given`, so the call needs no
  // argument.
  fetchMarketPrices: (search?: { q?: string; barcode?: string }) =>
    read<{ prices: PriceBookEntry[] }>(
      path`/api/vorla/market-prices${given({ q: search?.q, barcode: search?.barcode })}`,
    ),
  fetchLatestMarketPrice: (q: string) =>
    read<LatestMarketPrice>(path`/api/vorla/market-prices/latest${{ q: asText(q) }}`),
  saveMarketPrice: (entry: Omit<PriceBookEntry, 'id' | 'createdAt'>) =>
    slowPost<{ price: PriceBookEntry }>('/api/vorla/market-prices', entry),
  // The `action` in the body is what sets a deletion apart from a new entry.
  deleteMarketPrice: (id: number) => slowPost('/api/vorla/market-prices', { action: 'delete', id }),
};

export interface PriceBookEntry {
  id: number;
  name: string;
  price: number;
  market: string;
  barcode: string;
  createdAt: string;
  /** The file of the barcode's photo. */
  photoFileId?: string;
}

/**
 * Test `found` before reading the price: the other variant has no further fields.
 */
export type LatestMarketPrice =
  { found: false } | ({ found: true } & Pick<PriceBookEntry, 'price' | 'market' | 'createdAt'>);
