import type { Account } from './accounts';

/** One address of the platform. */
export interface Route {
  method: 'GET' | 'POST' | 'PATCH' | 'PUT' | 'DELETE';
  /** A part that begins with a colon takes any text: "/api/vorla/goals/:id". */
  path: string;
  /** For an address that takes a file in place of JSON: how many bytes it may have. */
  uploadLimit?: number;
  /** Answers this machine alone, since it tells of every account, or acts for it. */
  onlyHere?: boolean;
  handle: (call: Call) => Reply | Promise<Reply>;
}

export interface Call {
  /** What the path holds in place of the part with this name, decoded and never empty. */
  param: (name: string) => string;
  /** The parsed JSON body; undefined when the request brings none. */
  body: unknown;
  /** The sent file, unread; empty unless the route has an `uploadLimit`. */
  upload: Upload;
  query: URLSearchParams;
  /** The address under which the client reaches the platform, without a path. */
  origin: string;
  /** The hosts under which this request has surely reached the platform, whatever it calls itself. */
  ownHosts: string[];
  /** The session token that the client's cookie holds, or an empty text. */
  token: string;
  /** The signed-in account; without one the request ends with status 401. */
  account: () => Account;
  /** The signed-in account, for what answers guests too. */
  visitor: Account | undefined;
}

export interface Upload {
  /** The content type as the client declares it, or an empty text. */
  type: string;
  /** The bytes as they arrive. Past the limit the reading ends with a refusal, so a reader keeps nothing before its end. */
  chunks: AsyncIterable<Buffer>;
}

export interface Reply {
  status?: number;
  body?: unknown;
  cookie?: string;
  /** Answers with a page for people in place of `body`. */
  page?: string;
  /** Answers as an event stream in place of `body`. */
  events?: AsyncIterable<StreamEvent>;
  /** Answers with a file in place of `body`. */
  file?: { type: string; content: Buffer | AsyncIterable<Buffer> };
}

export interface StreamEvent {
  name: 'stage' | 'result' | 'error';
  data: unknown;
}
