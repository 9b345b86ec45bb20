/*
 * Two small models that learn from examples what the signs in a sentence speak for: one chooses among classes, one gives
 * each word a label, where it also matters which label follows which. A table has a row for each sign and in it a column
 * for each class or label: one flat array, since millions of small ones take most of the time. Both models take a list
 * of the rows that speak for a sentence or for each of its words, as `known` finds them.
 */

/** How much each sign speaks for each class. */
export interface Weights {
  /** The row of each sign; those in the first one say nothing. */
  rows: Int32Array;
  classes: number;
  values: Float32Array | Int16Array;
  /** What one of the values is worth. */
  unit: number;
}

/** While it learns. */
interface Learning extends Weights {
  values: Float32Array;
  /** How far each row was moved: what is well known by now moves less. */
  moved: Float32Array;
}

/** Gives each word a label. */
export interface Chain<Table = Weights> {
  words: Table;
  /** How many times likelier a label is behind each other one; the last row is for the first word. */
  follows: Float64Array;
}

/** What stands in fewer sentences says nothing for certain. */
const LEAST = 3;
/** How far a row counts as moved at the beginning: one example alone teaches little. */
const CALM = 5;

/** Of all signs that the examples show, each of them below `most`. */
export function newWeights(seen: number[][], most: number, classes: number): Learning {
  const counts = new Int32Array(most);
  for (const signs of seen) for (const sign of signs) counts[sign] = (counts[sign] as number) + 1;
  let last = 0;
  const rows = counts.map((count) => (count < LEAST ? 0 : ++last));
  const moved = new Float32Array(last + 1).fill(CALM);
  // So the first row never moves at all.
  moved[0] = Number.POSITIVE_INFINITY;
  return { rows, classes, values: new Float32Array(moved.length * classes), unit: 1, moved };
}

export function newChain(seen: number[][], most: number, labels: number): Chain<Learning> {
  return { words: newWeights(seen, most, labels), follows: new Float64Array((labels + 1) * labels).fill(1) };
}

/** Four rows are added up in less than half the time of one after the other. */
const AT_ONCE = 4;

/** The rows of the signs that say something, word by word; the first row fills up what is left. */
export function known({ rows }: Weights, words: number[][]): number[][] {
  return words.map((signs) => {
    const found: number[] = [];
    for (let at = 0; at < signs.length; at++) {
      const row = rows[signs[at] as number] as number;
      if (row) found.push(row);
    }
    while (found.length % AT_ONCE) found.push(0);
    return found;
  });
}

/** In half the room, when nothing more is to be learned. */
export function rounded({ rows, classes, values }: Weights): Weights {
  let most = 0;
  for (let at = 0; at < values.length; at++) most = Math.max(most, Math.abs(values[at] as number));
  const unit = (most || 1) / 0x7fff;
  return {
    rows,
    classes,
    values: new Int16Array(values.length).map((_, at) => Math.round((values[at] as number) / unit)),
    unit,
  };
}

/** How likely each class is for each of several groups of rows. */
export function chances({ classes, values, unit }: Weights, groups: number[][]): Float64Array {
  const all = new Float64Array(groups.length * classes);
  for (let group = 0, begin = 0; group < groups.length; group++, begin += classes) {
    const rows = groups[group] as number[];
    const end = begin + classes;
    for (let at = 0; at < rows.length; at += AT_ONCE) {
      let one = (rows[at] as number) * classes;
      let two = (rows[at + 1] as number) * classes;
      let three = (rows[at + 2] as number) * classes;
      let four = (rows[at + 3] as number) * classes;
      for (let to = begin; to < end; to++) {
        const first = (values[one++] as number) + (values[two++] as number);
        all[to] = (all[to] as number) + first + (values[three++] as number) + (values[four++] as number);
      }
    }
    // Long sentences have many signs, which together say no more than those of a short one.
    const each = unit / Math.sqrt(rows.length || 1);
    let most = Number.NEGATIVE_INFINITY;
    for (let to = begin; to < end; to++) most = Math.max(most, all[to] as number);
    let sum = 0;
    for (let to = begin; to < end; to++) sum += all[to] = Math.exp(((all[to] as number) - most) * each);
    for (let to = begin; to < end; to++) all[to] = (all[to] as number) / sum;
  }
  return all;
}

/** Tells whether it was known before. */
export function learnClass(weights: Learning, sentence: number[][], right: number): boolean {
  const likely = chances(weights, sentence);
  if ((likely[right] as number) > SURE) return true;
  const miss = likely.map((chance, one) => (one === right ? 1 : 0) - chance);
  move(weights, sentence, miss);
  return false;
}

/** Moves the weights towards what was right: `miss` is how much of each class was lacking in each group. */
function move({ classes, values, moved }: Learning, groups: number[][], miss: Float64Array): void {
  const wrong = new Int32Array(classes);
  for (let group = 0, begin = 0; group < groups.length; group++, begin += classes) {
    let [count, square] = [0, 0];
    for (let one = 0; one < classes; one++) {
      const missing = miss[begin + one] as number;
      if (Math.abs(missing) < NEARLY) continue;
      wrong[count++] = one;
      square += missing * missing;
    }
    if (!count) continue;
    const rows = groups[group] as number[];
    for (let at = 0; at < rows.length; at++) {
      const row = rows[at] as number;
      moved[row] = (moved[row] as number) + square;
      const step = RATE / Math.sqrt(moved[row] as number);
      for (let one = 0; one < count; one++) {
        const to = row * classes + (wrong[one] as number);
        values[to] = (values[to] as number) + step * (miss[begin + (wrong[one] as number)] as number);
      }
    }
  }
}

