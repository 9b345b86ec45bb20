/*
 * Checks approval papers and decision cards through the shared live state, which starts blank for
 * each test. Within a test the calls build on one another: a card merged, answered or dropped by
 * one call decides what the next one finds. The expected lists pin down order as well as content.
 */
import { beforeEach, expect, test } from 'vitest';
import { decide, editDecision, newDecision } from './approval-papers';
import * as cards from './decision-cards';
import { replaceState, state } from './live-state';
import { blankState } from './state-fields';

beforeEach(() => replaceState(blankState()));

test('a paper keeps its last note and asks anew when its wording changes', () => {
  // `String()` throws a TypeError on this `why`, since neither its `toString` nor its `valueOf`
  // gives a primitive. The paper must be filed all the same, with an empty text.
  const paper = newDecision({ title: 'دفع الفاتورة', why: { toString: null } });
  expect(decide(paper.id, 'rejected', 'المبلغ كبير')).toBe(paper);
  decide(paper.id, 'approved');
  expect(paper).toMatchObject({ status: 'approved', why: '', decisionNote: 'المبلغ كبير' });
  editDecision(paper.id, { title: 'دفع نصف الفاتورة' });
  expect(paper).toMatchObject({ status: 'pending', edited: true, decidedAt: '' });
  // The newest entry stands first, so the four calls above read backwards here.
  expect(state.audit.map(({ action }) => action)).toEqual([
    'عدّل ورقة موافقة',
    'وافق على ورقة',
    'رفض ورقة',
    'ورقة موافقة جديدة',
  ]);
  // Plain objects inherit `constructor`, so a lookup by bare key would find something for an id
  // that no paper has.
  expect(decide('constructor', 'approved')).toBeNull();
});

test('an answer given here waits until the platform has it, whatever comes in between', () => {
  cards.setDecisionCards([{ id: 7, question: 'أي يوم؟', options: ['الأحد', ' '] }, { id: 8 }]);
  cards.saveDecisionAnswerLocal(7, 'الأحد', 'ن'.repeat(1500), true);
  // Card 8 doesn't come in and is open, so it goes. Card 7 comes in open and keeps its stored
  // answer.
  cards.setDecisionCards([{ id: '7', question: 'أي يوم؟' }]);
  expect(cards.pendingDecisionAnswers()).toEqual(state.decisionCards);
  expect(state.decisionCards).toMatchObject([{ id: '7', choice: 'الأحد', note: 'ن'.repeat(1000), savedLocally: true }]);
  cards.markDecisionAnswerSynced('7');
  expect(cards.pendingDecisionAnswers()).toEqual([]);

  // An incoming answer beats the stored one, and `answer` fills `choice` when that is empty.
  cards.setDecisionCards([{ id: '7', status: 'answered', answer: 'الاثنين' }]);
  expect(state.decisionCards).toMatchObject([{ choice: 'الاثنين', savedLocally: false }]);
  expect(cards.saveDecisionAnswerLocal('8', '', '', true)).toBeNull();
});

test('new cards come in a fixed order, and answered ones keep their place before them', () => {
  const ids = () => state.decisionCards.map(({ id }) => id);
  cards.setDecisionCards(['b', '12', 'a', '3', '__proto__'].map((id) => ({ id })));
  // Object keys that are whole numbers come first, in ascending order, then the others as they
  // were inserted. `Object.fromEntries` makes `__proto__` an ordinary key, so that card isn't
  // lost.
  expect(ids()).toEqual(['3', '12', 'b', 'a', '__proto__']);
  cards.setDecisionCards(Array.from({ length: 10 }, (_, id) => ({ id: id + 20, status: 'answered' })));
  // Ten answered cards fill the limit, so the new one is eleventh and cut off: `setDecisionCards`
  // makes no room by itself.
  cards.setDecisionCards([{ id: 'new' }]);
  expect(ids()).toEqual(Array.from({ length: 10 }, (_, id) => `${id + 20}`));
});

test('a reply’s question joins the open ones, and answers that the platform has make room for it', () => {
  const ids = () => state.decisionCards.map(({ id }) => id);
  cards.addDecisionCards([{ id: 'a' }, { id: 'b' }]);
  cards.addDecisionCards([{ id: 'c' }]);
  expect(ids()).toEqual(['a', 'b', 'c']);
  cards.takeDecisionCards([{ id: 'c' }]);
  expect(ids()).toEqual(['c']);

  replaceState(blankState());
  cards.setDecisionCards(Array.from({ length: 10 }, (_, place) => ({ id: `q${place}` })));
  for (const id of ids()) cards.saveDecisionAnswerLocal(id, 'نعم', '', id === 'q0');
  cards.addDecisionCards([{ id: 'new' }, { id: 'q5' }]);
  // Nine answers besides `q5` and two incoming ids make eleven, one over ten. `q0` still waits to
  // be sent, so `q1`, the oldest that doesn't, leaves. `q5` comes in open and keeps its place and
  // answer.
  expect(ids()).toEqual(['q0', 'q2', 'q3', 'q4', 'q5', 'q6', 'q7', 'q8', 'q9', 'new']);
});
