import { accountMark } from '../../../store/account';
import type { TextKey } from '../../strings';
import { busy } from '../busy';
import { t } from '../language';
import { toast } from '../toast';
import { act } from './act';
import type { RemoteSource } from './remote-source';
import { noteFailure } from './told-failure';

interface AccountSwitch<Reply> {
  source: RemoteSource<Reply>;
  /** Without an answer: what counts until there is one. */
  isOn: (reply: Reply | undefined) => boolean;
  send: (on: boolean) => Promise<unknown> | undefined;
  /** Reads anew what a change concerns, where that is more than the switch. */
  reload?: () => Promise<unknown>;
  texts: { saved?: TextKey; failed: TextKey };
}

/**
 * Something that the account has on or off. While nobody knows which, a tap reads it again and switches nothing.
 */
export function accountSwitch<Reply>({ source, isOn, send, reload = source.load, texts }: AccountSwitch<Reply>) {
  const task = busy(() => source.redraw());
  /** What the account has taken since it gave this answer. */
  let taken: { on: boolean; after: Reply | undefined } | undefined;

  const isKnown = () => source.reply !== undefined && !source.failure;

  function shown(): boolean {
    return taken && taken.after === source.reply ? taken.on : isOn(source.reply);
  }

  /** Gives whether the account has taken the change. */
  async function flip(): Promise<boolean> {
    if (!isKnown()) {
      await task.run(readAgain);
      return false;
    }
    const on = !shown();
    return act(task, {
      send: () => send(on),
      done: texts.saved,
      failed: texts.failed,
      after: () => {
        taken = { on, after: source.reply };
        return reload();
      },
      onAccount: { read: reload, wasMade: () => isKnown() && isOn(source.reply) === on },
    });
  }

  async function readAgain(): Promise<void> {
    const sameAccount = accountMark();
    await reload();
    if (source.failure && sameAccount()) noteFailure(toast(t(texts.failed)), task);
  }

  return {
    flip,
    isOn: shown,
    /** A tap would do nothing now. */
    isBusy: () => task.isRunning() || (source.isLoading && !isKnown()),
  };
}
