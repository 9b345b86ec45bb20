import type { Account } from './accounts';

/** One address of the platform. */
export interface Route {
  method: 'GET' | 'POST' | 'PATCH' | 'PUT' | 'DELETE';
  path: string;
  handle: (call: Call) => Reply | Promise<Reply>;
}

export interface Call {
  /** The parsed JSON body; undefined for a GET or DELETE. */
  body: unknown;
  query: URLSearchParams;
  /** The address under which the client reaches the platform, without a path. */
  origin: string;
  /** The session token that the client's cookie holds, or an empty text. */
  token: string;
  /** The signed-in account; without one the request ends with status 401. */
  account: () => Account;
}

export interface Reply {
  status?: number;
  body?: unknown;
  cookie?: string;
  /** Answers as an event stream in place of `body`. */
  events?: AsyncIterable<StreamEvent>;
}

export interface StreamEvent {
  name: 'stage' | 'result' | 'error';
  data: unknown;
}
