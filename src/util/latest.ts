/** Numbers requests of which only the newest counts: each call gives a test that holds until the next one. */
export function latest(): () => () => boolean {
  let newest = 0;
  return () => {
    const mine = ++newest;
    return () => mine === newest;
  };
}
