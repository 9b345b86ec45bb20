import { guarded } from './guard';

/** Those who want to hear of something, in the order in which they came. One that fails keeps nobody else from it. */
export function listeners() {
  const all: (() => void)[] = [];
  return {
    add(listener: () => void): void {
      all.push(listener);
    },
    tell(): void {
      for (const listener of all) guarded(listener);
    },
  };
}
