import { randomUUID } from 'node:crypto';
import type { PlatformButton } from '../../../src/platform/endpoints/buttons';
import { adding, listing, removing } from '../collection';
import { needed, type Reader, readFields, trimmed } from '../fields';
import { table } from '../records';
import { Refusal } from '../refusal';

const action: Reader<PlatformButton['action']> = (value) => {
  const { kind, roomId, text } = readFields(value, { kind: trimmed(20), roomId: trimmed(60), text: trimmed(2000) });
  if (kind === 'guide') return { kind };
  if (kind === 'room' && roomId) return { kind, roomId };
  if (kind === 'send' && text) return { kind, text };
  throw new Refusal(400, 'هذا الإجراء غير متاح للأزرار', 'A button can’t do this');
};

const buttons = {
  table: table<Omit<PlatformButton, 'ownerEmail'>>('buttons', randomUUID),
  path: '/api/buttons',
  list: 'buttons',
  item: 'button',
  fields: { name: needed(trimmed(60)), action },
};

/** The user's own buttons in the conversation. */
export const buttonFeatures = [listing(buttons), adding(buttons), removing(buttons)];
