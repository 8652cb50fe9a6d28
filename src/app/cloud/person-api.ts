import { Injectable } from '@angular/core';
import { map, Observable, tap } from 'rxjs';
import { CloudAccessToken } from './cloud-access-token';
import { HeaderHook } from './cloud-model-api';
import { modelApi } from './model-api';
import type { Person } from './models/person';

export interface Credentials {
  email: string;
  password: string;
}

/** The service of the signed-in person's account. It alone changes the held access token. */
@Injectable({ providedIn: 'root' })
export class PersonApi extends modelApi('Person') {
  /** Signs in and holds the token that the cloud gives. */
  login(
    credentials: Credentials,
    include: string | null = 'user',
    rememberMe = true,
    hook?: HeaderHook,
  ): Observable<CloudAccessToken> {
    return this.call('POST /login @credentials include', credentials, include, hook).pipe(
      map((token) => ({ ...token, ttl: parseInt(token.ttl, 10), rememberMe })),
      tap((token) => this.auth.setToken(token)),
    );
  }

  /** Signs out here at once. The cloud hears of it when the stream is subscribed to. */
  logout(hook?: HeaderHook): Observable<unknown> {
    const query = { access_token: this.auth.getAccessTokenId() };
    this.auth.clear();
    return this.request('POST', this.urlOf('/logout'), {}, query, {}, false, hook);
  }

  changePassword(oldPassword: string, newPassword: string, hook?: HeaderHook): Observable<unknown> {
    return this.call('POST /change-password @data', { oldPassword, newPassword }, hook);
  }

  setPassword(newPassword: string, hook?: HeaderHook): Observable<unknown> {
    return this.call('POST /reset-password @data', { newPassword }, hook);
  }

  getCurrent(filter: object | null = {}): Observable<Person> {
    return this.call('GET /:id :id filter', this.getCurrentId() ?? '__anonymous__', filter);
  }

  getCachedCurrent(): Person | null {
    return this.auth.getCurrentUserData();
  }

  getCurrentToken(): CloudAccessToken {
    return this.auth.getToken();
  }

  getCurrentId(): number | null {
    return this.auth.getCurrentUserId();
  }

  isAuthenticated(): boolean {
    return !['', 'null', 'undefined'].includes(String(this.getCurrentId() ?? ''));
  }
}
