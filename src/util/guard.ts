/** Runs one step of many: a fault is reported to the console and the page goes on. */
export function guarded<Result>(step: () => Result): Result | undefined {
  try {
    return step();
  } catch (error) {
    console.error(error);
    return undefined;
  }
}
