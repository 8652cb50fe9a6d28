import { HttpErrorResponse } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { Observable, Subject, throwError } from 'rxjs';
import { statusOf } from '../core/util/errors';

@Injectable({ providedIn: 'root' })
export class CloudApiErrorHandler {
  private readonly denials = new Subject<void>();
  /** The cloud denied a request its access token, or the right to the record. A wrong password doesn't count. */
  readonly onUnauthorized = this.denials.asObservable();
  private readonly refusals = new Subject<void>();
  /** The cloud keeps a record back from this person, or no longer has it. */
  readonly onRecordRefused = this.refusals.asObservable();
  private readonly silences = new Subject<void>();
  /** A request got no answer, or none in time. */
  readonly onSilence = this.silences.asObservable();

  reportSilence(): void {
    this.silences.next();
  }

  /** Fails with the cloud's own error, or with a plain text when no answer of the cloud came. */
  handleError(failure: HttpErrorResponse): Observable<never> {
    if (failure?.status === 401 && !/login|logout|password/i.test(failure.url ?? '')) this.denials.next();
    if (!failure?.status) this.reportSilence();
    if ([401, 403, 404].includes(failure?.status)) this.refusals.next();
    // Of an answer that is no JSON it is the parser's complaint.
    const told = failure?.error?.error;
    return throwError(() => (told instanceof Error ? undefined : told) ?? 'Server error');
  }
}

/** Whether the cloud refused a name that another room, device or activity of the residence bears. */
export function isDuplicateNameError(error: unknown): boolean {
  return statusOf(error) === 403;
}