/** Who is as sure as this of what is right learns nothing more from it. */
const SURE = 0.9;
/** How much is learned from each example. */
const RATE = 1.5;
/** What was right but for this teaches nothing. */
const NEARLY = 0.01;

/** All ways to label a sentence, word by word. */
interface Ways {
  /** How likely each label is for each word alone. */
  alone: Float64Array;
  /** How likely it is behind all that stands before. */
  ahead: Float64Array;
  /** How well each word fits behind them. */
  fits: Float64Array;
}

function waysOf({ words, follows }: Chain, sentence: number[][]): Ways {
  const { classes } = words;
  const alone = chances(words, sentence);
  const ahead = new Float64Array(alone.length);
  const fits = new Float64Array(sentence.length);
  for (let word = 0, begin = 0; word < sentence.length; word++, begin += classes) {
    for (let last = word ? 0 : classes; last < classes + (word ? 0 : 1); last++) {
      const before = word ? (ahead[begin - classes + last] as number) : 1;
      if (before < NEVER) continue;
      for (let to = begin, from = last * classes; to < begin + classes; to++, from++)
        ahead[to] = (ahead[to] as number) + before * (follows[from] as number);
    }
    let fit = 0;
    for (let at = begin; at < begin + classes; at++) fit += ahead[at] = (ahead[at] as number) * (alone[at] as number);
    for (let at = begin; at < begin + classes; at++) ahead[at] = (ahead[at] as number) / fit;
    fits[word] = fit;
  }
  return { alone, ahead, fits };
}

/** What is less likely only takes time. */
const NEVER = 1e-4;

/** Tells which labels it would have given: `right` itself where that was known before. */
export function learnChain(chain: Chain<Learning>, sentence: number[][], right: number[]): number[] {
  const { words, follows } = chain;
  const { classes } = words;
  const { alone, ahead, fits } = waysOf(chain, sentence);
  let chance = 1;
  for (let word = 0, last = classes; word < right.length; last = right[word++] as number) {
    const label = right[word] as number;
    chance *= (alone[word * classes + label] as number) * (follows[last * classes + label] as number);
    chance /= fits[word] as number;
  }
  if (chance > SURE) return right;
  const taken = right.slice();
  const miss = new Float64Array(alone.length);
  const missNext = new Float64Array(follows.length);
  /** How well the sentence goes on behind each label. */
  const behind = new Float64Array(alone.length).fill(1, -classes);
  for (let word = right.length - 1, begin = word * classes; word >= 0; word--, begin -= classes) {
    const label = right[word] as number;
    let most = 0;
    for (let at = begin; at < begin + classes; at++) {
      const chance = (ahead[at] as number) * (behind[at] as number);
      if (chance > most) [most, taken[word]] = [chance, at - begin];
      miss[at] = -chance;
    }
    miss[begin + label] = (miss[begin + label] as number) + 1;
    if (!word) break;
    for (let at = begin; at < begin + classes; at++)
      behind[at] = ((behind[at] as number) * (alone[at] as number)) / (fits[word] as number);
    for (let last = 0; last < classes; last++) {
      const before = ahead[begin - classes + last] as number;
      if (before < NEVER) continue;
      let sum = 0;
      for (let at = begin, next = last * classes; at < begin + classes; at++, next++) {
        const goesOn = (follows[next] as number) * (behind[at] as number);
        sum += goesOn;
        missNext[next] = (missNext[next] as number) - before * goesOn;
      }
      behind[begin - classes + last] = sum;
    }
    const next = (right[word - 1] as number) * classes + label;
    missNext[next] = (missNext[next] as number) + 1;
  }
  missNext.set(miss.subarray(0, classes), classes * classes);
  move(words, sentence, miss);
  for (let next = 0; next < follows.length; next++)
    if (missNext[next]) follows[next] = (follows[next] as number) * Math.exp(SLOWLY * (missNext[next] as number));
  return taken;
}

/** What follows what is the same in all sentences, and soon known. */
const SLOWLY = 0.05;

export interface Labelled {
  labels: number[];
  /** How likely it is that all of them are right. */
  chance: number;
}

/** The best labels: those with the needed one, where that is not far off. */
export function labelsOf(chain: Chain, sentence: number[][], needed?: number): Labelled {
  const ways = waysOf(chain, sentence);
  const best = bestWay(chain, ways);
  if (needed === undefined || best.labels.includes(needed)) return best;
  const others = sentence.map((_, word) => bestWay(chain, ways, word, needed));
  const other = others.reduce((one, other) => (other.chance > one.chance ? other : one), { labels: [], chance: 0 });
  return other.chance > best.chance / FAR ? other : best;
}

const FAR = 40;

/** The likeliest labels; where one is given for a word, it has that. */
function bestWay({ words, follows }: Chain, { alone, fits }: Ways, given = -1, label = 0): Labelled {
  const { classes } = words;
  const from = new Int32Array(alone.length);
  let best = new Float64Array(classes + 1).fill(1, classes);
  for (let word = 0; word < fits.length; word++) {
    const next = new Float64Array(classes + 1);
    for (let last = 0; last <= classes; last++) {
      const before = (best[last] as number) / (fits[word] as number);
      if (!before) continue;
      for (let to = 0; to < classes; to++) {
        const way = before * (follows[last * classes + to] as number) * (alone[word * classes + to] as number);
        if (way <= (next[to] as number) || (word === given && to !== label)) continue;
        next[to] = way;
        from[word * classes + to] = last;
      }
    }
    best = next;
  }
  const chance = Math.max(...best);
  const labels: number[] = [];
  for (let at = best.indexOf(chance), word = fits.length - 1; word >= 0; word--) {
    labels.unshift(at);
    at = from[word * classes + at] as number;
  }
  return { labels, chance };
}
