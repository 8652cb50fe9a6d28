/*
 * Lists the accessories with new firmware and starts their updates, one by one or together. On
 * entry it takes the update contexts of the current home and asks the accessories that update
 * through the cloud for their downloaded version, each for a limited time. The answers are written
 * into the contexts, from which the cards are filtered. Commands take the same path: they are sent
 * to the accessory, and its version is then read again. Accessories without cloud updates are
 * updated by hand in a modal instead.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { sleep } from '../../../core/util/async';
import { liveRecord } from '../../../core/util/live-record';
import { getLoggerForName } from '../../../core/util/logging';
import { DeviceDynamicIconNamePipe } from '../../../devices/pipes/device-dynamic-icon-name.pipe';
import { AllClearCardComponent } from '../../../firmware/components/all-clear-card.component';
import { UpdateDeviceCardComponent } from '../../../firmware/components/update-device-card.component';
import { FirmwareUpdateContext } from '../../../firmware/models/firmware-update';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { TitleCasePipe } from '../../../ui/pipes/title-case.pipe';
import { HarlundHomeKitAccessory } from '../../models/harlund-homekit-accessory';
import { VantraHomeKitAccessoryManagerService } from '../../services/vantra-home-kit-accessory-manager.service';

const logger = getLoggerForName('HomekitSystemUpdatesPage');

/**
 * Keeps the button for updating everything disabled for a while after the commands have gone out.
 */
const UPDATE_ALL_PAUSE_MS = 30_000;
/** One that answers later still gets its card then. */
const ANSWER_MS = 10_000;

type Command = (accessory: HarlundHomeKitAccessory) => Promise<void>;

/**
 * A cast without a check at run time: it relies on the contexts here being made from HomeKit
 * accessories.
 */
const accessoryOf = (context: FirmwareUpdateContext) => context.device as HarlundHomeKitAccessory;

/** Whether the accessory has answered in time. Until it does, the context keeps the version that it had. */
function syncAvailableVersion(context: FirmwareUpdateContext): Promise<boolean> {
  // The race does not stop the slower side. An accessory that answers after 12 seconds has already
  // counted as false, but its version is still written into the context.
  return Promise.race([readAvailableVersion(context), sleep(ANSWER_MS).then(() => false)]);
}

/**
 * Turns a failure into false and does not reject. That matters for the race above, and for
 * loadContexts, where one rejection would fail the whole list.
 */
async function readAvailableVersion(context: FirmwareUpdateContext): Promise<boolean> {
  try {
    await accessoryOf(context).reloadOtaUpdateProperties();
    // Set after the reload has resolved, since the accessory holds the old value until then.
    context.updateVersion = accessoryOf(context).comparableDownloadedVersion;
    return true;
  } catch (error) {
    logger.warn('could not read the downloaded version: ', error);
    return false;
  }
}

/**
 * Rejects when the command itself fails. Whether the version could be read afterwards is ignored,
 * because the command has already been accepted.
 */
async function command(context: FirmwareUpdateContext, send: Command): Promise<void> {
  await send(accessoryOf(context));
  await syncAvailableVersion(context);
}

