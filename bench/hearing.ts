/*
 * Tells how well sentences are heard that were not learned from. `showHearing` splits all
 * sentences in two, learns from the larger part, hears each sentence of the other and compares the
 * result with the kind and the brackets written in the example. The trials then feed two tables:
 * figures by language, and mistakes by kind. Last, the contradictions among all sentences are
 * printed, learned and tried alike, since these can explain mistakes that no learning removes.
 */
import { type Example, examplesIn, KINDS, type Kind } from '../local/platform/assistant/deeds/hearing/examples';
import { type Heard, hear, labelled } from '../local/platform/assistant/deeds/hearing/hear';
import { type Learned, learnFrom } from '../local/platform/assistant/deeds/hearing/learn';
import { allSentences, type Sentence } from '../local/platform/assistant/deeds/hearing/learned';
import { plainOf } from '../local/platform/assistant/deeds/reading/words';
import { contradictions } from './contradictions';

/** One sentence in so many is not learned from, and has to be heard. */
const TRIED = 10;
/** What is as likely as this counts as sure. */
const SURE = 0.75;
/** So many sentences show how others like them are taken. */
const SHOWN = 3;

interface Trial {
  kind: Kind;
  heard: Kind;
  isArabic: boolean;
  isSure: boolean;
  /** Whether each part has all its words and no others. */
  hasParts: boolean;
}

/** Nothing was said before these sentences: in a conversation, a reply like "the second one" is heard better. */
export function showHearing(): void {
  // The two parts must not overlap: a tried sentence that was also learned from would make the
  // figures look better than they are.
  const sentences = allSentences();
  const others = sentences.filter((sentence) => !isTried(sentence));
  const learned = learnFrom(others.flatMap(({ kind, text }) => examplesIn(kind, text)));
  const trials = sentences.filter(isTried).map((sentence) => trialOf(sentence, learned));
  console.table({
    Arabic: figuresOf(trials.filter(({ isArabic }) => isArabic)),
    English: figuresOf(trials.filter(({ isArabic }) => !isArabic)),
    all: figuresOf(trials),
  });
  const kinds = KINDS.map((kind) => [kind, mistakesIn(trials.filter((trial) => trial.kind === kind))] as const);
  // The kinds that are heard worst come first.
  console.table(Object.fromEntries(kinds.sort(([, one], [, other]) => one['right %'] - other['right %'])));
  showContradictions(sentences);
}

/** By its own letters, so that it stays the same whatever is written beside it. */
function isTried({ text }: Sentence): boolean {
  // The remainder of the sum decides: "pay" gives 112 + 97 + 121 = 330 and is tried, "hi" gives
  // 209 and is learned from. The brackets count as letters too, so marking a sentence differently
  // can move it to the other part. Equal texts fall on the same side.
  return [...text].reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % TRIED === 0;
}

function trialOf({ kind, text }: Sentence, learned: Learned): Trial {
  const { words, labels } = examplesIn(kind, text)[0] as Example;
  const orders = hear(words, {}, learned);
  // More than one order counts as the kind "several", whatever the single orders are. The trial is
  // sure only if each of its orders is.
  return {
    kind,
    heard: orders.length > 1 ? 'several' : (orders[0] as Heard).kind,
    isArabic: /\p{Script=Arabic}/u.test(text),
    isSure: orders.every(({ chance }) => chance > SURE),
    hasParts: saidIn(orders.flatMap(({ parts }) => parts)) === saidIn(labelled(words, labels).parts),
  };
}

function saidIn(parts: Heard['parts']): string {
  // The parts are compared in their order, so the same parts in another order don't match.
  return parts.map(({ part, words }) => `${part}: ${plainOf(words)}`).join('\n');
}

function isRight({ kind, heard }: Trial): boolean {
  return kind === heard;
}

function figuresOf(trials: Trial[]) {
  // Two of the percentages have a smaller base than all trials. If 180 of 200 kinds are right and
  // 171 of those have their parts, the table shows 90 and 95.
  const right = trials.filter(isRight);
  const sure = trials.filter(({ isSure }) => isSure);
  return {
    tried: trials.length,
    'right kind %': percent(right, trials),
    'of these, all words right %': percent(
      right.filter(({ hasParts }) => hasParts),
      right,
    ),
    'sure %': percent(sure, trials),
    'of these, right %': percent(sure.filter(isRight), sure),
  };
}

function percent(some: Trial[], all: Trial[]): number {
  // Rounds to one decimal: 2 of 3 gives 667 / 10 = 66.7. If `all` is empty, the result is NaN and
  // not 0.
  return Math.round((1000 * some.length) / all.length) / 10;
}

function mistakesIn(trials: Trial[]) {
  const mistakes = KINDS.map((kind) => ({
    kind,
    count: trials.filter((trial) => trial.heard === kind && !isRight(trial)).length,
  }));
  // Kinds that were never heard by mistake drop out here, so the list can have fewer than three
  // entries or be empty.
  const most = mistakes.filter(({ count }) => count).sort((one, other) => other.count - one.count);
  return {
    tried: trials.length,
    'right %': percent(trials.filter(isRight), trials),
    'mostly mistaken for': most
      .slice(0, 3)
      .map(({ kind, count }) => `${kind} ${count}`)
      .join(', '),
  };
}

function showContradictions(sentences: Sentence[]): void {
  const groups = contradictions(sentences);
  console.log(groups.length ? 'These examples contradict each other:' : 'No examples contradict each other.');
  for (const ways of groups) {
    console.log();
    for (const alike of ways) {
      // Of five sentences taken alike, three are printed with their origin, and the line after
      // them counts the other two.
      for (const { from, text } of alike.slice(0, SHOWN)) console.log(`${from} ${text}`);
      if (alike.length > SHOWN) console.log(`… and ${alike.length - SHOWN} more like these`);
    }
  }
}
