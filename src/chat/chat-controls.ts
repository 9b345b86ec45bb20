/*
 * Reduces whatever a reply carries as its controls to three short lists of known shape. One helper
 * serves the three: it hands each record to a reader, which gives a trimmed entry or undefined,
 * and it drops what came back undefined. The results are spread into one object, so a list that
 * ends up empty leaves no key behind.
 */
import type { MessageExtras } from '../store/app-state';
import { type AnyRecord, isRecord, recordsOf } from '../util/record';
import { cut, isText, oneOf, textOf } from '../util/text';

const CHAT_CONNECTION_NAMES = ['local', 'models', 'search', 'mcp', 'google', 'meta', 'youtube', 'telegram'] as const;

type ChatControls = Pick<MessageExtras, 'professionButtons' | 'selfCheck' | 'connections'>;

/** The controls of a reply as far as they can be used; a list without any is left out. */
export function sanitizeChatControls(full: unknown): ChatControls {
  const { professionButtons, selfCheck, connections }: AnyRecord = isRecord(full) ? full : {};
  return {
    ...listOf('professionButtons', 8, professionButtons, ({ key, label, prompt }) => {
      if (!isWritten(label) || !isWritten(prompt)) return undefined;
      return { key: cut(String(key ?? ''), 40), label: trimmed(label, 60), prompt: trimmed(prompt, 600) };
    }),
    ...listOf('selfCheck', 13, selfCheck, ({ label, ok, detail }) =>
      isWritten(label)
        ? { label: trimmed(label, 120), ok: Boolean(ok), detail: trimmed(textOf(detail), 200) }
        : undefined,
    ),
    ...listOf('connections', 8, connections, ({ name, title, need }) => {
      // A name outside the list above gives undefined, and the entry is dropped even when its
      // title is fine.
      const known = oneOf(name, CHAT_CONNECTION_NAMES, undefined);
      return known && isWritten(title)
        ? { name: known, title: trimmed(title, 120), need: cut(textOf(need), 120) }
        : undefined;
    }),
  };
}

function listOf<Name extends string, Entry>(
  name: Name,
  most: number,
  given: unknown,
  read: (entry: AnyRecord) => Entry | undefined,
): { [key in Name]?: Entry[] } {
  // Unusable entries go before the count is cut: of nine buttons with one lacking a label, eight
  // remain.
  const entries = recordsOf(given)
    .flatMap((entry) => read(entry) ?? [])
    .slice(0, most) as Entry[];
  return entries.length ? ({ [name]: entries } as { [key in Name]?: Entry[] }) : {};
}

function isWritten(value: unknown): value is string {
  return isText(value) && value.trim() !== '';
}

function trimmed(text: string, length: number): string {
  return cut(text.trim(), length);
}
