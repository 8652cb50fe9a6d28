import { booleanAttribute, ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { FlexOverlayComponent } from '../../ui/components/flex-overlay.component';
import { LoadFailureComponent } from '../../ui/components/load-failure.component';
import { fromBoolean, isOn } from '../models/on-off-state';
import { PendingDeviceSelection } from '../models/pending-device-selection';
import { IotSwitchActionSelectComponent } from './iot-switch-action-select.component';

/** The devices of one room. What is written to `allSelected` reaches each of them. */
export interface DeviceChoiceRoom {
  readonly roomName: string;
  readonly deviceContexts: readonly PendingDeviceSelection[];
  allSelected: boolean;
}

/** Devices to choose for an automation, room by room, with the state that each gets there. Writes the selections only. */
@Component({
  selector: 'app-device-choice',
  template: `
    @if (didFail()) {
      <app-load-failure (retry)="retry.emit()" />
    } @else if (!rooms()) {
      <app-flex-overlay isLoading />
    }
    @if (emptyText() && rooms() && !hasDevices()) {
      <app-flex-overlay>{{ emptyText() }}</app-flex-overlay>
    }
    @for (room of rooms(); track room) {
      @if (room.deviceContexts.length) {
        <section>
          @if (onlyDevices()) {
            <h2>{{ room.roomName }}</h2>
          } @else {
            <ion-checkbox
              labelPlacement="end"
              justify="start"
              [checked]="room.allSelected"
              (ionChange)="selectRoom(room, $event.detail.checked)"
            >
              <h2>{{ room.roomName }}</h2>
            </ion-checkbox>
          }
          @for (selection of room.deviceContexts; track selection.device.id) {
            @let device = selection.device;
            <app-iot-switch-action-select
              [name]="device.name"
              [model]="device.model"
              [customType]="device.customType"
              [canSetLevel]="device.canSetLevel"
              [minLevel]="device.minLevel"
              [maxLevel]="device.maxLevel"
              [isChecked]="selection.isSelected"
              [power]="toState(selection.isOn)"
              [brightness]="selection.brightness"
              (isCheckedChange)="select(selection, $event)"
              (powerChange)="selection.isOn = isOn($event); selectionChange.emit(selection)"
              (brightnessChange)="selection.brightness = $event ?? undefined; selectionChange.emit(selection)"
            />
          }
        </section>
      }
    }
  `,
  styles: `
    section {
      margin-bottom: var(--app-space-4);
    }
    ion-checkbox {
      width: 100%;
    }
    h2 {
      display: flex;
      align-items: center;
      min-height: 48px;
      margin: 0;
      font: var(--app-type-title);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexOverlayComponent, IonCheckbox, IotSwitchActionSelectComponent, LoadFailureComponent],
})
export class DeviceChoiceComponent {
  /** Until there is a list, a spinner holds its place. */
  readonly rooms = input<readonly DeviceChoiceRoom[]>();
  /** Said where there is no device to choose. */
  readonly emptyText = input('');
  readonly didFail = input(false);
  readonly retry = output<void>();
  /** Leaves out the check boxes that choose a whole room. */
  readonly onlyDevices = input(false, { transform: booleanAttribute });
  /** Whether a device that is chosen is to be on from the start. */
  readonly switchesOn = input(false, { transform: booleanAttribute });
  /** Each device whose choice a person changed. */
  readonly selectionChange = output<PendingDeviceSelection>();

  protected readonly hasDevices = computed(() => this.rooms()?.some((room) => room.deviceContexts.length));
  protected readonly isOn = isOn;
  protected readonly toState = fromBoolean;

  protected select(selection: PendingDeviceSelection, isSelected: boolean): void {
    selection.isSelected = isSelected;
    if (isSelected && this.switchesOn()) selection.isOn = true;
    this.selectionChange.emit(selection);
  }

  protected selectRoom(room: DeviceChoiceRoom, isSelected: boolean): void {
    room.allSelected = isSelected;
    for (const selection of room.deviceContexts) this.select(selection, isSelected);
  }
}
