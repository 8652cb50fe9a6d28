/*
 * Turns calls on a cloud model into HTTP requests and their replies into records of that model.
 * The CRUD methods mostly name an operation as text; call parses it, sorts the values into route,
 * query and body, and hands them to request, which fills the path, sets the headers and sends. A
 * PUT or PATCH whose path names one record goes through the ChangeQueue first. Replies pass the
 * error handler and a check of who is signed in before model objects are built. The relation
 * variant overrides request to move leftover ids into the query.
 */
import { HttpClient, HttpHeaders, HttpParams } from '@angular/common/http';
import { inject } from '@angular/core';
import { catchError, defer, map, MonoTypeOperatorFunction, NEVER, Observable, share, tap, throwError } from 'rxjs';
import { assert } from '../core/util/errors';
import { ChangeQueue } from './change-queue';
import { CloudApiSettings } from './cloud-api-settings';
import { CloudAuth } from './cloud-auth';
import { CloudModel, CloudModelRegistry } from './cloud-model-registry';
import { CloudParamEncoder } from './cloud-param-encoder';
import { CloudApiErrorHandler } from './errors';
import { OperationArgument, parseOperation } from './model-table';

/** Changes the headers of one request, after the client has set its own. */
export type HeaderHook = (headers: HttpHeaders) => HttpHeaders;
export type RecordId = number | string;

type Values = Record<string, unknown>;

/** Values that would leave a path segment out or climb the path, and so reach another endpoint. */
const unfitSegments = ['', '.', '..'];

