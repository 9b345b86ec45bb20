import { uid } from '../util/id';
import { asText, cut } from '../util/text';
import { nowIso, todayNum } from '../util/time';
import type { Label, Owned } from './app-state';
import { changeConversation } from './conversations';
import { state } from './live-state';
import { isOwn, owned } from './owner';
import { save } from './persistence';
import { markDirty } from './sync/sync-identity';

interface LabelRules {
  /** The state's list of the labels. */
  field: 'categories' | 'workspaces';
  /** The conversation's field that names its label. */
  ref: 'categoryId' | 'workspaceId';
  nameLength: number;
  max: number;
  createdAt: () => string;
  /** Whether the platform keeps the conversation's label too. */
  synced: boolean;
}

export const categories = labelList({
  field: 'categories',
  ref: 'categoryId',
  nameLength: 30,
  max: Number.POSITIVE_INFINITY,
  createdAt: todayNum,
  synced: true,
});

export const workspaces = labelList({
  field: 'workspaces',
  ref: 'workspaceId',
  nameLength: 40,
  max: 20,
  createdAt: nowIso,
  synced: false,
});

/** Labels that the user makes and puts on conversations, one on each. All accounts of the device share them. */
function labelList({ field, ref, nameLength, max, createdAt, synced }: LabelRules) {
  const get = (id: unknown): Label | null => state[field].find((label) => label.id === id) ?? null;
  const nameFrom = (typed: unknown) => cut(asText(typed).trim(), nameLength);

  return {
    nameLength,
    list: (): Label[] => [...state[field]],
    get,

    /** The new label, or the one that has this name already. Null without a name, and when the list is full. */
    add(typed: unknown): Label | null {
      const name = nameFrom(typed);
      const known: (Label & Owned) | undefined = state[field].find((label) => label.name === name);
      if (known && !isOwn(known)) {
        // Somebody else on the phone made it. From now on the account of who uses the app gets it too.
        owned(known);
        save();
      }
      if (known) return known;
      if (!name || state[field].length >= max) return null;
      const label = owned({ id: uid(), name, createdAt: createdAt() });
      state[field].push(label);
      save();
      return label;
    },

    rename(id: unknown, typed: unknown): boolean {
      const label = get(id);
      const name = nameFrom(typed);
      if (!label || !name) return false;
      label.name = name;
      save();
      return true;
    },

    /** Takes the label off every conversation too, whoever owns it. */
    remove(id: unknown): boolean {
      const label = get(id);
      if (!label) return false;
      state[field].splice(state[field].indexOf(label), 1);
      for (const conversation of state.conversations) {
        if (conversation[ref] !== id) continue;
        conversation[ref] = '';
        if (synced) markDirty(conversation);
      }
      save();
      return true;
    },

    /** Puts the label on a conversation; an empty id takes it off. */
    put(conversationId: unknown, id: unknown): boolean {
      const label = get(id);
      if (id && !label) return false;
      return changeConversation(conversationId, { [ref]: label?.id ?? '' }, { synced });
    },
  };
}
