/*
 * Lets a test call the features' handlers directly. One call of `openFeatures` makes one store in
 * a new temporary folder, and the accounts made from it share that store, so a test can check what
 * one account sees of another's records. Each request is matched by method and path, then its
 * handler's body is returned.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { featureRoute } from '../feature';
import type { Call, Route } from '../route';
import { createRouter } from '../router';
import { openStore } from '../store';
import { features } from '.';

/** The requests of signed-in accounts to a new platform, without a server between them. */
export function openFeatures() {
  const store = openStore(join(mkdtempSync(join(tmpdir(), 'features-')), 'data.json'));
  const find = createRouter(features(undefined).map((feature) => featureRoute(store, feature)));

  return (name: string, role = 'client') => {
    const account = { id: name, name, email: `${name}@example.com`, role };
    return async <Reply = object>(method: Route['method'], address: string, body?: unknown): Promise<Reply> => {
      const [path = '', query] = address.split('?');
      const found = find(method, path);
      if (!found) throw new Error(`Nothing answers ${method} ${path}`);
      const call = {
        account: () => account,
        param: (part: string) => found.params.get(part),
        query: new URLSearchParams(query),
        origin: 'http://platform.example',
        ownHosts: ['platform.example'],
        body,
      };
      // Only the parts above are filled in: a handler that reads `visitor` or `upload` finds
      // undefined. What a handler throws rejects the request's promise.
      const reply = await found.route.handle(call as unknown as Call);
      return reply.body as Reply;
    };
  };
}
