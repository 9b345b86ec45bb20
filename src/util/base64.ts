/** Short enough for the arguments of one call. */
const SLICE = 8192;

export function toBase64(bytes: Uint8Array): string {
  const slices: string[] = [];
  for (let start = 0; start < bytes.length; start += SLICE) {
    slices.push(String.fromCharCode(...bytes.subarray(start, start + SLICE)));
  }
  return btoa(slices.join(''));
}

export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  for (let place = 0; place < characters.length; place++) bytes[place] = characters.charCodeAt(place);
  return bytes;
}

/** Whole groups of three bytes, so that the pieces' texts join to the text of the whole. */
const PIECE = 3 * 1024 * 1024;

/** Reads a file piece by piece, so that the bytes of a long film never stand in memory beside their text. */
export async function fileToBase64(file: Blob): Promise<string> {
  let text = '';
  for (let start = 0; start < file.size; start += PIECE) {
    text += toBase64(new Uint8Array(await file.slice(start, start + PIECE).arrayBuffer()));
  }
  return text;
}
