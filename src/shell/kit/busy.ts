import { html, nothing, type TemplateResult } from 'lit-html';
import { takeBackFailure } from './account/told-failure';

export interface Busy {
  /** Whether the work for this record, or this control, is under way; without a key, the one of the whole. */
  isRunning(key?: unknown): boolean;
  /** Starts the work; a call while the same one runs does nothing. */
  run(work: () => Promise<unknown>, key?: unknown): Promise<void>;
}

/** Work that buttons start: once at a time for each key, and drawn as under way while it runs. */
export function busy(redraw: () => void): Busy {
  const running = new Set<unknown>();
  const task: Busy = {
    isRunning: (key) => running.has(key),
    async run(work, key) {
      if (running.has(key)) return;
      running.add(key);
      takeBackFailure(task, key);
      redraw();
      try {
        await work();
      } finally {
        running.delete(key);
        redraw();
      }
    },
  };
  return task;
}

interface BusyButton {
  id: string;
  label: string;
  busyLabel: string;
  look?: 'main' | 'danger' | 'plain';
  /** The record that the work is for. */
  key?: unknown;
  /** Where no form is there to be sent. */
  onTap?: () => void;
}

/** The button that starts such work: dimmed, and with another label, while it runs. */
export function busyButton(
  task: Pick<Busy, 'isRunning'>,
  { id, label, busyLabel, look = 'main', key, onTap }: BusyButton,
): TemplateResult {
  const running = task.isRunning(key);
  return html`<button
    id=${id}
    class="btn ${look} wide ${running ? 'is-disabled' : ''}"
    aria-disabled=${String(running)}
    @click=${running || !onTap ? nothing : onTap}
  >${running ? busyLabel : label}</button>`;
}
