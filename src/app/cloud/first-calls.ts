import { HttpEvent, HttpHandlerFn, HttpInterceptorFn, HttpRequest, HttpResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, EMPTY, first, from, merge, Observable, of, switchMap, throwError, timer } from 'rxjs';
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

/** ms. Not everybody opens the home, and a phone may freeze a page that is still starting and wake it hours later. */
const longestStart = 30_000;
/** ms. A reply that stays out for longer may have been lost on a network that has just changed. */
const patience = 3000;

const valuesOf = ({ headers }: HttpRequest<unknown>) =>
  Object.fromEntries(headers.keys().map((name) => [name, headers.get(name)!]));

/** Everything that decides what the cloud answers, except for who asks. */
function callOf(request: HttpRequest<unknown>): string {
  const { Authorization: _token, ...headers } = valuesOf(request);
  return JSON.stringify({ url: request.urlWithParams, headers });
}

/** Past the browser's cache, which holds back the second of two equal calls until the first has ended. */
async function askAgain(request: HttpRequest<unknown>): Promise<HttpResponse<unknown>> {
  const reply = await fetch(request.urlWithParams, { cache: 'no-store', headers: valuesOf(request) });
  const { status, url } = reply;
  const body: unknown = await reply.json();
  if (!reply.ok) throw Object.assign(new Error('refused'), { status, url, error: body });
  return new HttpResponse({ body, status, url });
}

/**
 * What is asked of the cloud until the home is on screen. A call without an answer is made once more. index.html makes
 * the same calls at the next start of a browser, while the app's scripts are on their way, and the app finds the replies
 * here.
 */
@Injectable({ providedIn: 'root' })
export class FirstCalls {
  private readonly storage = inject(CloudLocalStorage);
  private readonly auth = inject(CloudAuth);
  private readonly early = (globalThis as { firstReplies?: FirstReplies }).firstReplies;
  /** Each call with the token that it was made with. */
  private readonly made = new Map<string, string>();
  /** Whose home has come, or wasn't opened in time. */
  private readonly arrived = new Set<string>();

  /** For when something has changed, or may have been told of since. */
  dropReplies(): void {
    this.early?.replies.clear();
  }

  /** The home has what it shows. */
  end(): void {
    const [cloud, token] = [CloudApiSettings.getPath(), this.auth.getAccessTokenId()];
    if (!token || this.arrived.has(token)) return;
    const calls = [...this.made].filter(([call, by]) => by === token && JSON.parse(call).url.startsWith(`${cloud}/`));
    this.storage.set('firstCalls', {
      personId: this.auth.getCurrentUserId(),
      cloud: this.storage.getText('cloudBaseUrl'),
      calls: calls.map(([call]) => call),
    });
    this.arrived.add(token);
    this.made.clear();
    this.dropReplies();
  }

  handle(request: HttpRequest<unknown>, next: HttpHandlerFn): Observable<HttpEvent<unknown>> {
    const token = request.headers.get('Authorization');
    if (!token || this.arrived.has(token)) return next(request);
    if (request.method !== 'GET') {
      this.dropReplies();
      return next(request);
    }
    const call = callOf(request);
    this.made.set(call, token);
    setTimeout(() => this.arrived.add(token), longestStart);
    const early = this.takeReply(call, token);
    const toResponse = (body: unknown) => new HttpResponse({ body, status: 200, url: request.urlWithParams });
    const reply = early
      ? from(early).pipe(switchMap((body) => (body === undefined ? next(request) : of(toResponse(body)))))
      : next(request);
    let openWays = 1;
    const again = timer(patience).pipe(switchMap(() => (openWays++, askAgain(request))));
    // The first answer counts, and ends the other way to one. The end of a connection is none while the other is open.
    const whileOpen = catchError((error) => (!error.status && --openWays ? EMPTY : throwError(() => error)));
    return merge(reply.pipe(whileOpen), again.pipe(whileOpen)).pipe(first((event) => event instanceof HttpResponse));
  }

  /** Once, and only for the person whose token it was asked with. */
  private takeReply(call: string, token: string): Promise<unknown> | undefined {
    if (!this.early || token !== this.early.token || Date.now() - this.early.askedAt > longestStart) return undefined;
    const reply = this.early.replies.get(call);
    this.early.replies.delete(call);
    return reply;
  }
}

export const firstCalls: HttpInterceptorFn = (request, next) => inject(FirstCalls).handle(request, next);
