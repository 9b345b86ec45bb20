import { html, nothing, type TemplateResult } from 'lit-html';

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
  look?: 'main' | 'danger' | 'plain';
  /** Where no form is there to be sent. */
  onTap?: () => void;
}

/** The button that starts such work: dimmed, and with another label, while it runs. */
export function busyButton(task: Busy, { id, label, busyLabel, look = 'main', onTap }: BusyButton): TemplateResult {
  return html`<button
    id=${id}
    class="btn ${look} wide ${task.running ? 'is-disabled' : ''}"
    aria-disabled=${String(task.running)}
    @click=${onTap ?? nothing}
  >${task.running ? busyLabel : label}</button>`;
}