/** The accessories of the current home that have new firmware. The first generation gets it from the phone. */
@Component({
  selector: 'app-homekit-system-updates',
  templateUrl: './homekit-system-updates.page.html',
  styleUrl: '../../../firmware/components/update-list.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AllClearCardComponent,
    DeviceDynamicIconNamePipe,
    IonButton,
    IonContent,
    ListSpinnerComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    TitleCasePipe,
    TranslatePipe,
    UpdateDeviceCardComponent,
  ],
})
export class HomekitSystemUpdatesPage {
  private readonly manager = inject(VantraHomeKitAccessoryManagerService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly modals = inject(ModalManagerService);
  private readonly behindOverlay = waitingOverlay();
  private readonly checking = pageAction({ endsWithPage: true });
  private readonly updatingAll = pageAction();
  /**
   * Overlap is allowed so that a second card can be started while the first is still busy. The
   * record below guards against two taps on the same card.
   */
  private readonly updatingOne = pageAction({ mayOverlap: true });
  private readonly contexts = signal<FirmwareUpdateContext[]>([]);
  /**
   * The accessories that can be commanded from here. They are not limited to those with a known
   * update, so a check also reaches the ones without a card.
   */
  private readonly cloudContexts = computed(() => this.contexts().filter((context) => context.isCloudOtaEnabled));
  /** The cards whose tap is being dealt with, by the id of their context. */
  private readonly starting = liveRecord<Record<string, boolean>>({});

  protected readonly load = pageLoad();
  /** An accessory has not told what it has downloaded, so it may have an update that no card shows. */
  protected readonly isIncomplete = signal(false);
  protected readonly updates = computed(() => this.contexts().filter((context) => context.updateAvailable));
  /**
   * The action stays busy through the pause after the commands, so a second sweep cannot start in
   * that time. With no cloud accessory there is nobody to command.
   */
  protected readonly canPerformSweepUpdate = computed(
    () => !this.updatingAll.isBusy() && this.cloudContexts().length > 0,
  );
  protected readonly accessoryOf = accessoryOf;

  ionViewWillEnter(): Promise<void> {
    return this.load.run(
      () => this.loadContexts(),
      ({ contexts, isIncomplete }) => {
        // The list and its completeness come from the same load and are set together, so they do
        // not contradict each other.
        this.contexts.set(contexts);
        this.isIncomplete.set(isIncomplete);
      },
    );
  }

  protected isDeviceUpdateActiveForContext(context: FirmwareUpdateContext): boolean {
    // The accessory reports an update some time after the tap. The record covers that gap, so the
    // card shows as busy from the start.
    return accessoryOf(context).hasActiveUpdate || !!this.starting[context.id];
  }

  /** An accessory takes minutes to download what it finds, so the list stays as it is. */
  protected onCheckForUpdates(): Promise<void> {
    return this.checking.run(() => this.commandAll((accessory) => accessory.forceUpdateCheck()), {
      done: () => this.alerts.showDeviceFirmwareCheckedAlert(),
    });
  }

  protected updateAllDevices(): Promise<void> {
    return this.updatingAll.run(async () => {
      await this.commandAll((accessory) => accessory.triggerAutoUpdate());
      // Runs after commandAll and thus after its overlay has closed: the page can be used again
      // while the action remains busy for 30 seconds. If a command fails, the pause is skipped and
      // the sweep can be tried again.
      await sleep(UPDATE_ALL_PAUSE_MS);
    });
  }

  protected async updateTargetDevice(context: FirmwareUpdateContext): Promise<void> {
    // A second tap on a card that is being dealt with does nothing.
    if (this.starting[context.id]) return;
    await this.updatingOne.run(async () => {
      this.starting[context.id] = true;
      try {
        if (context.isCloudOtaEnabled) await command(context, (accessory) => accessory.triggerAutoUpdate());
        else await this.modals.openHomeKitAccessoryManualUpdateModal(accessoryOf(context).id);
      } finally {
        // In a finally block, so a failed command releases the card too. Otherwise it would stay
        // busy and the check at the top would refuse further taps.
        this.starting[context.id] = false;
      }
    });
  }

  private async loadContexts(): Promise<{ contexts: FirmwareUpdateContext[]; isIncomplete: boolean }> {
    // The accessories are looked up in the current home, so that has to be known first.
    await this.manager.waitForCurrentHome();
    // Loading the home also has its accessories followed, so the cards show the progress of an update.
    const contexts = await this.manager.getUpdatableHarlundDevicesInCurrentHome();
    // The questions go out side by side, so three silent accessories cost 10 seconds together and
    // not 30. Those without cloud updates are not asked and cannot make the list incomplete.
    const answers = await Promise.all(
      contexts.filter((context) => context.isCloudOtaEnabled).map(syncAvailableVersion),
    );
    return { contexts, isIncomplete: answers.includes(false) };
  }

  /** Asks every accessory that updates itself, whatever the others answer. Fails when one of them did. */
  private commandAll(send: Command): Promise<void> {
    return this.behindOverlay(async () => {
      // Waits for the slowest accessory, whereas Promise.all would give up at the first failure.
      // An empty list gives no outcomes and so no error.
      const outcomes = await Promise.allSettled(this.cloudContexts().map((context) => command(context, send)));
      const failure = outcomes.find((outcome) => outcome.status === 'rejected');
      // One error stands for the rest: if the second and fourth of five fail, the reason of the
      // second is thrown, after the other three have had their command.
      if (failure) throw failure.reason;
    });
  }
}
