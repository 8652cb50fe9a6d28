/*
 * Offers two radio groups, existing rooms by id and suggested ones by name, and a row that starts
 * the making of a new room. The component holds no choice itself: both groups read from the
 * injected assignment service and write to it, so whoever shares that instance finds the result
 * there. Making a room goes to the same service, but through the page action.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { TranslatePipe } from '@ngx-translate/core';
import { IotSwitchRoomAssignmentUtilityService } from '../../residences/services/iot-switch-room-assignment-utility.service';
import { SectionHeaderComponent } from '../../ui/components/section-header.component';
import { pageAction } from '../../ui/pages/page-action';

/** The home's rooms, the suggested ones and the way to a new one. It stands in the padded column of a wizard page. */
@Component({
  selector: 'app-room-choice',
  template: `
    <app-section-header [label]="'YOUR_ROOMS' | translate" />
    <div class="app-rows">
      <ion-item button [detail]="false" (click)="onCreateNewRoom()">
        <ion-label>{{ 'CREATE_A_ROOM' | translate }}</ion-label>
        <ion-icon slot="end" name="ios-add" aria-hidden="true" />
      </ion-item>
      <ion-radio-group
        [value]="assignment.targetRoomId"
        [attr.aria-label]="'YOUR_ROOMS' | translate"
        (ionChange)="assignment.targetRoomId = $event.detail.value"
      >
        @for (room of assignment.rooms; track room.id) {
          <ion-item>
            <ion-radio mode="md" justify="space-between" [value]="room.id">{{ room.name }}</ion-radio>
          </ion-item>
        }
      </ion-radio-group>
    </div>

    @if (assignment.roomPresets.length) {
      <app-section-header [label]="'SUGGESTED_ROOMS' | translate" />
    }
    <div class="app-rows">
      <ion-radio-group
        [value]="assignment.targetRoomPreset"
        [attr.aria-label]="'SUGGESTED_ROOMS' | translate"
        (ionChange)="assignment.targetRoomPreset = $event.detail.value"
      >
        @for (name of assignment.roomPresets; track name) {
          <ion-item>
            <ion-radio mode="md" justify="space-between" [value]="name">{{ name }}</ion-radio>
          </ion-item>
        }
      </ion-radio-group>
    </div>
  `,
  styles: `
    app-section-header {
      display: block;
      margin-inline: calc(-1 * var(--app-gutter));
    }
    ion-radio {
      --color: var(--app-edge);
      --color-checked: var(--app-led);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, IonItem, IonLabel, IonRadio, IonRadioGroup, SectionHeaderComponent, TranslatePipe],
})
export class RoomChoiceComponent {
  /**
   * Picking in one group writes only that group's member, `targetRoomId` or `targetRoomPreset`;
   * how the two relate is up to the service. Suggested rooms are both tracked and chosen by name,
   * so their names must differ.
   */
  protected readonly assignment = inject(IotSwitchRoomAssignmentUtilityService);
  private readonly action = pageAction();

  protected onCreateNewRoom(): Promise<void> {
    // The flow is handed over as a function, so it starts when the action calls it and not before.
    // Nothing is added to the list here: a new room shows once it is in `assignment.rooms`.
    return this.action.run(() => this.assignment.startRoomCreationFlowForResult());
  }
}
