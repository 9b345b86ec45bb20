const ATTEMPT_GAP_MS = 8000;
const WAKE_FLUSH_DEADLINE_MS = 150000;
const WAKE_DEADLINE_RETRY_DELAY_MS = 30000;

/** What a cycle asks and tells, always of the conversation that started it. */
interface WakeEvents {
  /** A message waits to be sent by itself. */
  hasWaiting(conversationId: string): boolean;
  /** Whether the platform answers. */
  isReachable(): Promise<boolean>;
  onStart(conversationId: string, noted: boolean): void;
  /** Gives whether a turn has started. */
  onReachable(conversationId: string): boolean;
  onDeadline(conversationId: string): void;
}

interface Cycle {
  conversationId: string;
  deadline: number;
  /** Leads to the next attempt, while the cycle pauses. */
  pause?: ReturnType<typeof setTimeout>;
  attempting: boolean;
  /** A request came during an attempt: the next one follows without a pause. */
  hurried: boolean;
}

/**
 * Asks the platform again and again until it answers or the deadline passes, then once more after a while. One cycle
 * runs for the whole app.
 */
export function wakeCycle(events: WakeEvents) {
  let running: Cycle | undefined;
  /** A cycle that found the platform awake. When its turn fails all the same, it goes on under its first deadline. */
  let answered: Cycle | undefined;
  let furtherCycleUsed = false;

  /** Starts a cycle; one that runs already only makes haste. `noted` tells the user in the conversation. */
  function start(conversationId: string, noted = false): void {
    if (!events.hasWaiting(conversationId)) return;
    if (running) {
      // Its own conversation may have gone out of view with its account.
      if (!events.hasWaiting(running.conversationId)) running.conversationId = conversationId;
      // What was sent since waits as well.
      if (noted) events.onStart(conversationId, true);
      void attempt(running);
      return;
    }
    furtherCycleUsed = false;
    begin(conversationId, noted);
  }

  /** A turn got no answer, although the platform had just been found awake or was never doubted. */
  function resume(conversationId: string): void {
    if (!answered || running || !events.hasWaiting(conversationId)) {
      start(conversationId, true);
      return;
    }
    running = { ...answered, conversationId };
    answered = undefined;
    events.onStart(conversationId, true);
    failed(running);
  }

  /** A turn was answered or refused, so the platform is awake. */
  function settle(): void {
    answered = undefined;
  }

  function begin(conversationId: string, noted: boolean): void {
    answered = undefined;
    running = { conversationId, deadline: Date.now() + WAKE_FLUSH_DEADLINE_MS, attempting: false, hurried: false };
    events.onStart(conversationId, noted);
    void attempt(running);
  }

  async function attempt(cycle: Cycle): Promise<void> {
    clearTimeout(cycle.pause);
    if (cycle.attempting) {
      cycle.hurried = true;
      return;
    }
    cycle.attempting = true;
    const reachable = await events.isReachable().catch(() => false);
    cycle.attempting = false;
    if (reachable) {
      running = undefined;
      if (events.onReachable(cycle.conversationId)) answered = cycle;
    } else failed(cycle);
  }

  function failed(cycle: Cycle): void {
    const { hurried } = cycle;
    cycle.hurried = false;
    if (Date.now() >= cycle.deadline) giveUp(cycle.conversationId);
    else if (hurried) void attempt(cycle);
    else cycle.pause = setTimeout(() => attempt(cycle), ATTEMPT_GAP_MS);
  }

  function giveUp(conversationId: string): void {
    running = undefined;
    events.onDeadline(conversationId);
    if (furtherCycleUsed) return;
    furtherCycleUsed = true;
    setTimeout(() => {
      if (running) void attempt(running);
      else if (events.hasWaiting(conversationId)) begin(conversationId, false);
    }, WAKE_DEADLINE_RETRY_DELAY_MS);
  }

  return { start, resume, settle };
}
