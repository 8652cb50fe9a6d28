import { inject, Injectable, Injector } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';

/** Ionic's alerts for services that live from the start: the code behind them comes with the first alert. */
@Injectable({ providedIn: 'root' })
export class AlertOpener {
  private readonly injector = inject(Injector);

  async create(options: AlertOptions): Promise<HTMLIonAlertElement> {
    const { AlertController } = await import('@ionic/angular/alert-controller');
    return this.injector.get(AlertController).create(options);
  }
}
