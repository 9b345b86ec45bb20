import { drawHomeStrip, homeReads } from '../chat/home-strips';
import { onReadAgain } from '../shell/kit/account/opening-reads';
import { remoteSource } from '../shell/kit/account/remote-source';
import { accountMark, onAccountChange } from '../store/account';

interface StripSource<Reply> {
  id: Parameters<typeof drawHomeStrip>[0];
  read: () => Promise<Reply | null>;
  /** What the answer is about: another one makes it old. Nothing while the strip has nothing to ask. */
  about: () => string | undefined;
  /** What an answer brings beside the strip. */
  taken?: (reply: Reply) => void;
}

/**
 * What a strip shows of the account: read once, again after hours, and after a failure when the conversation is next
 * drawn.
 */
export function stripSource<Reply>({ id, read, about, taken }: StripSource<Reply>) {
  const source = remoteSource(read, () => drawHomeStrip(id));
  let asked: string | undefined;
  onAccountChange(() => {
    asked = undefined;
  });

  async function load(): Promise<void> {
    const sameAccount = accountMark();
    if ((await source.load()) && sameAccount() && source.reply) taken?.(source.reply);
  }

  homeReads.push(() => {
    const wanted = about();
    if (wanted === undefined || (wanted === asked && !source.failure)) return;
    asked = wanted;
    source.forget();
    void load();
  });

  onReadAgain(() => {
    if (asked !== undefined) void load();
  });

  return {
    load,
    /** Nothing after a failure: what was known may no longer hold. */
    get reply() {
      return source.told ? undefined : source.reply;
    },
    get hasFailed() {
      return source.told !== undefined;
    },
  };
}
