import { webAddress } from '../../util/address';
import { isNumber } from '../../util/number';
import { type AnyRecord, isRecord, recordsOf } from '../../util/record';
import { isText, textsOf } from '../../util/text';
import type { MessageExtras } from '../app-state';
import { withTexts } from './lists';

/** What is sound of a stored value; nothing where the message is better shown without it. */
type Extra = (value: unknown) => unknown;

/** What a message shows beside its text, as far as the page goes through it or writes it out. */
const extras = {
  at: number,
  waitingSince: number,
  memoryUsedCount: number,
  errorDetail: text,
  replyText: text,
  files: textsOf,
  steps: textsOf,
  addresses: (value) => textsOf(value).filter((address) => webAddress(address, '')),
  attach: record(['name', 'type'], (attach) => ({ size: number(attach.size) ?? 0 })),
  translation: record(['targetName']),
  professionButtons: records('label', 'prompt'),
  selfCheck: records('label', 'detail'),
  connections: records('name', 'title', 'need'),
  thinking: record([], ({ steps }) => ({ steps: records('label')(steps) })),
  skillBuildOffer: record(['description']),
  skillBuildRequested: record(['status']),
} satisfies { [Name in keyof MessageExtras]?: Extra };
const repairs = Object.entries<Extra>(extras);

/** Repairs in place what stands beside a stored message's text. */
export function repairExtras(message: AnyRecord): void {
  for (const [name, repair] of repairs) {
    const value = message[name];
    if (value !== undefined && value !== null) message[name] = repair(value);
  }
}

function number(value: unknown): number | undefined {
  return isNumber(value) ? value : undefined;
}

function text(value: unknown): string | undefined {
  return isText(value) ? value : undefined;
}

function record(texts: string[], more: (value: AnyRecord) => AnyRecord = () => ({})): Extra {
  return (value) => (isRecord(value) ? Object.assign(withTexts(...texts)(value), more(value)) : undefined);
}

function records(...texts: string[]): Extra {
  return (value) => recordsOf(value).map(withTexts(...texts));
}
