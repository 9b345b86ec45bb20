/** Short enough for the arguments of one call. */
const SLICE = 8192;

export function toBase64(bytes: Uint8Array): string {
  const slices: string[] = [];
  for (let start = 0; start < bytes.length; start += SLICE) {
    slices.push(String.fromCharCode(...bytes.subarray(start, start + SLICE)));
  }
  return btoa(slices.join(''));
}
