/*
 * Checks the operations against a fake host that answers by method and address and records what
 * was sent. The main test replays a table of calls and expects exactly one request for each, and a
 * second one fails when an operation has no row. The rest cover odd replies, approvals and the
 * studio's address.
 */
import { expect, test } from 'vitest';
import { requests } from '../../testing/platform-requests';
import { fakeHost } from '../fake-host';
import { endpoints } from '.';
import { designStudioUrl } from './designs';

const table = requests.split('\n').filter(Boolean).map(readLine);
const operations = endpoints as unknown as Record<string, (...args: unknown[]) => Promise<unknown>>;

// Content-Type is expected only with a body, and the table's seconds become milliseconds. A name
// that no operation has sends nothing, and so fails the comparison.
test.each(table)('$call sends $request', async ({ name, args, to, body, seconds }) => {
  const sent = fakeHost({ [to]: [{ body: {} }] });
  await operations[name]?.(...args);
  const headers = body ? { 'Content-Type': 'application/json' } : {};
  expect(sent).toEqual([{ to, headers, body, timeoutMs: seconds * 1000 }]);
});

test('every operation stands in the table', () => {
  expect(Object.keys(operations).filter((name) => !table.some((row) => row.name === name))).toEqual([]);
});

test.each([
  ['fetchWorkspaces', 'GET /api/auth/me', { user: { workspaces: '[{"id":"w1"}]' } }, [{ id: 'w1' }]],
  ['fetchWorkspaces', 'GET /api/auth/me', { user: { workspaces: '{"id":"w1"}' } }, []],
  ['fetchWorkspaces', 'GET /api/auth/me', { user: { workspaces: '[{"id"' } }, []],
  ['fetchDialect', 'GET /api/auth/me', { user: { dialect: 'gulf' } }, 'gulf'],
  ['fetchDialect', 'GET /api/auth/me', { user: { dialect: 7 } }, null],
  ['fetchCustomButtons', 'GET /api/buttons', { buttons: [{ id: 'b1' }] }, [{ id: 'b1' }]],
  ['fetchCustomButtons', 'GET /api/buttons', { buttons: 'none' }, []],
  ['fetchActivityLog', 'GET /api/vorla/activity-log?filter=all&limit=100', '', { items: [], total: 0 }],
  ['fetchActivityLogItem', 'GET /api/vorla/activity-log/', {}, null],
])('%s reads the reply to %s', async (name, to, body, expected) => {
  fakeHost({ [to]: [{ body }] });
  expect(await operations[name]?.()).toEqual(expected);
});

// The answers are used in turn: the first preference gets 200 and the approval follows, the second
// gets 500 and no approval is sent. The id 'abc' is refused before any request, so three calls
// leave three requests.
test('a kind of act is approved for good only when the platform remembers it', async () => {
  const sent = fakeHost({ 'POST /api/approvals/prefs': [200, 500], 'POST /api/approvals/12/approve': [200] });
  await endpoints.decidePlatformApproval(12, 'always', 'gmail.send');
  await expect(endpoints.decidePlatformApproval(12, 'always', 'gmail.send')).rejects.toMatchObject({ status: 500 });
  await expect(operations.decidePlatformApproval?.('abc', 'once')).rejects.toThrow('missing approval id');
  const preference = 'POST /api/approvals/prefs';
  expect(sent.map(({ to }) => to)).toEqual([preference, 'POST /api/approvals/12/approve', preference]);
});

test('the design studio opens at a design, or at a new one', () => {
  expect(designStudioUrl(7)).toMatch(/\/#\/studio\?id=7$/);
  expect(designStudioUrl()).toMatch(/\/#\/studio\?new=1$/);
});

/**
 * From f("a", 1) = POST /x {"b":2} 20 come the args ["a", 1], the target POST /x, the body as the
 * text {"b":2} and 20 seconds. Without a body the default null applies. A line of another shape
 * leaves args undefined, and JSON.parse throws.
 */
function readLine(line: string) {
  const [, call = '', name = '', args, request, to = '', body = null, seconds] =
    /^((\w+)\((.*)\)) = ((\w+ \S+)(?: (.+))?) (\d+)$/.exec(line) ?? [];
  return { call, request, name, args: JSON.parse(`[${args}]`), to, body, seconds: Number(seconds) };
}
