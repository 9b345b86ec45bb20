import { writeDue } from '../store/persistence';

/** Lets everything go on that waits for no answer; requests leave once the state is written. */
export function settled(): Promise<void> {
  writeDue();
  return new Promise((resolve) => setTimeout(resolve, 10));
}