/** JSON that fits into a header, which holds no sign beyond Latin-1. */
const toHeaderJson = (value: unknown) =>
  JSON.stringify(value).replace(/[^\x20-\x7e]/g, (sign) => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`);

/**
 * Texts go out without JSON quotes, while an array such as [1,2] keeps its brackets. A null counts
 * as an object here and would be sent as the word null.
 */
const toQueryText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value));

/** What every model's service can do. Requests are built at the call and sent when the stream is subscribed to. */
export abstract class CloudModelApi<T extends object = any> {
  protected readonly http = inject(HttpClient);
  protected readonly models = inject(CloudModelRegistry);
  protected readonly auth = inject(CloudAuth);
  protected readonly errorHandler = inject(CloudApiErrorHandler);
  private readonly changes = inject(ChangeQueue);
  /**
   * Filled while the object is built, so models has to stand above it and the name has to come
   * from the prototype: a field of the subclass would be set too late. The registry must know the
   * name, since it gives undefined for others.
   */
  protected readonly model = this.models.get(this.getModelName()) as CloudModel;

  /** Given to the prototype: production builds rename classes, so their own names tell nothing. */
  declare protected readonly modelName: string;

  getModelName(): string {
    return this.modelName;
  }

  create(data: Partial<T>, hook?: HeaderHook): Observable<T> {
    return this.forRecord('POST / @data', data, hook);
  }

  createMany(list: Partial<T>[], hook?: HeaderHook): Observable<T[]> {
    return this.forRecords('POST / @list', list, hook);
  }

  findById(id: RecordId, filter: object | null = {}, hook?: HeaderHook): Observable<T> {
    return this.forRecord('GET /:id :id filter', id, filter, hook);
  }

  /**
   * Left out, the filter is {} and still sent, as ?filter=%7B%7D unless filters go into headers;
   * null sends none.
   */
  find(filter: object | null = {}, hook?: HeaderHook): Observable<T[]> {
    const records = this.request('GET', this.urlOf('/'), {}, { filter }, {}, false, hook);
    return records.pipe(map((list) => this.toRecords(list)));
  }

  exists(id: RecordId, hook?: HeaderHook): Observable<{ exists: boolean }> {
    return this.call('GET /:id/exists :id', id, hook);
  }

  findOne(filter: object | null = {}, hook?: HeaderHook): Observable<T> {
    return this.forRecord('GET /findOne filter', filter, hook);
  }

  updateAll(where: object | null = {}, data?: Partial<T>, hook?: HeaderHook): Observable<{ count: number }> {
    return this.call('POST /update where @data', where, data, hook);
  }

  deleteById(id: RecordId, hook?: HeaderHook): Observable<unknown> {
    return this.forRecord('DELETE /:id :id', id, hook);
  }

  count(where: object | null = {}, hook?: HeaderHook): Observable<{ count: number }> {
    return this.call('GET /count where', where, hook);
  }

  /**
   * The path /:id names one record, so this change goes through the ChangeQueue. upsert is a PUT
   * as well, but without an id in its path, and skips the queue.
   */
  updateAttributes(id: RecordId, data: Partial<T>, hook?: HeaderHook): Observable<T> {
    return this.call('PUT /:id :id @data', id, data, hook);
  }

  upsert(data: Partial<T> = {}, hook?: HeaderHook): Observable<T> {
    return this.forRecord('PUT / @data', data, hook);
  }

  upsertPatch(data: Partial<T> = {}, hook?: HeaderHook): Observable<T> {
    return this.forRecord('PATCH / @data', data, hook);
  }

  upsertWithWhere(where: object | null = {}, data: Partial<T> = {}, hook?: HeaderHook): Observable<T> {
    return this.forRecord('POST /upsertWithWhere where @data', where, data, hook);
  }

  replaceOrCreate(data: Partial<T> = {}, hook?: HeaderHook): Observable<T> {
    return this.forRecord('POST /replaceOrCreate @data', data, hook);
  }

  replaceById(id: RecordId, data: Partial<T> = {}, hook?: HeaderHook): Observable<T> {
    return this.forRecord('POST /:id/replace :id @data', id, data, hook);
  }

  /** What the cloud reports about this model while anybody listens. */
  createChangeStream(): Observable<unknown> {
    if (typeof EventSource === 'undefined') {
      console.warn('This platform offers no server-sent events.');
      return NEVER;
    }
    const url = this.urlOf('/change-stream');
    return new Observable((subscriber) => {
      // The first subscriber to this stream opens the connection and the last one to leave closes
      // it, owing to share; a later subscriber opens a new one.
      const source = new EventSource(url);
      const emit = (event: Event) => {
        // An error message sent by the cloud and the browser's own connection error both arrive as
        // "error". The latter has no data and is passed over, so the stream outlives a lost
        // connection.
        const { data } = event as MessageEvent<string>;
        if (data) subscriber.next(JSON.parse(data));
      };
      source.addEventListener('data', emit);
      source.addEventListener('error', emit);
      return () => source.close();
    }).pipe(share());
  }

  /** Adds the held access token; for requests that a caller builds himself as well. */
  authenticate(_url: string, headers: HttpHeaders): HttpHeaders {
    const id = this.auth.getAccessTokenId();
    return id ? headers.set('Authorization', CloudApiSettings.getAuthPrefix() + id) : headers;
  }

  /** Runs an operation in the notation of the model table. The header hook may follow the arguments. */
  protected call(operation: string, ...values: unknown[]): Observable<any> {
    const { verb, path, arguments: expected } = parseOperation(operation);
    // For "GET /:id :id filter" with 5 and null, route gets the id 5 and query stays empty, as a
    // null query value is dropped. Nulls for route and body are kept. What lands in nowhere is not
    // sent.
    const places: Record<OperationArgument['place'], Values> = { route: {}, query: {}, body: {}, nowhere: {} };
    expected.forEach(({ name, place, fallback }, index) => {
      const value = values[index] === undefined ? fallback : values[index];
      if (place !== 'query' || (value !== undefined && value !== null)) places[place][name] = value;
    });
    // The hook stands right after the last expected argument, so a caller who passes one must fill
    // the optional places before it, if need be with undefined.
    const hook = values[expected.length] as HeaderHook | undefined;
    const { route, query, body } = places;
    const send = (method: string, data: Values) =>
      this.request(method, this.urlOf(path), route, query, data, false, hook);
    const changed = ['PUT', 'PATCH'].includes(verb) && this.recordOf(path, route);
    if (!changed) return send(verb, body);
    const asker = this.auth.getCurrentUserId();
    // Stricter than the check on replies: signing out counts as a change of person too. It runs
    // inside defer, at the moment of sending, which may come later than the call.
    const assertAsker = () => assert(this.auth.getCurrentUserId() === asker, 'another person has signed in');
    // The queue gets the change and the means to send it and to read the record back from the same
    // path. send wraps the data as the single body value, which request unwraps again.
    return this.changes.add(...changed, (body['data'] ?? {}) as object, {
      send: (data) => defer(() => (assertAsker(), send(verb, { data }))),
      find: () => defer(() => (assertAsker(), send('GET', {}))),
      isOwn: (name) =>
        name !== 'id' && !Object.hasOwn(this.models.get(changed[0])!.getModelDefinition().relations, name),
    });
  }

  /** The model and the id of the one record at that path, if there is one. */
  private recordOf(path: string, { id, fk }: Values): [string, unknown] | undefined {
    if (path === '/:id') return [this.modelName, id];
    const relation = /^\/:id\/(\w+)\/:fk$/.exec(path)?.[1];
    // A change made through a relation is filed under the related model with fk as its id, the
    // same pair that updateAttributes of that model's own service yields.
    return relation ? [this.model.getModelDefinition().relations[relation].model, fk] : undefined;
  }

  request(
    method: string,
    template: string,
    routeParams: Values = {},
    urlParams: Values = {},
    postBody: Values = {},
    isPublished = false,
    hook?: HeaderHook,
  ): Observable<any> {
    // A value without a placeholder is skipped. The lookahead keeps ":id" from matching the start
    // of a longer name, and encoding makes "a/b" the single segment "a%2Fb". A null becomes an
    // empty text and fails before anything is sent.
    for (const [name, value] of Object.entries(routeParams)) {
      const placeholder = new RegExp(`:${name}(?=/|$)`, 'g');
      if (!placeholder.test(template)) continue;
      const segment = String(value ?? '');
      if (unfitSegments.includes(segment)) return throwError(() => new Error(`"${segment}" is no ${name}`));
      template = template.replace(placeholder, () => encodeURIComponent(segment));
    }
    if (isPublished) {
      console.info('Publish-subscribe support is disabled.');
      return undefined as never;
    }

    let headers = this.authenticate(template, new HttpHeaders({ 'Content-Type': 'application/json' }));
    let suffix = '';
    const query = { ...urlParams };
    const isInHeaders = {
      filter: CloudApiSettings.isHeadersFilteringSet(),
      where: CloudApiSettings.isHeadersWhereSet(),
    };
    for (const name of ['filter', 'where'] as const) {
      const value = query[name];
      if (value === undefined || value === null) continue;
      delete query[name];
      if (isInHeaders[name]) headers = headers.set(name, toHeaderJson(value));
      else suffix = `?${name}=${encodeURIComponent(JSON.stringify(value))}`;
    }
    if (hook) headers = hook(headers);

    let params = new HttpParams({ encoder: new CloudParamEncoder() });
    for (const [name, value] of Object.entries(query)) {
      if (value !== undefined) params = params.append(name, toQueryText(value));
    }

    // A single body argument is sent bare: { data: { name: "x" } } goes out as {"name":"x"}. Two
    // or more keep their names, and none or an undefined one gives {}.
    const members = Object.values(postBody);
    const payload = members.length === 1 ? members[0] : postBody;
    const body = ['POST', 'PUT', 'PATCH'].includes(method) ? JSON.stringify(payload ?? {}) : undefined;
    const withCredentials = CloudApiSettings.getRequestOptionsCredentials();
    let didAnswer = false;
    return this.http.request(method, template + suffix, { body, headers, params, withCredentials }).pipe(
      // Whoever asks gives up after a while, or has the answer.
      tap({ next: () => (didAnswer = true), unsubscribe: () => didAnswer || this.errorHandler.reportSilence() }),
      catchError((failure) => this.errorHandler.handleError(failure)),
      this.dropForOthers(),
    );
  }

  /** Fails in place of the reply when somebody else has signed in since: it holds the former person's records. */
  private dropForOthers<R>(): MonoTypeOperatorFunction<R> {
    // Read when the request is built, not when it is sent. A missing id on either side lets the
    // reply through, so that of a sign-in still arrives; 7 followed by 8 fails. The error arises
    // behind catchError and so bypasses the error handler.
    const asker = this.auth.getCurrentUserId();
    return tap(() => {
      const reader = this.auth.getCurrentUserId();
      if (asker && reader && asker !== reader) throw new Error('another person has signed in');
    });
  }

  protected urlOf(path: string): string {
    const { path: modelPath } = this.model.getModelDefinition();
    const base = [CloudApiSettings.getPath(), CloudApiSettings.getApiVersion(), modelPath].join('/');
    return path === '/' ? base : base + path;
  }

  private forRecord(operation: string, ...values: unknown[]): Observable<any> {
    return this.call(operation, ...values).pipe(map((record) => record && this.model.factory(record)));
  }

  private forRecords(operation: string, ...values: unknown[]): Observable<T[]> {
    return this.call(operation, ...values).pipe(map((list) => this.toRecords(list)));
  }

  private toRecords(list: Partial<T>[] | null): T[] {
    return (list ?? []).map((record) => record && (this.model.factory(record) as T));
  }
}

/** Sends an id that the path has no place for in the query. */
export abstract class CloudRelationApi<T extends object = any> extends CloudModelApi<T> {
  override request(
    method: string,
    template: string,
    routeParams: Values = {},
    urlParams: Values = {},
    ...rest: [postBody?: Values, isPublished?: boolean, hook?: HeaderHook]
  ): Observable<any> {
    const route = { ...routeParams };
    const query = { ...urlParams };
    for (const name of ['id', 'fk', 'container']) {
      // The inherited method skips route values without a placeholder, so such an id would be
      // lost. With the id 5 and a template ending in "/execute", id=5 goes into the query. A value
      // already there wins, and a zero or empty id isn't moved.
      if (!route[name] || query[name] || template.includes(`/:${name}`)) continue;
      query[name] = route[name];
      delete route[name];
    }
    return super.request(method, template, route, query, ...rest);
  }
}
