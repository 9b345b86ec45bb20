import { guarded } from './guard';

/** Those who want to hear of something, in the order in which they came. One that fails keeps nobody else from it. */
export function listeners<Told extends unknown[] = []>() {
  const all: ((...told: Told) => void)[] = [];
  return {
    add(listener: (...told: Told) => void): void {
      all.push(listener);
    },
    tell(...told: Told): void {
      for (const listener of all) guarded(() => listener(...told));
    },
  };
}
