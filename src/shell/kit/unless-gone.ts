import { isRecord } from '../../util/record';

/** What a request about a record brings; nothing where the account has deleted the record already. */
export async function unlessGone<Reply>(request: Promise<Reply> | undefined): Promise<Reply | undefined> {
  try {
    return await request;
  } catch (error) {
    if (isRecord(error) && error.status === 404) return;
    throw error;
  }
}
