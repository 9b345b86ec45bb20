import { html, type TemplateResult } from 'lit-html';

export interface Busy {
  readonly running: boolean;
  /** Starts the work; a call while it runs does nothing. */
  run(work: () => Promise<unknown>): Promise<void>;
}

/** Work that a button starts: once at a time, and drawn as under way while it runs. */
export function busy(redraw: () => void): Busy {
  let running = false;
  return {
    get running() {
      return running;
    },
    async run(work) {
      if (running) return;
      running = true;
      redraw();
      try {
        await work();
      } finally {
        running = false;
        redraw();
      }
    },
  };
}

interface BusyButton {
  id: string;
  label: string;
  busyLabel: string;
}

/** The button that sends the form of such work: dimmed, and with another label, while it runs. */
export function busyButton(task: Busy, { id, label, busyLabel }: BusyButton): TemplateResult {
  return html`<button
    id=${id}
    class="btn main wide ${task.running ? 'is-disabled' : ''}"
    aria-disabled=${String(task.running)}
  >${task.running ? busyLabel : label}</button>`;
}
