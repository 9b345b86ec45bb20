import type { Account } from '../../accounts';
import { type Feature, use } from '../../feature';
import type { Route } from '../../route';
import { createRouter } from '../../router';
import type { Store } from '../../store';

/** With these the assistant does what its user could do in the app: through the platform's features, by method and path. */
export interface Hands {
  read<Reply extends object>(path: string): Promise<Reply>;
  change<Reply extends object>(method: Exclude<Route['method'], 'GET'>, path: string, body?: object): Promise<Reply>;
}

export function createHands(store: Store, features: Feature[]): (account: Account, origin: string) => Hands {
  const find = createRouter(features);

  return (account, origin) => {
    async function ask<Reply>(method: Route['method'], address: string, body?: object): Promise<Reply> {
      const { pathname, searchParams: query } = new URL(address, 'http://platform');
      const found = find(method, pathname);
      if (!found) throw new Error(`No feature answers ${method} ${pathname}`);
      const param = (name: string) => found.params.get(name) ?? '';
      return (await use(store, found.route, account, { param, query, body, origin, ownHosts: [] })) as Reply;
    }
    return { read: (path) => ask('GET', path), change: ask };
  };
}
