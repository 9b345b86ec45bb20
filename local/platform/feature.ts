import { type Account, writing } from './accounts';
import { type AccountRecords, accountRecords } from './records';
import type { Call, Route } from './route';
import type { Store } from './store';

/**
 * One address that serves signed-in accounts. What it answers goes out as `{ ok: true, … }`. Sentences of the platform's own
 * go through `forReader`.
 */
export interface Feature {
  method: Route['method'];
  path: string;
  answer: (asked: Asked) => object | Promise<object>;
}

/** A request of an account, with the account's own records at hand. A change to them is kept when the answer is ready. */
export interface Asked extends AccountRecords, Pick<Call, 'param' | 'query' | 'body' | 'origin' | 'ownHosts'> {
  account: Account;
}

type Answer<Reply> = (asked: Asked) => Omit<Reply, 'ok'> | Promise<Omit<Reply, 'ok'>>;

/** Name the reply's type, as the client's endpoint table has it, so that the compiler holds both sides together. */
export const get = <Reply extends object>(path: string, answer: Answer<Reply>) => feature('GET', path, answer);
export const post = <Reply extends object>(path: string, answer: Answer<Reply>) => feature('POST', path, answer);
export const patch = <Reply extends object>(path: string, answer: Answer<Reply>) => feature('PATCH', path, answer);
export const put = <Reply extends object>(path: string, answer: Answer<Reply>) => feature('PUT', path, answer);

/** Of a removal the client only learns that it is done. */
export const remove = (path: string, work: (asked: Asked) => void) =>
  feature('DELETE', path, (asked) => {
    work(asked);
    return {};
  });

function feature(method: Route['method'], path: string, answer: Feature['answer']): Feature {
  return { method, path, answer };
}

export function featureRoute(store: Store, feature: Feature): Route {
  const { method, path } = feature;
  return {
    method,
    path,
    handle: async ({ account, param, query, body, origin, ownHosts }) => ({
      body: { ok: true, ...(await use(store, feature, account(), { param, query, body, origin, ownHosts })) },
    }),
  };
}

/** Answers an account that asks for something, also through the assistant. A change needs the right to make it. */
export async function use(
  store: Store,
  { method, answer }: Feature,
  signedIn: Account,
  call: Omit<Asked, 'account' | keyof AccountRecords>,
): Promise<object> {
  const account = method === 'GET' ? signedIn : writing(signedIn);
  const reply = await answer({ account, ...call, ...accountRecords(store, account.id) });
  if (method !== 'GET') store.save();
  return reply;
}
