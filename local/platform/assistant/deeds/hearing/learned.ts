import { createHash, randomUUID } from 'node:crypto';
import { mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { deserialize, serialize } from 'node:v8';
import { type Example, examplesIn, isKind, type Kind } from './examples';
import { type Learned, learnFrom } from './learn';

const HERE = import.meta.dirname;
/** When one of these changes, all is learned anew. */
const LEARNING = [
  ...['examples', 'examples.ts', 'signs.ts', 'linear.ts', 'learn.ts'],
  // These read the words.
  ...['../reading', '../../../days.ts', '../../../../../src/util'],
];

/** What the examples teach. It is there before the platform answers anybody: a build has learned it, or the start does. */
const learned = keptIn('.local/learned', LEARNING.flatMap(filesIn), () => learnFrom(allExamples()));

/** Before the tests, so that they need not learn each for itself. */
export function setup(): void {}

export function whatIsLearned(): Learned {
  return learned;
}

export function allExamples(): Example[] {
  return allSentences().flatMap(({ kind, text }) => examplesIn(kind, text));
}

export interface Sentence {
  kind: Kind;
  text: string;
  /** The file and the line in it. */
  from: string;
}

export function allSentences(): Sentence[] {
  return filesIn('examples').flatMap(({ name, text: lines }) => {
    const kind = name.replace('.txt', '');
    if (!isKind(kind)) throw new Error(`No kind of request: ${name}`);
    return lines.split('\n').flatMap((text, at) => (text ? { kind, text, from: `${name}:${at + 1}` } : []));
  });
}

/** The file, or those of the folder. */
function filesIn(path: string): { name: string; text: string }[] {
  const names = path.endsWith('.ts') ? [''] : readdirSync(join(HERE, path)).sort();
  return names.map((name) => ({ name, text: readFileSync(join(HERE, path, name), 'utf8') }));
}

/** What the file holds if it was made from the same, and otherwise what is made now. */
export function keptIn<Made>(file: string, from: unknown, make: () => Made): Made {
  const source = createHash('sha1').update(JSON.stringify(from)).digest('hex');
  try {
    const kept = deserialize(readFileSync(file));
    if (kept.source === source) return kept.made;
  } catch {
    // There is none yet, or half of one.
  }
  const made = make();
  try {
    mkdirSync(dirname(file), { recursive: true });
    // Others may read or write it at this moment.
    const next = `${file}.${randomUUID()}`;
    writeFileSync(next, serialize({ source, made }));
    renameSync(next, file);
  } catch {
    // Where nothing can be kept, each start learns.
  }
  return made;
}
