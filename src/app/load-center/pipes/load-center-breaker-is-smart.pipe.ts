/*
 * Lends isSmartBreaker to templates; impure, so that changes in place are noticed.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { isSmartBreaker } from '../models/breaker';

@Pipe({ name: 'loadCenterBreakerIsSmart', pure: false })
export class LoadCenterBreakerIsSmartPipe implements PipeTransform {
  readonly transform = isSmartBreaker;
}
