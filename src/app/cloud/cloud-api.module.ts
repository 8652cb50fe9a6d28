import { Injectable, Provider, Type } from '@angular/core';
import { CloudLocalStorage } from '../core/storage/cloud-local-storage';
import { CloudStorage } from '../core/storage/cloud-storage';
import { CloudCookieStorage } from './cloud-cookie-storage';

/** The store of the access token. */
@Injectable({ providedIn: 'root', useExisting: CloudCookieStorage })
export abstract class CloudTokenStorage extends CloudStorage {}

/** The store for anything else. */
@Injectable({ providedIn: 'root', useExisting: CloudLocalStorage })
export abstract class CloudDataStorage extends CloudStorage {}

export class CloudApiModule {
  /** Lets token and data share one store: with two, a token that one has dropped would come back from the other. */
  static forRoot(storage?: Type<CloudStorage>): Provider[] {
    if (!storage) return [];
    return [CloudTokenStorage, CloudDataStorage].map((token) => ({ provide: token, useExisting: storage }));
  }
}
