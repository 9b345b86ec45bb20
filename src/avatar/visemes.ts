/** Mouth shapes as a written text suggests them. */
export type Viseme = 'rest' | 'closed' | 'narrow' | 'mid' | 'open' | 'round';

const DEFAULT_OPENNESS = 0.45;
const OPENNESS = new Map(
  Object.entries({
    اأإآ: 0.9,
    ىa: 0.85,
    e: 0.7,
    حعهho: 0.65,
    يئغخءi: 0.6,
    تدطسزشجنلرtdsznlr: 0.55,
    ضصكقkgu: 0.5,
    وؤثذظ: 0.45,
    فfv: 0.35,
    بمbmp: 0.12,
  }).flatMap(([letters, openness]) => [...letters].map((letter) => [letter, openness] as const)),
);
const ROUND = /^[وؤou]$/i;
const PAUSE = /^[ \n\t]$/;

export function visemeForChar(char: string): { viseme: Viseme; openness: number } {
  if (PAUSE.test(char)) return { viseme: 'rest', openness: 0.05 };
  const openness = opennessOf(char);
  return { viseme: ROUND.test(char) ? 'round' : shapeOf(openness), openness };
}

function shapeOf(openness: number): Viseme {
  if (openness < 0.2) return 'closed';
  if (openness < 0.45) return 'narrow';
  return openness < 0.7 ? 'mid' : 'open';
}

function opennessOf(char: string): number {
  return OPENNESS.get(char) ?? OPENNESS.get(char.toLowerCase()) ?? DEFAULT_OPENNESS;
}

/** How long a character takes to say, in whole milliseconds. */
export function estimateCharDurationMs(char: string, rate: number): number {
  const atNormalRate = PAUSE.test(char) ? 70 : opennessOf(char) >= 0.8 ? 200 : 140;
  return Math.round(atNormalRate / (rate > 0 ? rate : 1));
}
