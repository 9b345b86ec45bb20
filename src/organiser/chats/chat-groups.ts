import type { Conversation } from '../../store/app-state';

export interface ChatGroup {
  name: 'pinned' | 'noDate' | `${number}`;
  chats: Conversation[];
}

/** The pinned conversations, then those of each year from the newest, then those without a date. */
export function groupChats(conversations: Conversation[]): ChatGroup[] {
  const groups = new Map<ChatGroup['name'], Conversation[]>();
  for (const conversation of conversations) {
    const name = conversation.pinned ? 'pinned' : yearOf(conversation.updatedAt || conversation.createdAt);
    const group = groups.get(name) ?? [];
    group.push(conversation);
    groups.set(name, group);
  }
  return [...groups].map(([name, chats]) => ({ name, chats })).sort((one, other) => rank(other) - rank(one));
}

/** The first rows of all groups together; a group without any is left out. */
export function firstRows(groups: ChatGroup[], count: number): ChatGroup[] {
  let left = count;
  return groups.flatMap(({ name, chats }) => {
    const shown = chats.slice(0, left);
    left -= shown.length;
    return shown.length ? [{ name, chats: shown }] : [];
  });
}

function rank({ name }: ChatGroup): number {
  if (name === 'pinned') return Number.POSITIVE_INFINITY;
  return name === 'noDate' ? Number.NEGATIVE_INFINITY : Number(name);
}

/** The year as it was written, whatever the time zone here. */
function yearOf(time: string): ChatGroup['name'] {
  const written = /^(\d{4})-\d{2}-\d{2}/.exec(time)?.[1] ?? /^[^/]*\/[^/]*\/(\d{4})$/.exec(time)?.[1];
  const year = written === undefined ? new Date(time).getFullYear() : Number(written);
  return Number.isNaN(year) ? 'noDate' : `${year}`;
}
