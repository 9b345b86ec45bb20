/*
 * Turns a list of routes into one lookup function. It tries the literal address first and then the
 * patterns in the order of the list, so among patterns that overlap the earlier one answers.
 */
import type { Route } from './route';

type Address = Pick<Route, 'method' | 'path'>;

export interface Found<Any extends Address = Route> {
  route: Any;
  params: Map<string, string>;
}

/** Finds the route of a request. Where a fixed path and one with parameters both fit, the fixed one answers. */
export function createRouter<Any extends Address>(
  routes: Any[],
): (method: string, path: string) => Found<Any> | undefined {
  const fixed = new Map<string, Any>();
  const open: { route: Any; pattern: RegExp; names: string[] }[] = [];

  for (const route of routes) {
    const address = `${route.method} ${route.path}`;
    if (fixed.has(address)) throw new Error(`Two routes answer ${address}`);
    // Paths with parameters go in here too, so that the same one given twice is caught.
    fixed.set(address, route);
    const names = [...route.path.matchAll(/:(\w+)/g)].map(([, name = '']) => name);
    // `/goals/:id` becomes `^/goals/([^/]+)$`, which takes one part that is not empty.
    if (names.length) open.push({ route, names, pattern: new RegExp(`^${route.path.replace(/:\w+/g, '([^/]+)')}$`) });
  }

  return (method, path) => {
    const exact = fixed.get(`${method} ${path}`);
    if (exact) return { route: exact, params: new Map() };
    for (const { route, pattern, names } of open) {
      // Decoding comes after the match, so `a%2Fb` stays one part and yields `a/b`.
      const values = route.method === method && pattern.exec(path)?.slice(1).map(decoded);
      if (values) return { route, params: new Map(names.map((name, index) => [name, values[index] ?? ''])) };
    }
    return undefined;
  };
}

function decoded(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    // A malformed escape such as `%zz` makes the decoding throw; the part is then passed on as it
    // came.
    return part;
  }
}
