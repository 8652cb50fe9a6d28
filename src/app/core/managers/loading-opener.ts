import { Injectable } from '@angular/core';
import type { LoadingOptions } from '@ionic/angular';
import { injectLater } from './inject-later';

/** Ionic's waiting overlay for the start and the first page: its code comes with the first wait. */
@Injectable({ providedIn: 'root' })
export class LoadingOpener {
  private readonly controller = injectLater(() =>
    import('@ionic/angular/loading-controller').then((m) => m.LoadingController),
  );

  async create(options: LoadingOptions): Promise<HTMLIonLoadingElement> {
    return (await this.controller()).create(options);
  }
}
