/** Events that every reader gets from the first one on, however late it comes. */
export interface EventLog<Event> extends AsyncIterable<Event> {
  add(event: Event): void;
  end(): void;
}

export function eventLog<Event>(): EventLog<Event> {
  const events: Event[] = [];
  let ended = false;
  let news = signal();

  function tell(): void {
    const told = news;
    news = signal();
    told.raise();
  }

  return {
    add(event) {
      events.push(event);
      tell();
    },
    end() {
      ended = true;
      tell();
    },
    async *[Symbol.asyncIterator]() {
      let read = 0;
      while (true) {
        const next = events.slice(read);
        read = events.length;
        yield* next;
        if (read < events.length) continue;
        if (ended) return;
        await news.raised;
      }
    },
  };
}

function signal(): { raise: () => void; raised: Promise<void> } {
  let raise = () => {};
  const raised = new Promise<void>((resolve) => {
    raise = resolve;
  });
  return { raise, raised };
}
