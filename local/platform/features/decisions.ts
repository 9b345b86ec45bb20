import { randomUUID } from 'node:crypto';
import type { DecisionCard } from '../../../src/store/app-state';
import { type Feature, get, post } from '../feature';
import { readFields, text } from '../fields';
import { table } from '../records';
import { Refusal } from '../refusal';

const OPEN_CARDS = 5;
const NOTE_LENGTH = 1000;

/** The questions that the assistant left to the user. */
export const decisions = table<DecisionCard>('decisions', randomUUID);

export const decisionFeatures: Feature[] = [
  get<{ decisions: DecisionCard[] }>('/api/vorla/decisions', ({ mine }) => {
    const open = mine(decisions)
      .all()
      .filter(({ status }) => status === 'open');
    return { decisions: open.slice(-OPEN_CARDS) };
  }),
  post('/api/vorla/decisions/:id/answer', ({ mine, param, body }) => {
    const card = mine(decisions).get(param('id'));
    const { choice, note } = readFields(body, { choice: text(1000), note: text(NOTE_LENGTH) });
    if (choice && !card.options.includes(choice))
      throw new Refusal(400, 'هذا الخيار ليس من خيارات البطاقة', 'The card has no such option');
    if (!choice && !note.trim()) throw new Refusal(400, 'اختر جوابًا أو اكتبه', 'Choose an answer, or write one');
    return {
      decision: Object.assign(card, { choice, note, status: 'answered', answeredAt: new Date().toISOString() }),
    };
  }),
];
