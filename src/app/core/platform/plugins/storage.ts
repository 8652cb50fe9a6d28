/*
 * Sets the contract for key-value storage and puts a guard in front of an implementation of it.
 * Helper calls fill the prototypes from one list of names, and interfaces merged with the classes
 * tell the type checker about those methods.
 */
import { inject, Injectable } from '@angular/core';
import { AsyncGuard } from '../../util/async';
import { jsonParseSafe, jsonStringifySafe } from '../../util/values';
import { guardOperations, lackOperations } from './plugin-operations';

/** The phone's key-value storage. Reading an absent key fails. */
export interface StoragePlugin {
  getItem(key: string): Promise<string>;
  setItem(key: string, value: string): Promise<unknown>;
  remove(key: string): Promise<unknown>;
  clear(): Promise<unknown>;
  keys(): Promise<Iterable<string>>;
}

/**
 * Leaves out keys, because the guard writes that one itself to turn any iterable into an array.
 */
const operations = ['getItem', 'setItem', 'remove', 'clear'] as const;

export interface NullStoragePlugin extends StoragePlugin {}
@Injectable({ providedIn: 'root' })
export class NullStoragePlugin {}
lackOperations(NullStoragePlugin.prototype, [...operations, 'keys']);

export interface StoragePluginGuard extends Pick<StoragePlugin, (typeof operations)[number]> {}
export class StoragePluginGuard extends AsyncGuard {
  constructor(readonly source: StoragePlugin) {
    super();
  }

  async keys(): Promise<string[]> {
    return [...(await this.run(() => this.source.keys()))];
  }

  async getNative(key: string): Promise<unknown> {
    return jsonParseSafe(await this.getItem(key));
  }

  setNative(key: string, value: unknown): Promise<unknown> {
    // A string is written as it is, without JSON quotes, so getNative hands its bare text to the
    // parser.
    return this.setItem(key, typeof value === 'string' ? value : jsonStringifySafe(value));
  }
}
guardOperations(StoragePluginGuard.prototype, operations);

@Injectable({ providedIn: 'root' })
export class NgStoragePluginGuard extends StoragePluginGuard {
  constructor() {
    super(inject(NullStoragePlugin));
  }
}
