import { Observable } from 'rxjs';
import { cloudCall } from '../../cloud/cloud-call';
import { statusOf } from '../../core/util/errors';

/** Resolves once the cloud no longer has the record, whoever deleted it. */
export async function deleteInCloud(request: Observable<unknown>, ms?: number): Promise<void> {
  try {
    await cloudCall(request, ms);
  } catch (error) {
    if (statusOf(error) !== 404) throw error;
  }
}
