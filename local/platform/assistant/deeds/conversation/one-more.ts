import type { Context, Meaning } from '../deed';
import { isDenied } from '../hearing/denied';
import type { Kind } from '../hearing/examples';
import type { Heard } from '../hearing/hear';
import { meaningOfRequest } from '../hearing/meanings';
import { type Request, requestsIn } from '../hearing/request';
import { find, saidIn } from '../reading/words';
import { thenAt } from './changes';
import { renamed } from './renaming';
import { namedBy, type State } from './state';
import { asPartsOf, partFor, SAME, TAKES } from './values';
import { piecesIn } from './which';

/** "And eggs", "the same for Friday": like the last one, with what is said of it anew. */
export function oneMore(heard: Heard, { topics, last }: State, context: Context): Meaning | undefined {
  const spoken = [...topics.map(({ request }) => request), ...(last ? [last] : [])];
  const known = namedBy(piecesIn(heard, 'of').flat(), topics).at(-1)?.request;
  const like = known ?? likeliest(spoken, heard, context);
  if (!like) return undefined;
  // «ورولات كاشير 10»: what was not spoken of yet is its name.
  const parts = heard.parts.map((one): typeof one => (one.part === 'of' && !known ? { ...one, part: 'what' } : one));
  const [first, ...more] = requestsIn(asPartsOf(like.kind, { ...heard, parts }, context), context).flatMap((said) => {
    // «وزيت كمان؟ لا عندي»
    const request = alikeBut(like, { ...said, isClear: said.isClear && !isDenied({ ...heard, kind: like.kind }) });
    return meaningOfRequest(request, context) ?? [];
  });
  return first && { ...first, more };
}

/** "And vinegar", behind a list and a reminder, sounds like the list. */
function likeliest(spoken: Request[], heard: Heard, context: Context): Request | undefined {
  const possible = spoken.filter(({ kind }) => takesMore(kind, heard, context));
  const last = possible.at(-1);
  return (
    possible.findLast(({ kind }) => last && heard.chances[kind] > MUCH * (heard.chances[last.kind] + 0.01)) ?? last
  );
}

const MUCH = 3;

function takesMore(kind: Kind, { parts }: Heard, context: Context): boolean {
  // What costs something has a price of its own.
  const isPriced = !['spend', 'price.note', 'bill.add'].includes(kind) || parts.some(({ part }) => part === 'amount');
  return isPriced && parts.every((one) => one.part === 'of' || TAKES[kind]?.includes(partFor(kind, one, context)));
}

function alikeBut(like: Request, said: Request): Request {
  // «أعطاني 5» is a fact of its own.
  if (like.kind === 'remember' && !said.what)
    return { ...said, kind: 'remember', what: saidIn(said.words), isClear: false };
  const isReminder = like.kind === 'remind' || like.kind === 'event';
  const what = (isReminder && renamed(like.what, said.what)) || said.what || like.what;
  const amount = said.amount ?? (said.what ? undefined : like.amount);
  return {
    ...like,
    what,
    items: said.items,
    amount,
    // What is to be done besides has no day yet.
    when: like.kind === 'task.add' && said.what && !find(said.words, SAME) ? said.when : thenAt(like, said.when),
    isClear: said.isClear,
    words: said.words,
  };
}
