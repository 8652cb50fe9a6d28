/*
 * Lends breakerHasError to templates; impure, so that a breaker changed in place is checked again.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { breakerHasError } from '../models/breaker-status';

@Pipe({ name: 'loadCenterBreakerHasError', pure: false })
export class LoadCenterBreakerHasErrorPipe implements PipeTransform {
  readonly transform = breakerHasError;
}
