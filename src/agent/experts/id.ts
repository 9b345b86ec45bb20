/** The experts' own form of an id. */
export function expertsId(): string {
  return ['x', Date.now().toString(36), Math.floor(Math.random() * 1_000_000).toString(36)].join('');
}
