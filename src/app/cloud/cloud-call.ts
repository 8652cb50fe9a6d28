import { replyTo } from '../core/records/timed-request';
import { regardless } from '../core/util/async';
import { isRefusal } from '../core/util/errors';

export { replyTo as cloudCall };

/** The reply, or what `find` brings: without an answer the request may have been carried out all the same. */
export async function replyOrFound<T>(reply: Promise<T>, find: () => Promise<T | undefined>): Promise<T> {
  try {
    return await reply;
  } catch (error) {
    const found = isRefusal(error) ? undefined : await regardless(find());
    if (!found) throw error;
    return found;
  }
}
