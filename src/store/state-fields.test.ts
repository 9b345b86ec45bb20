import { expect, test } from 'vitest';
import { blankState, migrate } from './state-fields';

test('two blank states share nothing', () => {
  const first = blankState();
  first.conversations.push({} as never);
  first.settings.readAloud = true;
  expect(blankState()).not.toEqual(first);
});

test('a list field that is no list is empty, and entries that are no records are gone', () => {
  const broken = Object.fromEntries(Object.keys(blankState()).map((name) => [name, [null, 7, { id: 'x' }]]));
  const state = migrate({
    ...broken,
    professions: ['نجار', 7],
    conversations: [null, { messages: [null, { id: 'm' }] }],
  });
  expect(state.professions).toEqual(['نجار']);
  expect(state.conversations).toHaveLength(1);
  expect(state.conversations[0]?.messages).toMatchObject([{ id: 'm', text: '', syncState: 'never' }]);
  expect(state.goals).toHaveLength(1);
  expect(state.decisions).toMatchObject([{ id: 'x', title: '' }]);
  expect(migrate({ decisions: 'no list', goals: {} })).toMatchObject({ decisions: [], goals: [] });
});

test('a value of another kind is replaced, and one without a kind of its own stays', () => {
  const broken = { toString: null };
  const state = migrate({
    userName: broken,
    goalsTrack: 'yes',
    isStudent: false,
    avatarPos: { x: 120, y: 300 },
    settings: { voiceName: broken, fontScale: 150, dialect: 'gulf' },
    conversations: [{ id: 'c', title: broken, messages: [{ id: 'm', text: broken }] }],
  });
  expect(state).toMatchObject({
    userName: '',
    goalsTrack: true,
    isStudent: false,
    avatarPos: { x: 120, y: 300 },
    settings: { voiceName: '', fontScale: 150, dialect: 'gulf' },
    conversations: [{ title: '', messages: [{ text: '' }] }],
  });
});

test('a damaged entry is mended, so that the rest of its list shows', () => {
  const answer = { steps: [null, 'بحث'], thinking: { steps: null }, connections: [null], attach: 7, replyText: {} };
  const state = migrate({
    ideas: [{ title: null }],
    brief: [{ text: 7 }],
    decisionCards: [{ id: 'd', question: 'متى؟' }],
    education: { plans: [{ goal: 'حساب' }, { lessonIds: [null, 'l1'] }] },
    conversations: [{ id: 'c', messages: [{ id: 'm', ...answer }] }],
  });
  expect(state).toMatchObject({
    ideas: [{ title: '', desc: '' }],
    brief: [{ title: '', text: '' }],
    decisionCards: [{ question: 'متى؟', options: [] }],
    education: { plans: [{ goal: 'حساب', lessonIds: [] }, { lessonIds: ['l1'] }] },
  });
  expect(state.conversations[0]?.messages[0]).toMatchObject({
    steps: ['بحث'],
    thinking: { steps: [] },
    connections: [],
    attach: undefined,
    replyText: undefined,
  });
});

test('stored records are repaired in place, never copied', () => {
  const conversation = { id: 'c', messages: [{ id: 'm' }] };
  const goal = { title: 'سفر' };
  const state = migrate({ conversations: [conversation], goals: [goal] });
  expect(state.conversations[0]).toBe(conversation);
  expect(state.conversations[0]?.messages[0]).toBe(conversation.messages[0]);
  expect(state.goals[0]).toBe(goal);
});

test('days of older states become times, with the day first', () => {
  const exact = '2026-03-05T10:11:12.000Z';
  const state = migrate({
    lastSignedInEmail: 'l@example.com',
    conversations: [{ id: 'c', createdAt: '05/03/2024', messages: [{ id: 'm' }, { id: 'n', createdAt: exact }] }],
    tasks: [{ id: 't', createdAt: '05/03/2024' }],
  });
  const time = '2024-03-05T00:00:00.000Z';
  expect(state.conversations[0]).toMatchObject({
    createdAt: time,
    legacyDateOnly: true,
    ownerEmail: 'l@example.com',
    syncState: 'dirty',
    messages: [{ createdAt: time, legacyDateOnly: true }, { createdAt: exact }],
  });
  expect(state.conversations[0]?.messages[1]).not.toHaveProperty('legacyDateOnly');
  expect(state.tasks[0]).toMatchObject({ createdAt: '05/03/2024', updatedAt: time });
});

test('a message that was under way when the page closed waits again under its identity', () => {
  const message = { id: 'm', role: 'user', status: 'sent', underWay: true, clientId: 'same' };
  const state = migrate({ conversations: [{ id: 'c', messages: [message] }] });
  expect(state.conversations[0]?.messages[0]).toMatchObject({
    status: 'waiting',
    clientId: 'same',
    waitExpired: false,
    underWay: undefined,
  });
});

test.each([
  [{ enterSends: true }, { enterSends: false, enterSendsMigrated18: true }],
  [
    { enterSends: true, enterSendsMigrated18: true },
    { enterSends: true, enterSendsMigrated18: true },
  ],
  [{ unknownKey: 1 }, { enterSends: false, unknownKey: 1 }],
])('settings %o load as %o', (settings, expected) => {
  expect(migrate({ settings }).settings).toMatchObject(expected);
});

test('buttons, workspaces and automations that can not work are dropped', () => {
  const reminder = { id: 'a1', action: 'chat_reminder', kind: 'recurring', time: '07:05', note: ' ماء ' };
  const state = migrate({
    workspaces: [
      { id: 'w', name: ` ${'س'.repeat(45)}` },
      { id: 'w', name: 'ثان' },
      { id: 'v', name: ' ' },
    ],
    customButtons: [
      { id: 'b', name: 'زر', action: { kind: 'other' } },
      { id: 'b', name: 'زر', action: { kind: 'guide' } },
      { id: 'c', name: 'زر', action: { kind: 'send', text: ' نص ', extra: 1 } },
    ],
    automations: [
      reminder,
      { ...reminder, id: 'a2', time: '24:00' },
      { ...reminder, id: 'a3', note: ' ' },
      { id: 'a4', action: 'refresh_guide', kind: 'once', runAt: '5' },
    ],
  });
  expect(state.workspaces).toEqual([{ id: 'w', name: 'س'.repeat(40) }]);
  expect(state.customButtons).toEqual([{ id: 'c', name: 'زر', action: { kind: 'send', text: 'نص' } }]);
  expect(state.automations).toMatchObject([{ id: 'a1', note: 'ماء', runs: [], lastRunStatus: null }]);
});
