/*
 * Wraps projected device controls in a modal's header, content and menu, for the switch that the
 * session holds under `modelId`. The template reads that switch through `view`, so the frame
 * follows the session as it changes. Changes from the menu go to the switch and room managers, and
 * `taps` watches their promises. The ways out combine a navigation with dismissing the modal, and
 * their order differs from method to method. If the switch vanishes from the session, the modal
 * dismisses itself.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { RoomManagerService } from '../../residences/services/room-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { CustomBackListenerDirective } from '../../ui/back/custom-back-listener.directive';
import { CustomBackTriggerDirective } from '../../ui/back/custom-back-trigger.directive';
import { CloseIconComponent } from '../../ui/components/close-icon.component';
import { TapFailureService } from '../../ui/dialogs/tap-failure.service';
import { ModalController } from '../../ui/modals/modal-controller';
import { IotSwitchViewModelContext } from '../models/iot-switch-view-model-context';
import { IotSwitchManagerService } from '../services/iot-switch-manager.service';
import { DisconnectedWarningComponent } from './disconnected-warning.component';
import { ModalMenuOptionsComponent } from './modal-menu-options.component';

/** The frame around the controls of a device's modal: its name and room, the way out, and the menu below. */
@Component({
  selector: 'app-device-control',
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>{{ view.name }}</ion-title>
        <ion-buttons slot="end">
          <ion-button
            appCustomBackListener
            appCustomBackTrigger="device-control-close"
            [attr.aria-label]="'SPOKEN.CLOSE' | translate"
            (back)="close()"
          >
            <app-close-icon />
          </ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <div class="controls">
        @if (view.isAssignedToRoom) {
          <p>{{ rooms.getResidentialRoomName(view.residentialRoomId!) }}</p>
        }
        @if (!view.connected) {
          <app-disconnected-warning iconHeight="32px" [fontSize]="16" />
        }
        <ng-content />
      </div>
      <app-modal-menu-options
        [assignedToRoom]="view.isAssignedToRoom"
        [isFourButtonController]="view.isFourButtonController"
        [showAutoOffTime]="view.supportsAutoOff"
        [autoOffTime]="view.autoOffTime"
        (autoOffTimeChange)="taps.watch(devices.patch(modelId(), { autoOffTime: $event }))"
        (removeFromRoom)="taps.watch(rooms.removeIotSwitchFromRoom(device()!))"
        (openSettings)="openSettings()"
        (openButtonReconfiguration)="openButtonReconfiguration()"
      />
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    .controls {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--app-space-5);
      padding: var(--app-space-2) var(--app-gutter) var(--app-space-6);
    }
    p {
      margin: 0 0 calc(-1 * var(--app-space-2));
      font: var(--app-type-note);
      color: var(--app-text-soft);
    }
    app-disconnected-warning {
      font: var(--app-type-title);
    }
    app-modal-menu-options {
      max-width: 750px;
      margin-inline: auto;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CloseIconComponent,
    CustomBackListenerDirective,
    CustomBackTriggerDirective,
    DisconnectedWarningComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    ModalMenuOptionsComponent,
    TranslatePipe,
  ],
})
export class DeviceControlComponent {
  private readonly session = inject(AppSessionService);
  protected readonly taps = inject(TapFailureService);
  private readonly modals = inject(ModalController);
  private readonly navigation = inject(NavController);
  protected readonly devices = inject(IotSwitchManagerService);
  protected readonly rooms = inject(RoomManagerService);

  readonly modelId = input.required<number>();

  /**
   * Undefined as long as the session has no switch with this id, so readers have to cope with
   * that. The template's `device()!` for leaving a room counts on the switch being there.
   */
  protected readonly device = computed(() => this.session.iotSwitches.get(this.modelId()));
  /**
   * Gets a function instead of a switch, because `modelId` is a required input and reading it
   * while the fields are being set up would throw.
   */
  protected readonly view = new IotSwitchViewModelContext(() => this.device());

  constructor() {
    // Remembers the previous run of the effect, so that a switch that has not arrived yet is not
    // taken for a removed one. Absent, absent, present does nothing; present, then absent
    // dismisses the modal.
    let wasThere = false;
    effect(() => {
      const isThere = !!this.device();
      // Somebody else has removed it.
      if (wasThere && !isThere) void this.modals.dismiss();
      // Has to come after the comparison above; set earlier, it would equal `isThere` and no
      // removal would be noticed.
      wasThere = isThere;
    });
  }

  /** A controller leaves to the home screen, wherever it was opened. */
  protected async close(): Promise<void> {
    // Awaited first, so the home screen is in place when the modal goes. For other devices the
    // modal simply uncovers the page below it.
    if (this.view.isFourButtonController) await this.navigation.navigateBack('/landing');
    await this.modals.dismiss();
  }

  /** The settings page is there before the modal uncovers it. */
  protected async openSettings(): Promise<void> {
    await this.navigation.navigateForward(['/iot-switch-settings', this.modelId()]);
    await this.modals.dismiss();
  }

  /**
   * Works the other way round from `openSettings`: the modal is gone before the navigation begins,
   * and if dismissing rejects, the navigation does not take place.
   */
  protected async openButtonReconfiguration(): Promise<void> {
    await this.modals.dismiss();
    // `modelId` is read after the modal has closed. That works because an input signal keeps its
    // last value when its component is destroyed.
    await this.navigation.navigateForward(['/reconfigure-button-selection', this.modelId()]);
  }
}
