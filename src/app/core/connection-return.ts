import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

/** Emits when the cloud answers again after something on the way to it has failed. Whatever failed tries again then. */
@Injectable({ providedIn: 'root' })
export class ConnectionReturn extends Subject<void> {}
