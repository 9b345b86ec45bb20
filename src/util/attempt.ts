import { quietly } from './quietly';

interface Ends<Result> {
  /** Ends the attempt from outside. */
  signal?: AbortSignal | undefined;
  /** The outcome of an attempt that was ended from outside. */
  stopped: Result;
  /** The outcome when something throws. */
  failed: (error: unknown) => Result;
}

interface Attempt<Result> {
  end: (result: Result) => void;
  /** Frees what the attempt holds as soon as it ends; at once, when it has ended already. */
  onEnd: (free: () => void) => void;
}

/** Something that ends once, by whatever comes first, and then frees what it held. */
export function attempt<Result>(
  { signal, stopped, failed }: Ends<Result>,
  run: (attempt: Attempt<Result>) => unknown,
): Promise<Result> {
  return new Promise((resolve) => {
    const held: (() => void)[] = [];
    let over = false;
    const onEnd = (free: () => void) => (over ? quietly(free) : held.push(free));
    const end = (result: Result) => {
      if (over) return;
      over = true;
      held.forEach(quietly);
      resolve(result);
    };
    const stop = () => end(stopped);
    if (signal?.aborted) {
      stop();
      return;
    }
    signal?.addEventListener('abort', stop);
    onEnd(() => signal?.removeEventListener('abort', stop));
    const fail = (error: unknown) => end(failed(error));
    try {
      Promise.resolve(run({ end, onEnd })).catch(fail);
    } catch (error) {
      fail(error);
    }
  });
}

/** Holds one thing at a time: the next one ends the one before. */
export function slot() {
  let current: AbortController | undefined;
  const free = () => {
    const ended = current;
    current = undefined;
    ended?.abort();
  };
  return {
    take(): AbortSignal {
      free();
      current = new AbortController();
      return current.signal;
    },
    free,
  };
}
