import { Observable } from 'rxjs';
import { statusOf } from '../core/util/errors';
import { cloudCall, replyOrFound } from './cloud-call';

const isNotFound = (error: unknown) => statusOf(error) === 404;

/** Resolves once the cloud no longer has the record, whoever deleted it. */
export async function deleteInCloud(request: Observable<unknown>, ms?: number): Promise<void> {
  try {
    await cloudCall(request, ms);
  } catch (error) {
    if (!isNotFound(error)) throw error;
  }
}

/** A delete without an answer may have happened: `find` then asks the cloud for the record. */
export async function deleteAndMakeSure(
  request: Observable<unknown>,
  find: () => Observable<unknown>,
  ms?: number,
): Promise<void> {
  await replyOrFound<unknown>(deleteInCloud(request, ms), () => cloudCall(find()).then(() => false, isNotFound));
}
