import { path } from '../path';
import { jsonApi, read } from '../request';
import { PLATFORM_BASE_URL } from '../transport';

/** What the user drew in the platform's design studio. */
export const designs = {
  fetchDesigns: () => read<{ ok: boolean; designs: SavedDesign[] }>('/api/vorla/designs'),
  deleteDesign: (id: number) => jsonApi(path`/api/vorla/designs/${id}`, 'DELETE', null),
};

/** The studio's address, for a saved design or a new one. */
export function designStudioUrl(id?: number | null): string {
  return `${PLATFORM_BASE_URL}/#/studio${path`${id ? { id } : { new: 1 }}`}`;
}

export interface SavedDesign {
  id: number;
  title: string;
  format: string;
  updatedAt: string;
}
