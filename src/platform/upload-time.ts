/** What a weak network still carries in a second. */
const SLOWEST_BYTES = 8192;
export const LONGEST_MS = 600_000;

/** How long a request may take that carries these bytes, given in Base64. */
export function uploadTime({ length }: { length: number }, shortestMs: number): number {
  const needed = Math.ceil((length * 3) / 4 / SLOWEST_BYTES) * 1000;
  return Math.min(Math.max(needed, shortestMs), LONGEST_MS);
}
