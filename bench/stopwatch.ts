import type { Browser } from 'playwright';

/*
 * Measures the way from an event to the end of the frame that shows its effect, as what the page's main thread computes
 * on it. A clock would also count the other programs of the machine.
 */

/** The stopwatch's part in the page. */
interface Probe {
  /** The measure that the next events belong to; without one they are not measured. */
  measure: string;
  /** Holds when the latest event's frame has ended. */
  shown: Promise<void>;
  /** Milliseconds from the call of the page to the end of the first frame with a conversation. */
  started: Promise<number>;
  /** Measures work that no frame shows. */
  run(work: () => void): void;
}

declare global {
  var probe: Probe;
}

/** Runs in the page before its own scripts. */
export function installProbe(page: string): void {
  const mark = (moment: string) => performance.mark(`bench/${page} ${probe.measure}/${moment}`);
  const frame = () =>
    new Promise<void>((ended) => {
      // Before everything else that waits for the frame's end.
      requestAnimationFrame(() => void scheduler.postTask(() => ended(), { priority: 'user-blocking' }));
    });
  const started = new Promise<number>((resolve) => {
    const look = async () => {
      await frame();
      if (document.querySelector('#chatLog .user')) resolve(performance.now());
      else void look();
    };
    document.addEventListener('DOMContentLoaded', look);
  });
  const run = (work: () => void) => {
    mark('from');
    work();
    mark('done');
  };
  globalThis.probe = { measure: '', shown: Promise.resolve(), started, run };

  const follow = () => {
    if (!probe.measure) return;
    mark('from');
    probe.shown = frame().then(() => void mark('shown'));
  };
  for (const type of ['click', 'keydown']) window.addEventListener(type, follow, { capture: true });
}

/** An event falls anywhere between two frames, so half a frame of waiting belongs to its way to the screen. */
const HALF_FRAME_MS = 1000 / 60 / 2;

/** The milliseconds of all that was measured during the work, by page and measure. */
export async function measured(browser: Browser, work: () => Promise<void>): Promise<Map<string, number[]>> {
  await browser.startTracing(undefined, { categories: ['blink.user_timing'] });
  await work();
  const trace: { traceEvents: TraceEvent[] } = JSON.parse((await browser.stopTracing()).toString());
  const marks = trace.traceEvents.filter(({ name }) => name.startsWith('bench/')).sort((a, b) => a.ts - b.ts);
  const times = new Map<string, number[]>();
  let from = 0;
  for (const { name, tts } of marks) {
    const [, measure = '', moment] = name.split('/');
    if (moment === 'from') {
      from = tts;
      continue;
    }
    const computed = (tts - from) / 1000;
    times.set(measure, [...(times.get(measure) ?? []), moment === 'shown' ? computed + HALF_FRAME_MS : computed]);
  }
  return times;
}

interface TraceEvent {
  name: string;
  ts: number;
  /** How long the thread has computed until then, in microseconds. */
  tts: number;
}
