import { accountMark, onAccountChange } from '../../../store/account';
import { isRecord } from '../../../util/record';
import { drawInPlace } from '../held-view';
import { comesBack, isOfOpenPlace, noteRead } from './opening-reads';
import { takeBackFailure } from './told-failure';
import { type Came, cameOf, triedAgain } from './tried-again';

/** What the platform holds of one thing. */
export interface RemoteSource<Reply> {
  /** The last answer that came for who uses the app. */
  readonly reply: Reply | undefined;
  /** Why the newest request brought none; nothing while it is under way. */
  readonly failure: { error: unknown } | undefined;
  /** The same as far as it is said. Who comes back to the app hears of it only when a second try has failed too. */
  readonly told: { error: unknown } | undefined;
  /** Nothing was asked yet. */
  readonly isNew: boolean;
  readonly isLoading: boolean;
  /** Somebody has asked for what is under way. For who only comes back, what was known stays in its place. */
  readonly isAwaited: boolean;
  /** Asks anew. Gives whether the answer came; where something newer was asked or taken since, whether that did. */
  load(): Promise<Came>;
  /** The same of what is under way, if anything is. Where nobody has asked yet, nothing is asked. */
  arrival(): Promise<Came> | undefined;
  /** The same after a change to what is on view, which stays there meanwhile. */
  reload(): Promise<Came>;
  /** Holds what the answer to a change brought; a request under way then counts no more. */
  take(reply: Reply): void;
  /** Drops the last answer, where something else has made it old. */
  forget(): void;
  redraw(): void;
}

/**
 * Reads something from the account. The newest request alone counts, and only for the account that asked; a failed one
 * leaves what was known, and is made again by itself as long as the place that began with it is open. `read` gives no
 * promise where the platform client is missing.
 */
export function remoteSource<Reply>(
  read: () => Promise<Reply | null> | undefined,
  redraw: () => void,
): RemoteSource<Reply> {
  const nothing = {
    reply: undefined,
    failure: undefined,
    told: undefined,
    isNew: true,
    isLoading: false,
    isAwaited: false,
  };
  let newest: Promise<Came> | undefined;
  let waitsForSecondTry = false;
  const settle = triedAgain(() => void (isOfOpenPlace(source.load) && ask()));
  const source: { -readonly [Name in keyof RemoteSource<Reply>]: RemoteSource<Reply>[Name] } = {
    ...nothing,
    redraw,
    take(reply) {
      newest = Promise.resolve(true);
      Object.assign(source, { ...nothing, reply, isNew: false });
      redraw();
    },
    forget() {
      source.reply = undefined;
    },
    load() {
      waitsForSecondTry = comesBack();
      const isAwaited = !waitsForSecondTry || source.reply === undefined;
      Object.assign(source, { isNew: false, isLoading: true, isAwaited, failure: undefined });
      if (!waitsForSecondTry) source.told = undefined;
      return ask();
    },
    arrival() {
      if (source.isNew) return undefined;
      return source.isLoading ? newest : source.load();
    },
    reload() {
      const answer = source.load();
      source.isAwaited = source.reply === undefined;
      return answer;
    },
  };

  function ask(): Promise<Came> {
    noteRead(source.load);
    const sameAccount = accountMark();
    const request: Promise<Came> = answerOf(read).then((outcome) => {
      if (!sameAccount()) return undefined;
      return request === newest ? hold(outcome) : newest;
    });
    newest = request;
    return request;
  }

  function hold(outcome: Outcome<Reply>): Came {
    const isFirst = source.reply === undefined;
    Object.assign(source, { failure: undefined, ...outcome, isLoading: false, isAwaited: false });
    // An answer that is of no use is one all the same.
    const came = 'reply' in outcome || (outcome.failure.error ? cameOf(outcome.failure.error) : undefined);
    if (!waitsForSecondTry || came !== false) source.told = source.failure;
    waitsForSecondTry = false;
    if (!source.failure) takeBackFailure(source);
    if (isFirst) redraw();
    else drawInPlace(redraw);
    settle(came);
    return came;
  }

  onAccountChange(() => Object.assign(source, nothing));
  return source;
}

/** For answers that say themselves whether they are of use: any but a true `ok`, or one without its list, is none. */
export async function soundReply<Reply extends { ok: boolean }>(
  request: Promise<Reply | null> | undefined,
  list?: keyof Reply,
): Promise<Reply | null> {
  const reply = await request;
  return reply?.ok === true && (!list || Array.isArray(reply[list])) ? reply : null;
}

/**
 * For answers that bring a list: one that is no record, or says itself that it failed and has no list, is none. Any
 * other without the list says that nothing is there.
 */
export async function listReply<Reply extends object>(
  request: Promise<Reply | null> | undefined,
  list: keyof Reply,
): Promise<Reply | null> {
  const reply = await request;
  const hasFailed = isRecord(reply) && reply.ok === false && !Array.isArray(reply[list]);
  return isRecord(reply) && !hasFailed ? reply : null;
}

type Outcome<Reply> = { reply: Reply } | { failure: { error: unknown } };

async function answerOf<Reply>(read: () => Promise<Reply | null> | undefined): Promise<Outcome<Reply>> {
  try {
    const reply = await read();
    return reply ? { reply } : { failure: { error: undefined } };
  } catch (error) {
    return { failure: { error } };
  }
}
