/**
 * SHA-256 by our own hand: the browser's own gives its digest only later, and whoever asks here needs it at once. The text
 * goes in as one byte for each character; one with a character that no byte holds has no digest, and gives an empty text.
 */
export function sha256Hex(text: string): string {
  const bytes = Uint8Array.from(text, (char) => char.charCodeAt(0));
  if (bytes.some((byte, place) => byte !== text.charCodeAt(place))) return '';
  const hash = FIRST_HASH.slice();
  const message = padded(bytes);
  for (let start = 0; start < message.byteLength; start += BLOCK_BYTES) {
    addBlock(hash, new DataView(message.buffer, start, BLOCK_BYTES));
  }
  return Array.from(hash, (word) => word.toString(16).padStart(8, '0')).join('');
}

const BLOCK_BYTES = 64;
const LENGTH_BYTES = 8;
const ROUNDS = 64;

const PRIMES = firstPrimes(ROUNDS);
/** The first 32 bits behind the point of the first primes' roots. */
const FIRST_HASH = Uint32Array.from(PRIMES.slice(0, 8), (prime) => fraction(Math.sqrt(prime)));
const ROUND_KEYS = Uint32Array.from(PRIMES, (prime) => fraction(Math.cbrt(prime)));

/** The message, a one bit, zeros, and the message's length in bits at the very end of a block. */
function padded(bytes: Uint8Array): Uint8Array<ArrayBuffer> {
  const blocks = Math.ceil((bytes.length + 1 + LENGTH_BYTES) / BLOCK_BYTES);
  const message = new Uint8Array(blocks * BLOCK_BYTES);
  message.set(bytes);
  message[bytes.length] = 0x80;
  new DataView(message.buffer).setBigUint64(message.length - LENGTH_BYTES, BigInt(bytes.length * 8));
  return message;
}

function addBlock(hash: Uint32Array, block: DataView): void {
  const words = schedule(block);
  let [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0, g = 0, h = 0] = hash;
  for (const [round, word] of words.entries()) {
    const mixedE = turn(e, 6) ^ turn(e, 11) ^ turn(e, 25);
    const choice = (e & f) ^ (~e & g);
    const first = (h + mixedE + choice + (ROUND_KEYS[round] ?? 0) + word) | 0;
    const mixedA = turn(a, 2) ^ turn(a, 13) ^ turn(a, 22);
    const majority = (a & b) ^ (a & c) ^ (b & c);
    [h, g, f, e, d, c, b, a] = [g, f, e, (d + first) | 0, c, b, a, (first + mixedA + majority) | 0];
  }
  for (const [place, word] of [a, b, c, d, e, f, g, h].entries()) hash[place] = (hash[place] ?? 0) + word;
}

/** The block's sixteen words, and those that follow from them: one for each round. */
function schedule(block: DataView): Uint32Array {
  const words = new Uint32Array(ROUNDS);
  const at = (place: number) => words[place] ?? 0;
  for (let place = 0; place < ROUNDS; place++) {
    if (place < 16) {
      words[place] = block.getUint32(place * 4);
      continue;
    }
    const [late, early] = [at(place - 2), at(place - 15)];
    const mixedLate = turn(late, 17) ^ turn(late, 19) ^ (late >>> 10);
    const mixedEarly = turn(early, 7) ^ turn(early, 18) ^ (early >>> 3);
    words[place] = at(place - 16) + mixedEarly + at(place - 7) + mixedLate;
  }
  return words;
}

function turn(word: number, bits: number): number {
  return (word >>> bits) | (word << (32 - bits));
}

function fraction(root: number): number {
  return Math.floor((root % 1) * 2 ** 32);
}

function firstPrimes(count: number): number[] {
  const primes: number[] = [];
  for (let candidate = 2; primes.length < count; candidate++) {
    if (primes.every((prime) => candidate % prime !== 0)) primes.push(candidate);
  }
  return primes;
}
