import type { Route } from './route';
import { type OwnedRow, ownRows, type Store } from './store';
import type { Turn } from './turns';

/** Records of an account, as the client reads and changes them. */
interface Resource<Row> {
  path: string;
  collection: string;
  /** The reply to a read, from the account's own rows, oldest first. */
  read: (rows: Row[]) => unknown;
  /** Whether the account may empty the collection. */
  clearable: boolean;
}

const HISTORY_LENGTH = 50;

const resources = [
  resource<Turn>({
    path: '/api/vorla/assistant/history',
    collection: 'turns',
    read: (turns) => ({ messages: turns.flatMap(messagesOf).slice(-HISTORY_LENGTH) }),
    clearable: true,
  }),
];

export function resourceRoutes(store: Store): Route[] {
  return resources.flatMap((routesOver) => routesOver(store));
}

function resource<Row extends OwnedRow>({ path, collection, read, clearable }: Resource<Row>) {
  return (store: Store): Route[] => {
    const routes: Route[] = [
      { method: 'GET', path, handle: ({ account }) => ({ body: read(ownRows<Row>(store, collection, account().id)) }) },
    ];
    if (clearable)
      routes.push({ method: 'DELETE', path, handle: ({ account }) => clear(store, collection, account().id) });
    return routes;
  };
}

function clear(store: Store, collection: string, account: string) {
  store.remove<OwnedRow>(collection, (row) => row.owner === account);
  store.save();
  return { body: { ok: true } };
}

function messagesOf({ command, reply }: Turn) {
  return [
    { role: 'user', text: command },
    { role: 'assistant', text: reply.reply },
  ];
}
