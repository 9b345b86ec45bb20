import { asText } from '../../util/text';
import { path } from '../path';
import { post, read, remove } from '../request';

/** The account's notebooks, and what the user pinned to their space. */
export const notebooks = {
  fetchNotebooks: () => read<{ notebooks: AccountNotebook[] }>('/api/vorla/notebooks'),
  createNotebookOnPlatform: (title: string, chatIds: string[]) =>
    post<{ notebook: AccountNotebook }>('/api/vorla/notebooks', {
      title: asText(title),
      chatIds: Array.isArray(chatIds) ? chatIds : [],
    }),

  fetchSpacePins: () => read<{ pins: PlatformPin[] }>('/api/vorla/space-pins'),
  /** A second pin of the same thing is the first one. */
  createSpacePin: (pin: Omit<PlatformPin, 'id'>) =>
    post<{ pin: PlatformPin }>('/api/vorla/space-pins', {
      kind: asText(pin?.kind),
      refId: asText(pin?.refId),
      title: asText(pin?.title),
    }),
  deleteSpacePin: (serverId: number) => remove(path`/api/vorla/space-pins/${serverId}`),
};

export interface AccountNotebook {
  id: number;
  title: string;
  chatCount: number;
  createdAt: string;
  /** The ids that the conversations have on the device. */
  chatIds: string[];
}

export interface PlatformPin {
  id: number;
  kind: 'notebook' | 'file' | 'localfile';
  /** The pinned thing's own id. */
  refId: string;
  title: string;
}
