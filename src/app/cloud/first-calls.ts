import { HttpEvent, HttpHandlerFn, HttpInterceptorFn, HttpRequest, HttpResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { filter, first, from, map, merge, Observable, race, switchMap, timer } from 'rxjs';
import { CloudLocalStorage } from '../core/storage/cloud-local-storage';
import { CloudApiSettings } from './cloud-api-settings';
import { CloudAuth } from './cloud-auth';

/** What index.html has asked the cloud for. A call that failed brings undefined. */
export interface FirstReplies {
  /** With which access token. */
  token: string;
  askedAt: number;
  replies: Map<string, Promise<unknown>>;
}

/** ms. A phone may freeze a page that is still starting, and wake it hours later. */
const longestSleep = 30_000;
/** ms. A reply that stays out for longer may have been lost on a network that has just changed. */
const patience = 3000;

/** Everything that decides what the cloud answers, except for who asks. */
function callOf({ urlWithParams: url, headers }: HttpRequest<unknown>): string {
  const names = headers.keys().filter((name) => name !== 'Authorization');
  return JSON.stringify({ url, headers: Object.fromEntries(names.map((name) => [name, headers.get(name)])) });
}

/**
 * What a browser asks the cloud for until the home is on screen. index.html asks for the same at the next start, while
 * the app's scripts are on their way, and the app finds the replies here.
 */
@Injectable({ providedIn: 'root' })
export class FirstCalls {
  private readonly storage = inject(CloudLocalStorage);
  private readonly auth = inject(CloudAuth);
  private readonly early = (globalThis as { firstReplies?: FirstReplies }).firstReplies;
  /** Each call with the token that it was made with; nothing once the home is there. */
  private made? = new Map<string, string>();

  /** For when something has changed, or may have been told of since. */
  dropReplies(): void {
    this.early?.replies.clear();
  }

  /** The home has what it shows. */
  end(): void {
    if (!this.made) return;
    const [cloud, token] = [CloudApiSettings.getPath(), this.auth.getAccessTokenId()];
    const calls = [...this.made].filter(([call, by]) => by === token && JSON.parse(call).url.startsWith(`${cloud}/`));
    this.storage.set('firstCalls', {
      personId: this.auth.getCurrentUserId(),
      cloud: this.storage.getText('cloudBaseUrl'),
      calls: calls.map(([call]) => call),
    });
    this.made = undefined;
    this.dropReplies();
  }

  handle(request: HttpRequest<unknown>, next: HttpHandlerFn): Observable<HttpEvent<unknown>> {
    const token = request.headers.get('Authorization');
    if (!this.made || !token) return next(request);
    if (request.method !== 'GET') {
      this.dropReplies();
      return next(request);
    }
    const call = callOf(request);
    this.made.set(call, token);
    const reply = this.takeReply(call, token);
    if (!reply) return next(request);
    const early = from(reply).pipe(
      filter((body) => body !== undefined),
      map((body) => new HttpResponse({ body, status: 200, url: request.urlWithParams })),
    );
    const late = race(from(reply), timer(patience)).pipe(switchMap(() => next(request)));
    // The first answer counts, and ends the other way to one.
    return merge(early, late).pipe(first((event) => event instanceof HttpResponse));
  }

  /** Once, and only for the person whose token it was asked with. */
  private takeReply(call: string, token: string): Promise<unknown> | undefined {
    if (!this.early || token !== this.early.token || Date.now() - this.early.askedAt > longestSleep) return undefined;
    const reply = this.early.replies.get(call);
    this.early.replies.delete(call);
    return reply;
  }
}

export const firstCalls: HttpInterceptorFn = (request, next) => inject(FirstCalls).handle(request, next);
