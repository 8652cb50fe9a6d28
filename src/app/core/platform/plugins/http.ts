/*
 * Offers the phone's HTTP plugin in two forms, one for platforms without it and one that guards a
 * given source. Members fall into two groups: operations that return promises, and those in
 * `immediate` that answer at once. The first group rejects in the null plugin and passes through
 * `AsyncGuard.run` in the guard; the second returns the table's value in the null plugin and goes
 * through `applySafe` in the guard.
 */
import { inject, Injectable } from '@angular/core';
import { AsyncGuard } from '../../util/async';
import { applySafe } from '../../util/errors';
import { guardOperations, lackOperations } from './plugin-operations';

export interface NativeHttpResponse {
  status: number;
  data?: unknown;
  headers?: Record<string, string>;
  url?: string;
  error?: string;
}

/**
 * `as const` keeps the names as literal types, from which `Operations` is derived. A name added
 * here therefore reaches the type, the null plugin and the guard together.
 */
const operations = [
  ...(['get', 'head', 'options', 'delete', 'post', 'put', 'patch', 'sendRequest'] as const),
  ...(['downloadFile', 'uploadFile', 'abort', 'setServerTrustMode'] as const),
];

/** The members that answer at once, with what they give where there is no native HTTP. */
const immediate = {
  deleteSync: '',
  downloadFileSync: '',
  getSync: '',
  headSync: '',
  optionsSync: '',
  patchSync: '',
  postSync: '',
  putSync: '',
  sendRequestSync: '',
  uploadFileSync: '',
  getCookieString: '',
  getDataSerializer: '',
  getHeaders: '',
  getFollowRedirect: false,
  getRequestTimeout: 0,
  getBasicAuthHeader: undefined,
  clearCookies: undefined,
  removeCookies: undefined,
  setCookie: undefined,
  setDataSerializer: undefined,
  setFollowRedirect: undefined,
  setHeader: undefined,
  setRequestTimeout: undefined,
  useBasicAuth: undefined,
};

type Operations = Record<(typeof operations)[number], (...values: unknown[]) => Promise<NativeHttpResponse>>;
type Immediate = Record<keyof typeof immediate, (...values: unknown[]) => unknown>;

/** HTTP through the phone rather than the web view. */
export interface HttpPlugin extends Operations, Immediate {
  readonly ErrorCode?: Readonly<Record<string, number>>;
}

export interface NullHttpPlugin extends HttpPlugin {}
@Injectable({ providedIn: 'root' })
export class NullHttpPlugin {}
lackOperations(NullHttpPlugin.prototype, operations);
// Each member becomes a function that ignores its arguments. Those with undefined as their answer
// need one too, or a call such as `setHeader` would throw a TypeError.
for (const [name, answer] of Object.entries(immediate)) {
  Object.defineProperty(NullHttpPlugin.prototype, name, { value: () => answer });
}

export interface NativeHttpPluginGuard extends HttpPlugin {}
export class NativeHttpPluginGuard extends AsyncGuard {
  constructor(readonly source: Partial<HttpPlugin>) {
    super();
  }

  /**
   * The empty record lets callers look up a code without a check; the lookup then gives undefined.
   */
  get ErrorCode(): Readonly<Record<string, number>> {
    return this.source.ErrorCode ?? {};
  }
}
guardOperations(NativeHttpPluginGuard.prototype, operations);
for (const name of Object.keys(immediate)) {
  // The guard has its own fallbacks and doesn't consult the values in `immediate`: `getSync` gets
  // undefined here.
  const fallback = name === 'deleteSync' || name === 'downloadFileSync' ? '' : undefined;
  Object.defineProperty(NativeHttpPluginGuard.prototype, name, {
    // Must return its answer directly, so it can't go through `run`, which works with promises. It
    // therefore doesn't wait for operations in progress.
    value(this: NativeHttpPluginGuard, ...values: unknown[]) {
      return applySafe(this.source, name, values, fallback);
    },
  });
}

@Injectable({ providedIn: 'root' })
export class NgNativeHttpPluginGuard extends NativeHttpPluginGuard {
  constructor() {
    super(inject(NullHttpPlugin));
  }
}
