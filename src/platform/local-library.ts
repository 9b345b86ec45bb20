/*
 * Keeps conversations and notebooks as one JSON text in local storage. Adding an entry loads both
 * lists, puts the new one in front and writes everything back. Reading is lenient and writing
 * strict: a load turns failures into empty lists, while a save throws, so an entry is returned
 * only once it is stored. Both ways pass through `listsOf`, which settles the shape.
 */
import { storeText } from '../store/own-texts';
import { PLATFORM_LIBRARY_KEY } from '../store/wipes';
import { isRecord, recordsOf } from '../util/record';
import { asText, cut } from '../util/text';
import { nowIso } from '../util/time';
import { messageOf } from './platform-error';

/** Conversations and notebooks that stay on this device, in a list of their own. Newest first. */
export interface LocalLibrary {
  conversations: LocalLibraryConversation[];
  notebooks: LocalLibraryNotebook[];
}

/**
 * A message's `role` is stored as it was given, unchecked; only its text is made a text and cut.
 */
export interface LocalLibraryConversation {
  id: string;
  title: string;
  createdAt: string;
  messages: { role: unknown; text: string }[];
}

export interface LocalLibraryNotebook {
  id: string;
  title: string;
  content: string;
  createdAt: string;
}

/** Never throws: what can't be read counts as empty, and `error` says why. */
export function loadLibrary(): LocalLibrary & { error?: string } {
  try {
    // Absent storage, a missing key and an empty text all end as `{}`, so they give empty lists
    // and no `error`.
    const stored: unknown = JSON.parse(keyValueStore()?.getItem(PLATFORM_LIBRARY_KEY) || '{}');
    return listsOf(stored);
  } catch (error) {
    return { ...listsOf(undefined), error: messageOf(error) };
  }
}

/** Throws when the device did not take it. */
export function saveLibrary(library: LocalLibrary): true {
  if (!keyValueStore()) throw new Error('التخزين المحلي غير متاح على هذا الجهاز');
  // `listsOf` keeps just the two lists, so the `error` of a loaded library is not written back.
  // For the same reason `updatedAt` is in the stored text but not in what `loadLibrary` returns.
  const failure = storeText(PLATFORM_LIBRARY_KEY, JSON.stringify({ ...listsOf(library), updatedAt: nowIso() }));
  if (failure) throw failure.error;
  return true;
}

export function saveConversation(messages: unknown, title?: string): LocalLibraryConversation {
  const conversation = {
    id: newId('c'),
    title: cut(asText(title) || 'محادثة', 80),
    createdAt: nowIso(),
    messages: recordsOf(messages).map(({ role, text }) => ({ role, text: cut(asText(text), 8000) })),
  };
  const { conversations, notebooks } = loadLibrary();
  // The text is replaced as a whole, so the notebooks must go along or they would be lost.
  saveLibrary({ conversations: [conversation, ...conversations], notebooks });
  return conversation;
}

export function saveNotebook(title?: string, content?: string): LocalLibraryNotebook {
  const notebook = {
    id: newId('n'),
    title: cut(asText(title) || 'دفتر', 80),
    content: asText(content),
    createdAt: nowIso(),
  };
  const { conversations, notebooks } = loadLibrary();
  saveLibrary({ conversations, notebooks: [notebook, ...notebooks] });
  return notebook;
}

function keyValueStore(): Storage | null {
  try {
    // Merely reading this property can throw where the browser denies storage, hence the `try`
    // around it.
    return window.localStorage;
  } catch {
    return null;
  }
}

/**
 * Accepts anything: what is no record, or a field that is no list, gives empty lists. The entries
 * themselves are not looked at.
 */
function listsOf(library: unknown): LocalLibrary {
  const { conversations, notebooks } = isRecord(library) ? library : {};
  return {
    conversations: Array.isArray(conversations) ? conversations : [],
    notebooks: Array.isArray(notebooks) ? notebooks : [],
  };
}

function newId(kind: 'c' | 'n'): string {
  return `${kind}-${Date.now().toString(36)}`;
}
