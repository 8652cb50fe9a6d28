import { Injectable } from '@angular/core';
import { map, Observable, throwError, timer } from 'rxjs';
import { HttpLikeRequest } from '../../core/util/http-like';

/** Stands in for a device's update server in a browser. */
@Injectable({ providedIn: 'root' })
export class MockWicedHttpServerService {
  request({ method }: HttpLikeRequest): Observable<{ status: number; data: string }> {
    return method === 'POST' ? timer(50).pipe(map(() => ({ status: 200, data: '' }))) : throwError(() => 'unknown API');
  }
}
