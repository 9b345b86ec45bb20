/*
 * Checks which conversations a search finds, in which order, and which message it points to.
 * Conversations are made through the real store, so the newest stands first in the results.
 */
import { expect, test } from 'vitest';
import { signInAs } from '../testing/account';
import { findPassages, searchConversations } from './conversation-search';
import { addMessage, archiveConversation, newConversation, trashConversation } from './conversations';
import { categories } from './labels';
import { replaceState } from './live-state';
import { blankState } from './state-fields';

test('the search finds titles and messages of the owner alone, and the trash only when asked', () => {
  replaceState(blankState());
  signInAs('other@example.com');
  talk('Paris diary');
  signInAs('a@example.com');
  // Made in this order they are found in reverse. Only the title of the first holds the word, and
  // only a later message of the second.
  const [trashed, archived, open] = [talk('Lost in paris'), talk('Rome', 'then on to PARIS'), talk('خطة السفر')];
  trashConversation(trashed);
  archiveConversation(archived);
  categories.put(open, categories.add('سفر')?.id);

  const found = (...search: Parameters<typeof searchConversations>) =>
    searchConversations(...search).map(({ id }) => id);
  // A blank query finds all but the trash; the archive is included.
  expect(found('  ')).toEqual([open, archived]);
  expect(found(' Paris ')).toEqual([archived]);
  expect(found('خطه')).toEqual([open]);
  expect(found('paris', { includeTrashed: true })).toEqual([archived, trashed]);
  expect(found('', { categoryId: categories.list()[0]?.id })).toEqual([open]);
});

test('what was found is the newest message that holds it, and the words count only within one message or title', () => {
  replaceState(blankState());
  talk('السبّاك أبو علي: 0791234567', 'شكرًا أبو علي', 'اتصلت بالسبّاك، أبو علي قادم', 'ممتاز');
  talk('السباك عندنا', 'وأبو علي أيضًا');
  newConversation().title = 'أبو علي السبّاك';
  // Shows the text from the place of the match on, or undefined where the title alone matched.
  const found = (query: string) =>
    [...findPassages(query).values()].map((passage) => passage?.message.text.slice(passage.place));
  expect(found('ابو علي السباك')).toEqual([undefined]);
  expect(found('السباك، ابو علي')).toEqual(['السبّاك، أبو علي قادم']);
  // The words also match in another order, but not the second conversation, where they are split
  // between title and messages.
  expect(found('علي ابو السباك')).toEqual([undefined, 'سبّاك، أبو علي قادم']);
  expect(found('079 123 4567')).toEqual(['0791234567']);
  expect(found(' ')).toEqual([undefined, undefined, undefined]);
});

/**
 * The first text also becomes the title, as the conversation has none yet.
 */
function talk(...texts: string[]): string {
  const { id } = newConversation();
  for (const text of texts) addMessage(id, 'user', text);
  return id;
}
