/*
 * Checks the schedule functions against a table of automations and fixed moments. Each row gives
 * an automation, the moment at which it is asked about, the status expected then and the next run
 * in UTC. One body puts every row to all four functions, so a status and the answers about due and
 * missed can't drift apart.
 */
import { expect, test } from 'vitest';
import { automationIsDue, automationIsMissed, automationNextRunAt, automationRunStatus } from './automation-schedule';

/**
 * 07:30 in Amman is 04:30 UTC, because the schedule reads the time at +03:00. The last run was the
 * day before, so the turn of 1 May is still open.
 */
const daily = { kind: 'recurring', time: '07:30', lastRunDate: '2024-04-30' };
/**
 * 00:15 in Amman is 21:15 UTC of the day before. At 20:59 UTC on 1 May it is 23:59 there, still
 * the day of the last run; at 21:30 UTC the next day has begun and its turn is due.
 */
const early = { ...daily, time: '00:15', lastRunDate: '2024-05-01' };
/**
 * A failed run doesn't finish one that runs once; only a run with the status "ok" does, as in the
 * next constant.
 */
const once = { kind: 'once', runAt: '2024-05-01T10:00:00Z', runs: [{ status: 'failed' }] };
const ranOnce = { ...once, runs: [{ status: 'failed' }, { status: 'ok' }] };

test.each([
  ['a daily one before its time', daily, '2024-05-01T04:29:59.999Z', 'pending', '2024-05-01T04:30:00.000Z'],
  ['a daily one at its time', daily, '2024-05-01T04:30:00Z', 'due', '2024-05-02T04:30:00.000Z'],
  [
    'a daily one that ran today',
    { ...daily, lastRunDate: '2024-05-01' },
    '2024-05-01T09:00:00Z',
    'done',
    '2024-05-02T04:30:00.000Z',
  ],
  [
    'a daily one that was made today after its time',
    { ...daily, createdAt: '2024-05-01T19:35:00Z' },
    '2024-05-01T19:35:00Z',
    'pending',
    '2024-05-02T04:30:00.000Z',
  ],
  [
    'a daily one that was made by a clock that has been set back',
    { ...daily, createdAt: '2027-05-01T19:35:00Z' },
    '2024-05-01T04:30:00Z',
    'due',
    '2024-05-02T04:30:00.000Z',
  ],
  [
    'a daily one that ran today, and tomorrow by a clock that ran ahead',
    { ...daily, lastRunDate: '2024-05-02', runs: [{ status: 'ok', at: '2024-05-01T04:30:00Z' }] },
    '2024-05-01T09:00:00Z',
    'done',
    '2024-05-02T04:30:00.000Z',
  ],
  ['a daily one after midnight in Amman', early, '2024-05-01T21:30:00Z', 'due', '2024-05-02T21:15:00.000Z'],
  ['a daily one before midnight in Amman', early, '2024-05-01T20:59:00Z', 'done', '2024-05-01T21:15:00.000Z'],
  ['a daily one with a time that does not exist', { ...daily, time: '24:00' }, '2024-05-01T22:00:00Z', 'pending', null],
  [
    'a kind written otherwise is daily',
    { ...daily, kind: 'Once' },
    '2024-05-01T04:30:00Z',
    'due',
    '2024-05-02T04:30:00.000Z',
  ],
  ['one that runs once, before its moment', once, '2024-05-01T09:59:59Z', 'pending', '2024-05-01T10:00:00.000Z'],
  ['one that runs once, a day late', once, '2024-05-02T10:00:00Z', 'due', '2024-05-01T10:00:00.000Z'],
  ['one that runs once, later still', once, '2024-05-02T10:00:00.001Z', 'missed', '2024-05-01T10:00:00.000Z'],
  ['one that ran once', ranOnce, '2024-05-03T10:00:00Z', 'done', null],
  ['one without a readable moment', { ...once, runAt: 'soon' }, '2024-05-03T10:00:00Z', 'pending', null],
  ['no automation', null, '2024-05-03T10:00:00Z', 'pending', null],
])('%s', (_, automation, at, status, next) => {
  const now = new Date(at);
  expect(automationRunStatus(automation, now)).toBe(status);
  expect(automationNextRunAt(automation, now.getTime())).toBe(next);
  // A missed one stays due, so both statuses must answer true here.
  expect(automationIsDue(automation, now)).toBe(status === 'due' || status === 'missed');
  expect(automationIsMissed(automation, now)).toBe(status === 'missed');
});
