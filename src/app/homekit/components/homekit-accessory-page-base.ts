/*
 * Finds the accessory named by the accessoryId input and loads what a page about it needs. On
 * entry it waits for the current home, looks the accessory up, lets prepare() load its
 * configuration and then turns on live updates.
 */
import { Directive, inject, input, linkedSignal } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../ui/pages/page-action';
import { pageLoad } from '../../ui/pages/page-load';
import type { HarlundHomeKitAccessory } from '../models/harlund-homekit-accessory';
import { VantraHomeKitAccessoryManagerService } from '../services/vantra-home-kit-accessory-manager.service';

const logger = getLoggerForName('HomekitAccessoryPage');

type Accessory = HarlundHomeKitAccessory | undefined;

/** A page about the accessory in its address. */
@Directive()
export abstract class HomekitAccessoryPageBase {
  protected readonly manager = inject(VantraHomeKitAccessoryManagerService);
  protected readonly alerts = inject(AlertDialogManagerService);
  protected readonly writing = pageAction({ mayOverlap: true });

  readonly accessoryId = input('');

  protected readonly load = pageLoad();
  /** One that is deleted meanwhile stays on show. */
  protected readonly accessory = linkedSignal<Accessory, Accessory>({
    source: () => this.manager.accessories.get(this.accessoryId()),
    // Falls back to the previous result when the lookup finds nothing; it is undefined only until
    // one has been found.
    computation: (listed, before) => listed ?? before?.value,
  });

  /**
   * Asks the manager's list rather than the accessory signal, so one that is deleted but still
   * shown can't be edited.
   */
  protected get canEdit(): boolean {
    return this.load.isLoaded && !!this.manager.accessories.get(this.accessoryId())?.isReachable;
  }

  ionViewWillEnter(): Promise<void> {
    return this.load.run(async () => {
      await this.manager.waitForCurrentHome();
      const accessory = this.manager.accessories.get(this.accessoryId());
      if (!accessory) throw new Error(`no such accessory: ${this.accessoryId()}`);
      await this.prepare(accessory);
      // Not awaited: without live updates the page still counts as loaded.
      accessory
        .enableLiveUpdates()
        .catch((error) => logger.warn('failed to enable live updates for accessory: ', error));
    });
  }

  /**
   * Subclasses can override this to load something else. If it rejects, the load fails and live
   * updates are not turned on.
   */
  protected prepare(accessory: HarlundHomeKitAccessory): Promise<void> {
    return accessory.loadConfiguration();
  }
}
