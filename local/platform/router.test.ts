/*
 * Checks which route a method and a path lead to, and with which parameters. An undefined route
 * means that nothing may match, as for a trailing slash, an empty part or the wrong method.
 */
import { expect, test } from 'vitest';
import type { Route } from './route';
import { createRouter } from './router';

test.each([
  ['GET', '/goals', '/goals', {}],
  ['GET', '/goals/7', '/goals/:id', { id: '7' }],
  ['GET', '/goals/archive', '/goals/archive', {}],
  ['GET', '/goals/a%2Fb%20c', '/goals/:id', { id: 'a/b c' }],
  ['POST', '/goals/7/steps/2', '/goals/:id/steps/:step', { id: '7', step: '2' }],
  ['GET', '/goals/', undefined, {}],
  ['POST', '/goals//steps/2', undefined, {}],
  ['DELETE', '/goals/7', undefined, {}],
])('%s %s', (method, path, route, params) => {
  // `/goals/:id` comes before `/goals/archive` on purpose: the fixed path has to win whatever the
  // order.
  const find = createRouter([
    on('GET', '/goals/:id'),
    on('GET', '/goals/archive'),
    on('GET', '/goals'),
    on('POST', '/goals/:id/steps/:step'),
  ]);
  const found = find(method, path);
  expect(found?.route.path).toBe(route);
  expect(Object.fromEntries(found?.params ?? [])).toEqual(params);
});

function on(method: Route['method'], path: string): Route {
  return { method, path, handle: () => ({}) };
}
