import { Injectable } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { injectLater } from './inject-later';

/** Ionic's alerts for services that live from the start: the code behind them comes with the first alert. */
@Injectable({ providedIn: 'root' })
export class AlertOpener {
  private readonly controller = injectLater(() =>
    import('@ionic/angular/alert-controller').then((m) => m.AlertController),
  );

  async create(options: AlertOptions): Promise<HTMLIonAlertElement> {
    return (await this.controller()).create(options);
  }
}
