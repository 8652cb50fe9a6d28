import { Observable } from 'rxjs';
import { ignoreGone } from '../core/util/errors';
import { cloudCall, replyOrFound } from './cloud-call';

/**
 * Resolves once the cloud no longer has the record, whoever deleted it. A delete without an answer may have happened:
 * `find` then asks the cloud for the record.
 */
export async function deleteAndMakeSure(
  request: Observable<unknown>,
  find: () => Observable<unknown>,
  ms?: number,
): Promise<void> {
  const isGone = async () => !(await cloudCall(find()).catch(ignoreGone));
  await replyOrFound<unknown>(cloudCall(request, ms).catch(ignoreGone), isGone);
}
