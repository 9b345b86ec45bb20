/** What a weak network still carries in a second. */
const SLOWEST_BYTES = 8192;
export const LONGEST_MS = 600_000;

/** The length of all that goes out now, in Base64. It shares the network, and nothing breaks it off. */
let underWay = 0;

/** Sends bytes, given in Base64, with the time that they need. */
export async function withUploadTime<Answer>(
  { length }: string,
  shortestMs: number,
  send: (limitMs: number) => Promise<Answer>,
): Promise<Answer> {
  underWay += length;
  const needed = Math.ceil((underWay * 3) / 4 / SLOWEST_BYTES) * 1000;
  try {
    return await send(Math.min(Math.max(needed, shortestMs), LONGEST_MS));
  } finally {
    underWay -= length;
  }
}
