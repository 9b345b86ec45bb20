/** Runs a step of somebody else, whose fault must not get in the way of what comes after it. */
export function quietly(step: () => void): void {
  try {
    step();
  } catch {}
}
