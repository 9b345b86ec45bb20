import type { Meaning } from '../deed';

/** All that a message asks for, as one; a question where one of its orders is only offered. */
export function together(meaning?: Meaning): Meaning {
  const { more = [], ...first } = meaning ?? { wishes: [] };
  return {
    ...first,
    wishes: [first, ...more].flatMap(({ wishes }) => wishes),
    asks: [first, ...more].find(({ asks }) => asks)?.asks,
  };
}
