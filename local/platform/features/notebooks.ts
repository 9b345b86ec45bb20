/*
 * Serves an account's notebooks and the pins of its space. Notebooks are stored without their chat
 * count, which counted adds on the way out, and pins share one description of table, path and list
 * name between listing, adding and removing.
 */
import type { AccountNotebook, PlatformPin } from '../../../src/platform/endpoints/notebooks';
import { listing, removing } from '../collection';
import { type Feature, get, post } from '../feature';
import { needed, oneOf, readFields, texts, trimmed, written } from '../fields';
import { table } from '../records';

const notebooks = table<Omit<AccountNotebook, 'chatCount'>>('notebooks');
const pins = { table: table<PlatformPin>('space-pins'), path: '/api/vorla/space-pins', list: 'pins' };

/** The account's notebooks, and what its user pinned to their space. */
export const notebookFeatures: Feature[] = [
  get<{ notebooks: AccountNotebook[] }>('/api/vorla/notebooks', ({ mine }) => ({
    notebooks: mine(notebooks).all().map(counted),
  })),
  post<{ notebook: AccountNotebook }>('/api/vorla/notebooks', ({ mine, body }) => ({
    notebook: counted(mine(notebooks).add(readFields(body, { title: needed(written), chatIds: texts(500, 128) }))),
  })),

  listing(pins),
  post<{ pin: PlatformPin }>(pins.path, ({ mine, body }) => {
    const pin = readFields(body, {
      kind: needed(oneOf(['notebook', 'file', 'localfile'], undefined)),
      refId: needed(trimmed(128)),
      title: written,
    });
    // Kind and refId together identify a pin. Pinning the same thing again returns the earlier pin
    // with its old title, so no duplicate arises.
    const same = mine(pins.table)
      .all()
      .find(({ kind, refId }) => kind === pin.kind && refId === pin.refId);
    return { pin: same ?? mine(pins.table).add(pin) };
  }),
  removing(pins),
];

/**
 * The count is derived at each reply and can't drift from chatIds: three ids give a chatCount of
 * 3.
 */
function counted(notebook: Omit<AccountNotebook, 'chatCount'>): AccountNotebook {
  return { ...notebook, chatCount: notebook.chatIds.length };
}
