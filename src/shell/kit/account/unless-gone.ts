import { isGone } from '../../../util/refusal';

/** What a request about a record brings; nothing where the account has deleted the record already. */
export function unlessGone<Reply>(request: Promise<Reply>): Promise<Reply | undefined>;
export function unlessGone<Reply>(request: Promise<Reply> | undefined): Promise<Reply | undefined> | undefined;
export function unlessGone<Reply>(request: Promise<Reply> | undefined): Promise<Reply | undefined> | undefined {
  return request?.catch((error) => {
    if (isGone(error)) return undefined;
    throw error;
  });
}
