import type { Owned } from '../../store/app-state';

/** A record of the app state as the platform keeps it: its id there is the `serverId` here. */
export type OnPlatform<Kept> = Omit<Kept, 'id' | 'serverId' | keyof Owned> & { id: number };

/** A record before the platform has given it an id. */
export type Draft<Kept> = Omit<Kept, 'id'>;

export type Review = 'approved' | 'rejected';

/** A short text that the platform writes in both languages. */
export interface BilingualText {
  id: string;
  ar: string;
  en: string;
}
