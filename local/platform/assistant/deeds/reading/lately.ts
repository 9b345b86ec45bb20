/** What is kept of the same thing: then all is forgotten, so that the memory stays as it was. */
const MOST = 4000;

/**
 * What was made lately, by what it was made of. With each message the last ones are read again, and nothing has changed in
 * them.
 */
export function lately<Made>(): (of: string, make: () => Made) => Made {
  const kept = new Map<string, Made>();
  return (of, make) => {
    const known = kept.get(of);
    if (known !== undefined) return known;
    if (kept.size >= MOST) kept.clear();
    const made = make();
    kept.set(of, made);
    return made;
  };
}
