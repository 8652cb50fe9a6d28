/*
 * Edits one device of a bridge at a time and steps through them by the index in the address. On
 * entry the page points the context at its index, takes the record found there and copies name,
 * icon and room into local signals. "Next" sends these to the cloud in one patch, while removal
 * deletes the device and marks it in the context; both then advance to the following index.
 * ionViewWillEnter has to run before the handlers, because it chooses the record that the
 * utility's calls act on.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { TranslatePipe } from '@ngx-translate/core';
import { searchOutline } from 'ionicons/icons';
import { isDuplicateNameError } from '../../../../cloud/errors';
import { getLoggerForName } from '../../../../core/util/logging';
import { parseIntSafe } from '../../../../core/util/values';
import { IconSelectorWidgetComponent } from '../../../../devices/components/icon-selector-widget.component';
import { Identification } from '../../../../devices/components/identification';
import { getDeviceIconNameForModel } from '../../../../devices/models/device-icons';
import { DeviceDynamicIconAssetPathPipe } from '../../../../devices/pipes/device-dynamic-icon-asset-path.pipe';
import { AppSessionService } from '../../../../session/app-session.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../../../ui/language/inject-translate';
import { ModalManagerService } from '../../../../ui/modals/modal-manager.service';
import { pageAction } from '../../../../ui/pages/page-action';
import { DeviceNameFieldComponent } from '../../../components/device-name-field.component';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { stepRoute } from '../../../models/enrollment-steps';
import { DeviceRegistrationApiType } from '../../../models/enrollment-types';
import { CompositeIotDeviceEnrollmentUtilityService } from '../../../services/device-enrollment-utility.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

const logger = getLoggerForName('VantraSmartEnrollmentSelectDeviceSettingsPage');

/** Name, icon and room of one of the devices that came with a new bridge. Each has a page of its own. */
@Component({
  selector: 'app-vantra-smart-enrollment-select-device-settings',
  template: `
    <app-wizard-page
      [heading]="name()"
      [backRoute]="backRoute()"
      [isBackDisabled]="index() <= 0"
      [instruction]="
        (isRemoved() ? 'DEVICE_HAS_BEEN_REMOVED' : 'GIVE_YOUR_DEVICE_UNIQUE_NAME_AND_ASSIGN_ROOM') | translate
      "
      [confirmText]="'NEXT' | translate"
      [cancelText]="'REMOVE_DEVICE' | translate"
      [isCancelDisabled]="isRemoved()"
      (confirm)="onNext()"
      (cancel)="onRemoveDevice()"
    >
      <ion-buttons appLeaveSetup />
      @if (!isRemoved()) {
        <app-icon-selector-widget
          [imageSourcePath]="icon() | deviceDynamicIconAssetPath"
          (select)="onChangeDeviceIcon()"
        />
        <app-device-name-field [label]="'NAME' | translate" [(name)]="name" />
        <ion-list class="app-rows">
          <ion-item button detail (click)="onSelectDeviceRoom()">
            <ion-label>{{ 'ROOM' | translate }}</ion-label>
            <span slot="end" class="room">{{ roomName() ?? ('UNASSIGNED' | translate) }}</span>
          </ion-item>
          <ion-item button [detail]="false" (click)="identification.run()">
            <ion-label>{{ 'IDENTIFY_DEVICE' | translate }}</ion-label>
            @if (identification.isShown) {
              <span slot="end" class="identifying-icon"></span>
            }
            <ion-icon slot="end" aria-hidden="true" [icon]="identifyIcon" />
          </ion-item>
        </ion-list>
      }
    </app-wizard-page>
  `,
  styles: `
    app-icon-selector-widget {
      padding-block: 0 var(--app-space-4);
    }
    .app-rows {
      margin-top: var(--app-space-3);
    }
    .room {
      max-width: 60%;
      overflow: hidden;
      color: var(--app-text-soft);
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .identifying-icon {
      margin-inline-end: var(--app-space-3);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    DeviceDynamicIconAssetPathPipe,
    DeviceNameFieldComponent,
    IconSelectorWidgetComponent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    LeaveSetupButtonComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class VantraSmartEnrollmentSelectDeviceSettingsPage {
  private readonly session = inject(AppSessionService);
  private readonly translate = injectTranslate();
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly utility = inject(CompositeIotDeviceEnrollmentUtilityService);
  private readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly modals = inject(ModalManagerService);
  private readonly action = pageAction();

  /** From the address: the device's place among those of the bridge. */
  readonly index = input(-1, { transform: (text?: string) => parseIntSafe(text, 10, -1) });

  // Nothing of these is saved before "Next".
  protected readonly name = signal('');
  /**
   * Starts as the icon for an undefined model, so the asset path pipe has a name to work with
   * before the record is read.
   */
  protected readonly icon = signal<string>(getDeviceIconNameForModel(undefined));
  /**
   * Null means no room. It is kept apart from undefined because it goes into the patch as a value
   * of its own.
   */
  private readonly roomId = signal<number | null>(null);

  protected readonly identifyIcon = searchOutline;
  /**
   * The callback counts in seconds and the utility is given a thousand times that, so 5 becomes
   * 5000.
   */
  protected readonly identification = new Identification((seconds) => this.utility.identifyCloudModel(seconds * 1000));
  /**
   * Index 3 leads back to 2, while 0 and the default -1 both give 0. In those last two cases the
   * back button is disabled, so the clamp only keeps a negative number out of the route.
   */
  protected readonly backRoute = computed(() => stepRoute(`select-device-settings/${Math.max(this.index() - 1, 0)}`));
  /**
   * An id for which the session has no room gives undefined, just like no id at all, and the
   * template then shows the text for unassigned.
   */
  protected readonly roomName = computed(() => this.session.residentialRooms.get(this.roomId() ?? undefined)?.name);
  /** By the page's own index: the context's moves on while this page is still sliding out. */
  protected readonly isRemoved = computed(() =>
    this.context.removedCloudModelSet.has(this.context.bridgeOrphanPeripheralSerials[this.index()]),
  );

  ionViewWillEnter(): void {
    // The iterator is shared through the context and moves on with the flow, so each entry sets it
    // back to this page's place before the target record is read. In another order the page could
    // fill itself with a neighbour's data.
    this.context.twoWireOrphanCloudModelIteratorIndex = this.index();
    const record = this.context.targetTwoWireOrphanCloudModel;
    const isRemoved = this.context.isTargetTwoWireOrphanRemoved;
    // A removed device is not handed to the utility, so that it is not the record that later calls
    // work on.
    this.utility.setCloudModel(isRemoved ? undefined : record, DeviceRegistrationApiType.IOT_SWITCH);
    // When the utility holds no model, the context's record steps in, so a removed device can
    // still show its name in the heading.
    const device = this.utility.cloudModel ?? record;
    this.name.set(device?.name ?? '');
    // An empty customType also falls back to the model's icon, which a test for null or undefined
    // alone would not do.
    this.icon.set(device?.customType || getDeviceIconNameForModel(device?.model));
    this.roomId.set(device?.residentialRoomId ?? null);
  }

  /**
   * Cancelling, or closing with an empty result, leaves the icon as it was. A new one changes only
   * the signal and waits for "Next".
   */
  protected onChangeDeviceIcon(): Promise<void> {
    return this.action.run(() => this.modals.openDeviceIconSelectorModalForResult(this.icon()), {
      done: ({ cancelled, result }) => !cancelled && result && this.icon.set(result),
    });
  }

  /**
   * Here a null result is taken too, unlike with the icon, so that it clears the room. Only
   * cancelling keeps the old one.
   */
  protected onSelectDeviceRoom(): Promise<void> {
    return this.action.run(() => this.modals.openDeviceRoomSelectorModalForResult(this.roomId(), this.name()), {
      done: ({ cancelled, result }) => !cancelled && this.roomId.set(result),
    });
  }

  /**
   * The work answers whether to move on. A removed device gives true without a save; otherwise the
   * answer is that of save, and on false the page stays with what was typed.
   */
  protected onNext(): Promise<void> {
    return this.action.run(async (left) => this.isRemoved() || this.save(left), {
      done: (movesOn) => movesOn && this.advance(),
    });
  }

  protected onRemoveDevice(): Promise<void> {
    return this.action.runCovered(() => this.utility.removeCloudModel(), {
      // Asks with the name as it stands in the field, saved or not, and with a general wording
      // when the field is empty.
      confirm: () => this.alerts.showDeleteDeviceConfirmation(this.name() || this.translate('THIS_DEVICE')),
      done: () => {
        // Marks the context's current target, which ionViewWillEnter set from this page's index.
        // It comes after the cloud removal, so a failed removal leaves no mark, and before the
        // advance, so the removed set is up to date when the wizard takes over.
        this.context.markTargetTwoWireOrphanAsRemoved();
        return this.advance();
      },
    });
  }

  /** False when the person is to stay on the page. */
  private async save(left: AbortSignal): Promise<boolean> {
    try {
      // All three fields go in one patch, changed or not, and a cleared room goes as null rather
      // than being left out.
      await this.utility.patchCloudModel({
        name: this.name(),
        customType: this.icon(),
        residentialRoomId: this.roomId(),
      });
      return true;
    } catch (error) {
      logger.warn('could not save the device: ', error);
      // Once the page has been left, no dialog may open over the next one, so the error is handed
      // to the action. This comes before both dialogs below for that reason.
      if (left.aborted) throw error;
      if (isDuplicateNameError(error)) {
        // Sending the same name again would not help, so there is no offer to retry or skip: the
        // person returns to the field and presses "Next" anew.
        await this.alerts.showDuplicateNameErrorAlert();
        return false;
      }
      const triesAgain = await this.alerts.showGenericErrorTryAgainConfirmation('SKIP_FOR_NOW', error);
      // Declining gives true, so the flow moves on with the changes unsaved. Trying again reads
      // the signals afresh and may end in any of the same ways: after two failures and a success,
      // the true of the third call passes back through the first two.
      return !triesAgain || this.save(left);
    }
  }

  /**
   * Counts from the index in the address, not from the context's iterator, so page 2 asks for 3
   * even if the iterator has moved. There is no upper bound here; what follows the last device is
   * left to the wizard.
   */
  private advance(): Promise<boolean> {
    return this.wizard.advanceDeviceSettingsIterator(this.index() + 1);
  }
}
